// The sequences that the reward screen plays on its models. Which model is for which deed stands in
// GmReward.cpp. Constants only, for those who make the models too.
#pragma once

#include <cstdint>

enum ERewardSequence : uint32_t {
    REWARD_SEQUENCE_WHOLE = 0x35E6AE29,  // the emblem of a quest
    REWARD_SEQUENCE_CLEARED = 0xD08981E2,

    // Medals
    REWARD_SEQUENCE_BRONZE = 0x31E4DA33,
    REWARD_SEQUENCE_SILVER = 0x36375250,
    REWARD_SEQUENCE_GOLD = 0x3000A470,

    // A mission's two goals, each a half of the emblem
    REWARD_SEQUENCE_FIRST_GOAL = 0xEED59343,
    REWARD_SEQUENCE_SECOND_GOAL = 0xEFFC3528,
    REWARD_SEQUENCE_FIRST_JOINS = 0xCB8A2E7F,  // the other half is there already
    REWARD_SEQUENCE_SECOND_JOINS = 0xB23844D1,

    // In hard mode both goals together look like the second medal, and the first medal like the first goal.
    REWARD_SEQUENCE_BOTH_GOALS = REWARD_SEQUENCE_SILVER,
    REWARD_SEQUENCE_HARD_BRONZE = REWARD_SEQUENCE_FIRST_GOAL,
};
