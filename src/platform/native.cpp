#include "platform/native.h"

#include <SDL.h>

#include "core/log.h"

void Native::showMsgBox(std::string_view title, std::string_view text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, std::string(title).c_str(), std::string(text).c_str(),
                             nullptr);
}

void Native::showMsg(std::string_view text) { devLog("{}", text); }

std::optional<std::string> Native::getAppMetaData(std::string_view name) {
    if (name.empty()) return {};
    auto value = metaData(name);
    routineLog("MelkLog: [Native.getAppMetaData] name={}{}", name,
               value ? "" : ", value=nil");  // the value stays out of the log: it may be a secret key
    return value;
}
