/*
 * Hands what the player typed to the subclass's send() when the send button is tapped, and closes
 * the window only if that returns true.
 */
#include "ui/common/pieces/text_popup.h"

#include "core/text.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/text_field.h"

TextPopup::TextPopup(const WindowSetup& setup, std::string_view title, std::string_view placeholder)
    : Window(setup, "res/ui/newui/mail_send.json"), field(bind("TextField_Edit")) {
    closeWith({"Panel_SendGuildMail", "Button_Cancel"});
    bind.label("Label_Title").setText(title);
    field.setPlaceholder(placeholder);
    bind.button("Button_Send").onTap = [this] { confirm(); };
}

void TextPopup::confirm() {
    const std::string typed = field.text();
    // Blank input counts as nothing typed, but any other text is sent as it was typed, untrimmed.
    if (send(trimmed(typed).empty() ? field.placeholder() : typed)) leave();
}

void TextPopup::closed() { field.stopWriting(); }
