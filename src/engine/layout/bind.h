#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/log.h"
#include "engine/layout/ui.h"
#include "engine/widget/widget.h"

class Button;
class ImageView;
class Label;

// Finds the widgets of a layout once, for a struct of references:
//     struct Widgets { Button& close; Label& title; Button* help; };
//     const Bind bind(ui, *root, "res/ui/newui/x.json");
//     Widgets widgets{bind("btn_close"), bind("Label_Title"), bind("btn_help")};
// A missing one is reported and stands in the window unseen; a pointer may be null.
class Bind {
public:
    Bind(Ui& ui, Widget& root, std::string_view layout) : ui_(ui), root_(root), layout_(layout) {}

    class Wanted {
    public:
        Wanted(const Bind& bind, std::string_view name) : bind_(bind), name_(name) {}
        template <class T>
        operator T&() const {
            return bind_.get<T>(name_);
        }
        template <class T>
        operator T*() const {
            return dynamic_cast<T*>(bind_.root_.find(name_));
        }

    private:
        const Bind& bind_;
        std::string_view name_;
    };
    Wanted operator()(std::string_view name) const { return {*this, name}; }

    // For a widget that is used where it is found: bind.label("Label_Name").setText(name);
    Widget& widget(std::string_view name) const;
    Button& button(std::string_view name) const;
    Label& label(std::string_view name) const;
    ImageView& image(std::string_view name) const;

    // Looks below this widget only, as the same name may occur in several places.
    Bind below(std::string_view name) const { return {ui_, get<Widget>(name), layout_}; }

private:
    template <class T>
    T& get(std::string_view name) const {
        Node* found = root_.find(name);
        if (auto* widget = dynamic_cast<T*>(found)) return *widget;
        devLog("Layout {}: {} {}", layout_, name, found ? "is of another type" : "is missing");
        std::shared_ptr<T> standIn;
        if constexpr (std::is_constructible_v<T, Ui&>)
            standIn = std::make_shared<T>(ui_);
        else
            standIn = std::make_shared<T>();
        standIn->setVisible(false);
        return root_.add(std::move(standIn));
    }

    Ui& ui_;
    Widget& root_;
    std::string layout_;
};

// The name of a repeated widget: numbered("btn_train_", 3).
std::string numbered(std::string_view name, int number, std::string_view rest = "");
