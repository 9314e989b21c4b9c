// The player's commands, for the game view and the panels. A command whose condition fails does nothing. In
// the comments, "alive" means that there is a living controlled character, and "in a game" a map with
// fighting. Walking, attributes and skill bars change at once, all else when the server answers.
//
//     if (CharCliSkillTargetIsValid(skill.targetType, target)) CharCliSkillUseOnTarget(own, 0, target, false);
#pragma once

#include "Vq/Const/ConstTabard.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/CharMerchantMsg.h"
#include "Vq/Protocol/CharSceneMsg.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

// Walking: alive, and in a map

// For keys or a stick. `direction` is a unit vector. `forward` and `strafe` are the signs of the direction as
// the character sees it; left is negative. With `send` the server is told, which isn't necessary for each
// small change.
void CharCliMoveDirection(Coord2f direction, float distance, int forward, int strafe, bool send);
void CharCliMoveToMapPoint(const AgentPoint& point);
// Stops the character, and reports its position to the server.
void CharCliReportPosition();
// Ends the client's prediction, and leaves the character to the server.
void CharCliResetMovement();
void CharCliRotate(float rotation);  // from −1 to 1; 0 stops

// The direction in which the character faces when it stands; (0, 0) without a controlled character.
Coord2f CharCliGetHeading();
void CharCliSetHeading(Coord2f direction);
// The character turns to the heading by itself only while this is set.
void CharCliSetCameraInside(bool isInside);
bool CharCliIsHeld();
// Whether the character has just been walking a way that the player didn't steer. The camera may then swing
// behind it.
bool CharCliTurnedRecently();
// For game masters.
void CharCliTeleport(const AgentPoint& point);

// Acting on agents: alive, but in a game for CharCliAttack. `isCalled` tells the party.

void CharCliAttack(AgentId target, bool isCalled);
void CharCliFollow(AgentId target);
void CharCliTalk(AgentId target, bool isCalled);
void CharCliPickUp(AgentId target, bool isCalled);
void CharCliUseGadget(AgentId target, bool isCalled);
void CharCliUseOnGadget(AgentId gadget, uint32_t item);
void CharCliRequestTrade(AgentId target);
void CharCliCancelAction();
bool CharCliDialogReply(uint32_t reply);  // returns whether it was sent
void CharCliGadgetReply(uint32_t reply);
// No condition.
void CharCliSetTarget(AgentId target, AgentId autoTarget);

// Skills and attributes

// Alive, in a game, and with a usable skill. Returns whether the command was sent.
bool CharCliSkillUseOnTarget(AgentId agent, uint32_t hotKey, AgentId target, bool isCalled);
void CharCliDropUpkeep(uint32_t buffId);
// In outposts, and during character creation.
void CharCliSkillbarSetSlot(AgentId agent, uint32_t hotKey, CharSkillCopy skill);
void CharCliSkillbarLoad(AgentId agent, std::span<const uint32_t> skills);
void CharCliSkillbarSwapSlots(AgentId agent, uint32_t first, uint32_t second);
void CharCliSkillPlace(std::optional<uint32_t> hotKey);  // alive; nothing declines the offer
void CharCliSkillCapture(uint32_t skill);
void CharCliSkillCaptureCancel();

void CharCliAttribIncrease(AgentId agent, ECharAttrib attribute);
void CharCliAttribDecrease(AgentId agent, ECharAttrib attribute);
void CharCliAttribSend(AgentId agent, std::span<const std::pair<ECharAttrib, uint32_t>> ranks);
void CharCliProfessionSetSecondary(AgentId agent, ECharProfession profession);
// During character creation. Chapter 0 stands for a PvP character.
void CharCliSendCreationProfession(uint32_t chapter, ECharProfession profession);

// Telling the party

void CharCliSendCallout(ECharCallout kind, AgentId agent);
void CharCliSendUpkeepCallout(AgentId agent, uint32_t buffId);
void CharCliSendEffectCallout(AgentId agent, uint32_t skill);
void CharCliSendSkillCallout(AgentId agent, uint32_t skill);
void CharCliSendWeaponsCallout(AgentId agent, uint32_t weapon, uint32_t offhand);
// At most CHAR_MAX_DRAW_MINIMAP_KNOT_COUNT knots.
void CharCliCompassSendStroke(uint32_t stroke, std::span<const CharKnot> knots);

// Heroes and pets

// In outposts. HEROES dismisses all heroes.
void CharCliHeroAdd(uint32_t hero);
void CharCliHeroKick(uint32_t hero);
void CharCliHeroSetAiMode(AgentId agent, uint32_t mode);
void CharCliHeroLockTarget(AgentId agent, AgentId target);  // 0 unlocks the target
void CharCliHeroDropBundle(AgentId agent);
void CharCliHeroToggleSkill(AgentId agent, uint32_t hotKey);  // whether the hero uses the skill by itself
// In a game. Without a point the flag is removed.
void CharCliHeroUseSkill(AgentId agent, uint32_t hotKey, AgentId target);
void CharCliHeroReleaseSkill(AgentId agent, uint32_t hotKey);
void CharCliHeroPlaceFlag(AgentId agent, const std::optional<AgentPoint>& point);
void CharCliPartyPlaceFlag(const std::optional<AgentPoint>& point);
// Gives the mercenary the present name and look of the player's character, or empties its place.
void CharCliHeroSetMercenary(uint32_t hero, uint32_t voice);
void CharCliHeroClearMercenary(uint32_t hero);

// Items

void CharCliItemUse(uint32_t item);  // equips the item
void CharCliItemUseOnHero(AgentId agent, uint32_t item);
void CharCliItemUnequip(EItemEquipSlot slot, uint32_t bagId, uint32_t place);
void CharCliHeroItemUnequip(AgentId agent, EItemEquipSlot slot, uint32_t bagId, uint32_t place);
void CharCliWeaponSetSwitch(uint32_t set);
bool CharCliDropItem(uint32_t item, uint32_t quantity = 1);  // in a game; returns whether it was sent
void CharCliDropGold(uint32_t gold);
void CharCliDropBundle();

// Merchants: alive

// At most CHAR_MAX_TRANSACT_ITEM_COUNT items, with a quantity for each or none at all.
struct CharGoods {
    uint32_t gold = 0;
    std::span<const uint32_t> items = {};
    std::span<const uint8_t> quantities = {};
};
// Both return whether they were sent.
bool CharCliTransact(ECharTransaction service, const CharGoods& given, const CharGoods& received);
bool CharCliRequestQuote(ECharTransaction service, bool isInquiry, const CharGoods& given,
                         const CharGoods& received);
void CharCliDropQuote(ECharTransaction service);
void CharCliGuildAddService(uint32_t guildService, uint32_t gold, std::span<const uint32_t> items);
void CharCliGuildDonateFaction(uint32_t faction, uint32_t points);
void CharCliGuildRegister(uint32_t gold, std::u16string_view name, std::u16string_view tag);
void CharCliGuildSetTabard(uint32_t gold, const GuildTabard& tabard);
void CharCliAcctNameSet(std::u16string_view name);

// Quests, looks and the rest

void CharCliQuestAbandon(uint32_t quest);
void CharCliQuestRequestDescription(uint32_t quest);
void CharCliQuestSetActive(uint32_t quest);
void CharCliQuestSetMissionActive();

void CharCliSendAppearance(uint32_t appearance);
void CharCliSetVisibilityFlags(uint32_t bits, uint32_t mask);
void CharCliTitleDisplay(uint32_t title);
void CharCliTitleHide();
void CharCliVote(std::u16string_view name, uint32_t reason);

void CharCliObserveAutomatically(bool isOn);
void CharCliObserveAgent(AgentId agent);
void CharCliObservePlayer(uint32_t player);
void CharCliObserveMarker(uint32_t marker);
