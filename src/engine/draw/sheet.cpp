/*
 * Reads the property list of a sheet into pictures that can be found by frame name. The
 * constructor walks the frames and lets readFrame check each against the texture; a bad frame is
 * logged and left out, while a list that can't be parsed or has no frames throws. After that the
 * frames no longer change, so a pointer from find() holds as long as the sheet.
 */
#include <array>
#include <charconv>
#include <stdexcept>

#include "core/log.h"
#include "engine/draw/pictures.h"
#include "engine/draw/property_list.h"

namespace {
// The numbers in "{{x,y},{w,h}}".
template <std::size_t Count>
bool readNumbers(std::string_view text, std::array<float, Count>& numbers) {
    // Braces, commas and spaces are skipped by looking for the next digit or minus. On failure the
    // numbers read so far stay in the array, which is why the callers below set theirs anew.
    std::size_t at = 0;
    for (float& number : numbers) {
        at = text.find_first_of("-0123456789", at);
        if (at == text.npos) return false;
        const auto [end, error] = std::from_chars(text.data() + at, text.data() + text.size(), number);
        if (error != std::errc{}) return false;
        at = static_cast<std::size_t>(end - text.data());
    }
    return true;
}

// With a "scale" below 1 a frame is shown smaller than its pixels, and stays crisp when the camera comes near.
bool readFrame(pugi::xml_node entry, const std::shared_ptr<const Texture>& texture, Picture& picture) {
    std::array<float, 4> frame{};
    std::array<float, 2> offset{}, size{};
    if (!readNumbers(valueOf(entry, "frame").text().get(), frame)) return false;
    if (!readNumbers(valueOf(entry, "offset").text().get(), offset)) offset = {};
    // Without a size of its own the frame counts as uncut.
    if (!readNumbers(valueOf(entry, "sourceSize").text().get(), size)) size = {frame[2], frame[3]};
    const auto [x, y, width, height] = frame;
    const Size whole = texture->size();
    if (x < 0 || y < 0 || width <= 0 || height <= 0 || x + width > whole.width || y + height > whole.height)
        return false;
    const float scale = valueOf(entry, "scale").text().as_float(1);
    // Written this way round so that NaN is turned down too.
    if (!(scale > 0)) return false;
    // The offset runs from the middle of the uncut picture to the middle of the frame. For a size
    // of 100 by 80, a frame of 60 by 40 and an offset of (5, -10), the corner is (20 + 5, 20 - 10)
    // = (25, 10). A scale of 0.5 then makes it (12.5, 5).
    const Vec2 corner{(size[0] - width) / 2 + offset[0], (size[1] - height) / 2 + offset[1]};
    picture = {texture,
               {{x, y}, {width, height}},
               {size[0] * scale, size[1] * scale},
               {corner * scale, {width * scale, height * scale}}};
    return true;
}
}  // namespace

Sheet::Sheet(std::shared_ptr<const Texture> texture, std::string_view propertyList) : texture_(std::move(texture)) {
    pugi::xml_document document;
    const auto result = document.load_buffer(propertyList.data(), propertyList.size());
    if (!result) throw std::runtime_error(result.description());
    const pugi::xml_node frames = valueOf(document.child("plist").child("dict"), "frames");
    if (!frames) throw std::runtime_error("no frames");
    for (pugi::xml_node key = frames.child("key"); key; key = key.next_sibling("key")) {
        Picture picture;
        // `texture_` and not `texture`, which has been moved from.
        if (readFrame(key.next_sibling("dict"), texture_, picture))
            frames_.emplace(key.text().get(), std::move(picture));
        else
            devLog("frame {} lies outside its sheet or has no place", key.text().get());
    }
}

const Picture* Sheet::find(std::string_view frame) const {
    const auto found = frames_.find(frame);
    return found == frames_.end() ? nullptr : &found->second;
}
