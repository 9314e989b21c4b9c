#include "Vq/Account/Cli/AccountCli.h"

#include "Net/Msg/MsgChannel.h"
#include "Vq/Account/Cli/AccountState.h"
#include "Vq/Protocol/AccountMsg.h"

// The player is notified whenever a countdown falls below one of these.
static constexpr uint32_t NOTICE_SECONDS[] = {2700, 1800, 600, 300, 60, 30};

static void OnFeature(const AccountMsgFeature& message) {
    const AccountFeature feature = {message.feature, message.total, message.used};
    *AccountGetState().features.FindOrAdd(feature.feature) = feature;
    FrameBroadcastMsg(UI_MSG_ACCOUNT_FEATURE_ADDED, feature);
}

static void OnNotice(const AccountMsgNotice& message) {
    FrameBroadcastMsg(UI_MSG_ACCOUNT_NOTICE, GameMsgGetLetter(message.text));
}

// Promotions

static uint32_t GetTimeIn(uint32_t seconds) {
    return TimeGetSeconds() + std::min(seconds, ~TimeGetSeconds());
}
static uint32_t GetSecondsTo(uint32_t time) { return time - std::min(time, TimeGetSeconds()); }

static AccountPromotion* FindPromotion(uint32_t promotion) {
    TArray<AccountPromotion>& all = AccountGetState().promotions;
    const auto found = std::ranges::find(all, promotion, &AccountPromotion::promotion);
    return found == all.end() ? nullptr : &*found;
}

static bool IsCurrent(const AccountPromotion& entry) {
    return entry.promotion == AccountCliPromotionGetCurrent();
}

static uint32_t GetSecondsLeft(const AccountPromotion& entry) {
    return std::min(IsCurrent(entry) ? GetSecondsTo(entry.dueTime) : entry.countdownSeconds,
                    GetSecondsTo(entry.endTime));
}

static void StartCountdown(AccountPromotion& entry, uint32_t seconds) {
    entry.countdownSeconds = seconds;
    entry.dueTime = GetTimeIn(seconds);
}

static bool PassNextNotice(AccountPromotion& entry) {
    const bool isDue = entry.noticesPassed < std::size(NOTICE_SECONDS) &&
                       GetSecondsLeft(entry) < NOTICE_SECONDS[entry.noticesPassed];
    entry.noticesPassed += isDue;
    return isDue;
}

static void TellCurrent(const AccountPromotion& entry, uint32_t secondsLeft) {
    FrameBroadcastMsg(UI_MSG_PROMOTION_CHANGED,
                      {entry.promotion, secondsLeft, GetSecondsTo(entry.endTime), entry.endTime});
}

static void OnPromotionAdd(const AccountMsgPromotionAdd& message) {
    AccountPromotion* entry = FindPromotion(message.promotion);
    if (!entry) entry = &AccountGetState().promotions.Emplace();
    *entry = {.promotion = message.promotion, .endTime = GetTimeIn(message.secondsToEnd)};
    StartCountdown(*entry, message.countdownSeconds);
    while (PassNextNotice(*entry)) continue;
    if (IsCurrent(*entry)) TellCurrent(*entry, GetSecondsLeft(*entry));
}

static void OnPromotionShorten(const AccountMsgPromotionShorten& message) {
    AccountPromotion* entry = FindPromotion(message.promotion);
    if (!entry) return;
    if (GetTimeIn(message.countdownSeconds) < entry->dueTime)
        StartCountdown(*entry, message.countdownSeconds);
    while (PassNextNotice(*entry))
        FrameBroadcastMsg(UI_MSG_PROMOTION_NOTICE, {entry->promotion, GetSecondsLeft(*entry), false});
}

static void OnPromotionRemove(const AccountMsgPromotionRemove& message) {
    TArray<AccountPromotion>& all = AccountGetState().promotions;
    const AccountPromotion* entry = FindPromotion(message.promotion);
    if (!entry) return;
    all.RemoveAt(static_cast<size_t>(entry - all.data()));
    FrameBroadcastMsg(UI_MSG_PROMOTION_REMOVED, message.promotion);
    if (all.IsEmpty()) return;
    StartCountdown(all[0], all[0].countdownSeconds);
    TellCurrent(all[0], all[0].countdownSeconds);
}

void AccountCliRegister() {
    PropRegister<AccountState>(PROP_SLOT_ACCOUNT);
    MsgChannelRegister(
        MsgHandlers<OnFeature, OnNotice, OnPromotionAdd, OnPromotionShorten, OnPromotionRemove>());
    AccountUnlocksRegister();
}

void AccountCliReset() {
    AccountState& state = AccountGetState();
    state.features.Clear();
    state.promotions.Clear();
    state.stagedUpgrades.clear();
}

uint32_t AccountCliFeatureGetTotal(uint32_t feature) {
    const AccountFeature* entry = AccountGetState().features.Find(feature);
    return entry ? entry->total : 0;
}

uint32_t AccountCliFeatureGetAvailable(uint32_t feature) {
    const AccountFeature* entry = AccountGetState().features.Find(feature);
    return entry ? entry->total - std::min(entry->used, entry->total) : 0;
}

uint32_t AccountCliPromotionGetCurrent() {
    const TArray<AccountPromotion>& all = AccountGetState().promotions;
    return all.IsEmpty() ? ACCOUNT_PROMOTIONS : all[0].promotion;
}
