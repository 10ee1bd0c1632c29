/*
 * Fills a dialog's label and picks a picture to match, both from one value that holds either a
 * number or the words themselves.
 */
#include "ui/common/dialog_text.h"

#include "common/constants_texts.h"
#include "common/text_ids.h"
#include "engine/widget/label.h"

void DialogText::writeTo(Label& label) const {
    const int* id = std::get_if<int>(&value_);
    label.setVisible(!id || *id != None);
    // The table is asked first. A number without words there is shown as digits, except 0, which
    // keeps the label's text, and -1, which leaves it hidden.
    if (!id)
        label.setText(std::get<std::string>(value_));
    else if (const char* words = jq_popup_text(*id))
        label.setText(words);
    else if (*id != AsLaidOut && *id != None)
        label.setNumber(*id);
}

std::string_view DialogText::picture() const {
    const int* id = std::get_if<int>(&value_);
    // Plain words carry no number, so they count as None and get no picture.
    switch (id ? *id : None) {
        using namespace popupText;
        case noBuilder:
        case finishShortestJob: return "worker";
        case noGems:
        case costsGems: return "gem";
        case noGold: return "iron";
        case noWater: return "gold";
        case noOil: return "mithril";
        case storagesFull:
        case takeDespiteOverflow: return "chest";
        case noArmy: return "army";
        case attackEndsShield: return "shield";
        case leaveClan:
        case joinClan: return "guild";
        case removeFriend:
        case tooManyFriends: return "friends";
        case noVassalPlace:
        case townHallLimitsVassals: return "chains";
        default: return "";
    }
}
