#pragma once

#include <string>
#include <string_view>

#include "ui/common/window.h"

class TextField;

// A small window in which the player writes one text and sends it: a request for troops, a mail to the clan. Each use
// is a window of its own on this base, with a key that `Lies::Above`; so each keeps the text that was typed last.
class TextPopup : public Window {
protected:
    TextPopup(const WindowSetup& setup, std::string_view title, std::string_view placeholder);

    // What was typed, or the placeholder when nothing was. False: it is refused, and the window stays for editing.
    virtual bool send(const std::string& text) = 0;
    void closed() override;

    TextField& field;

private:
    void confirm();
};
