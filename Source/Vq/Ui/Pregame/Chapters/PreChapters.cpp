#include "Vq/Ui/Pregame/Chapters/PreChapters.h"

namespace {

constexpr PrePart PARTS_1[] = {{PRE_ROLE_MAIN, PRE_FILE_1_MAIN},
                               {PRE_ROLE_FLOCK, PRE_FILE_1_FLOCK},
                               {PRE_ROLE_CAMERA, PRE_FILE_1_CAMERA},
                               {PRE_ROLE_SPOTS, PRE_FILE_1_SPOTS},
                               {PRE_ROLE_SLOW, PRE_FILE_1_BACKGROUND}};
constexpr PrePart PARTS_2[] = {{PRE_ROLE_MAIN, PRE_FILE_2_MAIN},
                               {PRE_ROLE_PLATFORM, PRE_FILE_PLATFORM},
                               {PRE_ROLE_COMPANION, PRE_FILE_2_COMPANION},
                               {PRE_ROLE_FLOCK, PRE_FILE_FLOCK},
                               {PRE_ROLE_SKY, PRE_FILE_2_SKY}};
constexpr PrePart PARTS_3[] = {{PRE_ROLE_MAIN, PRE_FILE_3_MAIN},
                               {PRE_ROLE_SCENERY, PRE_FILE_3_SCENERY},
                               {PRE_ROLE_SCENERY, PRE_FILE_3_MORE_SCENERY},
                               {PRE_ROLE_PLATFORM, PRE_FILE_PLATFORM},
                               {PRE_ROLE_OVERLAY, PRE_FILE_OVERLAY},
                               {PRE_ROLE_OVERLAY, PRE_FILE_3_OVERLAY},
                               {PRE_ROLE_COMPANION, PRE_FILE_COMPANION},
                               {PRE_ROLE_FLOCK, PRE_FILE_FLOCK},
                               {PRE_ROLE_SKY, PRE_FILE_3_SKY}};
constexpr PrePart PARTS_4[] = {{PRE_ROLE_MAIN, PRE_FILE_4_MAIN},
                               {PRE_ROLE_SCENERY, PRE_FILE_4_SCENERY},
                               {PRE_ROLE_SCENERY, PRE_FILE_4_MORE_SCENERY},
                               {PRE_ROLE_LOW_DETAIL, PRE_FILE_4_LOW_DETAIL},
                               {PRE_ROLE_HIGH_DETAIL, PRE_FILE_4_HIGH_DETAIL},
                               {PRE_ROLE_OVERLAY, PRE_FILE_OVERLAY},
                               {PRE_ROLE_COMPANION, PRE_FILE_COMPANION},
                               {PRE_ROLE_ON_HEAD, PRE_FILE_4_ON_HEAD},
                               {PRE_ROLE_SKY, PRE_FILE_4_SKY}};

constexpr PreHaze THIN_HAZE = {0xFF242A2A, 0, 26000};
constexpr Coord3f FROM_BEHIND = {0.519512f, 0.809092f, 0.274730f};

constexpr PreLight CHARACTER_LIGHTS_3[] = {
    {0xD1A486, 0.25f, 0x505050, 0.79f, {0.155885f, -0.935601f, 0.316783f}},
    {0xF5DCD2, 0.4f, 0, 0, FROM_BEHIND}};
constexpr PreLight CHARACTER_LIGHTS_4[] = {
    {0xB79257, 0.553554f, 0x2B558B, 0.503504f, {-0.263263f, -0.801802f, -0.177177f}},
    {0x504946, 0.618218f, 0, 0, FROM_BEHIND}};

// Still water without a tide. `depthAlpha` and `patternAlpha` replace only the alpha of the two colours.
constexpr MapWaterLook MakeWater(MapWaterLook look, uint32_t depthAlpha, uint32_t patternAlpha) {
    look.waveAmplitude = 0;
    look.specular = 0.3f;
    look.specularSize = 0.992993f;
    look.absorptionColor = depthAlpha << 24 | (look.absorptionColor & 0xFFFFFF);
    look.patternColor = patternAlpha << 24 | (look.patternColor & 0xFFFFFF);
    return look;
}

constexpr PreChapter CHAPTERS[] = {
    {.parts = PARTS_1,
     .hasPlainBirds = true,
     .bloom = 0.337f,
     .haze = THIN_HAZE,
     .clearColor = 0,
     .light = {0xD1A486, 0.347f, 0x626270, 1, {0.687898f, 0.096678f, -0.719340f}}},
    {.parts = PARTS_2,
     .wantsModulate2x = false,
     .bloom = 0.48f,
     .haze = THIN_HAZE,
     .light = {0xD1A486, 1, 0x626270, 1, {-0.470584f, 0.876320f, 0.103029f}},
     .water = MakeWater({.rippleScale = 4.084084f,
                         .distortion = 1.69f,
                         .rippleSpeed = 1.409409f,
                         .patternScale = 0.802803f,
                         .patternSpeed = 0.802803f,
                         .fresnel = 0.01f},
                        0xFF, 0x1E)},
    {.parts = PARTS_3,
     .hazesModels = true,
     .bloom = 0.5f,
     .haze = {0xFF0E162B, 1190, 13503},
     .light = {0xF5DCD2, 0.8f, 0x623458, 0.3f, FROM_BEHIND},
     .characterLights = CHARACTER_LIGHTS_3,
     .water = MakeWater({.rippleScale = 1.761762f,
                         .distortion = 0.736737f,
                         .rippleSpeed = 0.8008f,
                         .patternScale = 0.638639f,
                         .patternSpeed = 1,
                         .fresnel = 0.1001f},
                        0xDB, 0x16)},
    {.parts = PARTS_4,
     .hazesModels = true,
     .bloom = 0.5f,
     .haze = {0xFF111523, 1190, 13503},
     .light = {0x504946, 0.8f, 0x344D63, 0.35f, FROM_BEHIND},
     .characterLights = CHARACTER_LIGHTS_4,
     .hasWind = true},
};

}  // namespace

const PreChapter& PreChapterGet(uint32_t choice) { return CHAPTERS[std::min(choice, PRE_CHAPTER_DEFAULT)]; }
