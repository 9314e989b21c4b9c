#include "Sandbox/Server/Fight/Skills.h"

#include "Sandbox/Server/Fight/Assets.h"
#include "Sandbox/Server/Fight/Buffs.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Vq/AgentView/Link/AvEvents.h"
#include "Vq/Protocol/CharSceneMsg.h"

namespace {

constexpr int32_t MISS_PERCENT = 6, PARRY_PERCENT = 5, CRITICAL_PERCENT = 12, KNOCK_DOWN_PERCENT = 30;
constexpr float CRITICAL_FACTOR = 1.5f, MISSILE_SPEED = 1600;
constexpr uint32_t KNOCK_DOWN_MS = 2000, GASH_PER_SECOND = 3, COMBO_END = 3;

// By skill, not by slot: a bar can be rearranged in the middle of a fight.
struct Readiness {
    std::map<uint32_t, uint32_t> adrenaline;
    std::map<uint32_t, bool> isRecharging;
    AgentId comboTarget = 0;
    uint32_t comboState = 0;
    uint32_t lastImpactKey = 0;
};

bool Rolls(CActor& actor, int32_t percent) { return actor.game.GetRandom().GetRange(0, 99) < percent; }

bool IsTarget(const CActor& user, ESkillTarget type, const CActor* target) {
    if (type == SKILL_TARGET_SELF) return true;
    if (!target || !target->IsCharacter()) return false;
    const bool isAlly = target->teamToken == user.teamToken, isOther = target != &user;
    switch (type) {
        case SKILL_TARGET_ANY: return !target->isDead;
        case SKILL_TARGET_OTHER: return !target->isDead && isOther;
        case SKILL_TARGET_ALLY: return !target->isDead && isAlly;
        case SKILL_TARGET_OTHER_ALLY: return !target->isDead && isAlly && isOther;
        case SKILL_TARGET_FOE: return !target->isDead && HarmAreFoes(user, *target);
        default: return target->isDead && isAlly;
    }
}

void GainAdrenaline(CActor& actor) {
    Readiness& ready = actor.GetState<Readiness>();
    for (const uint32_t skill : BuildOf(actor).plan.bar) {
        uint32_t& held = ready.adrenaline[skill];
        if (!ready.isRecharging[skill])
            held = std::min(held + SKILL_ADRENALINE_PER_STRIKE, ConstSkillGetData(skill).adrenaline);
    }
    MsgConnSend(BuildGetOwner(actor), CharMsgAdrenalineGain{actor.agent, SKILL_ADRENALINE_PER_STRIKE});
}

void ShowEffects(CActor& user, const SkillData& skill, CActor& target) {
    if (const uint32_t effect = skill.effects[SKILL_EFFECT_TARGET]; effect != EFFECT_NONE)
        BodyTell(target, CHAR_EVENT_EFFECT_FROM, user.agent, effect);
    const AgentPoint at = target.GetPoint();
    if (const uint32_t effect = skill.effects[SKILL_EFFECT_GROUND]; effect != EFFECT_NONE)
        MsgConnSend(user.game, CharMsgGroundEffect{at.Xy(), uint16_t(at.plane), user.agent, effect, 0, 0});
}

void Work(CActor& user, const SkillData& skill, CActor& target) {
    const uint32_t amount = BuildGetSkillValue(user, skill, 0), seconds = BuildGetSkillValue(user, skill, 1);
    const auto around = [&](float distance, bool wantsFoes) {
        return HarmFindAround(user, target.GetPoint(), distance, wantsFoes);
    };
    if (skill.deed != SKILL_DEED_REVIVE) ShowEffects(user, skill, target);
    switch (skill.deed) {
        case SKILL_DEED_BOLT: return HarmDamage(target, &user, float(amount), skill.id);
        case SKILL_DEED_BLAST:
            for (CActor* foe : around(SKILL_CLOSE_BY, true)) HarmDamage(*foe, &user, float(amount), skill.id);
            return;
        case SKILL_DEED_HEAL: return HarmHeal(target, user, float(amount), skill.id);
        case SKILL_DEED_REFRESH:
            BodyTell(user, CHAR_EVENT_ENERGY_NUMBER, amount);
            return BodyChangeEnergy(user, CHAR_CHANGE_ENERGY, float(amount));
        case SKILL_DEED_REVIVE: return HarmRaise(target, float(amount) / 100);
        case SKILL_DEED_RALLY:
        case SKILL_DEED_WEATHER:
            for (CActor* other : around(SKILL_EARSHOT, skill.deed == SKILL_DEED_WEATHER))
                BuffAdd(*other, user, skill, amount, seconds);
            return;
        default:
            if (HarmAreFoes(user, target)) target.GetState<HarmMemory>().attacker = user.agent;
            return BuffAdd(target, user, skill, amount, seconds);
    }
}

void AdvanceCombo(CActor& attacker, CActor& victim, uint32_t state) {
    Readiness& ready = attacker.GetState<Readiness>();
    ready.comboTarget = victim.agent;
    ready.comboState = state % COMBO_END;
    MsgConnSend(attacker.player, CharMsgComboState{attacker.agent, victim.agent, state});
}

}  // namespace

TextId SkillCheck(CActor& user, const SkillData& skill, CActor* target) {
    Readiness& ready = user.GetState<Readiness>();
    const bool isOnBar = std::ranges::count(BuildOf(user).plan.bar, skill.id);
    if (!skill.isPlayable || !isOnBar || user.isDead || HarmIsKnockedDown(user) || user.game.desc.isOutpost)
        return TEXT_REFUSED_UNABLE;
    if (!IsTarget(user, skill.targetType, target)) {
        const bool isBeaten = target && target->isDead && HarmAreFoes(user, *target);
        return target && !isBeaten ? TEXT_REFUSED_TARGET : TEXT_REFUSED_NO_TARGET;
    }
    if (ready.isRecharging[skill.id]) return TEXT_REFUSED_RECHARGE;
    if (BodyGetEnergy(user) < float(ConstSkillGetEnergy(skill.energyIndex))) return TEXT_REFUSED_ENERGY;
    if (ready.adrenaline[skill.id] < skill.adrenaline) return TEXT_REFUSED_ADRENALINE;
    // Teeth and claws do for any weapon.
    const bool needsWeapon =
        skill.attackCompat && skill.attackCompat != SKILL_WEAPON_ANY && BuildGetOwner(user);
    if (needsWeapon && !(skill.attackCompat & BodyOf(user).arms.kind)) return TEXT_REFUSED_WEAPON;
    if (skill.comboState > 1 &&
        (ready.comboTarget != target->agent || ready.comboState + 1 != skill.comboState))
        return TEXT_REFUSED_COMBO;
    for (const auto& [need, status] :
         {std::pair(SKILL_NEEDS_BOON, CHAR_STATUS_BLESSED), {SKILL_NEEDS_BURDEN, CHAR_STATUS_CURSED}})
        if ((skill.needs & need) && !(BodyOf(*target).status & status)) return TEXT_REFUSED_NEEDS;
    return TEXT_ID_NONE;
}

void SkillPay(CActor& user, const SkillData& skill) {
    if (const int32_t energy = ConstSkillGetEnergy(skill.energyIndex); energy > 0)
        BodyChangeEnergy(user, CHAR_CHANGE_ENERGY_SPENT, -float(energy));
    if (skill.flags & SKILLFLAG_EXTRA_COST) BodyExhaust(user, skill.extraCost);
    // A sacrifice never takes the last of one's health.
    const float sacrifice =
        std::min(BodyOf(user).health.GetMax() * skill.healthSacrifice / 100, BodyGetHealth(user) - 1);
    if (sacrifice > 0) BodyChangeHealth(user, CHAR_CHANGE_HEALTH, -sacrifice, user.agent, skill.id);
    if (!skill.adrenaline) return;
    for (auto& [other, held] : user.GetState<Readiness>().adrenaline)
        held -= other == skill.id ? held : std::min(held, SKILL_ADRENALINE_PER_STRIKE);
    MsgConnSend(BuildGetOwner(user), CharMsgAdrenalineSpend{SkillGetSlot(user, skill)});
}

void SkillStartRecharge(CActor& user, const SkillData& skill) {
    if (!skill.rechargeSeconds) return;
    user.GetState<Readiness>().isRecharging[skill.id] = true;
    user.GetState<Readiness>().adrenaline[skill.id] = 0;
    MsgConnSend(BuildGetOwner(user), CharMsgRecharge{SkillGetSlot(user, skill), skill.rechargeSeconds});
    user.game.Later(skill.rechargeSeconds * 1000, [&game = user.game, agent = user.agent, &skill] {
        CActor* actor = game.FindActor(agent);
        if (!actor || !actor->IsCharacter()) return;
        actor->GetState<Readiness>().isRecharging[skill.id] = false;
        MsgConnSend(BuildGetOwner(*actor), CharMsgRecharged{SkillGetSlot(*actor, skill)});
    });
}

void SkillTakeEffect(CActor& user, const SkillData& skill, CActor& target) {
    const uint32_t missile = skill.effects[SKILL_EFFECT_MISSILE];
    if (missile == EFFECT_NONE) return Work(user, skill, target);
    SkillShoot(user, target, missile, CHAR_DAMAGE_HEAT,
               [&skill](CActor& from, CActor& to) { Work(from, skill, to); });
}

void SkillLandBlow(CActor& attacker, CActor& victim, const SkillData* skill) {
    if (victim.isDead) return;
    const bool isParried = victim.player && !HarmIsKnockedDown(victim) && Rolls(victim, PARRY_PERCENT);
    if (isParried || (!skill && Rolls(attacker, MISS_PERCENT))) {
        victim.GetState<HarmMemory>().attacker = attacker.agent;
        return BodyTell(victim, CHAR_EVENT_ATTACK_OUTCOME, attacker.agent,
                        isParried ? AV_OUTCOME_PARRIED : AV_OUTCOME_MISSED);
    }

    const Arms& arms = BodyOf(attacker).arms;
    const bool isCritical = Rolls(attacker, CRITICAL_PERCENT);
    float damage =
        isCritical
            ? float(arms.damageMax) * CRITICAL_FACTOR
            : float(attacker.game.GetRandom().GetRange(int32_t(arms.damageMin), int32_t(arms.damageMax)));
    damage += float(BuffGetTotal(attacker, SKILL_DEED_RALLY) +
                    (skill ? BuildGetSkillValue(attacker, *skill, 0) : 0));
    if (skill) ShowEffects(attacker, *skill, victim);
    if (skill && skill->comboState) AdvanceCombo(attacker, victim, skill->comboState);
    if (!attacker.isDead) GainAdrenaline(attacker);
    HarmDamage(victim, &attacker, damage, skill ? skill->id : 0, isCritical);

    if (skill && skill->deed == SKILL_DEED_WOUND)
        BuffAdd(victim, attacker, ConstSkillGetData(SKILL_FIRST_CONDITION), GASH_PER_SECOND,
                BuildGetSkillValue(attacker, *skill, 1));
    if (FolkGetData(FolkGetKind(attacker)).knocksDown && Rolls(attacker, KNOCK_DOWN_PERCENT))
        HarmKnockDown(victim, KNOCK_DOWN_MS);
}

void SkillShoot(CActor& shooter, CActor& target, uint32_t effect, uint32_t damageType,
                std::function<void(CActor&, CActor&)> onArrival) {
    CGame& game = shooter.game;
    const uint32_t key = ++shooter.GetState<Readiness>().lastImpactKey;
    const float seconds = std::max(shooter.GetDistance(target) / MISSILE_SPEED, 0.1f);
    const AgentPoint at = target.GetPoint();
    const bool areFoes = HarmAreFoes(shooter, target);
    MsgConnSend(game,
                CharMsgProjectile{shooter.agent, at.Xy(), uint16_t(at.plane), seconds, effect, key, false});
    game.Later(uint32_t(seconds * 1000), [=, &game, fromAgent = shooter.agent, toAgent = target.agent] {
        CActor *from = game.FindActor(fromAgent), *to = game.FindActor(toAgent);
        if (!from || !to) return;
        MsgConnSend(game, CharMsgImpact{fromAgent, key, damageType});
        // The fights may have ended meanwhile.
        if (HarmAreFoes(*from, *to) == areFoes) onArrival(*from, *to);
    });
}

void SkillClearAdrenaline(CActor& actor) {
    auto& adrenaline = actor.GetState<Readiness>().adrenaline;
    if (std::ranges::any_of(adrenaline, [](const auto& entry) { return entry.second; }))
        MsgConnSend(BuildGetOwner(actor), CharMsgAdrenalineClear{actor.agent});
    adrenaline.clear();
}
