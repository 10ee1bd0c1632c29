#include "ui/common/dialog_text.h"

#include "common/constants_texts.h"
#include "engine/widget/label.h"

void DialogText::writeTo(Label& label) const {
    const int* id = std::get_if<int>(&value_);
    label.setVisible(!id || *id != None);
    if (!id)
        label.setText(std::get<std::string>(value_));
    else if (const char* words = jq_popup_text(*id))
        label.setText(words);
    else if (*id != AsLaidOut && *id != None)
        label.setNumber(*id);
}
