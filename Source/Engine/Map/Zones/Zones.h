// The ground cover as it is drawn: grass, flowers, stones, bushes and trees. A map holds none of them, only
// the zones in which they grow (Data/ZnData.h); the ground round the camera is filled from those as it comes
// near. On the interactive thread.
//
//     const ZonesPtr zones = TRY(ZnLoad(params.rect, params.flags, bloated, files));
//     ZnSetTerrain(*zones, *terrain);
//     ZnUpdate(*zones, eye, target, visible);              // each frame, after the terrain
//     ZnGetRenderModels(*zones, MAP_VIS_NORMAL, seconds, swayRate, frameCount, models);
#pragma once

#include "Engine/Map/Terrain/Terrain.h"
#include "Engine/Map/Zones/Data/ZnPopulator.h"

struct ZnState;
void ZnDestroy(ZnState* zones);
struct ZnDestroyer {
    void operator()(ZnState* zones) const { ZnDestroy(zones); }
};
using ZonesPtr = std::unique_ptr<ZnState, ZnDestroyer>;

// Creating waits for the models' files, so that no frame has to. The flags are the map's.
ZonesPtr ZnCreate(ZnData data, uint32_t mapFlags);
Result<ZonesPtr> ZnLoad(const RectF& mapRect, uint32_t mapFlags, std::span<const std::byte> bloated,
                        std::span<const FilePath> files);
// Once, before the first update. It stays the caller's.
void ZnSetTerrain(ZnState& zones, const CTerrain& terrain);
// The ground cover of later maps is drawn so many times as far.
void ZnSetDetailScale(uint32_t scale);
// Whether large props fade while they hide what the camera looks at.
void ZnSetEnabled(ZnState& zones, bool enable);

// The first update and a jump fill the surroundings at once. The camera is a place (MapIsPlace).
void ZnUpdate(ZnState& zones, const Coord3f& camera, const Coord3f& focus, const CMapVisBits& visible);
// Appends what this view sees. All moves on once for a frame's stamp, whichever views draw it. The tufts sway
// by so many radians a second.
void ZnGetRenderModels(ZnState& zones, EMapVisType view, float seconds, float swayRate, uint32_t frameStamp,
                       TArray<HGrModel>& models);

// For looking into it: what stands round the camera, with the alpha that it was last drawn with.
void ZnVisitProps(ZnState& zones, const std::function<void(const ZnProp& prop, uint8_t alpha)>& visit);
size_t ZnCountTufts(ZnState& zones);
