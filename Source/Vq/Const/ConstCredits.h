// The credits of the game's chapters, in the order in which they are shown.
#pragma once

#include <span>

#include "Engine/Text/CodedString.h"

// Any text may be TEXT_ID_NONE. Names are separated by semicolons.
struct CreditsData {
    uint32_t chapter;
    TextId heading;  // above this category and the following ones
    TextId category;
    TextId names;        // in one column
    TextId columnNames;  // alternating between two columns
};
// Empty for most chapters.
std::span<const CreditsData> ConstCreditsGet(uint32_t chapter);
