#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/draw/texture.h"

class Files;
class Renderer;
class Sheet;

// A part of a texture, and the room that it had before its empty edges were cut away.
struct Picture {
    std::shared_ptr<const Texture> texture;  // lives as long as somebody shows it
    Rect source;                             // pixels on the texture, from its upper left
    Size size;                               // with the empty edges, in design units
    Rect part;                               // where the source lies within `size`, y up

    explicit operator bool() const { return texture != nullptr; }
    void draw(Renderer& renderer, const Transform& world, Rect box, Color color, bool flipX = false,
              bool flipY = false) const;
};

struct StringHash {
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
};
template <class T>
using ByName = std::unordered_map<std::string, T, StringHash, std::equal_to<>>;

// Finds pictures by name: a frame of a sheet ("gn_b1_00"), or a file of its own ("res/ui/newui/x.png", "x.png").
// Sheets and textures leave the memory with the last who holds them.
class Pictures {
public:
    explicit Pictures(const Files& files);
    ~Pictures();

    Picture find(std::string_view name);                          // empty when nothing has this name
    Picture get(std::string_view name, Size standIn = {64, 64});  // missing: a plain shape of that size, and a log line
    // "res/build/b_animation/build_village_1"; null and a log line when it is missing or damaged. Whoever holds it
    // keeps it in memory. `ahead` decodes its texture at once, beside the main thread.
    std::shared_ptr<const Sheet> sheet(std::string_view name, bool ahead = false);
    std::shared_ptr<const Texture> texture(std::string_view file);  // null when there is no such file

private:
    void readIndex();
    Picture fromSheets(std::string_view name);
    Picture keepForAWhile(Picture picture);

    const Files& files_;
    ByName<std::weak_ptr<const Sheet>> sheets_;
    ByName<std::string> sheetOfFrame_;  // the made art's list of all frames
    ByName<std::weak_ptr<const Texture>> textures_;
    ByName<Picture> standIns_;
    std::vector<std::shared_ptr<const Texture>> recent_;  // small ones, kept for a while: a window opens again at once
    std::size_t nextRecent_ = 0;
};

// The frames of one texture, by name.
class Sheet {
public:
    Sheet(std::shared_ptr<const Texture> texture, std::string_view propertyList);  // throws std::runtime_error
    const Picture* find(std::string_view frame) const;
    const std::shared_ptr<const Texture>& texture() const { return texture_; }

private:
    std::shared_ptr<const Texture> texture_;
    ByName<Picture> frames_;
};
