#include "Sandbox/Server/Fight/Combat.h"

#include "Sandbox/Server/Char/HintIds.h"
#include "Sandbox/Server/Fight/Assets.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/Fight/Skills.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharTalkMsg.h"

namespace {

// A view strikes halfway through an attack, and makes the victim flinch just before. The word must be there
// by then.
constexpr uint32_t STRIKE_LEAD_MS = 60;
constexpr uint32_t AFTER_SKILL_MS = 400;

struct SkillUse {
    const SkillData* skill;
    AgentId target;

    bool IsAttack() const { return skill->type == SKILL_TYPE_ATTACK; }
};

// Outlasts the activity, so that stepping aside brings no blow sooner.
struct Rhythm {
    std::optional<uint32_t> nextSwingMs;
};

// The advice on how to choose a target, which a player is given once.
struct Advice {
    bool isGiven = false;
};

void GiveUp(CActor& user, const SkillData& skill, TextId reason = TEXT_ID_NONE) {
    MsgConnSend(BuildGetOwner(user), CharMsgSkillGivenUp{SkillGetSlot(user, skill)});
    constexpr uint32_t SECONDS = 6;
    if (reason == TEXT_ID_NONE || !user.player) return;
    PlayerNotify(*user.player, Words(reason), COMM_TYPE_ERROR);
    if (reason == TEXT_REFUSED_NO_TARGET && !std::exchange(user.GetState<Advice>().isGiven, true))
        MsgConnSend(
            *user.player,
            CharMsgHint{
                HINT_TARGET, {Words(TEXT_HINT_TARGET), {}, Words(TEXT_HINT_PAD_TARGET)}, SECONDS, {}, 0});
}

void Complete(CActor& user, const SkillData& skill) {
    MsgConnSend(BuildGetOwner(user), CharMsgSkillDone{SkillGetSlot(user, skill)});
    SkillStartRecharge(user, skill);
}

CActor* FindTarget(CActor& user, const SkillUse& use) {
    return use.skill->targetType == SKILL_TARGET_SELF ? &user : user.game.FindActor(use.target);
}

void Strike(CActor& attacker, CActor& victim, const SkillData* skill) {
    const Arms& arms = BodyOf(attacker).arms;
    if (arms.missile != EFFECT_NONE)
        return SkillShoot(attacker, victim, arms.missile, arms.damageType,
                          [skill](CActor& from, CActor& to) { SkillLandBlow(from, to, skill); });
    BodyTell(attacker, skill ? CHAR_EVENT_ATTACK_SKILL_STRIKE : CHAR_EVENT_ATTACK_STRIKE);
    SkillLandBlow(attacker, victim, skill);
}

class CCombat final : public IActivity {
public:
    explicit CCombat(CActor& actor) : m_actor(actor) { Wait(0); }
    ~CCombat() override {
        if (m_victim) BodyTell(m_actor, GetStopEvent());
        for (const std::optional<SkillUse>& use : {m_active, m_next})
            if (use) GiveUp(m_actor, *use->skill);
    }

    AgentId GetFoe() const { return m_foe; }
    bool IsUsingSkill() const { return m_active || m_next; }
    void SetFoe(AgentId foe) { m_foe = foe; }

    void Queue(const SkillUse& use) {
        if (m_next) GiveUp(m_actor, *m_next->skill);
        m_next = use;
        if (m_active || (m_victim && use.IsAttack())) return;
        // A plain blow gives way to a skill that isn't one.
        if (std::exchange(m_victim, 0)) BodyTell(m_actor, CHAR_EVENT_ATTACK_STOP);
        Wait(0);
    }

private:
    ECharEvent GetStopEvent() const {
        if (!m_active) return CHAR_EVENT_ATTACK_STOP;
        return m_active->IsAttack() ? CHAR_EVENT_ATTACK_SKILL_STOP : CHAR_EVENT_SKILL_STOP;
    }

    void Wait(uint32_t ms) { m_actor.game.GetMoves().Schedule(m_timer, ms); }

    // Each function that this calls may end the activity, as its last act.
    void Step() {
        if (m_victim) return Land();
        if (m_next) return PrepareSkill();
        CActor* foe = m_actor.game.FindActor(m_foe);
        if (!foe || foe->isDead) return m_actor.Interrupt();
        const CPursuit::EProgress progress = m_pursuit.Step(m_actor, *foe, BodyOf(m_actor).arms.range);
        if (progress == CPursuit::HOPELESS) return m_actor.Interrupt();
        if (progress == CPursuit::UNDER_WAY || !IsSwingDue()) return Wait(CPursuit::STEP_MS);
        BodyTell(m_actor, CHAR_EVENT_ATTACK, foe->agent, 0);
        Swing(*foe);
    }

    void PrepareSkill() {
        const SkillUse use = *m_next;
        CActor* target = FindTarget(m_actor, use);
        const TextId refusal = SkillCheck(m_actor, *use.skill, target);
        const float range = use.IsAttack() ? BodyOf(m_actor).arms.range : SKILL_RANGE;
        const auto progress =
            refusal == TEXT_ID_NONE ? m_pursuit.Step(m_actor, *target, range) : CPursuit::HOPELESS;
        if (progress == CPursuit::UNDER_WAY) return Wait(CPursuit::STEP_MS);
        if (progress == CPursuit::ARRIVED && use.IsAttack() && !IsSwingDue()) return Wait(CPursuit::STEP_MS);
        m_next.reset();
        if (progress == CPursuit::HOPELESS) {
            GiveUp(m_actor, *use.skill, refusal);
            return Wait(0);
        }

        m_active = use;
        if (HarmAreFoes(m_actor, *target)) m_foe = target->agent;
        BodyTell(m_actor, use.IsAttack() ? CHAR_EVENT_ATTACK_SKILL : CHAR_EVENT_SKILL,
                 target == &m_actor ? 0 : target->agent, use.skill->id);
        SkillPay(m_actor, *use.skill);
        if (use.IsAttack()) return Swing(*target);
        Face(*target);
        Wait(uint32_t(use.skill->activationSeconds * 1000));
    }

    bool IsSwingDue() const {
        const std::optional<uint32_t> next = m_actor.GetState<Rhythm>().nextSwingMs;
        return !next || AgentTimeDiff(m_actor.game.GetTime(), *next) >= 0;
    }

    void Face(CActor& target) {
        m_victim = target.agent;
        if (&target != &m_actor) m_actor.game.GetMoves().TurnTowards(m_actor.agent, target.GetPoint().Xy());
    }

    void Swing(CActor& victim) {
        const auto intervalMs = uint32_t(BodyOf(m_actor).arms.seconds * 1000);
        m_actor.GetState<Rhythm>().nextSwingMs = m_actor.game.GetTime() + intervalMs;
        Face(victim);
        Wait(intervalMs / 2 - STRIKE_LEAD_MS);
    }

    void Land() {
        CActor& actor = m_actor;
        CActor* victim = actor.game.FindActor(std::exchange(m_victim, 0));
        const ECharEvent stop = GetStopEvent();
        const std::optional<SkillUse> use = std::exchange(m_active, std::nullopt);
        const bool wantsDead = use && use->skill->deed == SKILL_DEED_REVIVE;
        Wait(use && !use->IsAttack() ? AFTER_SKILL_MS : STRIKE_LEAD_MS);
        if (!victim || victim->isDead != wantsDead) {
            BodyTell(actor, stop);
            if (use) GiveUp(actor, *use->skill);
            return;
        }
        if (use) Complete(actor, *use->skill);
        if (!use || use->IsAttack()) return Strike(actor, *victim, use ? use->skill : nullptr);
        BodyTell(actor, CHAR_EVENT_SKILL_RELEASE);
        SkillTakeEffect(actor, *use->skill, *victim);
    }

    CActor& m_actor;
    AgentId m_foe = 0;
    AgentId m_victim = 0;  // of the blow or skill that is under way
    std::optional<SkillUse> m_active, m_next;
    CPursuit m_pursuit;
    CAgentTimer m_timer{[this] { Step(); }};
};

CCombat* Find(const CActor& actor) { return dynamic_cast<CCombat*>(actor.GetActivity()); }

CCombat& Join(CActor& actor) {
    if (!Find(actor)) {
        // What its end tells the clients brings the world's timers up to date, and a fight that runs without
        // a foe is over.
        actor.Interrupt();
        actor.Begin(std::make_unique<CCombat>(actor));
    }
    return *Find(actor);
}

}  // namespace

void CombatAttack(CActor& attacker, CActor& foe) {
    if (attacker.isDead || foe.isDead || HarmIsKnockedDown(attacker) || !HarmAreFoes(attacker, foe)) return;
    Join(attacker).SetFoe(foe.agent);
}

void CombatUseSkill(CActor& user, const SkillData& skill, AgentId target) {
    const SkillUse use = {&skill, target};
    CActor* found = FindTarget(user, use);
    // What is being used now may bring the adrenaline, or open the round, that this one needs.
    const TextId refusal = SkillCheck(user, skill, found);
    if (refusal != TEXT_ID_NONE && !(CombatIsUsingSkill(user) && use.IsAttack()))
        return GiveUp(user, skill, refusal);
    if (use.IsAttack() || skill.activationSeconds > 0 || found != &user) return Join(user).Queue(use);

    BodyTell(user, CHAR_EVENT_SKILL_USED, skill.id);
    if (const uint32_t effect = skill.effects[SKILL_EFFECT_USER]; effect != EFFECT_NONE)
        BodyTell(user, CHAR_EVENT_EFFECT, effect);
    SkillPay(user, skill);
    Complete(user, skill);
    SkillTakeEffect(user, skill, user);
}

AgentId CombatGetFoe(const CActor& actor) { return Find(actor) ? Find(actor)->GetFoe() : 0; }
bool CombatIsUsingSkill(const CActor& actor) { return Find(actor) && Find(actor)->IsUsingSkill(); }
