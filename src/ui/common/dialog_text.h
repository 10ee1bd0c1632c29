#pragma once

#include <string>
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

private:
    std::variant<int, std::string> value_;
};
