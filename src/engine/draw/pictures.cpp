#include "engine/draw/pictures.h"

#include <nlohmann/json.hpp>

#include "core/io/files.h"
#include "core/log.h"
#include "engine/draw/renderer.h"
#include "engine/draw/stand_in.h"

namespace {
constexpr std::size_t recentPictures = 256;
constexpr float smallArea = 256 * 256;

std::string_view withoutEnding(std::string_view name) {
    return name.ends_with(".plist") ? name.substr(0, name.size() - 6) : name;
}

// Whoever shows a frame holds its whole sheet, so that the next frame is found without reading it again.
Picture frameOf(const std::shared_ptr<const Sheet>& sheet, std::string_view name) {
    const Picture* const frame = sheet ? sheet->find(name) : nullptr;
    if (!frame) return {};
    Picture picture = *frame;
    // The pointer leads to the texture but shares ownership of the sheet; a plain copy of the
    // frame would keep the texture alone alive.
    picture.texture = std::shared_ptr<const Texture>(sheet, sheet->texture().get());
    return picture;
}

Picture whole(std::shared_ptr<const Texture> texture) {
    const Size size = texture->size();
    return {std::move(texture), {{}, size}, size, {{}, size}};
}
}  // namespace

void Picture::draw(Renderer& renderer, const Transform& world, Rect box, Color color, bool flipX, bool flipY) const {
    const float wide = box.size.width / size.width, high = box.size.height / size.height;
    // The box stands for the full size, cut edges included. With a size of 100 by 50 and a box of
    // 200 by 50, a part at x 10 and 30 wide lands 20 from the left and is 60 wide.
    Rect place{{box.origin.x + part.origin.x * wide, box.origin.y + part.origin.y * high},
               {part.size.width * wide, part.size.height * high}};
    Rect shown = source;
    if (flipX) {
        // Mirrored within the box, not within the part, so that the cut edges change sides too: in
        // a box 200 wide at 0, a place at 20 and 60 wide moves to 200 - 20 - 60 = 120.
        place.origin.x = 2 * box.origin.x + box.size.width - place.origin.x - place.size.width;
        shown = {{shown.origin.x + shown.size.width, shown.origin.y}, {-shown.size.width, shown.size.height}};
    }
    if (flipY) {
        place.origin.y = 2 * box.origin.y + box.size.height - place.origin.y - place.size.height;
        shown = {{shown.origin.x, shown.origin.y + shown.size.height}, {shown.size.width, -shown.size.height}};
    }
    renderer.sprite(*texture, world, place, shown, color);
}

Pictures::Pictures(const Files& files) : files_(files) { readIndex(); }
Pictures::~Pictures() = default;

void Pictures::readIndex() {
    const auto text = files_.read("res/frames.json");
    if (!text) return;
    const auto index = nlohmann::json::parse(*text, nullptr, false);
    if (!index.is_object()) return devLog("res/frames.json is damaged; frames are found once their sheet is loaded");
    for (const auto& [frame, sheet] : index.items())
        if (sheet.is_string()) sheetOfFrame_.emplace(frame, sheet.get<std::string>());
}

std::shared_ptr<const Texture> Pictures::texture(std::string_view file) {
    if (const auto known = textures_.find(file); known != textures_.end())
        if (auto texture = known->second.lock()) return texture;
    const auto path = files_.find(file);
    if (!path) return nullptr;
    auto texture = std::make_shared<const Texture>(*path);
    // An expired entry may still stand under this name, and emplace would leave it there.
    textures_.insert_or_assign(std::string(file), texture);
    return texture;
}

std::shared_ptr<const Sheet> Pictures::sheet(std::string_view wanted, bool ahead) {
    const std::string name(withoutEnding(wanted));
    // This makes an entry even for a sheet that proves missing. It locks to null, so fromSheets
    // passes over it, and the next call tries the files again.
    auto sheet = sheets_[name].lock();
    if (!sheet) {
        const auto list = files_.read(name + ".plist");
        const auto sheetTexture = texture(name + ".png");
        if (!list || !sheetTexture) {
            logOnce(name, "no sheet {}", name);
            return nullptr;
        }
        try {
            sheet = std::make_shared<const Sheet>(sheetTexture, *list);
        } catch (const std::runtime_error& error) {
            logOnce(name, "damaged sheet {}: {}", name, error.what());
            return nullptr;
        }
        sheets_[name] = sheet;
    }
    if (ahead) sheet->texture()->decodeAhead();
    return sheet;
}

Picture Pictures::fromSheets(std::string_view name) {
    if (const auto listed = sheetOfFrame_.find(name); listed != sheetOfFrame_.end())
        if (Picture frame = frameOf(sheet(listed->second), name)) return frame;
    for (const auto& [sheetName, weak] : sheets_)
        if (Picture frame = frameOf(weak.lock(), name)) return frame;
    return {};
}

Picture Pictures::find(std::string_view name) {
    if (Picture frame = fromSheets(name)) return frame;
    if (auto file = texture(name)) return keepForAWhile(whole(std::move(file)));
    const auto folder = name.rfind('/');
    return folder == name.npos ? Picture{} : fromSheets(name.substr(folder + 1));
}

Picture Pictures::keepForAWhile(Picture picture) {
    // Each find of a small file adds an entry, so one texture can fill several slots. Once the
    // ring is full, the 257th entry replaces the first.
    if (picture.size.width * picture.size.height > smallArea) return picture;
    if (recent_.size() < recentPictures)
        recent_.push_back(picture.texture);
    else
        recent_[nextRecent_++ % recentPictures] = picture.texture;
    return picture;
}

Picture Pictures::get(std::string_view name, Size standIn) {
    if (const auto missed = standIns_.find(name); missed != standIns_.end()) return missed->second;
    if (Picture picture = find(name)) return picture;
    logOnce(name, "no picture {}", name);
    return standIns_.emplace(name, whole(std::make_shared<const Texture>(standInPicture(standIn, name)))).first->second;
}
