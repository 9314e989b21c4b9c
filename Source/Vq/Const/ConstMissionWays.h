// Of ConstMission.h's values, those that few rules ask for.
#pragma once

#include "Vq/Const/ConstMission.h"

constexpr uint32_t MISSION_DUELS = 797;              // an outpost for duellists
constexpr uint32_t MISSION_FLAG_CHOICE = 0x10'0000;  // its leader chooses one of several missions

constexpr EMissionType MISSION_TYPE_TRAINING{7};
constexpr EMissionType MISSION_TYPE_TOURNAMENT{8};
constexpr EMissionType MISSION_TYPE_TRIAL{9};  // against the clock or a score
constexpr EMissionType MISSION_TYPE_CHALLENGE{11};
constexpr EMissionType MISSION_TYPE_TEAM_ARENA{12};  // where teams meet
constexpr EMissionType MISSION_TYPE_DEPTHS{17};
