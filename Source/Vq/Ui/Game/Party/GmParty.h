// The party beside its windows: when these open, and whom the player has met. Each joins the game view by a
// row of its own (GmFeature.h).
#pragma once

#include <memory>

class IGmView;

std::shared_ptr<void> GmPartyJoin(IGmView& view);
// The way into missions and battles.
void GmPartyMissionsJoin(IGmView& view);
// The windows that command heroes and pets.
void GmCommandersJoin(IGmView& view);
