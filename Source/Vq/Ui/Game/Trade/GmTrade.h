// Trades with other players: who is asked and who asks, the HUD's button for it, and the window. The first
// part joins the game view by a row (GmFeature.h). Without the window, who asks is refused.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Msg/UiMsgTrade.h"

extern const TFrameProc<UiTradeStart> GmTradeProc;

class IGmView;

void GmTradeJoin(IGmView& view);
