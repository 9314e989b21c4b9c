// Files and keys of the sounds of fighting and walking. Constants only.
#pragma once

#include "Base/File/FilePath.h"

// Materials that a blow can hit. Sets of materials have a bit for each.
enum EAvMaterial : uint32_t {
    AV_MATERIAL_BONE,
    AV_MATERIAL_MAIL,
    AV_MATERIAL_SHELL,
    AV_MATERIAL_FLESH,
    AV_MATERIAL_SPIRIT,
    AV_MATERIAL_PLATE,
    AV_MATERIAL_LEATHER,
    AV_MATERIAL_STONE,
    AV_MATERIAL_WOOD,
    AV_MATERIAL_CLOTH,
    AV_MATERIALS,
};

// Impact class 0 uses the sounds of the weapon's model. The sounds of classes from 1 to 7 depend on the
// material that was hit, those of the others don't.
constexpr uint32_t AV_IMPACT_CLASS_OWN = 0, AV_IMPACT_CLASS_DEFAULT = 3;
constexpr uint32_t AV_IMPACT_FIRST_TABLE_CLASS = 1, AV_IMPACT_FIRST_FIXED_CLASS = 8, AV_IMPACT_CLASSES = 15;

constexpr FileId AV_SOUND_IMPACTS[AV_IMPACT_FIRST_FIXED_CLASS - AV_IMPACT_FIRST_TABLE_CLASS][AV_MATERIALS] = {
    {0x137C7, 0x154E5, 0x137CE, 0x137D4, 0x2AC5E, 0x15E81, 0x137DF, 0x137E0, 0x2AC64, 0x137DF},
    {0x131E6, 0x1B4EF, 0x131FC, 0x13207, 0x2AC6A, 0x1B4EF, 0x13212, 0x132BA, 0x2AC6E, 0x13212},
    {0x1346F, 0x1347A, 0x13485, 0x1348A, 0x2AC74, 0x1B4F0, 0x134A0, 0x134AB, 0x2AC75, 0x134A0},
    {0x2AC86, 0x2AC91, 0x2AC9C, 0x2ACA7, 0x2ACA8, 0x2ACB3, 0x2ACBE, 0x2ACC4, 0x2ACCF, 0x2ACBE},
    {0x322F4, 0x322FF, 0x3230A, 0x32315, 0x32316, 0x32321, 0x3232C, 0x32337, 0x32342, 0x3232C},
    {0x3234D, 0x32358, 0x32363, 0x3236E, 0x3236F, 0x3237A, 0x32385, 0x32390, 0x3239B, 0x32385},
    {0x13A15, 0x134C1, 0x134CA, 0x13690, 0x2ACD4, 0x1B4F1, 0x134ED, 0x134F8, 0x2ACD8, 0x134ED},
};
constexpr FileId AV_SOUND_FIXED_IMPACTS[AV_IMPACT_CLASSES - AV_IMPACT_FIRST_FIXED_CLASS] = {
    0x1B4F2, 0x1A4E2, 0x1B4F3, 0x1A4DA, 0x1B4F5, 0x1A4DE, 0x1B4F4};
// A battle's background noise, by impact class.
constexpr FileId AV_SOUND_CROWDS[AV_IMPACT_CLASSES] = {0, 0, 0x13468, 0x13469, 0x2AC7B, 0x322E9, 0, 0x088D3};

// The armour's sound at each step, in two variants. The first material in this table that the character wears
// counts.
constexpr struct {
    EAvMaterial material;
    FileId files[2];
} AV_SOUND_ARMOR_STEPS[] = {
    {AV_MATERIAL_PLATE, {0x382FB, 0x382F0}},
    {AV_MATERIAL_MAIL, {0x38298, 0x3828D}},
    {AV_MATERIAL_CLOTH, {0x382DA, 0x382CF}},
    {AV_MATERIAL_LEATHER, {0x382B9, 0x382AE}},
};

constexpr FileId AV_SOUND_WHOOSH = 0x4983A;
constexpr FileId AV_SOUND_SCRIPTED_IMPACT = 0x43946;  // a blow that was blocked, or missed

enum EAvSoundEffect : uint32_t { AV_SOUND_EFFECT_SKILL_STOPPED, SOUND_EFFECTS };
constexpr FileId AV_SOUND_EFFECT_FILES[SOUND_EFFECTS] = {0x38332};

// Variables for the sounds' scripts.
constexpr uint32_t AV_SOUND_VAR_WHOOSH_DELAY_MS = 0xF604410C;
constexpr uint32_t AV_SOUND_VAR_CRITICAL = 0xD2064289, AV_SOUND_VAR_KILLING_BLOW = 0xD204D98E;
constexpr uint32_t AV_SOUND_VAR_IMPACT_CLASS = 0x590BA63D, AV_SOUND_VAR_OUTCOME = 0x590BC47E,
                   AV_SOUND_VAR_MATERIAL = 0x590BC668;

// Keys under which models list their own sounds.

// For each material, its own key and that of the most similar material.
constexpr uint32_t AV_SOUND_KEYS_IMPACT[AV_MATERIALS][2] = {
    {0x301369CE, 0x314AC299}, {0x34BCBF43, 0x33D97C67}, {0x3002959E, 0x314AC299}, {0x32F8E42D, 0x4C0EC2AB},
    {0x3732DB6D, 0x32F8E42D}, {0x33D97C67, 0x34BCBF43}, {0x4C0EC2AB, 0x32F8E42D}, {0x314AC299, 0x301369CE},
    {0x300F55E9, 0x314AC299}, {0x4C0EC2AB, 0x32F8E42D},
};
constexpr uint32_t AV_SOUND_KEY_ANY_IMPACT = 0x371374D6;

enum EAvModelSound : uint32_t {
    AV_MODEL_SOUND_ARRIVAL,  // of a projectile
    AV_MODEL_SOUND_EFFORT,
    AV_MODEL_SOUND_LIGHT_PAIN,
    AV_MODEL_SOUND_PAIN,
    AV_MODEL_SOUND_GREAT_PAIN,
    AV_MODEL_SOUND_SWING,  // of a weapon
    AV_MODEL_SOUNDS,
};
constexpr uint32_t AV_SOUND_KEYS_MODEL[AV_MODEL_SOUNDS] = {0x300F0AA8, 0xC0933155, 0x9D240AA8,
                                                           0x4FA575C2, 0x7F99CF5D, 0x3282286F};

// Tile types and foot kinds are numbered from 1, feet from 0.
constexpr uint32_t AV_SOUND_TILE_TYPES = 12, AV_SOUND_FOOT_KINDS = 10;
constexpr uint32_t AvSoundGetFootstepKey(uint32_t tileType, uint32_t footKind, uint32_t foot) {
    constexpr uint32_t TILES[AV_SOUND_TILE_TYPES] = {0xD5197425, 0x3634EAA8, 0x9F2F07C6, 0xC645F321,
                                                     0x3179E5CB, 0x4F1652C4, 0x4FB099FD, 0x36EB9990,
                                                     0x5475D4DB, 0x36FB0255, 0xE5AC3288, 0x3634EAA8};
    constexpr int32_t KINDS[AV_SOUND_FOOT_KINDS] = {0,     529,   -529, -4232, -4761,
                                                    -3703, -5819, 3703, 2116,  3174};
    constexpr uint32_t SECOND_FOOT = 138;
    return TILES[tileType - 1] + uint32_t(KINDS[footKind - 1]) + foot * SECOND_FOOT;
}

// Variables for the music's scripts, and the function that a script calls when a piece of combat music has
// ended.
constexpr uint32_t AV_MUSIC_VAR_GLOWING_FOE = 0xCCBDD8BD, AV_MUSIC_VAR_GREAT_DANGER = 0x44F40CE5,
                   AV_MUSIC_VAR_COMBAT = 0x8F249BB0;
constexpr uint32_t AV_MUSIC_FUNCTION_MAY_CALM_DOWN = 0x4F262824;
constexpr int32_t AV_MUSIC_STATE_NORMAL = 0, AV_MUSIC_STATE_COMBAT = 2;
