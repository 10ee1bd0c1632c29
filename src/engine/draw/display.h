#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/draw/geometry.h"
#include "engine/draw/renderer.h"

class Stage;

struct DisplayOptions {
    std::string title;
    Size pixels{1280, 720};
    bool shown = true;  // false: needs no screen, and draws only when a picture is taken
};

// The machine's window: shows the stage and brings it fingers, keys and text. The mouse is a finger.
//     while (display.frame()) {}
class Display {
public:
    Display(Stage& stage, const DisplayOptions& options);  // throws std::runtime_error
    ~Display();
    Display(const Display&) = delete;
    Display& operator=(const Display&) = delete;

    bool frame();           // one sixtieth of a second; false once it is closed
    double lived() const;   // seconds that the last frame has brought the stage: more on a slow machine
    float density() const;  // pixels to a design unit, of the size that the window has kept for a moment

    // The stage as it is now, as .png or .jpg. The file is written beside the main thread, at the latest when the
    // window ends.
    bool savePicture(const std::filesystem::path& file);
    bool picturesWritten();  // waits for all of them; false when one could not be written
    Renderer& renderer();    // made on first use when the window isn't shown

private:
    struct Machine;

    void draw();

    Stage& stage_;
    std::unique_ptr<Machine> machine_;
};
