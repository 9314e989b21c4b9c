// The rows of the lists from which equipment for matches is made: a picture, a name, and what it does.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/PvpItem/PvpItemOffer.h"

struct PvpItemPiece {
    AgentId agent;
    EPvpItemPage page;
    uint32_t row;  // 0 for what he wears there
};
extern const TFrameProc<PvpItemPiece> PvpItemPieceProc;

extern const TFrameProc<uint32_t> PvpItemUpgradeProc;  // 0 for none
