// The kinds of views, and the masks by which they are found.
#pragma once

#include <cstdint>

// A filter names whom it takes, and then whom of those it leaves out.
enum EAvFilter : uint32_t {
    // Characters by their allegiance
    AV_FILTER_FRIEND = 0x1,
    AV_FILTER_ANIMAL = 0x2,
    AV_FILTER_FOE = 0x8,
    AV_FILTER_COMPANION = 0x10,
    AV_FILTER_MINION = 0x40,
    AV_FILTER_NPC = 0x80,
    AV_FILTER_CHARS = 0xDB,
    // and whatever that is
    AV_FILTER_MARKED_NPC = 0x4,
    AV_FILTER_HENCHMAN = 0x20,
    AV_FILTER_PLAYER = 0x100,

    AV_FILTER_GADGET = 0x200,
    AV_FILTER_ITEM = 0x400,

    // Each of these two begins a run of six bits, one for each allegiance.
    AV_FILTER_NO_DEAD_FRIEND = 0x800,
    AV_FILTER_NO_LIVING_FRIEND = 0x40000,
    AV_FILTER_NO_DEAD = 0x1F800,
    AV_FILTER_NO_LIVING = 0xFC0000,
    AV_FILTER_NO_SPENT_CORPSE = 0x20000,
    AV_FILTER_NO_RESERVED_ITEM = 0x1000000,
    AV_FILTER_NO_CONTROLLED = 0x2000000,

    // Those that only come after the others, as if they stood further off.
    AV_FILTER_DEAD_LAST = 0x4000000,
    AV_FILTER_NPC_LAST = 0x8000000,
};

// Each is also the filter that takes all of its kind.
enum EAvType : uint32_t {
    AV_TYPE_NONE = 0,
    AV_TYPE_CHAR = AV_FILTER_CHARS,
    AV_TYPE_GADGET = AV_FILTER_GADGET,
    AV_TYPE_ITEM = AV_FILTER_ITEM,
};

// What the automatic target follows: where the camera looks, or where the player walks.
enum EAvAutoTargetMode : uint32_t { AV_AUTO_TARGET_FACING, AV_AUTO_TARGET_WALKING, AV_AUTO_TARGET_MODES };

enum EAvColorVariant : uint32_t { AV_COLOR_MARKER, AV_COLOR_TEXT };
