// The credits of the game's chapters, in the order in which they roll.
#pragma once

#include <span>

#include "Engine/Text/CodedString.h"

// Each text may be TEXT_ID_NONE. Names stand with a semicolon between them.
struct CreditsData {
    uint32_t chapter;
    TextId heading;  // above this category and those that follow
    TextId category;
    TextId names;        // below each other
    TextId columnNames;  // by turns on the left and on the right
};
// Those of the chapter; most have none.
std::span<const CreditsData> ConstCreditsGet(uint32_t chapter);
