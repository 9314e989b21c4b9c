// Features of an account that are granted in numbers and used up one by one, grouped as the player sees them.
//
//     if (const uint32_t unused = UiAccountUnlockCount(type)) Announce(UiAccountUnlockGetText(type), unused);
#pragma once

#include "Engine/Text/CodedString.h"

enum : uint32_t {
    UI_ACCOUNT_UNLOCK_ARMOR,
    UI_ACCOUNT_UNLOCK_ANY_UPGRADE,
    UI_ACCOUNT_UNLOCK_WEAPONS,
    UI_ACCOUNT_UNLOCK_SKILL,
    UI_ACCOUNT_UNLOCK_ELITE_SKILL,
    UI_ACCOUNT_UNLOCK_TYPES,  // also stands for none
};

uint32_t UiAccountUnlockTypeFromFeature(uint32_t feature);
TextId UiAccountUnlockGetText(uint32_t type);
// How many the account hasn't used yet.
uint32_t UiAccountUnlockCount(uint32_t type);
