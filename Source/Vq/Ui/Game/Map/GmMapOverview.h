// The land seen from afar: all satellite pictures of the world, with the explored ground as their alpha. On
// the interactive thread.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"
#include "Vq/Ui/Game/Map/GmMapExplored.h"

class CGmMapOverview {
public:
    CGmMapOverview(uint32_t world, const CGmMapExplored& explored);

    void UpdateGround(const TRect<uint32_t>& changedCells);
    const HGrModel& GetModel() const { return m_model; }

private:
    const CGmMapExplored& m_explored;
    const Coord2u m_tiles;
    const uint32_t m_tileCells;
    TArray<HGrTexture> m_textures;
    HGrModel m_model;
};
