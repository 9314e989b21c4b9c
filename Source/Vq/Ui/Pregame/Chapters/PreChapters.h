// The four scenes before the game: their files, lights, haze and water. Makers of these files find here the
// points and sequences that the scenes need.
#pragma once

#include <optional>

#include "Engine/Map/Water/MapWater.h"

enum EPreFile : FileId {
    PRE_FILE_1_MAIN = 386733,
    PRE_FILE_1_FLOCK = 386736,
    PRE_FILE_1_CAMERA = 386737,
    PRE_FILE_1_SPOTS = 386738,
    PRE_FILE_1_BACKGROUND = 386743,

    PRE_FILE_2_MAIN = 386797,
    PRE_FILE_2_COMPANION = 386747,
    PRE_FILE_2_SKY = 386815,

    PRE_FILE_3_MAIN = 164364,
    PRE_FILE_3_SCENERY = 229377,
    PRE_FILE_3_MORE_SCENERY = 229431,
    PRE_FILE_3_OVERLAY = 229361,
    PRE_FILE_3_SKY = 301044,

    PRE_FILE_4_MAIN = 301007,
    PRE_FILE_4_SCENERY = 301016,
    PRE_FILE_4_MORE_SCENERY = 301026,
    PRE_FILE_4_LOW_DETAIL = 300852,
    PRE_FILE_4_HIGH_DETAIL = 300851,
    PRE_FILE_4_ON_HEAD = 301072,
    PRE_FILE_4_SKY = 301069,

    // Shared by the second and third scenes.
    PRE_FILE_PLATFORM = 164374,
    PRE_FILE_FLOCK = 164367,
    PRE_FILE_WATER_PATTERN = 154525,
    PRE_FILE_WATER_RIPPLES = 157020,
    // Shared by the third and fourth scenes.
    PRE_FILE_OVERLAY = 229360,
    PRE_FILE_COMPANION = 164377,
};

constexpr uint32_t PRE_POINT_SPOT = 0x8EBF;
constexpr uint32_t PRE_POINT_MOVING = 0x5F84D798, PRE_POINT_MORE_MOVING = 0x0023EDD3;
constexpr uint32_t PRE_SEQUENCE_FLAP = 0x9D32401F, PRE_SEQUENCE_FLIGHT = 0x3049478F;
constexpr uint32_t PRE_SEQUENCE_CAMERA = 0x300016BD, PRE_SEQUENCE_TAKE_SPOTS = 0x3001B0A7;
constexpr uint32_t PRE_BLIT_PICTURE = 5;
constexpr uint32_t PRE_BIRDS = 10;

enum EPreRole : uint8_t {
    PRE_ROLE_MAIN,  // has the character's spot, unless there is a PRE_ROLE_SPOTS
    PRE_ROLE_SCENERY,
    PRE_ROLE_SLOW,        // runs at a twentieth of the speed
    PRE_ROLE_LOW_DETAIL,  // only this or the next is drawn, by the device's ability
    PRE_ROLE_HIGH_DETAIL,
    PRE_ROLE_PLATFORM,   // stands on the character's spot
    PRE_ROLE_COMPANION,  // stands there while a character does, and takes its scale
    PRE_ROLE_ON_HEAD,
    PRE_ROLE_OVERLAY,  // distorts the finished picture
    PRE_ROLE_SKY,      // moves with the viewer
    // The remaining roles only serve others.
    PRE_ROLE_FLOCK,  // a bird's model, which in another sequence has the points where the birds fly
    PRE_ROLE_CAMERA,
    PRE_ROLE_SPOTS,  // its fourth moving point ends on the character's spot
};

struct PrePart {
    EPreRole role;
    FileId file;
};

struct PreLight {
    uint32_t color;
    float intensity;
    uint32_t ambientColor;
    float ambientIntensity;
    Coord3f direction;
};

struct PreHaze {
    uint32_t color;
    float nearDistance, farDistance;
};

struct PreChapter {
    std::span<const PrePart> parts;
    bool wantsModulate2x = true;
    bool hazesModels = false;    // the sky is never hazed
    bool hasPlainBirds = false;  // which are hazed, and wait for their textures
    float bloom;
    PreHaze haze;
    uint32_t clearColor = haze.color;
    PreLight light;
    std::span<const PreLight> characterLights = {};  // if empty, CUiCharLights
    std::optional<MapWaterLook> water = {};
    bool hasWind = false;
};

constexpr uint32_t PRE_CHAPTER_DEFAULT = 3;
// The scene for a value of the preference PregameScene; the default one if the value names no scene.
const PreChapter& PreChapterGet(uint32_t choice);
