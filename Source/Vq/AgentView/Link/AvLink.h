// How the game-state clients reach the agent views, which stand above them. Nothing happens while no views
// are registered, as between maps. Any values may be passed on as the server sent them: the views check them.
// On the interactive thread.
//
//     AvCharQueueAttack(wolf, player);
//     AvCharQueueWaitStrike(wolf);
//     AvCharChangeHealth(player, wolf, -0.1f, 0, 0);      // shown when the wolf's jaws close
#pragma once

#include <functional>
#include <optional>

#include "Vq/AgentView/Link/AvEvents.h"

struct AvBody {
    Coord3f position;  // of its feet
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

// It stays the caller's, who takes it back with null.
void AvSetLink(IAvLink* link);
// What all of the commands below come to.
void AvReport(AgentId agent, const Av::Event& event);

// Runs the call when all actions that are queued now have been shown, which may be at once.
void AvQueueDeferredCall(std::function<void()> call);

// Whether the agent has a view, and is still in the world.
bool AvValidate(AgentId agent);
bool AvIsChar(AgentId agent);
// Zeros for one without a view.
Coord3f AvGetPosition(AgentId agent);
float AvGetHeight(AgentId agent);
AgentId AvGetManualTarget();
bool AvIsCinematic();

// Coming and going.

void AvCreateChar(AgentId agent, uint32_t classId);
void AvCreateCharPlayer(AgentId agent, uint32_t classId, uint32_t player);
void AvDestroyChar(AgentId agent);
// Forgets what was reported of a character, which is kept also while it has no view.
void AvCharDataReset(AgentId agent);

// A character's actions.

void AvCharSetAttackTiming(AgentId agent, float intervalSeconds, float modifier);
// The next attack or attack skill strikes twice.
void AvCharSetAlternateAttack(AgentId agent);
void AvCharQueueAttack(AgentId agent, AgentId target, uint32_t isMelee = 0);
void AvCharQueueWaitStrike(AgentId agent);
void AvCharQueueWaitFollowThrough(AgentId agent);
void AvCharQueueInterrupt(AgentId agent);
// A skill that is used with the weapon.
void AvCharQueueSkill(AgentId agent, AgentId target, uint32_t skill);
void AvCharQueueSkillWaitStrike(AgentId agent);
void AvCharQueueSkillWaitFollowThrough(AgentId agent);
void AvCharQueueSkillStop(AgentId agent);
// One that is cast, in its own activation time unless another was queued before it.
void AvCharQueueInstantSkill(AgentId agent, AgentId target, uint32_t skill);
void AvCharQueueActivationTime(AgentId agent, float seconds);
void AvCharQueueSkillWaitRelease(AgentId agent);
void AvCharQueueInstantStop(AgentId agent);
// It leaves with the strike. The impact's wait names the same key.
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

// What befalls it. Amounts are fractions of the maximum, and rates fractions a second.

void AvCharChangeHealth(AgentId agent, AgentId source, float delta, uint32_t skill, uint32_t damageFlags);
void AvCharChangeStat(AgentId agent, AgentId source, EAvCharStat stat, float delta, uint32_t skill,
                      uint32_t flags);
void AvCharChangeEnergy(AgentId agent, float delta);
// A limit on what is shown of the statistic, which moves at a rate of its own.
void AvCharSetStat(AgentId agent, EAvCharStat stat, float fraction, float rate);
void AvCharSetStatFraction(AgentId agent, EAvCharStat stat, float fraction);
void AvCharSetStatMaximum(AgentId agent, EAvCharStat stat, uint32_t maximum);
void AvCharSetStatPendingRate(AgentId agent, EAvCharStat stat, float rate);
// The first is the state that a character arrives in, the second a change of it.
void AvCharSetStatus(AgentId agent, uint32_t status);
void AvCharSetStatusKeepBits(AgentId agent, uint32_t status);
void AvCharSetLevel(AgentId agent, uint8_t level);
void AvCharChangeLevel(AgentId agent, uint8_t level);
void AvCharAttackOutcome(AgentId agent, AgentId source, uint32_t outcome);
void AvCharKnockDown(AgentId agent, float seconds);
// Shakes the ground around it.
void AvCharHighlight(AgentId agent);
void AvCharPlayEffect(AgentId agent, AgentId source, uint32_t effect);
void AvCharPlayVoice(AgentId agent, FileId sound, uint32_t soundFlags);
void AvCharShowExperience(AgentId agent, uint32_t gain);
void AvCharShowFactionPoints(AgentId agent, uint32_t faction, uint32_t gain);
void AvCharShowNumber(AgentId agent, int32_t number);

// Its looks.

void AvCharRebuildModel(AgentId agent);
void AvCharTransform(AgentId agent, uint32_t classId);
void AvCharRevert(AgentId agent);
void AvCharSetAllegiance(AgentId agent, uint32_t allegiance);
void AvCharSetProfessions(AgentId agent, uint8_t primary, uint8_t secondary);
void AvCharSetAura(AgentId agent, uint32_t aura, bool isOn);
void AvCharSetNpcMarker(AgentId agent, uint32_t marker);
void AvCharClearNpcMarker(AgentId agent);
// How far the controlled character's combo on it has come.
void AvCharSetMarker(AgentId agent, uint8_t marker);
void AvCharSetGlow(AgentId agent, uint32_t glow);
void AvCharSetGuild(AgentId agent, uint16_t guild);
// Also where the guild is the same: its tabard has arrived, or changed.
void AvCharSetGuildNow(AgentId agent, uint16_t guild);
void AvCharSetEmblemShown(AgentId agent, bool isShown);
void AvCharSetTeamColor(AgentId agent, uint8_t color);
// How it comes out of hiding.
void AvCharSetPose(AgentId agent, uint8_t pose);
void AvCharRefreshParty(AgentId agent);

// Actors of a cinematic.

void AvCharPlaySequence(AgentId agent, uint32_t sequence, bool loops, uint32_t variant);
void AvCharEndSequence(AgentId agent);
void AvDeformerStart(AgentId agent, uint32_t sequence, bool once);
void AvDeformerStop(AgentId agent, uint32_t sequence);
void AvDeformerSetWeight(AgentId agent, uint32_t sequence, float weight);
void AvCharSetLipSync(AgentId agent, const HSound& sound);
void AvCharStopLipSync(AgentId agent);
void AvCharFade(AgentId agent, float opacity, uint32_t ms);
// Empties its hands, or fills them again.
void AvCharReequip(AgentId agent, bool clear);

// Gadgets.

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

// Items on the ground.

void AvCreateItem(AgentId agent, uint32_t item);
// One that is being picked up stays until the hand has reached it.
void AvItemRemove(AgentId agent);
void AvItemPickUp(AgentId agent, AgentId picker);
void AvItemRebuild(AgentId agent);
// Before the item is created: it then stays hidden until its source dies or opens.
void AvItemDropFrom(AgentId agent, AgentId source);
void AvItemSetOwner(AgentId agent, AgentId owner);

// The whole scene.

// Whom the camera follows: the player's character, or one that is observed.
void AvSetControlledAgent(AgentId agent);
void AvSetTarget(AgentId agent);
void AvSetControlledMarker(uint32_t marker);
void AvCinematicBegin();
void AvCinematicEnd();
void AvCharRefreshPartyAll();
void AvCharPreloadSkill(uint32_t skill);
void AvMusicPlay(uint32_t music);
// With 0 seconds it lasts as long as its sequence.
void AvPlayGroundEffect(const AgentPoint& point, uint32_t effect, uint8_t seconds, uint8_t color);
// A mannequin is placed before it is set.
void AvMannequinPlace(uint32_t slot, const Coord3f& position, Coord2f facing);
void AvMannequinSet(const Av::MannequinSet& figure);
void AvMannequinClear(uint32_t slot);
