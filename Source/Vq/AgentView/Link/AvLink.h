// The game-state clients' way to the agent views, which are in a higher layer. Calls do nothing while no
// views are registered, as between maps. Values may be passed on as the server has sent them: the views check
// them. On the interactive thread.
//
//     AvCharQueueAttack(wolf, player);
//     AvCharQueueWaitStrike(wolf);
//     AvCharChangeHealth(player, wolf, -0.1f, 0, 0);      // shown when the wolf's jaws close
#pragma once

#include <functional>
#include <optional>

#include "Vq/AgentView/Link/AvEvents.h"

struct AvBody {
    Coord3f position;  // of the feet
    float height;
    bool isChar;
};

class IAvLink {
public:
    virtual ~IAvLink() = default;

    virtual void Report(AgentId agent, const Av::Event& event) = 0;
    virtual void Defer(std::function<void()> call) = 0;
    virtual std::optional<AvBody> FindBody(AgentId agent) const = 0;
    virtual AgentId GetManualTarget() const = 0;
    virtual bool IsCinematic() const = 0;
};

// The caller keeps ownership, and removes the link with null.
void AvSetLink(IAvLink* link);
// Sends an event to the views. All commands below use this.
void AvReport(AgentId agent, const Av::Event& event);

// Calls the function when all actions queued by now have been shown, which may be at once.
void AvQueueDeferredCall(std::function<void()> call);

// Whether the agent has a view, and is still in the world.
bool AvValidate(AgentId agent);
bool AvIsChar(AgentId agent);
// Zeros if the agent has no view.
Coord3f AvGetPosition(AgentId agent);
float AvGetHeight(AgentId agent);
AgentId AvGetManualTarget();
bool AvIsCinematic();

// Creation and destruction

void AvCreateChar(AgentId agent, uint32_t classId);
void AvCreateCharPlayer(AgentId agent, uint32_t classId, uint32_t player);
void AvDestroyChar(AgentId agent);
// Forgets what was reported of the character. Otherwise it is kept even without a view.
void AvCharDataReset(AgentId agent);

// A character's actions, which are played in turn

void AvCharSetAttackTiming(AgentId agent, float intervalSeconds, float modifier);
// Makes the next attack or attack skill strike twice.
void AvCharSetAlternateAttack(AgentId agent);
void AvCharQueueAttack(AgentId agent, AgentId target, uint32_t isMelee = 0);
void AvCharQueueWaitStrike(AgentId agent);
void AvCharQueueWaitFollowThrough(AgentId agent);
void AvCharQueueInterrupt(AgentId agent);
// An attack skill, which uses the weapon.
void AvCharQueueSkill(AgentId agent, AgentId target, uint32_t skill);
void AvCharQueueSkillWaitStrike(AgentId agent);
void AvCharQueueSkillWaitFollowThrough(AgentId agent);
void AvCharQueueSkillStop(AgentId agent);
// A skill that is cast. It takes its own activation time, unless AvCharQueueActivationTime was called before.
void AvCharQueueInstantSkill(AgentId agent, AgentId target, uint32_t skill);
void AvCharQueueActivationTime(AgentId agent, float seconds);
void AvCharQueueSkillWaitRelease(AgentId agent);
void AvCharQueueInstantStop(AgentId agent);
// The projectile leaves with the strike. AvCharQueueImpactWait needs the same key.
void AvCharQueueProjectile(AgentId agent, const AgentPoint& target, float flightSeconds, uint32_t effect,
                           uint32_t impactKey);
void AvCharQueueImpactWait(AgentId agent, uint32_t impactKey, uint32_t damageType);
void AvCharQueueSequence(AgentId agent, uint32_t sequence, uint32_t variant, uint32_t emoteFlags);
void AvCharQueueGesture(AgentId agent, uint32_t ghost);
void AvCharQueueSequenceGraded(AgentId agent, uint32_t sequence, uint32_t strength);
void AvCharQueueSequenceIndexed(AgentId agent, uint32_t sequence, uint32_t ghost);
void AvCharQueueEquip(AgentId agent, uint32_t slot, uint32_t item);
void AvCharQueueUnequip(AgentId agent, uint32_t slot);
void AvCharQueuePickUp(AgentId agent);
void AvCharQueueGeometryRefresh(AgentId agent);

// Effects on a character. Amounts are fractions of the maximum, and rates are fractions per second.

void AvCharChangeHealth(AgentId agent, AgentId source, float delta, uint32_t skill, uint32_t damageFlags);
void AvCharChangeStat(AgentId agent, AgentId source, EAvCharStat stat, float delta, uint32_t skill,
                      uint32_t flags);
void AvCharChangeEnergy(AgentId agent, float delta);
// Sets a limit for the shown value. The limit itself changes at `rate`.
void AvCharSetStat(AgentId agent, EAvCharStat stat, float fraction, float rate);
void AvCharSetStatFraction(AgentId agent, EAvCharStat stat, float fraction);
void AvCharSetStatMaximum(AgentId agent, EAvCharStat stat, uint32_t maximum);
void AvCharSetStatPendingRate(AgentId agent, EAvCharStat stat, float rate);
// AvCharSetStatus is for the state of a new character, AvCharSetStatusKeepBits for later changes.
void AvCharSetStatus(AgentId agent, uint32_t status);
void AvCharSetStatusKeepBits(AgentId agent, uint32_t status);
void AvCharSetLevel(AgentId agent, uint8_t level);
void AvCharChangeLevel(AgentId agent, uint8_t level);
void AvCharAttackOutcome(AgentId agent, AgentId source, uint32_t outcome);
void AvCharKnockDown(AgentId agent, float seconds);
// Shakes the camera near the character.
void AvCharHighlight(AgentId agent);
void AvCharPlayEffect(AgentId agent, AgentId source, uint32_t effect);
void AvCharPlayVoice(AgentId agent, FileId sound, uint32_t soundFlags);
void AvCharShowExperience(AgentId agent, uint32_t gain);
void AvCharShowFactionPoints(AgentId agent, uint32_t faction, uint32_t gain);
void AvCharShowNumber(AgentId agent, int32_t number);

// A character's look and standing

void AvCharRebuildModel(AgentId agent);
void AvCharTransform(AgentId agent, uint32_t classId);
void AvCharRevert(AgentId agent);
void AvCharSetAllegiance(AgentId agent, uint32_t allegiance);
void AvCharSetProfessions(AgentId agent, uint8_t primary, uint8_t secondary);
void AvCharSetAura(AgentId agent, uint32_t aura, bool isOn);
void AvCharSetNpcMarker(AgentId agent, uint32_t marker);
void AvCharClearNpcMarker(AgentId agent);
// The state of the controlled character's combo on this one.
void AvCharSetMarker(AgentId agent, uint8_t marker);
void AvCharSetGlow(AgentId agent, uint32_t glow);
void AvCharSetGuild(AgentId agent, uint16_t guild);
// Call it also when the guild is the same but its tabard has arrived or changed.
void AvCharSetGuildNow(AgentId agent, uint16_t guild);
void AvCharSetEmblemShown(AgentId agent, bool isShown);
void AvCharSetTeamColor(AgentId agent, uint8_t color);
// The way in which the character comes out of hiding.
void AvCharSetPose(AgentId agent, uint8_t pose);
void AvCharRefreshParty(AgentId agent);

// Actors of a cinematic

void AvCharPlaySequence(AgentId agent, uint32_t sequence, bool loops, uint32_t variant);
void AvCharEndSequence(AgentId agent);
void AvDeformerStart(AgentId agent, uint32_t sequence, bool once);
void AvDeformerStop(AgentId agent, uint32_t sequence);
void AvDeformerSetWeight(AgentId agent, uint32_t sequence, float weight);
void AvCharSetLipSync(AgentId agent, const HSound& sound);
void AvCharStopLipSync(AgentId agent);
void AvCharFade(AgentId agent, float opacity, uint32_t ms);
// Hides the character's weapons, or shows them again.
void AvCharReequip(AgentId agent, bool clear);

// Gadgets

void AvCreateGadget(AgentId agent, uint32_t gadget);
void AvDestroyGadget(AgentId agent);
void AvGadgetActivate(AgentId agent, uint32_t flags);
void AvGadgetReset(AgentId agent, uint32_t flags);
void AvGadgetLaunch(AgentId agent);
void AvGadgetQueueProjectile(AgentId agent, const AgentPoint& target, float flightSeconds, uint32_t effect,
                             uint32_t impactKey);
void AvGadgetQueueImpactWait(AgentId agent, uint32_t impactKey, uint32_t damageType);
void AvGadgetSetColor(AgentId agent, uint32_t color);
void AvGadgetSetTeam(AgentId agent, uint32_t teamToken);
void AvGadgetSetUntargetable(AgentId agent, bool isOn);

// Items on the ground

void AvCreateItem(AgentId agent, uint32_t item);
// An item that is being picked up stays until the hand has reached it.
void AvItemRemove(AgentId agent);
void AvItemPickUp(AgentId agent, AgentId picker);
void AvItemRebuild(AgentId agent);
// Call it before the item is created, which then stays hidden until its source dies or opens.
void AvItemDropFrom(AgentId agent, AgentId source);
void AvItemSetOwner(AgentId agent, AgentId owner);

// The whole scene

// The camera follows this agent: the player's character, or one that he observes.
void AvSetControlledAgent(AgentId agent);
void AvSetTarget(AgentId agent);
void AvSetControlledMarker(uint32_t marker);
void AvCinematicBegin();
void AvCinematicEnd();
void AvCharRefreshPartyAll();
void AvCharPreloadSkill(uint32_t skill);
void AvMusicPlay(uint32_t music);
// 0 seconds stand for the length of the effect's sequence.
void AvPlayGroundEffect(const AgentPoint& point, uint32_t effect, uint8_t seconds, uint8_t color);
// Place a mannequin before setting its figure.
void AvMannequinPlace(uint32_t slot, const Coord3f& position, Coord2f facing);
void AvMannequinSet(const Av::MannequinSet& figure);
void AvMannequinClear(uint32_t slot);
