// The ids of all of the servers' hints. While one waits to be shown, a client passes over others with its id.
#pragma once

#include <cstdint>

enum EHint : uint32_t {
    // For newcomers, in the order in which they are told.
    HINT_WALK = 1,
    HINT_TALK,
    HINT_LAYOUT,
    HINT_POINTS,
    HINT_HELP,
    HINT_FIGHT,

    HINT_FIRST_SKILL,
    HINT_TARGET = 20,
};
