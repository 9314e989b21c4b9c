// The party beside its windows: when these open, and whom the player has met. Each function joins one feature
// to the game view (GmFeature.h).
#pragma once

#include <memory>

class IGmView;

std::shared_ptr<void> GmPartyJoin(IGmView& view);
// The choice of missions and battles.
void GmPartyMissionsJoin(IGmView& view);
// The windows that command heroes and pets.
void GmCommandersJoin(IGmView& view);
