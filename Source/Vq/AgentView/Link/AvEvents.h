// Reports of the game-state clients to the agent views, as plain values. AvLink.h sends them.
#pragma once

#include <array>
#include <variant>

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Sound/Snd.h"

enum EAvCharStat : uint8_t { AV_CHAR_STAT_ENERGY, AV_CHAR_STAT_HEALTH, AV_CHAR_STATS };

enum EAvDamageFlags : uint32_t {
    AV_DAMAGE_CRITICAL = 0x1,
    AV_DAMAGE_HARMLESS = 0x2,  // the blow is seen and heard, but costs no health
};
constexpr uint32_t AV_STAT_CHANGE_QUIET = 0x1;  // shows no number

enum EAvEmoteFlags : uint32_t {
    AV_EMOTE_PROP = 0x1,        // with the prop of the character's profession
    AV_EMOTE_DANCER = 0x2,      // the grand dance, if the profession has a partner for it
    AV_EMOTE_DANCE_PROP = 0x4,  // the grand dance, if the profession has a prop for it
    AV_EMOTE_CONTINUE = 0x8,    // an emote that is already playing continues
    AV_EMOTE_LOOP = 0x10,
};

// Why an attack didn't land.
enum EAvOutcome : uint32_t {
    AV_OUTCOME_PARRIED,
    AV_OUTCOME_MISSED,
    AV_OUTCOME_SIDESTEPPED,
    AV_OUTCOME_FELL_SHORT,
    AV_OUTCOME_NO_EFFECT,
    AV_OUTCOME_WASTED,
};

// Bits of a gadget's state that its view uses.
enum EAvGadgetFlags : uint32_t {
    AV_GADGET_ANIMATE_OPENING = 0x2,  // otherwise it is open at once
    AV_GADGET_ANIMATE_CLOSING = 0x4,
    AV_GADGET_LOOP = 0x8,
};

constexpr uint32_t AV_MANNEQUINS = 64, AV_MANNEQUIN_ITEMS = 5;

// Lets tests compare the record.
#define AV_EVENT(Name) bool operator==(const Name&) const = default

namespace Av {

// clang-format off

// Creation and destruction
struct CreateChar { uint32_t classId, player; AV_EVENT(CreateChar); };
struct DestroyChar { AV_EVENT(DestroyChar); };
struct DataReset { AV_EVENT(DataReset); };
struct CreateGadget { uint32_t gadget; AV_EVENT(CreateGadget); };
struct DestroyGadget { AV_EVENT(DestroyGadget); };
struct CreateItem { uint32_t item; AV_EVENT(CreateItem); };

// Actions. A character's view plays them in turn.
struct Attack { AgentId target; uint32_t isMelee; AV_EVENT(Attack); };
struct WaitStrike { AV_EVENT(WaitStrike); };
struct WaitFollowThrough { AV_EVENT(WaitFollowThrough); };
struct Interrupt { AV_EVENT(Interrupt); };
struct Skill { AgentId target; uint32_t skill; AV_EVENT(Skill); };
struct SkillWaitStrike { AV_EVENT(SkillWaitStrike); };
struct SkillWaitFollowThrough { AV_EVENT(SkillWaitFollowThrough); };
struct SkillStop { AV_EVENT(SkillStop); };
struct InstantSkill { AgentId target; uint32_t skill; AV_EVENT(InstantSkill); };
struct SkillWaitRelease { AV_EVENT(SkillWaitRelease); };
struct InstantStop { AV_EVENT(InstantStop); };
struct ActivationTime { float seconds; AV_EVENT(ActivationTime); };
struct Projectile { AgentPoint target; float flightSeconds; uint32_t effect, impactKey; AV_EVENT(Projectile); };
struct ImpactWait { uint32_t impactKey, damageType; AV_EVENT(ImpactWait); };
struct Sequence { uint32_t sequence, variant, flags; AV_EVENT(Sequence); };
struct Gesture { uint32_t ghost; AV_EVENT(Gesture); };
struct SequenceGraded { uint32_t sequence, strength; AV_EVENT(SequenceGraded); };
struct SequenceIndexed { uint32_t sequence, ghost; AV_EVENT(SequenceIndexed); };
struct Equip { uint32_t slot, item; AV_EVENT(Equip); };
struct Unequip { uint32_t slot; AV_EVENT(Unequip); };
struct PickUp { AV_EVENT(PickUp); };
struct GeometryRefresh { AV_EVENT(GeometryRefresh); };

// Effects. Those that follow a waiting action are shown at the moment for which the action waits.
struct ChangeHealth { AgentId source; float delta; uint32_t skill, flags; AV_EVENT(ChangeHealth); };
struct ChangeStat { AgentId source; EAvCharStat stat; float delta; uint32_t skill, flags; AV_EVENT(ChangeStat); };
struct ChangeEnergy { float delta; AV_EVENT(ChangeEnergy); };
struct SetStat { EAvCharStat stat; float fraction, rate; AV_EVENT(SetStat); };
struct SetStatMaximum { EAvCharStat stat; uint32_t maximum; AV_EVENT(SetStatMaximum); };
struct SetStatPendingRate { EAvCharStat stat; float rate; AV_EVENT(SetStatPendingRate); };
struct SetStatus { uint32_t status; bool keepBits; AV_EVENT(SetStatus); };
struct ChangeLevel { uint8_t level; AV_EVENT(ChangeLevel); };
struct SetAllegiance { uint32_t allegiance; AV_EVENT(SetAllegiance); };
struct SetMarker { uint8_t marker; AV_EVENT(SetMarker); };
struct SetAura { uint32_t aura; bool isOn; AV_EVENT(SetAura); };
struct AttackOutcome { AgentId source; uint32_t outcome; AV_EVENT(AttackOutcome); };
struct KnockDown { float seconds; AV_EVENT(KnockDown); };
struct Highlight { AV_EVENT(Highlight); };
struct PlayEffect { AgentId source; uint32_t effect; AV_EVENT(PlayEffect); };
struct GroundEffect { AgentPoint point; uint32_t effect; uint8_t seconds, color; AV_EVENT(GroundEffect); };
struct ShowExperience { uint32_t gain; AV_EVENT(ShowExperience); };
struct ShowFactionPoints { uint32_t faction, gain; AV_EVENT(ShowFactionPoints); };
struct ShowNumber { int32_t number; AV_EVENT(ShowNumber); };

// Changes that take effect at once
struct SetStatFraction { EAvCharStat stat; float fraction; AV_EVENT(SetStatFraction); };
struct SetLevel { uint8_t level; AV_EVENT(SetLevel); };
struct SetProfessions { uint8_t primary, secondary; AV_EVENT(SetProfessions); };
struct SetGuild { uint16_t guild; bool always; AV_EVENT(SetGuild); };
struct SetTeamColor { uint8_t color; AV_EVENT(SetTeamColor); };
struct SetPose { uint8_t pose; AV_EVENT(SetPose); };
struct SetAttackTiming { float intervalSeconds, modifier; AV_EVENT(SetAttackTiming); };
struct SetAlternateAttack { AV_EVENT(SetAlternateAttack); };
struct SetNpcMarker { uint32_t marker; AV_EVENT(SetNpcMarker); };
struct ClearNpcMarker { AV_EVENT(ClearNpcMarker); };
struct SetGlow { uint32_t glow; AV_EVENT(SetGlow); };
struct SetEmblemShown { bool isShown; AV_EVENT(SetEmblemShown); };
struct RebuildModel { AV_EVENT(RebuildModel); };
struct Transform { uint32_t classId; AV_EVENT(Transform); };
struct Revert { AV_EVENT(Revert); };
struct PlayVoice { FileId sound; uint32_t flags; AV_EVENT(PlayVoice); };
struct RefreshParty { AV_EVENT(RefreshParty); };

// Actors of a cinematic
struct PlaySequence { uint32_t sequence; bool loops; uint32_t variant; AV_EVENT(PlaySequence); };
struct EndSequence { AV_EVENT(EndSequence); };
struct DeformerStart { uint32_t sequence; bool once; AV_EVENT(DeformerStart); };
struct DeformerStop { uint32_t sequence; AV_EVENT(DeformerStop); };
struct DeformerWeight { uint32_t sequence; float weight; AV_EVENT(DeformerWeight); };
struct SetLipSync { HSound sound; AV_EVENT(SetLipSync); };
struct Fade { float opacity; uint32_t ms; AV_EVENT(Fade); };
struct Reequip { bool clear; AV_EVENT(Reequip); };

// Gadgets. Projectile and ImpactWait above are for them too.
struct GadgetActivate { uint32_t flags; AV_EVENT(GadgetActivate); };
struct GadgetReset { uint32_t flags; AV_EVENT(GadgetReset); };
struct GadgetLaunch { AV_EVENT(GadgetLaunch); };
struct GadgetSetColor { uint32_t color; AV_EVENT(GadgetSetColor); };
struct GadgetSetTeam { uint32_t teamToken; AV_EVENT(GadgetSetTeam); };
struct GadgetSetUntargetable { bool isOn; AV_EVENT(GadgetSetUntargetable); };

// Items
struct ItemRemove { AV_EVENT(ItemRemove); };
struct ItemPickUp { AgentId picker; AV_EVENT(ItemPickUp); };
struct ItemRebuild { AV_EVENT(ItemRebuild); };
struct ItemDropFrom { AgentId source; AV_EVENT(ItemDropFrom); };
struct ItemSetOwner { AgentId owner; AV_EVENT(ItemSetOwner); };

// The whole scene. All but SetControlledAgent and SetTarget are sent for agent 0.
struct SetControlledAgent { AV_EVENT(SetControlledAgent); };
struct SetTarget { AV_EVENT(SetTarget); };
struct SetControlledMarker { uint32_t marker; AV_EVENT(SetControlledMarker); };
struct SetCinematic { bool isOn; AV_EVENT(SetCinematic); };
struct RefreshPartyAll { AV_EVENT(RefreshPartyAll); };
struct PreloadSkill { uint32_t skill; AV_EVENT(PreloadSkill); };
struct MusicPlay { uint32_t music; AV_EVENT(MusicPlay); };
struct MannequinItem { uint32_t composite; uint16_t dyeColor; uint8_t dyeMaterial; AV_EVENT(MannequinItem); };
struct MannequinSet {
    uint32_t slot, appearance, count;
    std::array<MannequinItem, AV_MANNEQUIN_ITEMS> items;
    AV_EVENT(MannequinSet);
};
struct MannequinClear { uint32_t slot; AV_EVENT(MannequinClear); };
struct MannequinPlace { uint32_t slot; Coord3f position; Coord2f facing; AV_EVENT(MannequinPlace); };

// clang-format on

using Event = std::variant<
    CreateChar, DestroyChar, DataReset, CreateGadget, DestroyGadget, CreateItem, Attack, WaitStrike,
    WaitFollowThrough, Interrupt, Skill, SkillWaitStrike, SkillWaitFollowThrough, SkillStop, InstantSkill,
    SkillWaitRelease, InstantStop, ActivationTime, Projectile, ImpactWait, Sequence, Gesture, SequenceGraded,
    SequenceIndexed, Equip, Unequip, PickUp, GeometryRefresh, ChangeHealth, ChangeStat, ChangeEnergy, SetStat,
    SetStatMaximum, SetStatPendingRate, SetStatus, ChangeLevel, SetAllegiance, SetMarker, SetAura,
    AttackOutcome, KnockDown, Highlight, PlayEffect, GroundEffect, ShowExperience, ShowFactionPoints,
    ShowNumber, SetStatFraction, SetLevel, SetProfessions, SetGuild, SetTeamColor, SetPose, SetAttackTiming,
    SetAlternateAttack, SetNpcMarker, ClearNpcMarker, SetGlow, SetEmblemShown, RebuildModel, Transform,
    Revert, PlayVoice, RefreshParty, PlaySequence, EndSequence, DeformerStart, DeformerStop, DeformerWeight,
    SetLipSync, Fade, Reequip, GadgetActivate, GadgetReset, GadgetLaunch, GadgetSetColor, GadgetSetTeam,
    GadgetSetUntargetable, ItemRemove, ItemPickUp, ItemRebuild, ItemDropFrom, ItemSetOwner,
    SetControlledAgent, SetTarget, SetControlledMarker, SetCinematic, RefreshPartyAll, PreloadSkill,
    MusicPlay, MannequinSet, MannequinClear, MannequinPlace>;

}  // namespace Av

#undef AV_EVENT
