// The way that the player has gone on his map, as prints on a picture of the world. On the interactive
// thread.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"
#include "Vq/Const/ConstMission.h"

class CGmMapTrail {
public:
    CGmMapTrail();

    // Looks at the way anew when he has come to another part of it.
    void Update(const WorldMapRect& map, Coord2f player);
    const HGrModel& GetModel() const { return m_model; }

private:
    HGrDynaset m_prints;
    HGrModel m_model;
    Coord2i m_cell = {-1, -1};
};
