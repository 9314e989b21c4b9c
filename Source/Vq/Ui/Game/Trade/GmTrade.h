// Trades with other players: the requests from and to them, the HUD's button, and the window. GmTradeJoin
// joins all but the window to the game view (GmFeature.h). If the window is missing, requests are refused.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Msg/UiMsgTrade.h"

extern const TFrameProc<UiTradeStart> GmTradeProc;

class IGmView;

void GmTradeJoin(IGmView& view);
