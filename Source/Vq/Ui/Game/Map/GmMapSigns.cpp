// The layers of markers and flags on the map window. Both keep their size while the map zooms.
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Chart/Assets.h"
#include "Vq/Ui/Game/Chart/GmMapMarkers.h"
#include "Vq/Ui/Game/Map/GmMapLayers.h"
#include "Vq/Ui/Game/Map/GmMapWindowView.h"

namespace {

constexpr float HALF_ICON = 16;

void Render(std::span<const HGrModel> models) {
    GrModelListSetCamera(models);
    GrDeviceRenderModels(models);
}

class CMarkersLayer final : public IGmMapLayer {
public:
    explicit CMarkersLayer(const CGmMapWindowView& view) : m_view(view) {
        const HGrTexture texture = GrTextureCreateFromFile(PICTURE_MAP_MARKER_RING, GR_TEXTURE_NO_MIPS);
        m_ring = GrBuildModel(
            GrBuildQuad({-HALF_ICON, -HALF_ICON, HALF_ICON, HALF_ICON}, 0, GR_BUILD_UV_TEXTURE),
            GrMaterialCreate({{texture, GR_TEXOP_ADD_ALPHA, GR_TEXFLAG_CLAMP}}, GR_MATERIAL_INTERFACE));
    }

    void Update(float) override {
        const float scale = m_view.GetChart().scale;
        if (!m_markers.Update() && scale == m_scale) return;
        m_scale = scale;
        m_points.Clear();
        m_icons.Clear();
        for (const GmMapMarker& marker : m_markers.GetShown()) {
            m_points.Add(m_view.ToMap(marker.worldPoint));
            const auto [x, y, z] = GmMapToModel(m_points[m_points.Count() - 1]);
            m_icons.Add({marker.cell, {x, y}});
        }
        m_markers.Draw(m_icons, HALF_ICON / scale);
    }

    void Render(const RectF&) override {
        // An observer may have lost the marker that he watches.
        if (const CharMarker* watched = CharCliMarkerGet(AvGetControlledMarker())) {
            const auto [x, y, z] = GmMapToModel(m_view.ToMap(watched->point.Xy()));
            const float size = 1 / m_scale;
            const GrMatrix world = GrMatrixFromRows({size, 0, 0, x}, {0, size, 0, y}, {0, 0, size, z});
            GrModelSetTransforms(m_ring, {&world, 1});
            ::Render({&m_ring, 1});
        }
        ::Render(m_markers.GetModels());
    }

    void OnMessage(FrameMsg& msg) override {
        if (msg.Is(UI_MSG_MARKER_CHANGED) || msg.Is(UI_MSG_EXPLORED_CHANGED)) m_markers.Invalidate();
    }

    bool Click(Coord2f point, const FrameMsgMouse&) override {
        const GmMapMarker* marker = Find(point);
        if (marker && MissionCliIsObserver()) CharCliObserveMarker(marker->id);
        return marker;
    }
    GmMapTip FindTip(Coord2f point) const override {
        const GmMapMarker* found = Find(point);
        const CharMarker* marker = found ? CharCliMarkerGet(found->id) : nullptr;
        return marker ? GmMapTip{marker->id, marker->name} : GmMapTip();
    }

private:
    const GmMapMarker* Find(Coord2f point) const {
        constexpr float REACH = 13;
        const std::optional<size_t> index = GmMapFindNearest(m_points, point, REACH / m_scale);
        return index ? &m_markers.GetShown()[*index] : nullptr;
    }

    const CGmMapWindowView& m_view;
    CGmMapMarkers m_markers;
    float m_scale = 0;
    TArray<Coord2f> m_points;  // of the visible markers
    TArray<CGmMapMarkers::Icon> m_icons;
    HGrModel m_ring;
};

class CFlagsLayer final : public IGmMapLayer {
    // The party's flag, and those of the first heroes: there are no pictures for more.
    static constexpr uint32_t FLAGS = 4;
    using Points = std::array<std::optional<AgentPoint>, FLAGS>;

public:
    explicit CFlagsLayer(const CGmMapWindowView& view) : m_view(view) {}

    void Update(float) override {
        const Points points = GetPoints();
        const float scale = m_view.GetChart().scale;
        if (!m_isStale && points == m_shown && scale == m_scale) return;
        m_isStale = false;
        m_shown = points;
        m_scale = scale;
        m_quads.Clear();
        for (uint32_t flag = 0; flag < FLAGS; ++flag) {
            if (!points[flag]) continue;
            const auto [x, y, z] = GmMapToModel(m_view.ToMap(points[flag]->Xy()));
            const float left = float(flag) / FLAGS, top = IsOnMarker(points[flag]->Xy()) ? 0.5f : 0;
            m_quads.Add({{x, y}, 0xFFFF'FFFF, {left, top, left + 1.0f / FLAGS, top + 0.5f}});
        }
        m_flags.Set(m_quads, HALF_ICON / scale);
    }
    void Render(const RectF&) override { ::Render({&m_flags.GetModel(), 1}); }

    void OnMessage(FrameMsg& msg) override {
        if (msg.Is(UI_MSG_MARKER_CHANGED) || msg.Is(UI_MSG_EXPLORED_CHANGED)) m_isStale = true;
    }

private:
    static Points GetPoints() {
        const std::span heroes = CharCliGetHeroes();
        Points points;
        // The party's flag is only for a player with heroes or henchmen to send there.
        if (!heroes.empty() || (PartyCliIsLeader() && !PartyCliGetHenchmen(PARTY_OWN).empty()))
            points[0] = CharCliPartyFlagGet();
        for (uint32_t flag = 1; const CharHero& hero : heroes)
            if (flag < FLAGS) points[flag++] = hero.flag;
        return points;
    }

    static bool IsOnMarker(Coord2f worldPoint) {
        constexpr float REACH = 384;
        return std::ranges::any_of(CharCliGetMarkers(), [&](const CharMarker& marker) {
            return MathLengthSq(marker.point.Xy() - worldPoint) < REACH * REACH && GmMapIsMarkerShown(marker);
        });
    }

    const CGmMapWindowView& m_view;
    const CGmMapQuads m_flags{GrTextureCreateFromFile(PICTURE_MAP_FLAGS, GR_TEXTURE_NO_MIPS)};
    Points m_shown = {};
    bool m_isStale = true;
    float m_scale = 0;
    TArray<GmMapQuad> m_quads;
};

}  // namespace

std::unique_ptr<IGmMapLayer> GmMapCreateMarkersLayer(const CGmMapWindowView& view) {
    return std::make_unique<CMarkersLayer>(view);
}
std::unique_ptr<IGmMapLayer> GmMapCreateFlagsLayer(const CGmMapWindowView& view) {
    return std::make_unique<CFlagsLayer>(view);
}
