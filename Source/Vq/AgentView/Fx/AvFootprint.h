// Footprints on the terrain. They last until newer ones nearby take their room, or until the map ends.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Map/Base/AgentPoint.h"
#include "Vq/AgentView/Fx/AvTrail.h"

// With the map there.
void AvFootprintInit();
void AvFootprintShutdown();

struct AvFootprint {
    AgentPoint walker;  // tells the plane, the surface and its slope
    Coord3f foot;
    Coord2f facing;
    float scale = 1;
    bool isSecondFoot = false, isSmall = false;
};
// Props, stone and water take none.
void AvFootprintAdd(const AvFootprint& print);
// Appends those around the camera.
void AvFootprintRender(const Coord3f& eye, TArray<HGrModel>& models);

void AvFootprintRecordTrail(Coord2f point);
// Null between maps.
const CAvTrail* AvFootprintGetTrail();
