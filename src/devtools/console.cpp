/*
 * Defines the console window and registers it under `debug_ui`. A tap on the send button or Enter
 * takes the text from the field, runs it as a script and shows output and error one after the
 * other in a scrolling label.
 */
#include "devtools/console.h"

#include <algorithm>
#include <string>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/scroll_view.h"
#include "engine/widget/text_field.h"
#include "ui/common/window_registry.h"

namespace {

constexpr Color printedColor{255, 246, 220}, errorColor{255, 120, 100};
// Output and error are each cut to this, so up to twice as much can be shown.
constexpr std::size_t mostShown = 4000;  // bytes; a script may print megabytes

class DebugCommandWindow : public Window {
public:
    explicit DebugCommandWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/script_console.json") {
        closeWith({"Button_Cancel", "Button_Close", "Panel_SendGuildMail"});
        bind.button("Button_Send").onTap = [this] { run(); };
        script_.onEnter = [this] {
            run();
            // Enter keeps the field in use, so the next command can be typed at once; the button
            // doesn't do this.
            script_.startWriting();
        };
    }

private:
    void run() {
        const std::string text = script_.text();
        if (text.empty()) return;
        script_.setText("");
        showResult(runScript(game, text));
    }

    void showResult(const Script::Result& result) {
        // A script that printed nothing and didn't fail still gets a sign that it ran.
        const bool silent = result.output.empty() && result.error.empty();
        answer_.setPieces({{silent ? "已运行" : result.output.substr(0, mostShown), printedColor},
                           {result.error.substr(0, mostShown), errorColor}});
        // Read after `setPieces`, as the new text decides the label's height. The content is never
        // lower than the view: a label of 50 in a view of 300 stands at 250 to 300, one of 500
        // fills 0 to 500.
        const float height = std::max(answer_.size().height, answers_.size().height);
        answers_.setContentSize({answers_.size().width, height});
        answer_.setAnchor({0, 1});
        answer_.setPosition({0, height});
    }

    TextField& script_ = bind("TextField_Edit");
    ScrollView& answers_ = bind("ScrollView_Answer");
    Label& answer_ = bind("Label_Answer");
};

}  // namespace

void registerConsole(WindowRegistry& windows) { windows.add<DebugCommandWindow>(debug_ui); }
