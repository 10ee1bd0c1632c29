#pragma once

#include <memory>

class Ui;
class Widget;
struct Element;

// Turns an arranged element of a layout, with all below it, into widgets.
std::shared_ptr<Widget> makeWidget(Ui& ui, const Element& element);
