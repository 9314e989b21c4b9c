// The heroes, skills and upgrades that all of the account's characters may use in PvP.
#include "Net/Msg/MsgChannel.h"
#include "Vq/Account/Cli/AccountState.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Item/ItemName.h"
#include "Vq/Protocol/AccountMsg.h"

static void OnHeroLock(const AccountMsgHeroLock& message) {
    FrameBroadcastMsg(UI_MSG_UNLOCKED_HERO_REMOVED, message.hero);
}

static void OnHeroUnlock(const AccountMsgHeroUnlock& message) {
    if (!message.isQuiet)
        FrameBroadcastMsg(UI_MSG_UNLOCKED_HERO_ADDED, {message.hero, message.profession, message.composites});
}

static void OnHeroes(const AccountMsgHeroes&) { FrameBroadcastMsg(UI_MSG_UNLOCKED_HEROES); }

static void OnSkillLock(const AccountMsgSkillLock& message) {
    AccountGetState().skillBits.Clear(message.skill);
    FrameBroadcastMsg(UI_MSG_UNLOCKED_SKILL_REMOVED, message.skill);
}

static void OnSkillUnlock(const AccountMsgSkillUnlock& message) {
    AccountGetState().skillBits.Set(message.skill);
    if (!message.isQuiet) FrameBroadcastMsg(UI_MSG_UNLOCKED_SKILL_ADDED, message.skill);
}

static void OnSkills(const AccountMsgSkills& message) {
    CBitArray& bits = AccountGetState().skillBits;
    bits.SetBytes(std::as_bytes(std::span(message.words)));
    // Bits beyond the table's end stand for no skill.
    while (const std::optional<size_t> stray = bits.FindFirstSet(SKILLS)) bits.Clear(*stray);
    FrameBroadcastMsg(UI_MSG_UNLOCKED_SKILLS);
}

static TArray<ItemCode> GetCodes(const AccountMsgCodes& sent) {
    TArray<ItemCode> codes;
    for (const uint32_t word : sent.words) codes.Emplace(word);
    return codes;
}

static void OnUpgradeLock(const AccountMsgUpgradeLock& message) {
    AccountState& state = AccountGetState();
    if (!state.upgrades.erase(message.unlock)) return;
    state.upgradeBits.Clear(message.unlock);
    FrameBroadcastMsg(UI_MSG_UNLOCKED_UPGRADE_REMOVED, message.unlock);
}

static void OnUpgradeUnlock(const AccountMsgUpgradeUnlock& message) {
    AccountState& state = AccountGetState();
    state.upgrades[message.unlock] = GetCodes(message.codes);
    state.upgradeBits.Set(message.unlock);
    if (message.isQuiet) return;
    const ItemTexts texts = AccountCliUnlockGetDescription(message.unlock, ITEM_NAME_COLORED);
    FrameBroadcastMsg(UI_MSG_UNLOCKED_UPGRADE_ADDED, {message.unlock, texts.name, texts.tooltip,
                                                      ConstItemPvpGetUnlock(message.unlock).fileId});
}

static void OnUpgradeStage(const AccountMsgUpgradeStage& message) {
    AccountGetState().stagedUpgrades[message.unlock] = GetCodes(message.codes);
}

static void OnUpgradesCommit(const AccountMsgUpgradesCommit&) {
    AccountState& state = AccountGetState();
    state.upgrades = std::exchange(state.stagedUpgrades, {});
    state.upgradeBits.ClearAll();
    for (const auto& [unlock, codes] : state.upgrades) state.upgradeBits.Set(unlock);
    state.hasUpgrades = true;
    FrameBroadcastMsg(UI_MSG_PVP_UNLOCKS);
}

void AccountUnlocksRegister() {
    MsgChannelRegister(MsgHandlers<OnHeroLock, OnHeroUnlock, OnHeroes, OnSkillLock, OnSkillUnlock, OnSkills,
                                   OnUpgradeLock, OnUpgradeUnlock, OnUpgradeStage, OnUpgradesCommit>());
}

bool AccountCliUnlockIsReady() { return AccountGetState().hasUpgrades; }
const CBitArray& AccountCliUnlockGetUpgradeBits() { return AccountGetState().upgradeBits; }
const CBitArray& AccountCliUnlockGetSkillBits() { return AccountGetState().skillBits; }

ItemTexts AccountCliUnlockGetDescription(uint32_t unlock, uint32_t style) {
    const AccountUpgrades& upgrades = AccountGetState().upgrades;
    const auto own = upgrades.find(unlock);
    if (own != upgrades.end()) return ItemCliPvpUnlockGetDescription(unlock, style, own->second);
    return ItemCliPvpUnlockGetDescription(unlock, style, ConstItemPvpGetUnlock(unlock).codes);
}
