// The windows of what the player owns. The functions below join to the game view (GmFeature.h) what happens
// to items outside these windows: moving between bags, dropping on the ground, salvaging and upgrading.
#pragma once

#include <memory>

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

struct GmSalvage;
struct GmUpgrade;
struct UiOpenStorage;

// The parameter says whether the inventory opens with all bags, and so shows none by itself.
extern const TFrameProc<bool> InvProc;
extern const TFrameProc<> InvEquipSetProc;
inline constexpr GmDialog<> DLG_INV_EQUIP_SET({
    .name = u"InvEquipSet",
    .title = TEXT_DLG_INV_EQUIP_SET,
    .windowFlags = GM_DIALOG_FIXED,
    .place = {272, 52, 0, 0, FRAME_FORM_RIGHT | FRAME_FORM_TOP},
});
extern const TFrameProc<UiOpenStorage> InvAccountProc;
extern const TFrameProc<bool> InvAggregateProc;  // all bags
extern const TFrameProc<> InvAuxProc;            // items that wait to be taken
extern const TFrameProc<GmSalvage> InvSalvageProc;
inline constexpr GmDialog<GmSalvage> DLG_SALVAGE({
    .name = u"Salvage",
    .title = TEXT_DLG_SALVAGE,
    .windowFlags = GM_DIALOG_FIXED,
    .styles = FRAME_STYLE_POPUP | FRAME_STYLE_MODAL | FRAME_STYLE_LEAVES_KEYS,
    .pref = PREF_WINDOW_SALVAGE,
});
extern const TFrameProc<GmUpgrade> InvUpgradeProc;
inline constexpr GmDialog<GmUpgrade> DLG_INV_UPGRADE({
    .name = u"InvUpgrade",
    .title = TEXT_DLG_INV_UPGRADE,
    .windowFlags = GM_DIALOG_FIXED,
    .styles = FRAME_STYLE_POPUP | FRAME_STYLE_MODAL,
    .pref = PREF_WINDOW_INV_UPGRADE,
});

class IGmView;

void GmBagsJoin(IGmView& view);
// Drops gold, items and bags on the ground. Asks first around a trade.
std::shared_ptr<void> GmDropJoin(IGmView& view);
// Salvages and upgrades items. If a window for the server's question is missing, the server gets a refusal.
std::shared_ptr<void> GmKitsJoin(IGmView& view);
