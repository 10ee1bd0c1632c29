#pragma once

#include <functional>
#include <vector>

#include "engine/widget/scroll_view.h"

class Label;

// A whole number from 1 to a maximum, chosen by swiping the row under the middle of its frame. It always comes to rest
// on one.
class JQNumberList : public ScrollView {
public:
    JQNumberList(Ui& ui, int maximum, Size size);

    std::function<void()> callBack;  // the player has chosen another number
    void setSelectNum(int number);   // from code: tells nobody
    int getChooseNum() const { return maxNum_ > 0 ? chooseNum_ : 0; }

protected:
    void moved() override;
    float restFrom(float place, float speed) const override;
    float restSeconds(float distance) const override;
    float notch() const override;
    bool showsKnob() const override { return false; }

private:
    void addCell(int index, int number);

    int maxNum_, chooseNum_ = 1;
    bool silent_ = false;
    std::vector<Label*> cells_;
};
