#pragma once

#include <string_view>

#include "engine/layout/bind.h"

// For a list whose rows have layouts of their own, perhaps different ones. The list's `each` is an empty holder, and
// the fill function says what it holds; the holder takes that size. Nothing is loaded if it holds that layout already.
//     list.show(mails, &p_mail::id, [&](const p_mail& mail, Widget& row) {
//         const Bind parts = holdLayout(ui(), row, mail.type == SYSTEM_MAIL ? systemLayout : playerLayout);
Bind holdLayout(Ui& ui, Widget& holder, std::string_view layout);
