// Textures the terrain's chunks, one at a time and step by step: the light map, then the colours, then the
// material. It holds the settings that all of this follows; whoever changes one has the chunks textured anew.
#pragma once

#include "Engine/Map/Terrain/Make/TrnLightMap.h"
#include "Engine/Map/Terrain/TrnChunk.h"
#include "Engine/Map/Terrain/TrnMaterials.h"
#include "Engine/Map/Terrain/TrnTasks.h"
#include "Engine/Map/Terrain/TrnTileSet.h"

struct TrnTexSettings {
    uint32_t quality;
    TrnShading shading;
    bool hasPrograms = TrnCanRunPrograms();
    ETrnDisplayMode displayMode = TRN_DISPLAY_NORMAL;
    HGrTexture overlay = nullptr;
    std::function<HGrTexture(const Coord3f&)> getCubeMap = nullptr;
};

class CTrnTex {
public:
    // The ground outlives it.
    CTrnTex(const TrnGround& ground, uint32_t quality);

    TrnTexSettings& GetSettings() { return m_settings; }
    const CTrnTileSet& GetTiles() const { return m_tiles; }
    // Has the shaders built that the settings need in play.
    void PrepareMaterials();
    // Once after that, models that show nothing but make the driver finish them.
    TArray<HGrModel> TakePrimers() { return std::exchange(m_primers, {}); }

    // Whether the sun stands elsewhere than the baked intensity has it, so that new chunks need relighting.
    bool HasSunMoved() const { return m_intensity.has_value(); }
    void SetShading(const TrnShading& shading);
    void Relight(Coord2i chunk);

    // The chunk's last step leaves its pending material. A task may be given up between any two.
    ETrnStep Step(TrnTask& task, TrnChunk& chunk, CTrnBudget& budget);

private:
    ETrnStep Finish(TrnChunk& chunk, CTrnBudget& budget);
    HGrMaterial CreateMaterial(const TrnChunk& chunk, TrnMaterialTextures textures);
    TrnMaterialKey GetKey(ETrnLook look, bool isHighDetail) const;
    ETrnLook GetShinyLook() const;

    const TrnGround& m_ground;
    TrnTexSettings m_settings;
    CTrnTileSet m_tiles;
    CTrnMaterials m_materials;
    TArray<HGrModel> m_primers;
    HGrTexture m_shineTexture;
    std::optional<TTrnGrid<uint8_t>> m_intensity;  // in place of the ground's

    // For the chunk in hand
    CTrnLightMapBuilder m_light;
    TrnChunkLayers m_layers;
    CImage m_lightMap, m_color;
};
