#include "Vq/Ui/Game/Compass/CompassGround.h"

#include <bit>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Map/Base/MapParams.h"
#include "Vq/Const/ConstWorldMap.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Compass/Assets.h"

namespace {

constexpr uint32_t SEGMENTS = 48;
constexpr uint32_t FVF = GR_FVF_POSITION | GR_FVF_TEXCOORDS(1);
struct ChartVertex {
    Coord3f position;
    Coord2f uv;
};
// A convex polygon. Each line that clips it may add a corner.
class Polygon {
public:
    void Add(Coord2f point) {
        if (m_count < m_points.size()) m_points[m_count++] = point;
    }
    size_t Count() const { return m_count; }
    Coord2f operator[](size_t index) const { return m_points[index]; }
    const Coord2f* begin() const { return m_points.data(); }
    const Coord2f* end() const { return begin() + m_count; }

private:
    std::array<Coord2f, SEGMENTS + 8> m_points;
    size_t m_count = 0;
};

// Keeps the part on the inner side of a line along an axis.
void Clip(Polygon& polygon, float Coord2f::*axis, float edge, bool keepsAbove) {
    Polygon kept;
    const auto getDepth = [&](Coord2f point) { return keepsAbove ? point.*axis - edge : edge - point.*axis; };
    for (size_t i = 0; i < polygon.Count(); ++i) {
        const Coord2f from = polygon[i], to = polygon[(i + 1) % polygon.Count()];
        const float depthFrom = getDepth(from), depthTo = getDepth(to);
        if (depthFrom >= 0) kept.Add(from);
        if ((depthFrom < 0) != (depthTo < 0))
            kept.Add(from + (to - from) * (depthFrom / (depthFrom - depthTo)));
    }
    polygon = kept;
}

HGrMaterial MakeMaterial(const HGrTexture& texture, uint32_t flags = GR_TEXFLAG_CLAMP) {
    return GrMaterialCreate({{texture, GR_TEXOP_BLEND, GR_TEXFLAG_FADED | flags}},
                            GR_MATERIAL_INTERFACE | GR_MATERIAL_WAIT_FOR_TEXTURES);
}

void Fill(const HGrDynaset& geometry, const CompassDisc& disc, const Polygon& polygon, auto&& toFrame,
          auto&& toTexture) {
    const size_t count = polygon.Count();
    ChartVertex* vertex = GrDynasetLockVertices<ChartVertex>(geometry, count).data();
    for (const Coord2f point : polygon) {
        const Coord2f at = toFrame(point);
        *vertex++ = {{at.x, at.y, 0}, toTexture(point)};
    }
    GrDynasetUnlockVertices(geometry, {disc.corner.x, disc.corner.y, 0},
                            {disc.corner.x + disc.side, disc.corner.y + disc.side, 0});
    const size_t triangles = count > 2 ? count - 2 : 0;
    uint16_t* index = GrDynasetLockIndices(geometry, triangles * 3).data();
    for (uint16_t i = 0; i < triangles; ++i)
        for (const uint16_t corner : {uint16_t(0), uint16_t(i + 1), uint16_t(i + 2)}) *index++ = corner;
    GrDynasetUnlockIndices(geometry);
}

// The mission's own picture shows its game map, so it isn't used for an outpost at another place of the
// chart.
FileId GetPicture() {
    const MissionClientData& mission = ConstMissionGetClientData(MissionCliGetMissionId());
    const bool isElsewhere = MissionCliIsInOutpost() && mission.outpostRect != mission.gameRect;
    return isElsewhere ? 0 : mission.mapPicture;
}
WorldMapRect GetChartedPlace() {
    const MissionClientData& mission = ConstMissionGetClientData(MissionCliGetMissionId());
    return MissionCliIsInOutpost() ? mission.outpostRect : mission.gameRect;
}

// The rim's points, clockwise on the screen.
Coord2f GetRimPoint(uint32_t segment) {
    const float radians = 2 * MATH_PI * float(segment) / SEGMENTS;
    return Coord2f{std::sin(radians), std::cos(radians)} * CompassDisc::RADIUS;
}

}  // namespace

CCompassGround::CCompassGround() : m_beyond(GrDynasetCreate(FVF)) {
    m_models[0] = GrBuildModel(m_beyond, MakeMaterial(UiArtLoadTexture(PICTURE_COMPASS_BEYOND), 0));
    for (uint32_t i = 0; i < CHARTS; ++i) {
        m_charts[i].geometry = GrDynasetCreate(FVF);
        m_models[1 + i] =
            GrBuildModel(m_charts[i].geometry, MakeMaterial(UiArtLoadTexture(PICTURE_COMPASS_BEYOND)));
    }
    if (const FileId picture = GetPicture()) m_awaited = CPendingFile(picture);
}

const HGrDynaset& CCompassGround::GetChart(FileId file) {
    auto found = std::ranges::find(m_charts, file, &Chart::file);
    if (found == m_charts.end()) {
        found = std::ranges::min_element(m_charts, {}, &Chart::lastUse);
        found->file = file;
        GrModelSetMaterial(
            m_models[1 + size_t(found - m_charts.begin())],
            MakeMaterial(m_picture ? m_picture : GrTextureCreateFromFile(file, GR_TEXTURE_FULL_DETAIL)));
    }
    found->lastUse = m_useCount;
    return found->geometry;
}

void CCompassGround::AwaitPicture() {
    const EFileArrival arrival = m_awaited ? m_awaited->Poll() : FILE_MISSING;
    if (arrival == FILE_READY) LoadPicture(m_awaited->Take());
    if (arrival == FILE_READY || arrival == FILE_MISSING) m_awaited.reset();
}

void CCompassGround::LoadPicture(const HFile& file) {
    const Result<GrImageFile> loaded = GrImageLoadFromMemory(FileLockData(file));
    if (!loaded) return LogPrintf(LOG_ERROR, "The mission's map can't be read: %s", loaded.Error());
    const Coord2u dims = loaded->image.GetDims();
    CImage picture(GR_FORMAT_ARGB8888, dims, 1);
    ImgBlt(picture, loaded->image);
    const WorldMapRect place = GmMapGetPicturePlace();
    m_pictureSize = {std::bit_ceil(place.x1), std::bit_ceil(place.y1)};
    CImage land(GR_FORMAT_ARGB8888, m_pictureSize, 1);
    const auto* from = reinterpret_cast<const uint32_t*>(picture.GetBits().data());
    auto* texel = reinterpret_cast<uint32_t*>(land.GetBits().data());
    for (uint32_t y = 0; y < m_pictureSize.y; ++y)
        for (uint32_t x = 0; x < m_pictureSize.x; ++x) *texel++ = from[y % dims.y * dims.x + x % dims.x];
    m_picture = GrTextureCreate(std::move(land), GR_TEXTURE_NO_MIPS);
}

void CCompassGround::Update(const CompassDisc& disc) {
    ++m_useCount;
    constexpr float TEXTURE_SIDE = 64 * XY_DIST;  // in the world
    Polygon rim;
    for (uint32_t segment = 0; segment < SEGMENTS; ++segment) rim.Add(GetRimPoint(segment));
    Fill(
        m_beyond, disc, rim, [&](Coord2f offset) { return disc.FromOffset(offset); },
        [&](Coord2f offset) {
            const Coord2f at = disc.ToWorld(disc.FromOffset(offset)) * (1 / TEXTURE_SIDE);
            return Coord2f{at.x, -at.y};
        });

    const FileId picture = GetPicture();
    const WorldMapRect place = picture ? GmMapGetPicturePlace() : GetChartedPlace();
    const RectF shown = {float(place.x0), float(place.y0), float(place.x1), float(place.y1)};
    const auto draw = [&](FileId file, const RectF& chartArea) {
        Polygon land;
        for (const Coord2f offset : rim)
            land.Add(GmMapWorldToMap(place, disc.ToWorld(disc.FromOffset(offset))));
        const RectF area = {std::max(shown.x0, chartArea.x0), std::max(shown.y0, chartArea.y0),
                            std::min(shown.x1, chartArea.x1), std::min(shown.y1, chartArea.y1)};
        Clip(land, &Coord2f::x, area.x0, true);
        Clip(land, &Coord2f::x, area.x1, false);
        Clip(land, &Coord2f::y, area.y0, true);
        Clip(land, &Coord2f::y, area.y1, false);
        if (land.Count() < 3) return;
        const Coord2f size = {chartArea.x1 - chartArea.x0, chartArea.y1 - chartArea.y0};
        Fill(
            GetChart(file), disc, land,
            [&](Coord2f point) { return disc.ToFrame(GmMapMapToWorld(place, point)); },
            [&](Coord2f point) {
                return Coord2f{(point.x - chartArea.x0) / size.x, (point.y - chartArea.y0) / size.y};
            });
    };
    if (place.x0 < place.x1) {
        if (picture) {
            AwaitPicture();
            if (m_picture) draw(picture, {0, 0, float(m_pictureSize.x), float(m_pictureSize.y)});
        } else {
            constexpr float CHUNK = CONST_WORLD_CHUNK_SIZE, REACH = CompassDisc::WORLD_RADIUS / 96;
            const Coord2f middle = GmMapWorldToMap(place, disc.center);
            const auto first = [&](float at) { return uint32_t(std::max(0.0f, (at - REACH) / CHUNK)); };
            const auto last = [&](float at) { return uint32_t(std::max(0.0f, (at + REACH) / CHUNK)); };
            const Coord2u grid = ConstWorldGetData(MissionCliGetMissionWorld()).chunks;
            for (uint32_t y = first(middle.y); y <= last(middle.y) && y < grid.y; ++y)
                for (uint32_t x = first(middle.x); x <= last(middle.x) && x < grid.x; ++x)
                    if (const FileId file = ConstWorldMapGetChunkFile(MissionCliGetMissionWorld(), {x, y}))
                        draw(file, {float(x) * CHUNK, float(y) * CHUNK, float(x + 1) * CHUNK,
                                    float(y + 1) * CHUNK});
        }
    }
    // Charts that are out of view get no triangles.
    for (Chart& chart : m_charts)
        if (chart.lastUse != m_useCount) GrDynasetSetIndices(chart.geometry, {});
}
