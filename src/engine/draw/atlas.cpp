#include "engine/draw/atlas.h"

#include <algorithm>

#include "core/log.h"

namespace {
// Sheets come and go with the scenes, so they have pages of their own, as wide as the widest sheet. The first of these
// pages are high, so that what stands on a map shares few draw calls, and they stay for good. Later ones are low, so
// that little of them stays empty, and are dropped when nothing lies on them.
constexpr int pageWidth = 2048, pictureHeight = 2048, highSheets = 8192, lowSheets = 1024, highPages = 2;
// The sheet of a single building level may be this small. It lies on the sheets' pages, too: walls and troops are drawn
// before and behind the building, and so share its draw call.
constexpr int smallestSheet = 150;

// Shelves come in few heights, so that one serves many pictures.
int shelfHeight(int height) {
    const int step = height <= 64 ? 16 : 32;
    return (height + step - 1) / step * step;
}

bool isEmpty(const auto& page, const auto& shelf) {
    return shelf.free.size() == 1 && shelf.free[0].width == page.width;
}

// One empty shelf in place of several: the sheets of the next scene have other heights.
void joinEmptyShelves(auto& page) {
    auto& shelves = page.shelves;
    for (auto shelf = shelves.end() - 1; shelf != shelves.begin(); --shelf) {
        if (!isEmpty(page, *shelf) || !isEmpty(page, *(shelf - 1))) continue;
        (shelf - 1)->height += shelf->height;
        shelf = shelves.erase(shelf);
    }
    if (!isEmpty(page, shelves.back())) return;
    page.used = shelves.back().y;
    shelves.pop_back();
}
}  // namespace

Atlas::Atlas(SDL_Renderer* target) : target_(target) {
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(target, &info);
    largest_ = info.max_texture_width > 0 ? std::min(info.max_texture_width, info.max_texture_height) : highSheets;
}

Atlas::~Atlas() = default;

int Atlas::addPage(int width, int height, bool forSheets) {
    SDL_Texture* texture = SDL_CreateTexture(target_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
    if (!texture) {
        logOnce("atlas", "no memory for pictures on the graphics device: {}", SDL_GetError());
        return -1;
    }
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    auto page = std::ranges::find_if(pages_, [](const Page& each) { return !each.texture; });
    if (page == pages_.end()) page = pages_.emplace(page);
    page->texture.reset(texture);
    page->width = width;
    page->height = height;
    page->forSheets = forSheets;
    return static_cast<int>(page - pages_.begin());
}

void Atlas::dropEmptyPages() {
    for (Page& page : pages_)
        if (page.shelves.empty() && page.height < std::min(highSheets, largest_)) page = {};
}

double Atlas::megabytes() const {
    double bytes = 0;
    for (const Page& page : pages_) bytes += 4.0 * page.width * page.height;
    return bytes / (1 << 20);
}

// A picture that is larger than a page, such as the land below a village, gets a page of its own size.
Atlas::Place Atlas::take(int width, int height) {
    const bool sheet = isSheet(width, height) || std::min(width, height) >= smallestSheet;
    for (int i = 0; i < static_cast<int>(pages_.size()); ++i)
        if (pages_[i].forSheets == sheet)
            if (const Place place = takeFrom(i, width, height); place.page >= 0) return place;
    const int highest = std::min(highSheets, largest_);
    const bool high = std::ranges::count(pages_, highest, &Page::height) < highPages;
    const int usual = !sheet ? std::min(pictureHeight, largest_) : high ? highest : lowSheets;
    const bool fitsIn = width <= pageWidth && height <= usual;
    const int page = fitsIn ? addPage(std::min(pageWidth, largest_), usual, sheet) : addPage(width, height, sheet);
    return page < 0 ? Place{} : takeFrom(page, width, height);
}

// An empty shelf takes a much lower picture, too, as it is then cut to the picture's height.
bool Atlas::fits(const Page& page, const Shelf& shelf, int height) const {
    return shelf.height >= height && (isEmpty(page, shelf) || shelf.height <= shelfHeight(height) * 5 / 4);
}

Atlas::Place Atlas::takeFrom(int number, int width, int height) {
    Page& page = pages_[number];
    const auto cut = [&](Shelf& shelf) -> Place {
        const auto span = std::ranges::find_if(shelf.free, [&](const auto& each) { return each.width >= width; });
        if (span == shelf.free.end()) return {};
        const SDL_Rect rect{span->x, shelf.y, width, height};
        span->x += width;
        span->width -= width;
        if (span->width == 0) shelf.free.erase(span);
        return {number, rect};
    };
    if (width > page.width) return {};
    for (Shelf& shelf : page.shelves)
        if (fits(page, shelf, height) && !isEmpty(page, shelf))
            if (const Place place = cut(shelf); place.page >= 0) return place;
    for (auto shelf = page.shelves.begin(); shelf != page.shelves.end(); ++shelf) {
        if (!fits(page, *shelf, height) || !isEmpty(page, *shelf)) continue;
        if (const int needed = shelfHeight(height); needed < shelf->height) {
            const Shelf rest{shelf->y + needed, shelf->height - needed, shelf->free};
            shelf->height = needed;
            shelf = page.shelves.insert(shelf + 1, rest) - 1;
        }
        return cut(*shelf);
    }
    const int room = page.height - page.used;
    if (height > room) return {};
    page.shelves.push_back({page.used, std::min(shelfHeight(height), room), {{0, page.width}}});
    page.used += page.shelves.back().height;
    return cut(page.shelves.back());
}

void Atlas::give(const Place& place) {
    if (place.page < 0) return;
    Page& page = pages_[place.page];
    auto& free = std::ranges::find(page.shelves, place.rect.y, &Shelf::y)->free;
    auto next = std::ranges::find_if(free, [&](const auto& span) { return span.x > place.rect.x; });
    next = free.insert(next, {place.rect.x, place.rect.w});
    if (next + 1 != free.end() && next->x + next->width == (next + 1)->x) {
        next->width += (next + 1)->width;
        free.erase(next + 1);
    }
    if (next != free.begin() && (next - 1)->x + (next - 1)->width == next->x) {
        (next - 1)->width += next->width;
        free.erase(next);
    }
    joinEmptyShelves(page);
}
