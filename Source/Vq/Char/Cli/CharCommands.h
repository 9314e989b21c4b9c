// What the player does, for the game view and the panels. A command whose condition fails does nothing, and
// says nothing: "alive" needs a controlled character that lives, and "in a game" a map where there is
// fighting. Walking, attributes and the skill bar change at once; all else when the server answers.
//
//     if (CharCliSkillTargetIsValid(skill.targetType, target)) CharCliSkillUseOnTarget(own, 0, target, false);
#pragma once

#include "Vq/Const/ConstTabard.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/CharSceneMsg.h"
#include "Vq/Protocol/CharVendorMsg.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

// Walking. Alive, and with a map.

// By keys or a stick: so far along a unit vector. The signs say how that lies to where the character looks,
// and left is negative. The server needn't hear of each small change.
void CharCliMoveDirection(Coord2f direction, float distance, int forward, int strafe, bool send);
void CharCliMoveToMapPoint(const AgentPoint& point);
// Stops, and tells the server where.
void CharCliReportPosition();
// Leaves the character to the server.
void CharCliResetMovement();
void CharCliRotate(float rotation);  // from −1 to 1; 0 stops

// Where it is to look when it stands; (0, 0) without a controlled character.
Coord2f CharCliGetHeading();
void CharCliSetHeading(Coord2f direction);
// Only while this is set does it turn that way by itself.
void CharCliSetCameraInside(bool isInside);
bool CharCliIsHeld();
// Whether it has just been walking a way that the player did not steer, so that the camera may swing behind.
bool CharCliTurnedRecently();
// For game masters.
void CharCliTeleport(const AgentPoint& point);

// Acting on agents. Alive, but for the attack, which is in a game. With `isCalled` the party is told.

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
// Always.
void CharCliSetTarget(AgentId target, AgentId autoTarget);

// Skills and attributes

// Alive and in a game, with a skill that is ready and can be used. Returns whether it was sent.
bool CharCliSkillUseOnTarget(AgentId agent, uint32_t hotKey, AgentId target, bool isCalled);
void CharCliDropUpkeep(uint32_t buffId);
// In outposts, and while a character is made.
void CharCliSkillbarSetSlot(AgentId agent, uint32_t hotKey, CharSkillCopy skill);
void CharCliSkillbarLoad(AgentId agent, std::span<const uint32_t> skills);
void CharCliSkillbarSwapSlots(AgentId agent, uint32_t first, uint32_t second);
void CharCliSkillPlace(std::optional<uint32_t> hotKey);  // alive; none declines the offer
void CharCliSkillCapture(uint32_t skill);
void CharCliSkillCaptureCancel();

void CharCliAttribIncrease(AgentId agent, ECharAttrib attribute);
void CharCliAttribDecrease(AgentId agent, ECharAttrib attribute);
void CharCliAttribSend(AgentId agent, std::span<const std::pair<ECharAttrib, uint32_t>> ranks);
void CharCliProfessionSetSecondary(AgentId agent, ECharProfession profession);
// While a character is made. Chapter 0 is one for matches.
void CharCliSendCreationProfession(uint32_t chapter, ECharProfession profession);

// Telling the party

void CharCliSendCallout(ECharCallout kind, AgentId agent);
void CharCliSendUpkeepCallout(AgentId agent, uint32_t buffId);
void CharCliSendEffectCallout(AgentId agent, uint32_t skill);
void CharCliSendSkillCallout(AgentId agent, uint32_t skill);
void CharCliSendWeaponsCallout(AgentId agent, uint32_t weapon, uint32_t offhand);
// At most CHAR_MAX_DRAW_MINIMAP_KNOT_COUNT.
void CharCliCompassSendStroke(uint32_t stroke, std::span<const CharKnot> knots);

// Heroes and pets

// In outposts. HEROES sends them all away.
void CharCliHeroAdd(uint32_t hero);
void CharCliHeroKick(uint32_t hero);
void CharCliHeroSetAiMode(AgentId agent, uint32_t mode);
void CharCliHeroLockTarget(AgentId agent, AgentId target);  // 0 frees it
void CharCliHeroDropBundle(AgentId agent);
void CharCliHeroToggleSkill(AgentId agent, uint32_t hotKey);  // whether it uses that one unasked
// In a game. No point takes the flag away.
void CharCliHeroUseSkill(AgentId agent, uint32_t hotKey, AgentId target);
void CharCliHeroReleaseSkill(AgentId agent, uint32_t hotKey);
void CharCliHeroPlaceFlag(AgentId agent, const std::optional<AgentPoint>& point);
void CharCliPartyPlaceFlag(const std::optional<AgentPoint>& point);
// The mercenary takes the name and looks that the player's character has now, or its place is emptied.
void CharCliHeroSetMercenary(uint32_t hero, uint32_t voice);
void CharCliHeroClearMercenary(uint32_t hero);

// Items

void CharCliItemUse(uint32_t item);  // equips it
void CharCliItemUseOnHero(AgentId agent, uint32_t item);
void CharCliItemUnequip(EItemEquipSlot slot, uint32_t bagId, uint32_t place);
void CharCliHeroItemUnequip(AgentId agent, EItemEquipSlot slot, uint32_t bagId, uint32_t place);
void CharCliWeaponSetSwitch(uint32_t set);
bool CharCliDropItem(uint32_t item, uint32_t quantity = 1);  // in a game; returns whether it was sent
void CharCliDropGold(uint32_t gold);
void CharCliDropBundle();

// Merchants. Alive.

// At most CHAR_MAX_TRANSACT_ITEM_COUNT items, and a quantity for each or none.
struct CharGoods {
    uint32_t gold = 0;
    std::span<const uint32_t> items = {};
    std::span<const uint8_t> quantities = {};
};
// These two return whether they were sent.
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
