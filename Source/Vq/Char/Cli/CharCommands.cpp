// The commands that don't move the character. World/CharMoveCommands.cpp has the others.
#include "Vq/Char/Cli/CharContext.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Item/ItemLook.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Protocol/GadgetMsg.h"

namespace {

CharStores& GetChangeableStores() { return CharContextGet().stores; }

bool SendIf(bool condition, const auto& message) {
    if (condition) MsgConnSend(CharContextGet().GetConn(), message);
    return condition;
}
void Send(const auto& message) { SendIf(true, message); }
bool SendAlive(const auto& message) { return SendIf(CharContextGet().GetControlledAlive(), message); }
bool SendInGame(const auto& message) { return SendIf(CharContextGet().IsInGameMap(), message); }
void SendInOutpost(const auto& message) { SendIf(CharContextGet().IsInOutpost(), message); }

uint8_t ToByte(uint32_t value) { return static_cast<uint8_t>(value); }

CharMsgFlagPlace ToFlagPlace(const std::optional<AgentPoint>& point) {
    return point ? CharMsgFlagPlace{point->x, point->y, point->plane}
                 : CharMsgFlagPlace{INFINITY, INFINITY, 0};
}

CharMsgUnequipping ToUnequipping(EItemEquipSlot slot, uint32_t bagId, uint32_t place) {
    return {slot, static_cast<uint16_t>(bagId), ToByte(place)};
}

CharMsgGoods ToGoods(const CharGoods& goods) { return {goods.gold, goods.items}; }

bool AreWholeStacks(const CharGoods& goods) {
    return std::ranges::equal(goods.items, goods.quantities, [](uint32_t item, uint8_t quantity) {
        return ItemCliValidate(item) && ItemCliGetQuantity(item) == quantity;
    });
}

// The look of the player's character in maps with fighting.
CharHeroLook GetOwnLook(const CharClassData& player) {
    const uint32_t shown = CharCliGetVisibilityFlags() & CHAR_VISIBLE_IN_GAME;
    const InventoryId inventory = ItemCliGetPlayerInventoryId();
    ItemsWorn worn = {};
    for (uint32_t slot = ITEM_EQUIP_CHEST; inventory && slot < ITEM_EQUIP_SLOTS; ++slot)
        if (const ItemId item = ItemCliInventoryGetEquipped(inventory, slot).item)
            worn[slot] = &ItemCliGetData(item);
    if (!(shown & CHAR_VISIBLE_COSTUME)) worn[ITEM_EQUIP_COSTUME] = nullptr;
    if (!(shown & CHAR_VISIBLE_COSTUME_HAT)) worn[ITEM_EQUIP_COSTUME_HAT] = nullptr;
    const ItemLook look = ItemGetLook(worn, player.primary);
    return {player.appearance, look.models, look.colors};
}

}  // namespace

void CharCliCancelAction() { SendAlive(CharMsgCancelAction{}); }
bool CharCliDialogReply(uint32_t reply) { return SendAlive(CharMsgDialogReply{reply}); }
void CharCliGadgetReply(uint32_t reply) { SendAlive(GadgetMsgDialogReply{reply}); }
void CharCliSetTarget(AgentId target, AgentId autoTarget) { Send(CharMsgTarget{target, autoTarget}); }

// Skills and attributes

void CharCliDropUpkeep(uint32_t buffId) {
    SendIf(CharContextGet().GetControlled(), CharMsgDropUpkeep{buffId});
}
void CharCliSkillbarSetSlot(AgentId agent, uint32_t hotKey, CharSkillCopy skill) {
    GetChangeableStores().bars.SetSlot(agent, hotKey, skill);
}
void CharCliSkillbarLoad(AgentId agent, std::span<const uint32_t> skills) {
    GetChangeableStores().bars.Load(agent, skills);
}
void CharCliSkillbarSwapSlots(AgentId agent, uint32_t first, uint32_t second) {
    GetChangeableStores().bars.SwapSlots(agent, first, second);
}
void CharCliSkillPlace(std::optional<uint32_t> hotKey) {
    SendAlive(CharMsgSkillOfferReply{hotKey.value_or(CharMsgSkillOfferReply::DECLINED)});
}
void CharCliSkillCapture(uint32_t skill) { Send(CharMsgCaptureChoose{skill}); }
void CharCliSkillCaptureCancel() { Send(CharMsgCaptureCancel{}); }

void CharCliAttribIncrease(AgentId agent, ECharAttrib attribute) {
    GetChangeableStores().attribs.Increase(agent, attribute);
}
void CharCliAttribDecrease(AgentId agent, ECharAttrib attribute) {
    GetChangeableStores().attribs.Decrease(agent, attribute);
}
void CharCliAttribSend(AgentId agent, std::span<const std::pair<ECharAttrib, uint32_t>> ranks) {
    GetChangeableStores().attribs.Load(agent, ranks);
}
void CharCliProfessionSetSecondary(AgentId agent, ECharProfession profession) {
    Send(CharMsgChooseSecondary{agent, profession});
}
void CharCliSendCreationProfession(uint32_t chapter, ECharProfession profession) {
    Send(CharMsgCreationProfession{ToByte(chapter), profession});
}

// Telling the party

void CharCliSendCallout(ECharCallout kind, AgentId agent) { Send(CharMsgCallout{kind, agent}); }
void CharCliSendUpkeepCallout(AgentId agent, uint32_t buffId) { Send(CharMsgCalloutUpkeep{agent, buffId}); }
void CharCliSendEffectCallout(AgentId agent, uint32_t skill) { Send(CharMsgCalloutEffect{agent, skill}); }
void CharCliSendSkillCallout(AgentId agent, uint32_t skill) { Send(CharMsgCalloutSkill{agent, skill}); }
void CharCliSendWeaponsCallout(AgentId agent, uint32_t weapon, uint32_t offhand) {
    Send(CharMsgCalloutWeapons{agent, weapon, offhand});
}
void CharCliCompassSendStroke(uint32_t stroke, std::span<const CharKnot> knots) {
    Send(CharMsgCompassDraw{stroke, knots});
}

// Heroes and pets

void CharCliHeroAdd(uint32_t hero) {
    ASSERT(GameMsgIsHero(hero));
    SendInOutpost(CharMsgHeroInvite{hero});
}

void CharCliHeroKick(uint32_t hero) {
    ASSERT(GameMsgIsHero(hero) || hero == HEROES);
    SendInOutpost(CharMsgHeroKick{hero});
}

void CharCliHeroSetAiMode(AgentId agent, uint32_t mode) {
    ASSERT(mode < CHAR_AI_MODES);
    Send(CharMsgHeroChooseAiMode{agent, mode});
}

void CharCliHeroToggleSkill(AgentId agent, uint32_t hotKey) {
    ASSERT(hotKey < CHAR_SKILL_HOTKEYS);
    Send(CharMsgHeroToggleSkill{agent, hotKey});
}

void CharCliHeroLockTarget(AgentId agent, AgentId target) { Send(CharMsgHeroLockTarget{agent, target}); }
void CharCliHeroDropBundle(AgentId agent) { Send(CharMsgHeroDropBundle{agent}); }
void CharCliHeroUseSkill(AgentId agent, uint32_t hotKey, AgentId target) {
    GetChangeableStores().bars.Use(agent, hotKey, target);
}
void CharCliHeroReleaseSkill(AgentId agent, uint32_t hotKey) {
    GetChangeableStores().bars.Release(agent, hotKey);
}
void CharCliHeroPlaceFlag(AgentId agent, const std::optional<AgentPoint>& point) {
    SendInGame(CharMsgHeroPlaceFlag{agent, ToFlagPlace(point)});
}
void CharCliPartyPlaceFlag(const std::optional<AgentPoint>& point) {
    SendInGame(CharMsgPartyPlaceFlag{ToFlagPlace(point)});
}

void CharCliHeroSetMercenary(uint32_t hero, uint32_t voice) {
    const CharPlayer& player = CharContextGet().roster.GetPlayer(MissionCliGetPlayerId());
    GetChangeableStores().companions.SetLook(hero, GetOwnLook(player.data), player.name);
    CharCliHeroKick(hero);
    Send(CharMsgMercenaryChoose{hero, voice + 1});
}

void CharCliHeroClearMercenary(uint32_t hero) {
    GetChangeableStores().companions.SetLook(hero, {}, {});
    GetChangeableStores().companions.SetDisabled(hero, true);
    CharCliHeroKick(hero);
    Send(CharMsgMercenaryChoose{hero, 0});
}

// Items

void CharCliItemUse(uint32_t item) { Send(CharMsgItemEquip{item}); }
void CharCliItemUseOnHero(AgentId agent, uint32_t item) { Send(CharMsgHeroItemEquip{agent, item}); }
void CharCliItemUnequip(EItemEquipSlot slot, uint32_t bagId, uint32_t place) {
    Send(CharMsgItemUnequip{ToUnequipping(slot, bagId, place)});
}
void CharCliHeroItemUnequip(AgentId agent, EItemEquipSlot slot, uint32_t bagId, uint32_t place) {
    Send(CharMsgHeroItemUnequip{agent, ToUnequipping(slot, bagId, place)});
}
void CharCliWeaponSetSwitch(uint32_t set) { Send(CharMsgWeaponSetSwitch{ToByte(set)}); }
bool CharCliDropItem(uint32_t item, uint32_t quantity) {
    return SendInGame(CharMsgDropItem{item, ToByte(quantity)});
}
void CharCliDropGold(uint32_t gold) { Send(CharMsgDropGold{gold}); }
void CharCliDropBundle() { SendIf(CharCliControlledGetBundle(), CharMsgDropBundle{}); }

// Merchants

bool CharCliTransact(ECharTransaction service, const CharGoods& given, const CharGoods& received) {
    CharMsgTransact message = {
        service, {ToGoods(given), given.quantities}, {ToGoods(received), received.quantities}};
    ASSERT(message.given.IsValid() && message.received.IsValid());
    if (AreWholeStacks(given)) message.given.quantities = {};
    return SendAlive(message);
}

bool CharCliRequestQuote(ECharTransaction service, bool isInquiry, const CharGoods& given,
                         const CharGoods& received) {
    return SendAlive(CharMsgQuoteRequest{service, isInquiry, ToGoods(given), ToGoods(received)});
}

void CharCliDropQuote(ECharTransaction service) { SendAlive(CharMsgQuoteDrop{service}); }
void CharCliGuildAddService(uint32_t guildService, uint32_t gold, std::span<const uint32_t> items) {
    SendAlive(CharMsgGuildAddService{gold, ToByte(guildService), items});
}
void CharCliGuildDonateFaction(uint32_t faction, uint32_t points) {
    SendAlive(CharMsgGuildDonate{0, ToByte(faction), points});
}
void CharCliGuildRegister(uint32_t gold, std::u16string_view name, std::u16string_view tag) {
    SendAlive(CharMsgGuildRegister{gold, name, tag});
}

void CharCliGuildSetTabard(uint32_t gold, const GuildTabard& tabard) {
    SendAlive(CharMsgGuildTabard{gold, ToByte(tabard.backgroundColor), ToByte(tabard.patternColor),
                                 ToByte(tabard.emblemColor), ToByte(tabard.shape), ToByte(tabard.pattern),
                                 static_cast<uint16_t>(tabard.emblem), ToByte(tabard.style)});
}

void CharCliAcctNameSet(std::u16string_view name) { SendAlive(CharMsgAcctNameChoose{0, name}); }

// Quests, looks and the rest

void CharCliQuestAbandon(uint32_t quest) { GetChangeableStores().quests.Abandon(quest); }
void CharCliQuestRequestDescription(uint32_t quest) {
    GetChangeableStores().quests.RequestDescription(quest);
}
void CharCliQuestSetActive(uint32_t quest) { GetChangeableStores().quests.SetActive(quest); }
void CharCliQuestSetMissionActive() { GetChangeableStores().quests.SetMissionActive(); }

void CharCliSendAppearance(uint32_t appearance) { Send(CharMsgAppearanceChoose{appearance}); }
void CharCliSetVisibilityFlags(uint32_t bits, uint32_t mask) { Send(CharMsgVisibilityChoose{bits, mask}); }
void CharCliTitleDisplay(uint32_t title) { Send(CharMsgTitleShow{title}); }
void CharCliTitleHide() { Send(CharMsgTitleHide{}); }

void CharCliVote(std::u16string_view name, uint32_t reason) {
    ASSERT(reason < CHAR_VOTES);
    Send(CharMsgVote{name, reason});
}

void CharCliObserveAutomatically(bool isOn) { Send(CharMsgObserveAutomatic{isOn}); }
void CharCliObserveAgent(AgentId agent) { Send(CharMsgObserveChooseAgent{agent}); }
void CharCliObservePlayer(uint32_t player) { Send(CharMsgObserveChoosePlayer{player}); }
void CharCliObserveMarker(uint32_t marker) { Send(CharMsgObserveChooseMarker{ToByte(marker)}); }
