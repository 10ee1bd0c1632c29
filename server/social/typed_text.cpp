#include "server/social/typed_text.h"

#include "config/tables.h"
#include "core/text.h"

namespace server {

std::string tidied(std::string_view typed, int mostCharacters) {
    std::string line;
    for (const std::string_view character : characters(trimmed(typed))) {
        if (mostCharacters-- <= 0) break;
        const bool isControl = static_cast<unsigned char>(character.front()) < ' ';
        line += isControl ? " " : character;
    }
    return g_WordFilter.checkWord(line).text;
}

}  // namespace server
