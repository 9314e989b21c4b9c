// The view of a character: a player, a townsman or a monster. It shows one animation at a time, plays queued
// actions, and updates its copy of the character's data as effects are shown. Each section below has a source
// file of its own.
#pragma once

#include <bitset>

#include "Vq/AgentView/Char/AvCharData.h"
#include "Vq/AgentView/Char/AvHealthBar.h"
#include "Vq/AgentView/Char/AvPendingGhosts.h"
#include "Vq/AgentView/Char/AvVoice.h"
#include "Vq/AgentView/Char/AvWeapons.h"
#include "Vq/AgentView/Core/AvAgent.h"
#include "Vq/AgentView/Fx/AvGhost.h"
#include "Vq/AgentView/Fx/AvShadow.h"
#include "Vq/Char/Cli/CharRecords.h"
#include "Vq/Const/ConstSkill.h"

// Shows the effects that are bound to the action, and completes the action.
void AvCharActionRelease(AvScene& scene, ActionChar& action);
// A character that the action knocks down or kills doesn't flinch from its damage.
void AvSpareFlinchesOfTheFalling(ActionChar& action);
// Applies effects on the ground that aren't bound to an action.
void AvCharApplyGroundEffects(AvScene& scene);

class CAvChar final : public CAvAgent {
public:
    CAvChar(AvScene& scene, AgentId agent, uint32_t classId, uint32_t player);
    ~CAvChar() override;

    void Update(float seconds) override;
    void CollectModels(bool isVisible, float seconds, TArray<HGrModel>& models) override;
    void FlushQueues() override;
    std::optional<float> FilterTest(uint32_t filter) const override;

    // Questions

    uint32_t GetPlayerId() const { return m_player; }
    bool HasClassFlag(uint32_t flags) const { return m_class.flags & flags; }
    ECharAllegiance GetAllegiance() const { return m_allegiance; }
    const AvCharData& GetShownData() const { return m_shown; }
    ECharProfession GetProfession() const;
    uint8_t GetMarker() const { return m_comboMarker; }
    bool HasNpcMarker() const { return m_npcMarker.has_value(); }
    bool IsGlowing() const { return m_glow.has_value(); }
    bool IsPartyMember() const { return m_isPartyMember; }
    bool IsAlert() const { return m_isAlert; }
    ECharAnim GetAnimation() const { return m_animation; }
    uint32_t GetColor(EAvColorVariant variant) const;
    AvPreview BuildPreview() const;

    // What the clients report

    void QueueAction(const AvAction& action);
    // The target data already includes the effect. `applied` is how much of its change fitted within the
    // limits.
    void QueueEffect(const AvEffect& effect, float applied);
    // The target data already includes these too.
    void On(const Av::SetStatFraction& set) { m_shown.stats[set.stat].target = set.fraction; }
    void On(const Av::SetLevel&) { m_shown.level = m_data.level; }
    void On(const Av::SetProfessions&);
    void ApplyTint();

    void On(const Av::SetAttackTiming& timing) { m_attackTiming = timing; }
    void On(const Av::SetAlternateAttack&) { m_isNextAttackAlternate = true; }
    void On(const Av::SetNpcMarker& set);
    void On(const Av::ClearNpcMarker&);
    void On(const Av::SetGlow& set);
    void On(const Av::SetEmblemShown& set);
    void On(const Av::RebuildModel&);
    void On(const Av::Transform& transform);
    void On(const Av::Revert&);
    void On(const Av::PlayVoice& voice);
    void On(const Av::RefreshParty&);
    void On(const Av::PlaySequence& play);
    void On(const Av::EndSequence&);
    void On(const Av::DeformerStart& start);
    void On(const Av::DeformerStop& stop) { ModelRemoveLayerSequence(m_model, stop.sequence); }
    void On(const Av::DeformerWeight& set);
    void On(const Av::SetLipSync& set) { m_voice.SetLipSync(m_model, set.sound); }
    void On(const Av::Fade& fade);
    void On(const Av::Reequip& reequip);

    // Writes the line with the character's name.
    template <class... Args>
    void Log(FormatText<Args...> format, const Args&... args) const {
        AvLogAgent(GetDisplayName(), StrPrintf(format, args...));
    }

private:
    friend void AvCharActionRelease(AvScene& scene, ActionChar& action);

    static constexpr float NATURAL_SPEED = INFINITY;  // instead of a duration

    struct Body {
        HComposite composite;
        std::shared_ptr<CAvCharAnim> set;
    };
    // How the victim shows and sounds a blow.
    struct Blow {
        bool isCritical = false, mayFlinch = true, isSilent = false;
        std::optional<uint32_t> damageType = {};  // of a projectile
    };
    // An effect that has left its queue, and what is known of the action behind it.
    struct Cause {
        float applied;
        CAvChar* attacker;
        std::optional<Blow> blow;  // nothing if the blow has been shown already
    };

    // AvChar.cpp
    bool IsControlled() const;
    bool IsMoving() const { return AvAnimGet(m_animation).flags & ANIM_FLAG_MOVING; }
    bool FindInParty() const;
    void UpdateWater();
    void UpdateLocomotion();
    void AdvanceFade(float seconds);
    void OnTrigger(AvTrigger& trigger) override;
    void StepOnGround(uint32_t foot);
    void LaunchEffect(FileId file, AgentId target = 0);

    // AvCharLook.cpp
    CodedView GetDisplayName() const;
    AvNameTag GetNameTag(bool withDetail) override;
    AvMarkerStyle GetMarkerStyle(bool isTargeted) const override;
    AvCylinder GetPickCylinder() const override;
    bool UpdateShadow(float seconds);
    void CollectHealthBar(TArray<HGrModel>& models);

    // AvCharBody.cpp
    const Body& GetBody() const { return m_transform.composite ? m_transform : m_own; }
    ECpsResolution ChooseResolution() const;
    void UpdateResolution();
    void BuildComposite();
    Body MakeBody(const HComposite& composite) const;
    void ShowBody();
    void AttachMarks();
    void ShowModelEffects();
    void SetSlotItem(uint32_t slot, uint32_t item);
    void Equip(uint32_t slot, uint32_t item);
    void ShowWeapons();
    HModel GetWeaponModel() const;
    uint32_t PickStruckMaterial() const;
    uint32_t GetSlotMaterial(uint32_t slot) const;

    // AvCharAnimate.cpp
    AvSequence Lookup(ECharAnim animation) const { return GetBody().set->Lookup(m_weapons.style, animation); }
    bool MayPlay(ECharAnim animation) const;
    void Play(ECharAnim animation, float seconds = NATURAL_SPEED) {
        Play(animation, Lookup(animation), seconds);
    }
    void Play(ECharAnim animation, AvSequence sequence, float seconds = NATURAL_SPEED);
    void Resume();
    ECharAnim ChooseMovement() const;
    ECharAnim ChooseRest() const;
    void BeginSequence();
    void OnAnimationEnd(float lateSeconds);
    void EnterAlert();
    void LeaveAlert();
    void ScheduleFidget();
    void Fidget();
    void KnockDown(float seconds);
    void GetUp(float seconds);

    // AvCharEmote.cpp
    void Run(const Av::Sequence& emote);
    void Run(const Av::Gesture& gesture);
    void Run(const Av::SequenceGraded& emote);
    void Run(const Av::SequenceIndexed& emote);
    void PlayEmote(uint32_t sequence, FileId ghost);
    bool BeginGrandDance(uint32_t flags);
    void DismissDancer();
    void PutAwayProps();

    // AvCharActions.cpp
    void ServeActions();
    void RunActions();
    void RunAction(ActionChar& action);
    void Park(ActionChar& action, AvTrigger& trigger);
    void Unblock();
    void FlushActions();
    void ReleaseActions(AvTrigger& trigger);
    void Run(const Av::Equip& equip) { Equip(equip.slot, equip.item); }
    void Run(const Av::Unequip& unequip) { Equip(unequip.slot, 0); }
    void Run(const Av::PickUp&);
    void Run(const Av::GeometryRefresh&) { CpsSetAgentGeometry(m_own.composite, m_agent); }
    void Run(const Av::ActivationTime& time) { m_nextActivationSeconds = time.seconds; }

    // AvCharCombat.cpp
    void Run(const Av::Attack& attack, bool isAlternate);
    void Run(const Av::Skill& use, bool isAlternate);
    void Run(const Av::InstantSkill& use);
    void Run(const Av::Interrupt&);
    void Run(const Av::SkillStop&);
    void Run(const Av::InstantStop&);
    bool ShootsMissiles() const {
        return m_weapon.type == ITEM_TYPE_BOW || m_weapon.type == ITEM_TYPE_THROWN;
    }
    float GetAttackSeconds(float ownSeconds, bool isAlternate);
    float TimeAttack(AvCue cue, float seconds, bool isAlternate);
    void BeginSkill(const SkillData& skill, float activationSeconds);
    AvSequence FindSkillSequence(const SkillData& skill, ECharAnim usual) const;
    void Cue(EAvTriggerType type, float seconds, AvCue cue);
    void OnCue(const AvCue& cue);
    void CancelStrike();
    void BreakSkill();
    void ForgetSkill();
    void OnStrikeWarning(AvTrigger& trigger);
    void OnStrike(AvTrigger& trigger);
    void OnFollowThrough(AvTrigger& trigger);
    void LaunchProjectile(const Av::Projectile& shot);
    void ShowWeaponTrail(uint32_t streak, float seconds) const;
    void ShowBlow(CAvChar& victim, const Blow& blow) const;
    void ShowImpact(AgentId source, FileId file) const;

    // AvCharEffects.cpp
    void ApplyDueEffects();
    void ApplyEffectsUpTo(const EffectChar& last);
    void AlignStats();
    void ApplyEffect(EffectChar& effect);
    void Apply(const Av::ChangeHealth& damage, const Cause& cause);
    void Apply(const Av::ChangeStat& change, const Cause& cause);
    void Apply(const Av::AttackOutcome& outcome, const Cause& cause);
    void Apply(const Av::SetStatus& set);
    void Apply(const Av::ChangeLevel& change);
    void Apply(const Av::SetAllegiance& set);
    void Apply(const Av::SetMarker& set);
    void Apply(const Av::SetAura& set);
    void Apply(const Av::KnockDown& fall) { KnockDown(fall.seconds); }
    void Apply(const Av::Highlight&);
    void Apply(const Av::PlayEffect& play) { LaunchEffect(AvGetEffectFile(play.effect), play.source); }
    void Apply(const Av::ShowExperience& show);
    void Apply(const Av::ShowFactionPoints& show);
    void Apply(const Av::ShowNumber& show) { ShowNumber(show.number, m_agent, UI_FLOAT_BONUS); }
    void ShowHealthChange(AgentId source, float delta, float applied, uint32_t skill);
    void Flash();

    // AvCharDeath.cpp
    void SetDead(bool isDead);
    void RefreshStanding();
    void BeginDeath();
    void FallDead();
    void OnDied();
    void Resurrect();

    // Identity
    const uint32_t m_classId, m_player;
    const bool m_isOwn;  // the local player's
    CharClassData m_class;
    ECharAllegiance m_allegiance;
    bool m_isPartyMember = false;
    AvCharData& m_data;
    AvCharData m_shown;
    uint8_t m_comboMarker = 0;

    // Looks
    Body m_own, m_transform;
    uint32_t m_transformClassId = 0;
    uint32_t m_modelSerial = 0;
    ECpsResolution m_resolution;
    AvHeldItem m_weapon, m_offhand;
    AvWeaponLook m_weapons;
    CAvLinks m_links{m_triggers};
    std::optional<uint32_t> m_npcMarker;
    std::optional<uint32_t> m_glow;  // colour
    std::bitset<CHAR_AURAS> m_auras;
    bool m_isEmblemHidden = false, m_hasEmblem = false, m_isFlashing = false;
    float m_fade = 1, m_fadeTarget = 1, m_fadeRate = 0;
    HShadow m_shadow;
    CAvHealthBar m_healthBar;
    CAvVoice m_voice;

    // Animation
    ECharAnim m_animation = ANIM_NONE;
    AvSequence m_sequence;
    float m_sequenceSeconds = 1, m_speed = 1;
    float m_lateSeconds = 0;  // how long ago the loop had restarted when that was noticed
    // Handled when the frame is drawn, since only the frame's last animation is visible.
    bool m_mustStart = false, m_mustArm = false;
    bool m_isLooping = false, m_isInAttackPose = false, m_isAlert = false;
    bool m_arrivedPosed = false, m_hasProps = false;
    GhostId m_dancer;
    enum { WATER_NONE, WATER_SHALLOW, WATER_DEEP } m_water = WATER_NONE;
    bool m_isDead = false, m_isDeathPending = false, m_hasFallen = false;

    // Actions
    AvActionQueue m_actions, m_parked;
    AvEffectQueue m_effects;
    bool m_isBlocked = false;  // by a parked action or the animation
    Av::SetAttackTiming m_attackTiming = {0, 1};
    bool m_isNextAttackAlternate = false;
    std::optional<float> m_nextActivationSeconds;
    uint32_t m_skill = 0;
    uint8_t m_projectileStreak = 0;
};
