// The sky: a dome, a smaller one with wisps, and the sun. They stand around x = y = 0.
#pragma once

#include "Engine/Map/Environment/EnvSkyMaterials.h"

constexpr float ENV_FAR_DISTANCE = 33941;  // the radius of the sky and of the water

// The dome is a drum as high as its radius, with a lid. These are its rings in parts of that radius, with the
// row of the textures that each shows. The first column looks east, and the others follow clockwise.
struct EnvDomeRing {
    float height, radius, v;
};
inline constexpr EnvDomeRing ENV_DOME_RINGS[] = {{0, 1, 1},
                                                 {0.03125f, 1, 0.96875f},
                                                 {0.0625f, 1, 0.9375f},
                                                 {0.125f, 1, 0.875f},
                                                 {0.25f, 1, 0.75f},
                                                 {1, 1, 0.25f},
                                                 {1, 0.5f, 0.125f},
                                                 {1, 0.25f, 0.0625f},
                                                 {1, 0.125f, 0.03125f},
                                                 {1, 0.0625f, 0.015625f},
                                                 {1, 0, 0.001953f}};

class CEnvSky {
public:
    CEnvSky();

    // The selected environments may have other textures now.
    void Invalidate() { m_shown = {}; }
    void Update(float seconds, const EnvData& data, const EnvBlend& blend);
    // After an update.
    void Render(TArray<HGrModel>& models);

private:
    HGrTexture Open(const FilePath& name) const;
    void SetMaterials(const EnvData& data, const EnvSelection& selection);
    void SetConstants(const EnvSky& sky, const EnvSelection& selection) const;
    void UpdateSun(const EnvRecord& record);

    const HGrTexture m_placeHolder;
    const HGrGeoset m_geoset;
    HGrModel m_dome, m_wisps;
    const HGrModel m_sun;
    FilePath m_sunTexture;

    EnvSelection m_shown;
    bool m_usesPrograms = false;
    bool m_hasWisps = false, m_hasSun = false;
    bool m_isFirstFrame = true;
    float m_panoramaTurns = 0, m_wispsTurns = 0.25f;
};
