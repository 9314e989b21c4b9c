#include "Vq/AgentView/Link/AvLink.h"

using namespace Av;

void AvCreateChar(AgentId agent, uint32_t classId) { AvReport(agent, CreateChar{classId, 0}); }
void AvCreateCharPlayer(AgentId agent, uint32_t classId, uint32_t player) {
    AvReport(agent, CreateChar{classId, player});
}
void AvDestroyChar(AgentId agent) { AvReport(agent, DestroyChar{}); }
void AvCharDataReset(AgentId agent) { AvReport(agent, DataReset{}); }

void AvCharSetAttackTiming(AgentId agent, float intervalSeconds, float modifier) {
    AvReport(agent, SetAttackTiming{intervalSeconds, modifier});
}
void AvCharSetAlternateAttack(AgentId agent) { AvReport(agent, SetAlternateAttack{}); }
void AvCharQueueAttack(AgentId agent, AgentId target, uint32_t isMelee) {
    AvReport(agent, Attack{target, isMelee});
}
void AvCharQueueWaitStrike(AgentId agent) { AvReport(agent, WaitStrike{}); }
void AvCharQueueWaitFollowThrough(AgentId agent) { AvReport(agent, WaitFollowThrough{}); }
void AvCharQueueInterrupt(AgentId agent) { AvReport(agent, Interrupt{}); }
void AvCharQueueSkill(AgentId agent, AgentId target, uint32_t skill) {
    AvReport(agent, Skill{target, skill});
}
void AvCharQueueSkillWaitStrike(AgentId agent) { AvReport(agent, SkillWaitStrike{}); }
void AvCharQueueSkillWaitFollowThrough(AgentId agent) { AvReport(agent, SkillWaitFollowThrough{}); }
void AvCharQueueSkillStop(AgentId agent) { AvReport(agent, SkillStop{}); }
void AvCharQueueInstantSkill(AgentId agent, AgentId target, uint32_t skill) {
    AvReport(agent, InstantSkill{target, skill});
}
void AvCharQueueActivationTime(AgentId agent, float seconds) { AvReport(agent, ActivationTime{seconds}); }
void AvCharQueueSkillWaitRelease(AgentId agent) { AvReport(agent, SkillWaitRelease{}); }
void AvCharQueueInstantStop(AgentId agent) { AvReport(agent, InstantStop{}); }
void AvCharQueueProjectile(AgentId agent, const AgentPoint& target, float flightSeconds, uint32_t effect,
                           uint32_t impactKey) {
    AvReport(agent, Projectile{target, flightSeconds, effect, impactKey});
}
void AvCharQueueImpactWait(AgentId agent, uint32_t impactKey, uint32_t damageType) {
    AvReport(agent, ImpactWait{impactKey, damageType});
}
void AvCharQueueSequence(AgentId agent, uint32_t sequence, uint32_t variant, uint32_t emoteFlags) {
    AvReport(agent, Sequence{sequence, variant, emoteFlags});
}
void AvCharQueueGesture(AgentId agent, uint32_t ghost) { AvReport(agent, Gesture{ghost}); }
void AvCharQueueSequenceGraded(AgentId agent, uint32_t sequence, uint32_t strength) {
    AvReport(agent, SequenceGraded{sequence, strength});
}
void AvCharQueueSequenceIndexed(AgentId agent, uint32_t sequence, uint32_t ghost) {
    AvReport(agent, SequenceIndexed{sequence, ghost});
}
void AvCharQueueEquip(AgentId agent, uint32_t slot, uint32_t item) { AvReport(agent, Equip{slot, item}); }
void AvCharQueueUnequip(AgentId agent, uint32_t slot) { AvReport(agent, Unequip{slot}); }
void AvCharQueuePickUp(AgentId agent) { AvReport(agent, PickUp{}); }
void AvCharQueueGeometryRefresh(AgentId agent) { AvReport(agent, GeometryRefresh{}); }

void AvCharChangeHealth(AgentId agent, AgentId source, float delta, uint32_t skill, uint32_t damageFlags) {
    AvReport(agent, ChangeHealth{source, delta, skill, damageFlags});
}
void AvCharChangeStat(AgentId agent, AgentId source, EAvCharStat stat, float delta, uint32_t skill,
                      uint32_t flags) {
    AvReport(agent, ChangeStat{source, stat, delta, skill, flags});
}
void AvCharChangeEnergy(AgentId agent, float delta) { AvReport(agent, ChangeEnergy{delta}); }
void AvCharSetStat(AgentId agent, EAvCharStat stat, float fraction, float rate) {
    AvReport(agent, SetStat{stat, fraction, rate});
}
void AvCharSetStatFraction(AgentId agent, EAvCharStat stat, float fraction) {
    AvReport(agent, SetStatFraction{stat, fraction});
}
void AvCharSetStatMaximum(AgentId agent, EAvCharStat stat, uint32_t maximum) {
    AvReport(agent, SetStatMaximum{stat, maximum});
}
void AvCharSetStatPendingRate(AgentId agent, EAvCharStat stat, float rate) {
    AvReport(agent, SetStatPendingRate{stat, rate});
}
void AvCharSetStatus(AgentId agent, uint32_t status) { AvReport(agent, SetStatus{status, false}); }
void AvCharSetStatusKeepBits(AgentId agent, uint32_t status) { AvReport(agent, SetStatus{status, true}); }
void AvCharSetLevel(AgentId agent, uint8_t level) { AvReport(agent, SetLevel{level}); }
void AvCharChangeLevel(AgentId agent, uint8_t level) { AvReport(agent, ChangeLevel{level}); }
void AvCharAttackOutcome(AgentId agent, AgentId source, uint32_t outcome) {
    AvReport(agent, AttackOutcome{source, outcome});
}
void AvCharKnockDown(AgentId agent, float seconds) { AvReport(agent, KnockDown{seconds}); }
void AvCharHighlight(AgentId agent) { AvReport(agent, Highlight{}); }
void AvCharPlayEffect(AgentId agent, AgentId source, uint32_t effect) {
    AvReport(agent, PlayEffect{source, effect});
}
void AvCharPlayVoice(AgentId agent, FileId sound, uint32_t soundFlags) {
    AvReport(agent, PlayVoice{sound, soundFlags});
}
void AvCharShowExperience(AgentId agent, uint32_t gain) { AvReport(agent, ShowExperience{gain}); }
void AvCharShowFactionPoints(AgentId agent, uint32_t faction, uint32_t gain) {
    AvReport(agent, ShowFactionPoints{faction, gain});
}
void AvCharShowNumber(AgentId agent, int32_t number) { AvReport(agent, ShowNumber{number}); }

void AvCharRebuildModel(AgentId agent) { AvReport(agent, RebuildModel{}); }
void AvCharTransform(AgentId agent, uint32_t classId) { AvReport(agent, Transform{classId}); }
void AvCharRevert(AgentId agent) { AvReport(agent, Revert{}); }
void AvCharSetAllegiance(AgentId agent, uint32_t allegiance) { AvReport(agent, SetAllegiance{allegiance}); }
void AvCharSetProfessions(AgentId agent, uint8_t primary, uint8_t secondary) {
    AvReport(agent, SetProfessions{primary, secondary});
}
void AvCharSetAura(AgentId agent, uint32_t aura, bool isOn) { AvReport(agent, SetAura{aura, isOn}); }
void AvCharSetNpcMarker(AgentId agent, uint32_t marker) { AvReport(agent, SetNpcMarker{marker}); }
void AvCharClearNpcMarker(AgentId agent) { AvReport(agent, ClearNpcMarker{}); }
void AvCharSetMarker(AgentId agent, uint8_t marker) { AvReport(agent, SetMarker{marker}); }
void AvCharSetGlow(AgentId agent, uint32_t glow) { AvReport(agent, SetGlow{glow}); }
void AvCharSetGuild(AgentId agent, uint16_t guild) { AvReport(agent, SetGuild{guild, false}); }
void AvCharSetGuildNow(AgentId agent, uint16_t guild) { AvReport(agent, SetGuild{guild, true}); }
void AvCharSetEmblemShown(AgentId agent, bool isShown) { AvReport(agent, SetEmblemShown{isShown}); }
void AvCharSetTeamColor(AgentId agent, uint8_t color) { AvReport(agent, SetTeamColor{color}); }
void AvCharSetPose(AgentId agent, uint8_t pose) { AvReport(agent, SetPose{pose}); }
void AvCharRefreshParty(AgentId agent) { AvReport(agent, RefreshParty{}); }

void AvCharPlaySequence(AgentId agent, uint32_t sequence, bool loops, uint32_t variant) {
    AvReport(agent, PlaySequence{sequence, loops, variant});
}
void AvCharEndSequence(AgentId agent) { AvReport(agent, EndSequence{}); }
void AvDeformerStart(AgentId agent, uint32_t sequence, bool once) {
    AvReport(agent, DeformerStart{sequence, once});
}
void AvDeformerStop(AgentId agent, uint32_t sequence) { AvReport(agent, DeformerStop{sequence}); }
void AvDeformerSetWeight(AgentId agent, uint32_t sequence, float weight) {
    AvReport(agent, DeformerWeight{sequence, weight});
}
void AvCharSetLipSync(AgentId agent, const HSound& sound) { AvReport(agent, SetLipSync{sound}); }
void AvCharStopLipSync(AgentId agent) { AvReport(agent, SetLipSync{}); }
void AvCharFade(AgentId agent, float opacity, uint32_t ms) { AvReport(agent, Fade{opacity, ms}); }
void AvCharReequip(AgentId agent, bool clear) { AvReport(agent, Reequip{clear}); }

void AvCreateGadget(AgentId agent, uint32_t gadget) { AvReport(agent, CreateGadget{gadget}); }
void AvDestroyGadget(AgentId agent) { AvReport(agent, DestroyGadget{}); }
void AvGadgetActivate(AgentId agent, uint32_t flags) { AvReport(agent, GadgetActivate{flags}); }
void AvGadgetReset(AgentId agent, uint32_t flags) { AvReport(agent, GadgetReset{flags}); }
void AvGadgetLaunch(AgentId agent) { AvReport(agent, GadgetLaunch{}); }
void AvGadgetQueueProjectile(AgentId agent, const AgentPoint& target, float flightSeconds, uint32_t effect,
                             uint32_t impactKey) {
    AvReport(agent, Projectile{target, flightSeconds, effect, impactKey});
}
void AvGadgetQueueImpactWait(AgentId agent, uint32_t impactKey, uint32_t damageType) {
    AvReport(agent, ImpactWait{impactKey, damageType});
}
void AvGadgetSetColor(AgentId agent, uint32_t color) { AvReport(agent, GadgetSetColor{color}); }
void AvGadgetSetTeam(AgentId agent, uint32_t teamToken) { AvReport(agent, GadgetSetTeam{teamToken}); }
void AvGadgetSetUntargetable(AgentId agent, bool isOn) { AvReport(agent, GadgetSetUntargetable{isOn}); }

void AvCreateItem(AgentId agent, uint32_t item) { AvReport(agent, CreateItem{item}); }
void AvItemRemove(AgentId agent) { AvReport(agent, ItemRemove{}); }
void AvItemPickUp(AgentId agent, AgentId picker) { AvReport(agent, ItemPickUp{picker}); }
void AvItemRebuild(AgentId agent) { AvReport(agent, ItemRebuild{}); }
void AvItemDropFrom(AgentId agent, AgentId source) { AvReport(agent, ItemDropFrom{source}); }
void AvItemSetOwner(AgentId agent, AgentId owner) { AvReport(agent, ItemSetOwner{owner}); }

void AvSetControlledAgent(AgentId agent) { AvReport(agent, SetControlledAgent{}); }
void AvSetTarget(AgentId agent) { AvReport(agent, SetTarget{}); }
void AvSetControlledMarker(uint32_t marker) { AvReport(0, SetControlledMarker{marker}); }
void AvCinematicBegin() { AvReport(0, SetCinematic{true}); }
void AvCinematicEnd() { AvReport(0, SetCinematic{false}); }
void AvCharRefreshPartyAll() { AvReport(0, RefreshPartyAll{}); }
void AvCharPreloadSkill(uint32_t skill) { AvReport(0, PreloadSkill{skill}); }
void AvMusicPlay(uint32_t music) { AvReport(0, MusicPlay{music}); }
void AvPlayGroundEffect(const AgentPoint& point, uint32_t effect, uint8_t seconds, uint8_t color) {
    AvReport(0, GroundEffect{point, effect, seconds, color});
}
void AvMannequinPlace(uint32_t slot, const Coord3f& position, Coord2f facing) {
    AvReport(0, MannequinPlace{slot, position, facing});
}
void AvMannequinSet(const Av::MannequinSet& figure) { AvReport(0, figure); }
void AvMannequinClear(uint32_t slot) { AvReport(0, MannequinClear{slot}); }
