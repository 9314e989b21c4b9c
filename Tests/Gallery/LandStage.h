// Shows a landscape by itself, without a map, on a clear afternoon.
#pragma once

#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Map/Terrain/Terrain.h"
#include "Sandbox/Content/Land/TerrainWriter.h"
#include "Sandbox/Content/Scenery/Moods.h"
#include "Tests/Engine/Map/SceneryFixture/Backdrop.h"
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
        const HGrTexture sky = GrBuildColorCubeTexture(m_backdrop.environment.GetGlobal().fog.color);
        TrnTexSetCubeMaps(*m_terrain, [sky](const Coord3f&) { return sky; });
    }

    CTerrain& GetTerrain() const { return *m_terrain; }
    // So far above the ground, or above the water.
    Coord3f Over(Coord2f at, float height) const {
        return {at.x, at.y,
                std::min(TrnQueryAltitude(TrnGetGround(*m_terrain), {at}).value_or(0), 0.0f) - height};
    }

    // `widening` is for a viewport that is flatter than the picture.
    void Draw(const Coord3f& eye, const Coord3f& target, float widening = 1) {
        const EnvLight& light = m_backdrop.environment.GetGlobal().light;
        TrnTexSetLightConstants(*m_terrain, {light.sunColor, light.sunIntensity, light.ambientColor,
                                             light.ambientIntensity, light.GetSunDirection()});
        TrnUpdateFrame(*m_terrain, eye, true);
        TArray<HGrModel> models;
        const CMapVisBits all(MapGetCell(TrnGetGround(*m_terrain).mapRect, {eye.x, eye.y}, CHUNK_DIMS));
        TrnGetRenderModels(*m_terrain, all, MAP_VIS_NORMAL, models);
        m_backdrop.Draw(eye, target, models, widening * 16 / 9);
    }

private:
    CBackdrop m_backdrop{{MoodGetRecord(MOOD_AFTERNOON)}};
    TerrainPtr m_terrain;
};
