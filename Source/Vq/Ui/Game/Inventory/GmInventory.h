// The windows of what the player owns. Beside them, what happens to items outside their windows: they come
// and go in the bags, are thrown on the ground, taken apart and improved; each of these joins the game view
// by a row of its own (GmFeature.h).
#pragma once

#include <memory>

#include "Engine/Frame/FrameRecipe.h"

struct GmSalvage;
struct GmUpgrade;
struct UiOpenStorage;

extern const TFrameProc<bool> InvProc;  // whether it goes with all bags, and so shows none by itself
extern const TFrameProc<> InvEquipSetProc;
extern const TFrameProc<UiOpenStorage> InvAccountProc;
extern const TFrameProc<bool> InvAggregateProc;  // all bags
extern const TFrameProc<> InvAuxProc;            // what waits to be taken
extern const TFrameProc<GmSalvage> InvSalvageProc;
extern const TFrameProc<GmUpgrade> InvUpgradeProc;

class IGmView;

void GmBagsJoin(IGmView& view);
// Asks first when others might take what wasn't meant for them.
std::shared_ptr<void> GmDropJoin(IGmView& view);
// Where the server waits for an answer and the window for it is missing, it gets a refusal.
std::shared_ptr<void> GmKitsJoin(IGmView& view);
