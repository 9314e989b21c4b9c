// The rows of the lists from which equipment for matches is made: a picture, a name and the effect.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/PvpItem/PvpItemOffer.h"

struct PvpItemPiece {
    AgentId agent;
    EPvpItemPage page;
    uint32_t row;  // 0 for the worn piece
};
extern const TFrameProc<PvpItemPiece> PvpItemPieceProc;

extern const TFrameProc<uint32_t> PvpItemUpgradeProc;  // the parameter is 0 for no upgrade
