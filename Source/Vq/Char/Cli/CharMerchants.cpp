#include "Vq/Char/Cli/CharMerchants.h"

#include "Vq/Char/Cli/CharContext.h"

namespace {

constexpr size_t LIST_MAX = 8192;  // more than the number of skills

bool IsTaught(uint32_t id) { return id != SKILL_EMPTY && id < SKILLS; }

bool AreSkills(std::span<const uint32_t> ids) {
    return std::ranges::all_of(ids, [](uint32_t id) { return id < SKILLS; });
}

void OnUnlockHeroes(const CharMsgUnlockHeroes& message) {
    FrameBroadcastMsg(UI_MSG_VENDOR_HERO_LIST, {message.service, message.heroes});
}

void OnItemUnlocked(const CharMsgItemUnlocked& message) {
    FrameBroadcastMsg(UI_MSG_VENDOR_ITEM_UNLOCKED, {message.oldItem, message.newItem});
}

void OnQuote(const CharMsgQuote& message) {
    FrameBroadcastMsg(UI_MSG_VENDOR_QUOTE, {message.item, message.price});
}

void OnDone(const CharMsgTransactDone& message) {
    FrameBroadcastMsg(UI_MSG_VENDOR_TRANSACT_DONE, *message.service);
}

void OnFailed(const CharMsgTransactFailed& message) {
    FrameBroadcastMsg(UI_MSG_VENDOR_TRANSACT_FAILED, {message.service, message.error});
}

void OnCaptureEnd(const CharMsgCaptureEnd&) { FrameBroadcastMsg(UI_MSG_SKILL_CAPTURE_END); }

}  // namespace

void CCharMerchants::Listen(CMsgChannel& channel) {
    using Self = CCharMerchants;
    channel.Register(
        MsgHandlers<&Self::OnList<CharMsgListItems, &Self::m_first>,
                    &Self::OnList<CharMsgListSkills, &Self::m_first>,
                    &Self::OnList<CharMsgListPrices, &Self::m_second>,
                    &Self::OnList<CharMsgListBosses, &Self::m_second>, &Self::OnListUnlocks,
                    &Self::OnMerchant, &Self::OnServicePlain, &Self::OnServiceItems, &Self::OnServiceCollect,
                    &Self::OnServiceFeeItems, &Self::OnServiceGuild, &Self::OnServiceFaction,
                    &Self::OnServiceSkills, &Self::OnServiceTrader, &Self::OnUnlockItems, &Self::OnPrices,
                    &Self::OnUnlockSkills, &Self::OnCaptureOpen, &Self::OnSkillOffer>(),
        *this);
    channel.Register(MsgHandlers<OnUnlockHeroes, OnItemUnlocked, OnQuote, OnDone, OnFailed, OnCaptureEnd>());
}

void CCharMerchants::Reset() {
    TakeBoth();
    m_merchant = 0;
    m_isNewMerchant = false;
}

// Lists

void CCharMerchants::Gather(List& list, std::span<const uint32_t> values) {
    if (list.Count() + values.size() > LIST_MAX) return CharRefuse("A merchant's list is too long");
    list.Append(values);
}

void CCharMerchants::OnListUnlocks(const CharMsgListUnlocks& message) {
    Gather(message.kind == message.LOCKED ? m_second : m_first, message.values);
}

std::pair<CCharMerchants::List, CCharMerchants::List> CCharMerchants::TakeBoth() {
    return {std::exchange(m_first, {}), std::exchange(m_second, {})};
}

// Services

void CCharMerchants::OnMerchant(const CharMsgMerchant& message) {
    m_chars.FaceWithControlled(message.agent);
    m_merchant = message.agent;
    m_isNewMerchant = true;
}

void CCharMerchants::Offer(VnServiceParam service) {
    service.merchant = m_merchant;
    service.isNewMerchant = std::exchange(m_isNewMerchant, false);
    FrameBroadcastMsg(UI_MSG_VENDOR_SERVICE, service);
}

void CCharMerchants::OnServicePlain(const CharMsgServicePlain& message) {
    Offer({.service = message.service, .fee = message.fee});
}

void CCharMerchants::OnServiceItems(const CharMsgServiceItems& message) {
    const List items = std::exchange(m_first, {});
    Offer({.service = message.service, .priceFactor = message.priceFactor, .items = items});
}

void CCharMerchants::OnServiceCollect(const CharMsgServiceCollect& message) {
    const List items = std::exchange(m_first, {});
    if (items.IsEmpty()) return CharRefuse("A collector wants no trophy");
    Offer({.service = message.service,
           .items = std::span(items).subspan(1),
           .trophyItem = items[0],
           .description = GameMsgGetCoded(message.description)});
}

void CCharMerchants::OnServiceFeeItems(const CharMsgServiceFeeItems& message) {
    Offer({.service = message.service, .fee = message.fee, .items = message.items});
}

void CCharMerchants::OnServiceGuild(const CharMsgServiceGuild& message) {
    Offer({.service = message.service, .offeredBits = message.offeredBits, .ownedBits = message.ownedBits});
}

void CCharMerchants::OnServiceFaction(const CharMsgServiceFaction& message) {
    Offer({.service = message.service, .faction = message.faction});
}

void CCharMerchants::OnServiceSkills(const CharMsgServiceSkills& message) {
    const List values = std::exchange(m_first, {});
    if (message.service != CHAR_TRANSACTION_LEARN_SKILL) return;
    TArray<VnSkillOffer> skills;
    for (const uint32_t value : values) {
        skills.Add({value & ~message.SKILL_FLAG, bool(value & message.SKILL_FLAG)});
        if (!IsTaught(skills.Top().skill)) return CharRefuse("A trainer offers an unknown skill");
    }
    Offer({.service = message.service, .skills = skills});
}

void CCharMerchants::OnServiceTrader(const CharMsgServiceTrader& message) {
    const bool isBuying = message.service == CHAR_TRANSACTION_TRADE_BUY;
    if (!isBuying && message.service != CHAR_TRANSACTION_TRADE_SELL) return;
    Offer({.service = message.service,
           .traderKind = message.traderKind,
           .unitsPerTrade = message.unitsPerTrade});
}

// Answers to later requests of the pages

void CCharMerchants::OnUnlockItems(const CharMsgUnlockItems& message) {
    const List items = std::exchange(m_first, {});
    FrameBroadcastMsg(UI_MSG_VENDOR_UNLOCK_ITEMS, {message.service, items});
}

void CCharMerchants::OnPrices(const CharMsgPrices& message) {
    const auto [items, prices] = TakeBoth();
    if (items.Count() != prices.Count()) return CharRefuse("A merchant's items and prices don't match");
    FrameBroadcastMsg(UI_MSG_VENDOR_PRICES, {message.service, items, prices});
}

void CCharMerchants::OnUnlockSkills(const CharMsgUnlockSkills& message) {
    const auto [unlocked, locked] = TakeBoth();
    if (!AreSkills(unlocked) || !AreSkills(locked)) return CharRefuse("An unknown skill can't be unlocked");
    FrameBroadcastMsg(UI_MSG_VENDOR_UNLOCK_SKILLS, {message.service, unlocked, locked});
}

// Skills

void CCharMerchants::OnCaptureOpen(const CharMsgCaptureOpen&) {
    const auto [skills, bosses] = TakeBoth();
    if (bosses.IsEmpty() || !std::ranges::all_of(skills, IsTaught))
        return CharRefuse("A capture has no boss, or an unknown skill");
    FrameBroadcastMsg(UI_MSG_OPEN_SKILL_CAPTURE, {bosses, skills});
}

void CCharMerchants::OnSkillOffer(const CharMsgSkillOffer& message) {
    const bool isOwned = m_chars.stores.ownedSkills.GetCopyCount(message.skill) != 0;
    FrameBroadcastMsg(UI_MSG_SKILL_PLACE_OPEN, {message.skill, message.agent, isOwned});
}
