/*
 * Collects the quads of a frame in draw lists, one for each global depth, and hands them to SDL at
 * the end. Sprites, fills and triangles all pass through quad(), which drops what lies off the
 * clip, has the texture put on its atlas page and turns world corners into pixels. The order is
 * begin(), then drawing, then end(), which walks the lists from the lowest depth up. Clip, gray
 * and depth are shared state that holds for each quad drawn until it is set back.
 */
#include "engine/draw/renderer.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/draw/atlas.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/texture.h"
#include "engine/node/stage.h"

namespace {
constexpr Rect screen{{}, designSize};

// Touching edges count as covered.
bool covers(const Rect& outer, const Rect& inner) {
    return inner.origin.x >= outer.origin.x && inner.origin.y >= outer.origin.y &&
           inner.origin.x + inner.size.width <= outer.origin.x + outer.size.width &&
           inner.origin.y + inner.size.height <= outer.origin.y + outer.size.height;
}

// The upright box around the corners, which is larger than the quad itself when that is turned.
Rect boxOf(const Corner (&corners)[4]) {
    float left = corners[0].place.x, right = left, bottom = corners[0].place.y, top = bottom;
    for (const Corner& corner : corners) {
        left = std::min(left, corner.place.x);
        right = std::max(right, corner.place.x);
        bottom = std::min(bottom, corner.place.y);
        top = std::max(top, corner.place.y);
    }
    return {{left, bottom}, {right - left, top - bottom}};
}
}  // namespace

struct Renderer::Frame {
    // The map keeps the depths sorted for end(), and its nodes stay in place when others are
    // added, so `list` remains valid.
    std::map<int, DrawList> lists;  // by global depth
    DrawList* list = nullptr;
    int depth = 0;
    bool gray = false;
    std::vector<Rect> clips;
    float scale = 1, left = 0, top = 0;  // from the design screen to pixels
    std::vector<int> indices;            // two triangles for each quad, the same for all calls

    SDL_Vertex vertex(const Corner& corner, const Texture::Uploaded& texture) const {
        const Color color = gray ? corner.color.grayed() : corner.color;
        // World y runs up and pixel y down. With scale 2, left 10 and top 600, a corner at (100,
        // 50) lands on pixel (210, 500). The source, 0 to 1 on the texture, is narrowed to the
        // texture's share of its page.
        return {
            {corner.place.x * scale + left, top - corner.place.y * scale},
            {color.r, color.g, color.b, color.a},
            {texture.corner.x + corner.source.x * texture.size.x, texture.corner.y + corner.source.y * texture.size.y}};
    }
    SDL_Rect pixels(const Rect& rect) const {
        const auto round = [](float value) { return static_cast<int>(std::lround(value)); };
        // The edges are rounded, not the width, so that clips which touch in the world also touch
        // in pixels. At scale 1.5 and left 0, a clip from 1 to 2 covers pixels 2 to 3, and its
        // neighbour from 2 to 3 starts at 3.
        const int x = round(rect.origin.x * scale + left),
                  right = round((rect.origin.x + rect.size.width) * scale + left);
        const int y = round(top - (rect.origin.y + rect.size.height) * scale),
                  bottom = round(top - rect.origin.y * scale);
        return {x, y, right - x, bottom - y};
    }
    const int* indicesFor(std::size_t quads) {
        // Only the missing quads are added; quad 1 gets 4, 5, 6, 4, 6, 7. The result holds until a
        // later call makes the list grow.
        for (int i = static_cast<int>(indices.size() / 6); i < static_cast<int>(quads); ++i)
            for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(4 * i + corner);
        return indices.data();
    }
};

Renderer::Renderer(SDL_Renderer* target) : target_(target), frame_(std::make_unique<Frame>()) {
    // Needed here because setDepth(0) changes nothing while the depth is already 0, which would
    // leave `list` null.
    frame_->list = &frame_->lists[0];
    forgetTextures();
    if (target_) SDL_SetRenderDrawBlendMode(target_, SDL_BLENDMODE_BLEND);  // for what has no texture
}
Renderer::~Renderer() = default;

// Textures hold the atlas weakly, so once the old one is gone they notice it at their next drawing
// and take a place in the new one.
void Renderer::forgetTextures() { atlas_ = target_ ? std::make_shared<Atlas>(target_) : nullptr; }

void Renderer::begin(Size output) {
    Frame& frame = *frame_;
    statistics_ = {};
    if (atlas_) atlas_->dropEmptyPages();
    // The lists are emptied but not erased, since `list` points at one of them.
    for (auto& [depth, list] : frame.lists) list.clear();
    frame.clips.assign(1, screen);
    frame.gray = false;
    setDepth(0);
    frame.scale = scaleInto(designSize, output);
    frame.left = (output.width - designSize.width * frame.scale) / 2;
    // The pixel row of world y 0. If a design 400 high is shown at scale 2 in an output 1000 high,
    // this is (1000 + 800) / 2 = 900, and the upper edge lies on row 100.
    frame.top = (output.height + designSize.height * frame.scale) / 2;
}

void Renderer::quad(const Texture* texture, const Corner (&corners)[4]) {
    Frame& frame = *frame_;
    const Rect box = boxOf(corners);
    const Rect& clip = frame.clips.back();
    // This comes before the texture is touched, so a picture that is never in sight is neither
    // decoded nor uploaded for drawing.
    if (!box.overlaps(clip)) return;
    if (frame.gray && texture) texture = &texture->gray();
    static const Texture::Uploaded none{};
    const Texture::Uploaded& uploaded = texture && target_ ? texture->on(*this) : none;
    if (texture && target_ && !uploaded.page) return;
    // With a target, textures on the same page share a key and can share a call. Without one there
    // are no pages, and the texture itself is the key.
    const void* page = target_ ? static_cast<const void*>(uploaded.page) : texture;
    // A quad that its clip does not cut asks for the whole screen instead, so that quads drawn
    // under different clips can still meet in one call.
    auto& call = frame.list->callFor(page, covers(clip, box) ? screen : clip, box);
    for (const Corner& corner : corners) call.corners.push_back(frame.vertex(corner, uploaded));
    ++statistics_.quads;
}

void Renderer::sprite(const Texture& texture, const Transform& world, Rect own, Rect source, Color color) {
    const Size whole = texture.size();
    // A source with negative width gives left > right, which mirrors the picture: on a texture 200
    // wide, x 150 with width -100 runs from 0.75 to 0.25.
    const float left = source.origin.x / whole.width, right = (source.origin.x + source.size.width) / whole.width;
    const float top = source.origin.y / whole.height, bottom = (source.origin.y + source.size.height) / whole.height;
    const float x = own.origin.x, y = own.origin.y, x2 = x + own.size.width, y2 = y + own.size.height;
    quad(&texture, {{world.apply({x, y}), color, {left, bottom}},
                    {world.apply({x2, y}), color, {right, bottom}},
                    {world.apply({x2, y2}), color, {right, top}},
                    {world.apply({x, y2}), color, {left, top}}});
}

void Renderer::fill(const Transform& world, Rect own, Color color) {
    const float x = own.origin.x, y = own.origin.y, x2 = x + own.size.width, y2 = y + own.size.height;
    quad(nullptr, {{world.apply({x, y}), color, {}},
                   {world.apply({x2, y}), color, {}},
                   {world.apply({x2, y2}), color, {}},
                   {world.apply({x, y2}), color, {}}});
}

void Renderer::triangles(const Texture* texture, const Corner* corners, int count) {
    // The doubled last corner gives the quad's second triangle no area. Corners left over are
    // ignored: a count of 7 draws two triangles.
    for (int i = 0; i + 2 < count; i += 3) quad(texture, {corners[i], corners[i + 1], corners[i + 2], corners[i + 2]});
}

void Renderer::pushClip(Rect world) { frame_->clips.push_back(frame_->clips.back().common(world)); }
// Each pop must match a push, because quad() reads the last clip and begin() puts just one there.
void Renderer::popClip() { frame_->clips.pop_back(); }

int Renderer::setDepth(int globalDepth) {
    if (globalDepth != frame_->depth) frame_->list = &frame_->lists[globalDepth];
    return std::exchange(frame_->depth, globalDepth);
}
int Renderer::depth() const { return frame_->depth; }
bool Renderer::setGray(bool gray) { return std::exchange(frame_->gray, gray); }
bool Renderer::gray() const { return frame_->gray; }

void Renderer::end() {
    Frame& frame = *frame_;
    for (const auto& [depth, list] : frame.lists) {
        for (int i = 0; i < list.count(); ++i) {
            const DrawList::Call& call = list[i];
            ++statistics_.drawCalls;
            // The cast below relies on this: without a target `page` holds a Texture, not an
            // SDL_Texture. The calls are counted all the same.
            if (!target_) continue;
            const SDL_Rect clip = frame.pixels(call.clip);
            const auto quads = call.corners.size() / 4;
            SDL_RenderSetClipRect(target_, &clip);
            SDL_RenderGeometry(target_, static_cast<SDL_Texture*>(const_cast<void*>(call.page)), call.corners.data(),
                               static_cast<int>(call.corners.size()), frame.indicesFor(quads),
                               static_cast<int>(quads * 6));
        }
    }
    if (target_) SDL_RenderSetClipRect(target_, nullptr);
}
