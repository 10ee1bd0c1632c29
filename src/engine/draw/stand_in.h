#pragma once

#include <string_view>

#include "engine/draw/texture.h"

// What is shown in place of missing art: a plain shape of the right size with its name, so that one can still play.
Surface standInPicture(Size size, std::string_view name);
