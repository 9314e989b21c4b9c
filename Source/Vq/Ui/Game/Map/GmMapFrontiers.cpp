#include "Vq/Ui/Game/Map/GmMapFrontiers.h"

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Game/Map/GmMapTiles.h"

namespace {

// The ribbon's alpha is the product of the texture's, the vertices' and the model's.
HGrMaterial MakeRibbonMaterial(const PictureAsset& picture) {
    const HGrTexture texture = GrTextureCreateFromFile(picture);
    const GrPass pass = {
        GR_TEXOP_BLEND,
        {{texture, DDI_ARG_TEXTURE_COLOR | DDI_ARG_TEXTURE_ALPHA | DDI_ARG_BELOW_DIFFUSE_ALPHA, GR_TEXOP_LOAD,
          GR_TEXOP_MODULATE, GR_TEXFLAG_CLAMP_V},
         {nullptr, DDI_ARG_CONSTANT_ALPHA, GR_TEXOP_KEEP, GR_TEXOP_MODULATE}}};
    const HGrMaterial material = GrMaterialCreatePasses({&pass, 1}, MAP_MATERIAL_FLAGS);
    if (!GrDeviceIsCreated() || GrDeviceValidateMaterial(material)) return material;
    return GrMaterialCreate(
        {{texture, GR_TEXOP_BLEND, GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_ALPHA | GR_TEXFLAG_CLAMP_V}},
        MAP_MATERIAL_FLAGS);
}

}  // namespace

CGmMapFrontiers::CGmMapFrontiers(uint32_t world) : m_world(world) { Update(); }

void CGmMapFrontiers::Update() {
    if (m_world != WORLD_FAR_COAST) return;
    TArray<GmMapHolding> holdings;
    for (const uint16_t mission : ConstMissionGetWorldMissions(m_world)) {
        const Coord2u location = ConstMissionGetClientData(mission).location;
        const uint32_t faction = GmMapGetMissionFaction(mission);
        if (location.x && location.y && faction != MISSION_FACTION_NONE)
            holdings.Add({{float(location.x), float(location.y)}, faction == 1});
    }
    if (holdings == m_holdings) return;
    m_holdings = std::move(holdings);
    m_models.Clear();
    const TArray<GmMapFrontierLine> lines = GmMapTraceFrontiers(m_holdings);
    for (const bool ofSecond : {false, true}) {
        // Each ribbon lies on the other faction's land, and has its colour.
        const PictureAsset& picture = ofSecond ? PICTURE_FRONTIER_BLUE : PICTURE_FRONTIER_RED;
        const GmMapRibbon ribbon = GmMapBuildRibbon(lines, ofSecond);
        if (ribbon.indices.IsEmpty()) continue;
        m_models.Add(GrBuildModel(GrGeosetCreate(GR_FVF_POSITION | GR_FVF_DIFFUSE | GR_FVF_TEXCOORDS(1),
                                                 ribbon.vertices, ribbon.indices),
                                  MakeRibbonMaterial(picture)));
    }
}

// Builds a faction's ribbon, on the other faction's side of the line.
GmMapRibbon GmMapBuildRibbon(std::span<const GmMapFrontierLine> lines, bool ofSecond) {
    constexpr float WIDTH = 32, REPEATS_A_WIDTH = 0.5f, HIDDEN = 0.17f, WHOLE = 0.18f;
    struct Rung {
        Coord2f inner, outer;
        uint32_t alpha;

        Coord2f GetMiddle() const { return (inner + outer) * 0.5f; }
    };
    const auto makeRung = [&](const GmMapFrontierPoint& at) {
        const Coord2f way = MathNormalize(at.toFirst) * (ofSecond ? WIDTH : -WIDTH);
        const float other = ofSecond ? at.first : at.second;
        return Rung{at.point, at.point + way,
                    uint32_t(std::clamp((other - HIDDEN) / (WHOLE - HIDDEN), 0.0f, 1.0f) * 255)};
    };
    GmMapRibbon ribbon;
    const auto add = [&](const Rung& rung, float u) {
        const uint32_t color = rung.alpha << 24 | 0xFFFFFF;
        ribbon.vertices.Add({GmMapToModel(rung.outer), color, {u, 1}});
        ribbon.vertices.Add({GmMapToModel(rung.inner), color, {u, 0}});
    };
    for (const GmMapFrontierLine& line : lines) {
        float u = 0;
        bool isBroken = true;
        for (size_t i = 1; i < line.Count(); ++i) {
            const Rung from = makeRung(line[i - 1]), to = makeRung(line[i]);
            const float width = MathLength(from.outer - from.inner + to.outer - to.inner) / 2;
            const float previousU = u;
            // Around a sharp corner the two rungs may point in opposite ways.
            u += MathLength(to.GetMiddle() - from.GetMiddle()) / std::max(width, 1.0f) * REPEATS_A_WIDTH;
            if (!from.alpha && !to.alpha) {
                isBroken = true;
                continue;
            }
            if (std::exchange(isBroken, false)) add(from, previousU);
            add(to, u);
            const size_t end = ribbon.vertices.Count();
            for (const size_t back : {4, 3, 2, 2, 3, 1}) ribbon.indices.Add(uint16_t(end - back));
        }
    }
    return ribbon;
}
