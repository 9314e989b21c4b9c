// Trades with other players: who is asked and who asks, and the HUD's button for it. It joins the game view
// by a row (GmFeature.h).
#pragma once

class IGmView;

void GmTradeJoin(IGmView& view);
