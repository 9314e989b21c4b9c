// The world map, which covers the game, and what the other maps say to each other. It joins the game view by
// a row (GmFeature.h).
#pragma once

#include <memory>

class IGmView;

std::shared_ptr<void> GmMapsJoin(IGmView& view);
