#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/nine_patch.h"
#include "engine/draw/pictures.h"
#include "engine/layout/layout_element.h"
#include "engine/layout/layout_reader.h"
#include "engine/layout/theme.h"
#include "engine/text/fonts.h"

class Widget;

// What widgets are made with: pictures, fonts, the theme and the layouts. It outlives them all.
class Ui {
public:
    Ui(const Files& files, Pictures& pictures, float density = 1);  // density: pixels to a design unit
    ~Ui();

    // A window, dialog or row. A missing or damaged layout costs a log line and leaves a stand-in.
    std::shared_ptr<Widget> load(std::string_view layout);
    std::shared_ptr<Widget> make(const Element& element);
    const Element* element(std::string_view layout);  // arranged; null when it cannot be read

    // For previews and tests: layouts show their samples, the texts and pictures that code will put there.
    void showSamples(bool show) { samples_ = show; }
    bool samples() const { return samples_; }

    // Draws texts and painted boxes anew for a window of another size. Between two frames.
    void setDensity(float density);

    Fonts& fonts() { return fonts_; }
    const Theme& theme() const { return theme_; }
    Picture picture(std::string_view iconOrFile);  // none for an empty name
    const NinePatch* box(std::string_view name);   // null for an empty name
    const TextStyle& textStyle(std::string_view labelStyle);
    void warm(double seconds);  // a frame's share: draws common characters ahead of their use

    std::function<void()> clicked;  // a button was tapped that isn't silent: time for its sound

private:
    struct Box {
        NinePatch patch;
        Picture picture;                // keeps the patch's texture
        const BoxLook* look = nullptr;  // of a painted one
    };

    void readParts();
    void paint(Box& box);
    Size measure(const Element& element);
    Size pictureSize(const std::string& name);

    const Files& files_;
    Pictures& pictures_;
    Fonts fonts_;
    Theme theme_;
    LayoutReader reader_;
    bool samples_ = false;
    std::size_t warmStyles_ = 0;
    std::map<std::string, Box, std::less<>> boxes_;
    std::map<std::string, TextStyle, std::less<>> textStyles_;
    std::map<std::string, std::unique_ptr<Element>, std::less<>> layouts_;
};
