// The world map, which covers the game, and what the maps tell each other: a feature of the game view
// (GmFeature.h).
#pragma once

#include <memory>

class IGmView;

std::shared_ptr<void> GmMapsJoin(IGmView& view);
