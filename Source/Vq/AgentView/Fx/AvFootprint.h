// Footprints on the terrain. A print stays until newer ones nearby replace it, or until the map ends.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Map/Base/AgentPoint.h"
#include "Vq/AgentView/Fx/AvTrail.h"

// The map must exist.
void AvFootprintInit();
void AvFootprintShutdown();

struct AvFootprint {
    AgentPoint walker;  // gives the plane, the surface and its slope
    Coord3f foot;
    Coord2f facing;
    float scale = 1;
    bool isSecondFoot = false, isSmall = false;
};
// Does nothing on props, stone and water.
void AvFootprintAdd(const AvFootprint& print);
// Appends the prints around the camera.
void AvFootprintRender(const Coord3f& eye, TArray<HGrModel>& models);

void AvFootprintRecordTrail(Coord2f point);
// Null between maps.
const CAvTrail* AvFootprintGetTrail();
