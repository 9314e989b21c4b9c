// The player's way on the current map, as footprints on a picture of the world. On the interactive thread.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"
#include "Vq/Const/ConstMission.h"

class CGmMapTrail {
public:
    CGmMapTrail();

    // Builds the footprints anew once the player has come to another part of the map.
    void Update(const WorldMapRect& map, Coord2f player);
    const HGrModel& GetModel() const { return m_model; }

private:
    HGrDynaset m_prints;
    HGrModel m_model;
    Coord2i m_cell = {-1, -1};
};
