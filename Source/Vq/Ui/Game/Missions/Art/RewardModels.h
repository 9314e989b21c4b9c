// The sequences that the reward screen plays on its emblems. GmReward.cpp chooses emblem and sequence.
// Constants only, since the tool that makes the models uses them too.
#pragma once

#include <cstdint>

enum ERewardSequence : uint32_t {
    REWARD_SEQUENCE_WHOLE = 0x35E6AE29,  // the emblem of a quest
    REWARD_SEQUENCE_CLEARED = 0xD08981E2,

    // Medals
    REWARD_SEQUENCE_BRONZE = 0x31E4DA33,
    REWARD_SEQUENCE_SILVER = 0x36375250,
    REWARD_SEQUENCE_GOLD = 0x3000A470,

    // A mission's two goals. Each is half of the emblem.
    REWARD_SEQUENCE_FIRST_GOAL = 0xEED59343,
    REWARD_SEQUENCE_SECOND_GOAL = 0xEFFC3528,
    REWARD_SEQUENCE_FIRST_JOINS = 0xCB8A2E7F,  // the other half is there already
    REWARD_SEQUENCE_SECOND_JOINS = 0xB23844D1,

    // The emblem for hard mode has these sequences under other names.
    REWARD_SEQUENCE_BOTH_GOALS = REWARD_SEQUENCE_SILVER,
    REWARD_SEQUENCE_HARD_BRONZE = REWARD_SEQUENCE_FIRST_GOAL,
};
