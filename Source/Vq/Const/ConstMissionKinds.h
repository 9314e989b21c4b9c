// The worlds, places and types of missions that only a few rules tell apart, besides those of ConstMission.h.
#pragma once

#include "Vq/Const/ConstMission.h"

constexpr uint32_t MISSION_DUELS = 797;              // an outpost for duellists
constexpr uint32_t MISSION_FLAG_CHOICE = 0x10'0000;  // its leader chooses one of several missions

// Worlds. The oldest is 0, and the last two came later than the far coast.
constexpr uint32_t WORLD_OF_BEGINNERS = 1, WORLD_FAR_COAST = 2, WORLD_OF_MATCHES = 3, WORLD_BORDER = 4,
                   WORLD_UNDER = 5;

constexpr EMissionType MISSION_TYPE_TRAINING{7};
constexpr EMissionType MISSION_TYPE_TOURNAMENT{8};
constexpr EMissionType MISSION_TYPE_TRIAL{9};  // against the clock or a score
constexpr EMissionType MISSION_TYPE_CHALLENGE{11};
constexpr EMissionType MISSION_TYPE_TEAM_ARENA{12};  // where teams meet
constexpr EMissionType MISSION_TYPE_DEPTHS{17};
