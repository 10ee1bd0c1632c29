#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <variant>

class Label;

// A title or a text of a dialog: a number of jq_popup_text, or the words themselves.
class DialogText {
public:
    enum Special { AsLaidOut = 0, None = -1 };

    DialogText(int id) : value_(id) {}
    DialogText(std::string words) : value_(std::move(words)) {}
    DialogText(const char* words) : value_(words) {}

    void writeTo(Label& label) const;
    std::string_view picture() const;  // of what the text speaks of, as far as the game's own texts say it

private:
    std::variant<int, std::string> value_;
};
