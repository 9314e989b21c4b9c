// The account client: what the game server has said of the player's account, not of his character. The state
// belongs to the current context, on the interactive thread. UiMsgAccount.h has the broadcasts of changes,
// AccountCliTemplate.h the saved builds.
//
//     if (AccountCliUnlockGetSkillBits().Test(skill)) AddRow(skill);
#pragma once

#include "Base/Rtl/BitArray.h"
#include "Vq/Const/ConstAccount.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Msg/UiMsgAccount.h"

// Call it once at start-up, before contexts are made.
void AccountCliRegister();
// Call it when the game is left. Unlocks are kept.
void AccountCliReset();

uint32_t AccountCliFeatureGetTotal(uint32_t feature);
uint32_t AccountCliFeatureGetAvailable(uint32_t feature);
// ACCOUNT_PROMOTIONS if there is none.
uint32_t AccountCliPromotionGetCurrent();

// Whether the server has listed the upgrades.
bool AccountCliUnlockIsReady();
const CBitArray& AccountCliUnlockGetUpgradeBits();
const CBitArray& AccountCliUnlockGetSkillBits();
// If the account has unlocked the upgrade, the texts have the account's own values.
ItemTexts AccountCliUnlockGetDescription(uint32_t unlock, uint32_t style);
