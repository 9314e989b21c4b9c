#include "Vq/Ui/Game/Map/GmMapView.h"

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Vq/Const/ConstWorldMap.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"
#include "Vq/Ui/Game/Chart/GmMapFade.h"
#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Game/Map/GmMapTiles.h"

namespace {

RectF GetWorldRect(uint32_t world) {
    const Coord2u chunks = ConstWorldGetData(world).chunks * CONST_WORLD_CHUNK_SIZE;
    return {0, 0, float(chunks.x), float(chunks.y)};
}

HGrModel BuildParchment(uint32_t world, const RectF& worldRect) {
    const Coord2u tiles = ConstWorldGetData(world).parchments;
    TArray<HGrMaterial> materials;
    for (uint32_t i = 0; i < tiles.x * tiles.y; ++i) {
        const FileId file = ConstWorldMapGetParchmentFile(world, {i % tiles.x, i / tiles.x});
        const HGrTexture texture =
            file ? GrTextureCreateFromFile(file, GR_TEXTURE_FULL_DETAIL) : GrBuildColorTexture(0xFF000000);
        materials.Add(GrMaterialCreate({{texture, GR_TEXOP_BLEND, GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP}},
                                       MAP_MATERIAL_FLAGS));
    }
    constexpr uint32_t TEXELS = 512, SHARED = 1;
    return GmMapBuildTileGrid(worldRect, tiles, TEXELS, SHARED, materials);
}

// A plain ground under the parchment, whose sheets load one by one.
HGrModel BuildPaper(const RectF& worldRect) {
    constexpr uint32_t PAPER = 0xFFE3'CF9F;
    return GmMapBuildQuad(
        worldRect,
        GrMaterialCreate({{GrBuildColorTexture(PAPER), GR_TEXOP_BLEND, GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP}},
                         MAP_MATERIAL_FLAGS));
}

// Pictures that repeat over the whole world, in squares: of `size` units, or larger where it's wider than
// high.
HGrModel BuildCover(const RectF& worldRect, float size, std::initializer_list<PictureAsset> pictures,
                    EGrTexOp op) {
    TArray<GrLayer> layers;
    for (const PictureAsset& picture : pictures)
        layers.Add({GrTextureCreateFromFile(picture, GR_TEXTURE_FULL_DETAIL), op,
                    GR_TEXFLAG_TINTED | GR_TEXFLAG_TRANSFORM, 0, int32_t(layers.Count())});
    const float repeats = std::min(worldRect.Width(), worldRect.Height()) / size;
    return GmMapBuildQuad(worldRect, GrMaterialCreate(layers, MAP_MATERIAL_FLAGS),
                          {0, 0, repeats, repeats * worldRect.Height() / worldRect.Width()});
}

constexpr uint32_t MakeWhite(float alpha) { return uint32_t(alpha * 255) << 24 | 0xFFFFFF; }
// For covers that darken by their colour, not by alpha.
constexpr uint32_t MakeGray(float strength) { return uint32_t(strength * 255) * 0x01010101; }

constexpr float MIST_SIZE = 6144;

}  // namespace

CGmMapView::CGmMapView(uint32_t world, uint32_t flags)
    : m_world(world),
      m_worldRect(GetWorldRect(world)),
      m_chunks(world, m_explored),
      m_overview(world, m_explored),
      m_frontiers(world),
      m_paper(BuildPaper(m_worldRect)),
      m_parchment(BuildParchment(world, m_worldRect)),
      m_grain(BuildCover(m_worldRect, 192, {PICTURE_MAP_GRAIN}, GR_TEXOP_DARKEN)) {
    if (flags & MAP_VIEW_MIST) {
        m_mist = BuildCover(m_worldRect, MIST_SIZE, {PICTURE_MAP_MIST, PICTURE_MAP_HAZE}, GR_TEXOP_BLEND);
        m_cloudShadows = BuildCover(m_worldRect, MIST_SIZE, {PICTURE_MAP_CLOUD_SHADOWS}, GR_TEXOP_DARKEN);
        MoveMist();
    }
    const WorldMapRect& rect = ConstWorldGetData(world).rect;
    SetMapRect({float(rect.x0), float(rect.y0), float(rect.x1), float(rect.y1)});
}

void CGmMapView::SetViewRect(const RectF& rect) {
    m_viewRect = rect;
    const RectF grown = MathRectUnion(m_borderRect, rect);
    if (grown == m_borderRect) return;
    m_borderRect = grown;
    UpdateBorder();
}

void CGmMapView::SetMapRect(const RectF& rect) {
    if (rect == m_mapRect) return;
    m_mapRect = m_borderRect = rect;
    UpdateBorder();
}

void CGmMapView::UpdateBorder() {
    const WorldData& world = ConstWorldGetData(m_world);
    // Neighbouring sheets of parchment share their edges, so together they cover less than the world.
    const auto margin = float(4 * (std::max(world.parchments.x, world.parchments.y) - 1));
    const RectF inner = {m_mapRect.x0 + margin, m_mapRect.y0 + margin, m_mapRect.x1 - margin,
                         m_mapRect.y1 - margin};
    const auto& [x0, y0, x1, y1] = world.rect;
    const bool isOfWorld = MathRectOverlap(m_mapRect, {float(x0), float(y0), float(x1), float(y1)});
    const float band = isOfWorld ? 85 : 16;
    if (m_border)
        GmMapUpdateFadeFrameModel(m_border, GmMapToModel(inner), band, GmMapToModel(m_borderRect));
    else
        m_border = GmMapCreateFadeFrameModel(GmMapToModel(inner), band, GmMapToModel(m_borderRect));
}

void CGmMapView::SetOpacity(float opacity) {
    ASSERT(opacity >= 0 && opacity <= 1);
    m_opacity = opacity;
}

void CGmMapView::SetDetailAmount(float amount) {
    ASSERT(amount >= 0 && amount <= 1);
    m_detail = amount;
}

void CGmMapView::SetReferenceRect(const WorldMapRect& rect) {
    m_referenceRect = rect;
    m_marks.SetMap(rect);
}

void CGmMapView::SetReferencePoint(Coord2f point) {
    m_referencePoint = point;
    m_marks.SetPlayer(point);
}

void CGmMapView::SetMarks(uint32_t quest, std::optional<Coord2f> wayOut, std::optional<Coord2f> goal) {
    m_markedQuest = quest;
    // A server may name any point; those outside the world aren't marked.
    const auto keep = [&](std::optional<Coord2f> point) {
        return point && MathRectContains(m_worldRect, *point) ? point : std::nullopt;
    };
    m_marks.SetPoints(keep(wayOut), keep(goal));
}

void CGmMapView::ClearMarks() {
    m_markedQuest.reset();
    m_marks.SetPoints({}, {});
}

void CGmMapView::OnExploredChanged() {
    const TRect<uint32_t> cells = m_explored.Update();
    if (MathRectIsEmpty(cells)) return;
    m_chunks.UpdateGround(cells);
    m_overview.UpdateGround(cells);
}

void CGmMapView::Update(float seconds) {
    m_seconds += seconds;
    m_chunks.Update(seconds);
    m_marks.Update(seconds);
    if (m_showsTrail) m_trail.Update(m_referenceRect, m_referencePoint);
    if (m_mist) MoveMist();
}

// Two layers of mist drift over each other, and shadows of small clouds under them.
void CGmMapView::MoveMist() {
    const auto set = [&](const HGrModel& model, uint32_t layer, float drift, float repeats) {
        // Dropping whole repeats changes nothing to see, and keeps the numbers small and exact.
        const float way = std::fmod(drift * m_seconds, 1.0f);
        GrModelSetTexMatrix(model, layer, GrMatrixFromTexRows({repeats, 0, -way}, {0, repeats, way}));
    };
    set(m_mist, 0, 0.01f, 1);
    set(m_mist, 1, 0.005f, 1.5f);
    set(m_cloudShadows, 0, 0.01f, 3);
}

void CGmMapView::Render(std::span<const HGrModel> models, uint32_t color) const {
    for (const HGrModel& model : models) GrModelSetColor(model, color);
    GrModelListSetCamera(models);
    GrDeviceRenderModels(models);
}

void CGmMapView::RenderLand() {
    Render({&m_paper, 1}, MakeWhite(m_opacity));
    Render({&m_parchment, 1}, MakeWhite(m_opacity));
    if (m_detail > 0) {
        // The detail shows early, while the view from afar still lies over it.
        m_seenChunks.Clear();
        m_chunks.Collect(m_opacity * std::sqrt(std::sqrt(m_detail)), m_seenChunks);
        GrModelListSetCamera(m_seenChunks);
        GrDeviceRenderModels(m_seenChunks);
    }
    if (m_detail < 1) Render({&m_overview.GetModel(), 1}, MakeWhite(m_opacity * (1 - m_detail)));
}

void CGmMapView::Render() {
    if (MathRectIsEmpty(m_viewRect)) return;
    GmMapSetCamera(m_viewRect);
    RenderLand();
    Render(m_frontiers.GetModels(), MakeWhite(m_opacity));
    const uint32_t detailGray = MakeGray(m_opacity * m_detail);
    Render({&m_grain, 1}, detailGray);
    if (m_mist) {
        // In detail the view is below the mist, and only the shadows of clouds are left.
        Render({&m_cloudShadows, 1}, detailGray);
        const float mist = std::clamp(1 - (m_detail - 0.75f) / 0.2f, 0.0f, 1.0f);
        if (mist > 0) Render({&m_mist, 1}, MakeWhite(m_opacity * mist));
    }
    if (m_showsTrail) Render({&m_trail.GetModel(), 1}, MakeWhite(m_opacity * m_detail));
    Render({&m_border, 1}, MakeGray(m_opacity));
}

void CGmMapView::RenderMarks() const {
    if (MathRectIsEmpty(m_viewRect)) return;
    GmMapSetCamera(m_viewRect);
    m_marks.Render(m_detail, m_opacity);
}
