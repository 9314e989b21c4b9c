// Finds the lines between the territories of two factions. Each place spreads an influence that decreases
// with the distance, and a line runs where both factions' influences are equal.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

struct GmMapHolding {
    Coord2f point;
    bool isSecond;  // which of the two factions holds the place

    bool operator==(const GmMapHolding&) const = default;
};

struct GmMapFrontierPoint {
    Coord2f point;
    Coord2f toFirst;  // points where the first faction's influence grows against the second's
    // The factions' influences at the point. Their difference is the line's error.
    float first, second;
};
// The points in their order. A line around an island ends with its first point.
using GmMapFrontierLine = TArray<GmMapFrontierPoint>;

TArray<GmMapFrontierLine> GmMapTraceFrontiers(std::span<const GmMapHolding> holdings);
