// Finds the lines between the territories of two factions. Each place spreads an influence, which dies away
// with the distance, and a line runs where both factions' are the same.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

struct GmMapHolding {
    Coord2f point;
    bool isSecond;  // of the two factions

    bool operator==(const GmMapHolding&) const = default;
};

struct GmMapFrontierPoint {
    Coord2f point;
    Coord2f toFirst;  // points where the first faction's influence grows against the second's
    // The influences here. They differ by as much as the line is off.
    float first, second;
};
// From one end to the other. A line around an island ends with its first point.
using GmMapFrontierLine = TArray<GmMapFrontierPoint>;

TArray<GmMapFrontierLine> GmMapTraceFrontiers(std::span<const GmMapHolding> holdings);
