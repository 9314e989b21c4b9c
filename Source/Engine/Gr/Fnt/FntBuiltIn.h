// The glyphs of the built-in font, so that there is text before any file can be read: those of ASCII.
#pragma once

#include <span>

#include "Base/Rtl/Coord.h"

constexpr Coord2u FNT_BUILT_IN_CELL = {18, 21};
constexpr char16_t FNT_BUILT_IN_FIRST = u'!';

// In the form of a glyph file. Made on the first call.
std::span<const std::byte> FntBuiltInGetRecords();
