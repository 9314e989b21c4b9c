// Up to two sheets of clouds, as discs around x = y = 0 whose textures stay where they are in the world.
#pragma once

#include <map>

#include "Engine/Map/Environment/EnvBlend.h"
#include "Engine/Map/Terrain/Ground/TrnGround.h"

// How much of a sheet is left over each place of the map, as the alpha of a white image.
CImage EnvCloudAlphaBuild(const EnvClouds& clouds, const TrnGround& ground);

class CEnvClouds {
public:
    // Without a ground they thin out nowhere.
    CEnvClouds(const RectF& mapRect, const EnvData& data, const TrnGround* ground);

    // The selected environments may have other textures now.
    void Invalidate() { m_selection = {}; }
    void Update(float seconds, const EnvData& data, const EnvSelection& selection, const Coord3f& wind);
    void Render(const EnvData& data, const Coord3f& eye, TArray<HGrModel>& models);

private:
    void AddAlphaTexture(const EnvClouds& clouds, const TrnGround& ground);
    HGrModel MakeModel(const EnvClouds& clouds) const;

    const RectF m_mapRect;
    const HGrGeoset m_geoset;
    std::map<float, HGrTexture> m_alphaTextures;  // by altitude
    TArray<HGrModel> m_blankModels;               // they keep the shaders, which the first frame builds
    bool m_isFirstFrame = true;

    EnvSelection m_selection;
    std::array<HGrModel, ENV_LAYERS_MAX> m_models;  // null for a layer without a texture
    TCoord2<double> m_offset{};                     // in widths of the disc
};
