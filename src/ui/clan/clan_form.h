#pragma once

#include <functional>
#include <string>
#include <string_view>

class Bind;
class Label;

// What the form of a clan and the advanced search have in common.

// A number between two arrows (part "stepper"). An arrow that is held keeps stepping.
class Stepper {
public:
    struct Names {
        std::string_view less, more, value;
    };
    struct Range {
        int least = 0, most = 0;
        int step = 1;
        bool wraps = true;  // otherwise it stops at its ends
    };
    using Words = std::string_view (*)(int);  // for a value; none: its digits

    Stepper(const Bind& bind, Names names, Range range, Words words = nullptr);
    Stepper(const Stepper&) = delete;

    int value() const { return value_; }
    void set(int value);

    Range range;
    std::function<void()> onChange;  // by the player

private:
    void step(int direction);

    Label& label_;
    Words words_;
    int value_ = 0;
};

Stepper::Range trophiesRange();
Stepper::Range frequencyRange();

// The location itself when the table has it, else the first one.
int knownLocation(int location);
int knownFlag(int flag);
