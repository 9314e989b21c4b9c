// The props of a map as they are drawn: houses, trees, bridges. Each gets its model when it is first seen,
// and keeps it. Props are named by their index, which must be one. On the interactive thread.
//
//     const PropsPtr props = PrCreate(params.rect, TRY(PrDataImport(chunk, files)), getCubeMap);
//     PrUpdate(*props, eye, target, viewDistance, visible);                   // each frame
//     PrRender(*props, MAP_VIS_NORMAL, seconds, frameCount, models);
#pragma once

#include <memory>

#include "Engine/Map/Base/MapVisBits.h"
#include "Engine/Map/Props/Data/PrData.h"
#include "Engine/Map/Props/PrPainter.h"
#include "Engine/Model/Model.h"

struct PrLayer;
struct PrDestroyer {
    void operator()(PrLayer* props) const;
};
using PropsPtr = std::unique_ptr<PrLayer, PrDestroyer>;

// Asked when a prop that mirrors is first seen.
using PrCubeMapSource = std::function<HGrTexture(const Coord3f& point)>;
// Waits for the models' files, so that no frame has to.
PropsPtr PrCreate(const RectF& mapRect, const PrData& data, PrCubeMapSource getCubeMap);
// The props of later maps are drawn so many times as far, up to 12 chunks.
void PrSetDetail(uint32_t multiplier);

// Each frame

void PrUpdate(PrLayer& props, const Coord3f& camera, const Coord3f& target, float viewDistance,
              const CMapVisBits& visible);
// Appends the props that this view sees. Each moves on once for a frame's stamp, whichever views draw it. In
// the normal view those that hide the camera's target fade, and those that bend the picture go into both
// lists.
void PrRender(PrLayer& props, EMapVisType view, float seconds, uint32_t frameStamp, TArray<HGrModel>& models,
              TArray<HGrModel>* extraModels = nullptr);
void PrSetFadeEnabled(PrLayer& props, bool enable);
void PrCycleVisMode(PrLayer& props);

// Changes. Those to a prop that has no model yet wait for it.

void PrPropPlaySequence(PrLayer& props, uint32_t propIndex, uint32_t sequence, uint32_t flags);
void PrPropSetColor(PrLayer& props, uint32_t propIndex, const GrColorAdjust& color);
// A token keeps the painter that it first came with; 0 is none.
void PrPropSetCallback(PrLayer& props, uint32_t propIndex, uint32_t token, PrPainter painter);
void PrPropRestoreTexture(PrLayer& props, uint32_t propIndex, uint32_t blitSlot);

// Questions. Directions are unit vectors; a hit must be nearer than `distance`, which becomes its own.

size_t PrGetCount(const PrLayer& props);
std::optional<uint32_t> PrFindProp(const PrLayer& props, uint32_t propId);
const HModel& PrPropGetModel(const PrLayer& props, uint32_t propIndex);  // null until it has been seen
const FilePath& PrPropGetModelName(const PrLayer& props, uint32_t propIndex);
float PrPropGetOpacity(const PrLayer& props, uint32_t propIndex);

// The altitude of one of the prop's floors, which count from 0.
std::optional<float> PrQueryAltitude(const PrLayer& props, uint32_t propIndex, uint32_t floor,
                                     const Coord3f& point, float radius);
// Whether the segment meets the prop's bounding cylinder.
bool PrQueryPropBounds(const PrLayer& props, uint32_t propIndex, const Coord3f& origin,
                       const Coord3f& direction, float distance);
// Tests what the normal view last drew of the prop.
bool PrQueryPropGeometry(const PrLayer& props, uint32_t propIndex, const Coord3f& origin,
                         const Coord3f& direction, float& distance);
struct PrFloor {
    uint32_t propIndex, floor;
};
// Tests the floors of the props in view.
std::optional<PrFloor> PrQueryIntersect(const PrLayer& props, const Coord3f& origin, const Coord3f& direction,
                                        float& distance);
