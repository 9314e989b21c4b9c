// The account client: what the game server has said of the player's account rather than of his character. It
// belongs to the current context, on the interactive thread; UiMsgAccount.h tells of changes. Saved builds
// are in AccountCliTemplate.h.
//
//     if (AccountCliUnlockGetSkillBits().Test(skill)) AddRow(skill);
#pragma once

#include "Base/Rtl/BitArray.h"
#include "Vq/Const/ConstAccount.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Msg/UiMsgAccount.h"

// Once at start-up, before contexts are made.
void AccountCliRegister();
// When the game is left. Unlocks stay.
void AccountCliReset();

uint32_t AccountCliFeatureGetTotal(uint32_t feature);
uint32_t AccountCliFeatureGetAvailable(uint32_t feature);
// ACCOUNT_PROMOTIONS for none.
uint32_t AccountCliPromotionGetCurrent();

// Whether the server has listed the upgrades.
bool AccountCliUnlockIsReady();
const CBitArray& AccountCliUnlockGetUpgradeBits();
const CBitArray& AccountCliUnlockGetSkillBits();
// With the account's own values, where it has unlocked the upgrade.
ItemTexts AccountCliUnlockGetDescription(uint32_t unlock, uint32_t style);
