#pragma once

class Label;

// A figure that counts up or down to its new value, for about a second.
class RunningNumber {
public:
    explicit RunningNumber(Label& label) : label_(label) {}
    void runTo(int target);
    void set(int value);  // at once

private:
    void step();

    Label& label_;
    int from_ = 0, target_ = 0, shown_ = 0;
    double time_ = 0;
};
