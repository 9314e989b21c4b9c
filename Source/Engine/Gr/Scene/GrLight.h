// Lights. Each belongs to a zone and reaches the models of that zone; those of the global zone reach all
// others too, except in exclusive zones. Colours are ARGB 8888 without their alpha, times the intensity over
// 255. On the interactive thread.
#pragma once

#include "Base/Rtl/Handle.h"
#include "Engine/Gr/Ddi/DdiDraw.h"

class CGrLight;
using HGrLight = THandle<CGrLight>;
class CGrLightZone;
using HGrLightZone = THandle<CGrLightZone>;

// A new light shines, without an end to its range. Without a zone it joins the global one.
HGrLight GrLightCreate(EGrLightType type, uint32_t color, float intensity, const HGrLightZone& zone = {});
void GrLightEnable(const HGrLight& light);
void GrLightDisable(const HGrLight& light);
void GrLightSetColor(const HGrLight& light, uint32_t color, float intensity);
// Added to everything that the light reaches, whichever way it faces. Black at first.
void GrLightSetAmbientColor(const HGrLight& light, uint32_t color, float intensity);
// For omni lights. With `useWorld` the position goes through the current world transform.
void GrLightSetRange(const HGrLight& light, float nearDistance, float farDistance);
void GrLightSetPosition(const HGrLight& light, const Coord3f& position, bool useWorld = false);
// For directional lights.
void GrLightSetDirection(const HGrLight& light, const Coord3f& direction, bool useWorld = false);

HGrLightZone GrLightZoneCreate(bool exclusive = false);
// Divides the map under the zone into square chunks of so many tiles, so that its lights are found faster.
// Without a zone, the global one.
void GrLightZoneSetExtent(const HGrLightZone& zone, const RectF& rect, uint32_t chunkTiles);
// The zone of models that name none; null: the global one.
void GrLightZoneSetDefault(const HGrLightZone& zone);
HGrLightZone GrLightZoneGetDefault();
