// Shows a landscape by itself, under a plain sky and with a plain sheet of water.
#pragma once

#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Map/Terrain/Terrain.h"
#include "Sandbox/Content/Land/TerrainWriter.h"
#include "Sandbox/Content/Paint/Color.h"
#include "Tests/Gallery/Stage.h"

class CLandStage {
public:
    // The ground takes the way of a downloaded one.
    explicit CLandStage(const TrnGround& ground) {
        MsProgress progress;
        ByteWriter bloated;
        ASSERT(TrnBloat(ground.mapRect, TerrainWriteStripped(ground), progress, bloated));
        m_terrain =
            *TrnLoad(ground.mapRect, ground.flags, bloated.Bytes(), TerrainGetFiles(ground), progress);
        TrnTexSetCubeMaps(*m_terrain, [sky = GrBuildColorCubeTexture(PaintPackColor(HORIZON))](
                                          const Coord3f&) { return sky; });
        m_water = MakeWater(ground);
    }

    CTerrain& GetTerrain() const { return *m_terrain; }
    // So far above the ground, or above the water.
    Coord3f Over(Coord2f at, float height) const {
        return {at.x, at.y,
                std::min(TrnQueryAltitude(TrnGetGround(*m_terrain), {at}).value_or(0), 0.0f) - height};
    }

    // `widening` is for a viewport that is flatter than the picture.
    void Draw(const Coord3f& eye, const Coord3f& target, float widening = 1) const {
        const float sun = TrnGetGround(*m_terrain).shading.lightElevation;
        TrnTexSetLightConstants(*m_terrain,
                                {0xFFFFE0A0, 0.74f, 0xFFB8D0FF, 0.34f, {std::cos(sun), 0, std::sin(sun)}});
        TrnUpdateFrame(*m_terrain, eye, true);
        GrDeviceSetHaze(PaintPackColor(HORIZON), 1500, 52000);

        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformPerspective(GR_TRANSFORM_PROJECTION, 0.8f, FAR, widening * 16 / 9,
                               GR_PERSPECTIVE_VERTICAL);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformLookAt(GR_TRANSFORM_VIEW, eye, target, UP);
        Place(m_sky, {eye.x, eye.y, 0});
        TArray<HGrModel> models = {m_sky, m_water};
        const CMapVisBits all(MapGetCell(TrnGetGround(*m_terrain).mapRect, {eye.x, eye.y}, CHUNK_DIMS));
        TrnGetRenderModels(*m_terrain, all, MAP_VIS_NORMAL, models);
        GrModelListSetCamera(models);
        GrDeviceRenderModels(models);
    }

private:
    static constexpr float FAR = 40000;
    static constexpr PaintColor HORIZON = PaintRgb(0xC4D8E8), ZENITH = PaintRgb(0x4884D0);

    struct Vertex {
        Coord3f position;
        uint32_t color;
        Coord2f uv = {};
    };

    // A sheet of coloured vertices.
    template <class GetVertex>
    static HGrModel MakeSheet(Coord2i cells, EGrTexOp op, uint32_t flags, GetVertex&& getVertex) {
        TArray<Vertex> vertices;
        TArray<uint16_t> indices;
        MapForEachCell({0, 0, cells.x + 1, cells.y + 1}, [&](Coord2i at) {
            if (at.x < cells.x && at.y < cells.y)
                for (const int32_t step : {0, 1, cells.x + 1, cells.x + 1, 1, cells.x + 2})
                    indices.Add(static_cast<uint16_t>(vertices.Count() + step));
            vertices.Add(getVertex(at));
        });
        const GrLayer layer = {GrBuildColorTexture(0xFFFFFFFF), op, LIT | GR_TEXFLAG_DIFFUSE_ALPHA};
        const HGrModel model = GrModelCreate(
            {{GrGeosetCreate(GR_FVF_POSITION | GR_FVF_DIFFUSE | GR_FVF_TEXCOORDS(1), vertices, indices),
              GrMaterialCreate({layer}, flags | GR_MATERIAL_DISABLE_CULLING)}});
        Place(model, {});
        return model;
    }

    static HGrModel MakeWater(const TrnGround& ground) {
        return MakeSheet({ground.dims.x / 2, ground.dims.y / 2}, GR_TEXOP_BLEND, 0, [&](Coord2i at) {
            const Coord3f bottom = ground.GetPosition(at * 2);
            const PaintColor color =
                PaintMix(PaintRgb(0x58B0B0), PaintRgb(0x2C6C9C), PaintStep(20, 240, bottom.z));
            return Vertex{{bottom.x, bottom.y, 0},
                          PaintPackColor(color, 1 - 0.85f * std::exp(-std::max(bottom.z, 0.0f) / 50))};
        });
    }

    TerrainPtr m_terrain;
    HGrModel m_water;
    HGrModel m_sky = MakeSheet({24, 24}, GR_TEXOP_LOAD, GR_MATERIAL_NO_HAZE, [](Coord2i at) {
        const float yaw = at.x * MATH_PI / 12, pitch = (at.y - 12) * MATH_PI / 24;
        const Coord3f direction = {std::cos(yaw) * std::cos(pitch), std::sin(yaw) * std::cos(pitch),
                                   -std::sin(pitch)};
        return Vertex{direction * (0.85f * FAR),
                      PaintPackColor(PaintMix(HORIZON, ZENITH, std::clamp(pitch * 1.5f, 0.0f, 1.0f)))};
    });
};
