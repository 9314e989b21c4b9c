// The kinds of views, and the masks by which they are found.
#pragma once

#include <cstdint>

// A filter's first bits select views. The others exclude some of these, or put them last.
enum EAvFilter : uint32_t {
    // Characters by their allegiance
    AV_FILTER_FRIEND = 0x1,
    AV_FILTER_ANIMAL = 0x2,
    AV_FILTER_FOE = 0x8,
    AV_FILTER_COMPANION = 0x10,
    AV_FILTER_MINION = 0x40,
    AV_FILTER_NPC = 0x80,
    AV_FILTER_CHARS = 0xDB,
    // and characters with these properties, whatever their allegiance
    AV_FILTER_MARKED_NPC = 0x4,
    AV_FILTER_HENCHMAN = 0x20,
    AV_FILTER_PLAYER = 0x100,

    AV_FILTER_GADGET = 0x200,
    AV_FILTER_ITEM = 0x400,

    // NO_DEAD_FRIEND and NO_LIVING_FRIEND each begin a run of six bits, one for each allegiance.
    AV_FILTER_NO_DEAD_FRIEND = 0x800,
    AV_FILTER_NO_LIVING_FRIEND = 0x40000,
    AV_FILTER_NO_DEAD = 0x1F800,
    AV_FILTER_NO_LIVING = 0xFC0000,
    AV_FILTER_NO_SPENT_CORPSE = 0x20000,
    AV_FILTER_NO_RESERVED_ITEM = 0x1000000,
    AV_FILTER_NO_CONTROLLED = 0x2000000,

    // AV_FILTER_…_LAST: these agents are found only after all others, as if they were further away.
    AV_FILTER_DEAD_LAST = 0x4000000,
    AV_FILTER_NPC_LAST = 0x8000000,
};

// Each value is also the filter for all views of the type.
enum EAvType : uint32_t {
    AV_TYPE_NONE = 0,
    AV_TYPE_CHAR = AV_FILTER_CHARS,
    AV_TYPE_GADGET = AV_FILTER_GADGET,
    AV_TYPE_ITEM = AV_FILTER_ITEM,
};

// What the automatic target follows: where the camera looks, or where the player walks.
enum EAvAutoTargetMode : uint32_t { AV_AUTO_TARGET_FACING, AV_AUTO_TARGET_WALKING, AV_AUTO_TARGET_MODES };

enum EAvColorVariant : uint32_t { AV_COLOR_MARKER, AV_COLOR_TEXT };
