// What a terrain consists of, for the files behind Terrain.h.
#pragma once

#include "Engine/Map/Terrain/TrnUpdate.h"

class CTerrain {
public:
    CTerrain(TrnGround loaded, const TrnPrefs& prefs)
        : ground(std::move(loaded)), tex(ground, prefs.texQuality), update(ground, tex, prefs) {}

    const TrnGround ground;
    CTrnTex tex;
    CTrnUpdate update;
    bool showsFences = false;

    TArray<Coord3f> foundVertices;  // of a query, kept for their room
};
