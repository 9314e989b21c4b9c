#include "Engine/Map/Zones/Zones.h"

#include "Engine/Map/Zones/ZnClusters.h"
#include "Engine/Map/Zones/ZnProps.h"

namespace {

constexpr int32_t JUMP_CELLS = 32;

uint32_t s_detail = 1;

}  // namespace

struct ZnState {
    ZnState(ZnData loaded, uint32_t mapFlags)
        : data(std::move(loaded)), clusters(data, mapFlags, s_detail), props(data, s_detail) {}

    const ZnData data;
    CZnClusters clusters;
    CZnProps props;

    const CTerrain* terrain = nullptr;
    std::optional<CZnPopulator> populator;
    std::optional<Coord2i> cameraCell;
    float swayRadians = 0;
    std::optional<uint32_t> frameStamp;
};

void ZnDestroy(ZnState* zones) { delete zones; }

ZonesPtr ZnCreate(ZnData data, uint32_t mapFlags) { return ZonesPtr(new ZnState(std::move(data), mapFlags)); }

Result<ZonesPtr> ZnLoad(const RectF& mapRect, uint32_t mapFlags, std::span<const std::byte> bloated,
                        std::span<const FilePath> files) {
    return ZnCreate(TRY(ZnDataImport(mapRect, bloated, files)), mapFlags);
}

void ZnSetTerrain(ZnState& zones, const CTerrain& terrain) {
    ASSERT(!zones.terrain);
    zones.terrain = &terrain;
    zones.populator.emplace(zones.data, TrnGetGround(terrain));
}

void ZnSetDetailScale(uint32_t scale) { s_detail = std::max(scale, 1u); }
void ZnSetEnabled(ZnState& zones, bool enable) { zones.props.SetFadeEnabled(enable); }

void ZnUpdate(ZnState& zones, const Coord3f& camera, const Coord3f& focus, const CMapVisBits& visible) {
    ASSERT(zones.terrain);
    if (zones.data.zones.IsEmpty()) return;
    const Coord2i cell = {MathFloorToInt(camera.x / XY_DIST), MathFloorToInt(camera.y / XY_DIST)};
    const std::optional<Coord2i> before = std::exchange(zones.cameraCell, cell);
    const bool isJump =
        !before || std::max(std::abs(cell.x - before->x), std::abs(cell.y - before->y)) > JUMP_CELLS;
    const ZnFrame frame = {*zones.terrain, *zones.populator, camera, focus, cell, isJump};
    zones.props.Update(frame, visible);
    zones.clusters.Update(frame, visible);
}

void ZnGetRenderModels(ZnState& zones, EMapVisType view, float seconds, float swayRate, uint32_t frameStamp,
                       TArray<HGrModel>& models) {
    zones.props.Render(view, seconds, frameStamp, models);
    zones.clusters.Render(view, models);
    if (std::exchange(zones.frameStamp, frameStamp) == frameStamp) return;
    if (const float step = seconds * swayRate; std::isfinite(step))
        zones.swayRadians = std::fmod(zones.swayRadians + step, 2 * MATH_PI);
    CZnTufts::SetSwayPhase(zones.swayRadians);
}

void ZnVisitProps(ZnState& zones, const std::function<void(const ZnProp& prop, uint8_t alpha)>& visit) {
    zones.props.Visit(visit);
}
size_t ZnCountTufts(ZnState& zones) { return zones.clusters.CountTufts(); }
