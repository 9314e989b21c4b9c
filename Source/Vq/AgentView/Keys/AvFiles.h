// Models and sounds that the views of characters, gadgets and items use by themselves. Constants only, so
// that makers of these files can include them.
#pragma once

#include "Base/File/FilePath.h"

enum : FileId {
    // Marks
    AV_FILE_TARGET_CURSOR = 0x2389,
    AV_FILE_ITEM_MARKER = 0x5A3A,
    AV_FILE_ITEM_CARRIER = 0x14A68,  // invisible: its only sequence throws the model at its origin

    // Linked to a character's model
    AV_FILE_NOCKED_ARROW = 0x2136,
    AV_FILE_REGION_MARK = 0x3A52,  // on players' heads, in AV_MARKED_REGIONS
    AV_FILE_STATUS_MARK = 0x2FB2B,

    // Played once on a character
    AV_FILE_LEVEL_GAINED = 0x23E6,
    AV_FILE_HEALED = 0x23E1,
    AV_FILE_DRAINED = 0x23DE,
    AV_FILE_SKILL_BROKEN = 0x56CF,
    AV_FILE_IMPACT = 0x23D4,
    AV_FILE_IMPACT_PARRIED = 0x45575,
    AV_FILE_IMPACT_CRITICAL = 0x13BCB,
};

constexpr uint32_t AV_MARKED_REGIONS[] = {3, 19};

// The party's flag, followed by the heroes'.
constexpr FileId AV_FILES_FLAG[] = {0x3E2E2, 0x3E2E7, 0x3E2E8, 0x3E2E9, 0x3E2E7, 0x3E2E7, 0x3E2E7, 0x3E2E7};

// Indexed by the map's type of water.
struct AvWaterFiles {
    FileId splash, ripples;
};
constexpr AvWaterFiles AV_FILES_WATER[] = {{0, 0}, {0xA823, 0xA687}, {0x1213F, 0x1213E}, {0, 0x231AE}};

// Dust below the controlled character's feet.
struct AvDustFile {
    uint32_t surface;
    FileId model;
};
constexpr AvDustFile AV_FILES_DUST[] = {{4, 0x23CF}, {44, 0xC8A7}, {24, 0x12139}, {48, 0x2580E}};

// Models that appear with an emote: indexed by its strength, by its number, and for a profession's gesture.
constexpr FileId AV_FILES_GRADED[] = {0x231C0, 0x231C3, 0x25111, 0x2692B, 0x54513};
constexpr FileId AV_FILES_INDEXED[] = {0x542C8, 0x542D3, 0x542DE, 0x542E1, 0x542E4, 0x542E7,
                                       0x542EA, 0x542ED, 0x542F0, 0x542F3, 0x542F6, 0x542F9};
constexpr FileId AV_FILES_GESTURE[] = {0x55FAB, 0x55FAE};

// Indexed by profession.
struct AvEmoteFiles {
    FileId prop;  // one for each hand
    FileId danceProp = 0;
    FileId dancers[2] = {};  // the partners of a male and of a female character
};
constexpr AvEmoteFiles AV_FILES_EMOTE[] = {
    {0x2358C},
    {0x2358D},
    {0x2358E},
    {0x2358C},
    {0x2358B},
    {0x23588},
    {0x2ACEA},
    {0x2ACE9, 0, {0x2F2A3, 0x2F2A8}},
    {0x2ACEF, 0, {0x2F2A9, 0x2F2AA}},
    {0x4324E, 0x42874},
    {0x4324D, 0x4286F},
};

// Weapons that a status puts into a character's hands instead of its own.
enum : FileId {
    AV_FILE_CONJURED_JAVELIN = 0x5A2D0,
    AV_FILE_CONJURED_BLADE = 0x5A2CF,
    AV_FILE_CONJURED_SHIELD = 0x5A2CC,
    AV_FILE_BORROWED_BLADE = 0x3838,
    AV_FILE_BORROWED_KNIFE = 0x26ABA,
    AV_FILE_OFFHAND_CHARM = 0x2AF0D,
    AV_FILE_SECOND_HAMMER = 0x3852D,

    // Burning weapons.
    AV_FILE_KINDLED_HAMMER = 0x25815,
    AV_FILE_KINDLED_BOW = 0x25818,
    AV_FILE_KINDLED_GLAIVE = 0x2581B,
    AV_FILE_KINDLED_ROD = 0x2581E,
    AV_FILE_KINDLED_STAFF = 0x25821,
    AV_FILE_KINDLED_SWORD = 0x25824,
    AV_FILE_KINDLED_KNIFE = 0x282B1,
    AV_FILE_KINDLED_FLAIL = 0x40D87,
    AV_FILE_KINDLED_JAVELIN = 0x40D88,
};

// Sounds of an item that lands, and of one that is picked up.
struct AvItemSounds {
    FileId landing, pickUp;
};
constexpr AvItemSounds AV_SOUNDS_ITEM = {0x165D7, 0x165DE}, AV_SOUNDS_ARMOR = {0x165D2, 0x165D3},
                       AV_SOUNDS_HEAVY = {0x165DC, 0x165DD}, AV_SOUNDS_METAL = {0x165E1, 0x165E2},
                       AV_SOUNDS_WOOD = {0x165EA, 0x165EB}, AV_SOUNDS_CLOTH = {0x165D4, 0x165D5},
                       AV_SOUNDS_VIAL = {0x165E3, 0x165E4}, AV_SOUNDS_COINS = {0x165D6, 0x165DB};
