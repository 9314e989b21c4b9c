// The pages of a merchant's window, for its table.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"

extern const TFrameProc<VnServiceParam> VnBuyProc, VnSellProc;            // at the prices of the items
extern const TFrameProc<VnServiceParam> VnTradeBuyProc, VnTradeSellProc;  // at prices that the server sets
extern const TFrameProc<VnServiceParam> VnCollectProc, VnCraftProc, VnCustomizeProc, VnLearnSkillProc;
extern const TFrameProc<VnServiceParam> VnUnlockHeroProc, VnUnlockItemProc, VnUnlockSkillProc;
extern const TFrameProc<VnServiceParam> VnGuildFactionProc;  // looks like a conversation
extern const TFrameProc<VnServiceParam> VnAcctNameSetProc, VnGuildAddServiceProc, VnGuildRegisterProc,
    VnGuildTabardProc;
