#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/draw/pictures.h"
#include "engine/text/text.h"
#include "engine/widget/panel.h"

// A button's box may have a pressed and a selected form. Title and picture stand in the middle; a layout may give it
// any other content.
class Button : public Panel {
public:
    explicit Button(Ui& ui);

    void setTitle(std::string_view title);
    const std::string& title() const { return title_; }
    void setTitleStyle(const TextStyle& style);
    void setPicture(std::string_view iconOrFile);  // an icon or a file, as large as the edge allows
    void setEdge(float edge) { edge_ = edge; }     // free space around title and picture
    void setBoxes(std::string_view usual, std::string_view selected = {});
    void setSelected(bool selected);  // the tab that is open, the card that is chosen
    bool selected() const { return selected_; }

    bool silent = false;  // makes no click

    void setSize(Size size) override;
    void draw(Renderer& renderer) override;
    std::shared_ptr<Widget> clone() const override;

protected:
    bool takesTouches() const override { return true; }
    void pressedLook(bool pressed) override;
    void tapped() override;
    void copyButton(Button& copy) const;
    virtual bool showsPicture() const { return true; }

private:
    void showBox();
    void shapeTitle();

    std::string usualBox_, selectedBox_, title_;
    TextStyle style_;
    TextShape shape_;
    Picture picture_;
    float edge_ = 0;
    bool selected_ = false, pressed_ = false;
    Vec2 restScale_{1, 1};
};

// A tap changes the state first and then calls `onChange`; code that sets the state calls nothing. The button's picture
// is seen only while it is checked.
class CheckBox : public Button {
public:
    explicit CheckBox(Ui& ui) : Button(ui) {}

    std::function<void(bool checked)> onChange;
    bool checked() const { return selected(); }
    void setChecked(bool checked) { setSelected(checked); }

    std::shared_ptr<Widget> clone() const override;

protected:
    void tapped() override;
    bool showsPicture() const override { return checked(); }
};
