// The files of skies, waters and ambient sounds.
#pragma once

#include "Engine/Map/Environment/EnvFireworks.h"
#include "Sandbox/Content/Scenery/Scenery.h"

enum ESceneryFile : FileId {
    SCENERY_FILE_RAMPS = 0x320000,  // one per EMood
    SCENERY_FILE_PANORAMA = 0x320010,
    SCENERY_FILE_PANORAMA_DUSK,
    SCENERY_FILE_WISPS,
    SCENERY_FILE_WISPS_DUSK,
    SCENERY_FILE_CLOUD_SHEET,
    SCENERY_FILE_SUN,
    SCENERY_FILE_MOON,

    SCENERY_FILE_RIPPLES = 0x320100,
    SCENERY_FILE_WATER_PATTERN,
    SCENERY_FILE_FOAM,
    SCENERY_FILE_WATER_NOISE = 0x320120,  // one per water noise layer (WATER_NOISE_LAYERS)

    SCENERY_FILE_AMBIENCES = 0x320200,  // scripts, one per EAmbience
    SCENERY_FILE_WIND = 0x320210,
    SCENERY_FILE_LAPPING,
    SCENERY_FILE_BANG,
    SCENERY_FILE_BIRDS = 0x320220,  // SCENERY_BIRDS clips
    SCENERY_FILE_TUNES = 0x320230,  // SCENERY_TUNES pieces

    SCENERY_FILE_VALLEY = 0x320300,  // a map with everything

    // The game has these ids built in.
    SCENERY_FILE_FIREWORKS_STAR = 158346,
    SCENERY_FILE_FIREWORKS_SPARK = 277110,
    SCENERY_FILE_FIREWORKS_SMOKE = 33265,
    SCENERY_FILE_FIREWORKS_SOUND = 158358,
};

constexpr uint32_t SCENERY_BIRDS = 5;

inline EnvFireworksDesc SceneryGetFireworks() {
    return {.textures = {SCENERY_FILE_FIREWORKS_STAR, SCENERY_FILE_FIREWORKS_SPARK,
                         SCENERY_FILE_FIREWORKS_SMOKE, SCENERY_FILE_FIREWORKS_SPARK},
            .sound = SCENERY_FILE_FIREWORKS_SOUND};
}

void SceneryListSkies(CCatalog& catalog);
void SceneryListWaters(CCatalog& catalog);
void SceneryListSounds(CCatalog& catalog);
