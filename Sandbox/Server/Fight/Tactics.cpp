#include "Sandbox/Server/Fight/Tactics.h"

#include "Sandbox/Server/Fight/Buffs.h"
#include "Sandbox/Server/Fight/Combat.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/Fight/Skills.h"

namespace {

constexpr float HURT = 0.6f;
constexpr int32_t EAGER_PERCENT = 12;  // in each tick

CActor* FindMostHurt(CActor& actor) {
    const TArray<CActor*> allies = HarmFindAround(actor, actor.GetPoint(), SKILL_RANGE, false);
    CActor* worst =
        *std::ranges::min_element(allies, {}, [](CActor* ally) { return BodyGetHealthFraction(*ally); });
    return BodyGetHealthFraction(*worst) < HURT ? worst : nullptr;
}

CActor* FindFallen(CActor& actor) {
    for (CActor* other : actor.game.GetActors())
        if (other->isDead && other->teamToken == actor.teamToken &&
            actor.GetDistance(*other) < 2 * SKILL_RANGE)
            return other;
    return nullptr;
}

// Null when the skill is of no use now.
CActor* ChooseTarget(CActor& actor, const SkillData& skill, CActor* foe) {
    switch (skill.deed) {
        case SKILL_DEED_REVIVE: return FindFallen(actor);
        case SKILL_DEED_HEAL:
        case SKILL_DEED_MEND:
        case SKILL_DEED_SHIELD: return FindMostHurt(actor);
        case SKILL_DEED_REFRESH:
            return BodyGetEnergy(actor) < BodyOf(actor).energy.GetMax() / 3 ? &actor : nullptr;
        default:
            if (!foe || actor.game.GetRandom().GetRange(0, 99) >= EAGER_PERCENT) return nullptr;
            return skill.targetType == SKILL_TARGET_FOE ? foe : &actor;
    }
}

}  // namespace

CActor* TacticsFindNearestFoe(const CActor& actor, const AgentPoint& point, float distance) {
    TArray<CActor*> foes = HarmFindAround(actor, point, distance, true);
    foes.RemoveIf([](const CActor* foe) { return HarmIsArriving(*foe); });
    const auto nearest =
        std::ranges::min_element(foes, {}, [&](CActor* foe) { return actor.GetDistance(*foe); });
    return nearest == foes.end() ? nullptr : *nearest;
}

bool TacticsUseSkill(CActor& actor, CActor* foe, uint32_t disabledSlots) {
    if (CombatIsUsingSkill(actor)) return true;
    for (uint32_t slot = 0; slot < CHAR_SKILL_HOTKEYS; ++slot) {
        const SkillData& skill = ConstSkillGetData(BuildOf(actor).plan.bar[slot]);
        CActor* target =
            skill.isPlayable && !(disabledSlots >> slot & 1) ? ChooseTarget(actor, skill, foe) : nullptr;
        if (!target || BuffHas(*target, skill.id) || SkillCheck(actor, skill, target) != TEXT_ID_NONE)
            continue;
        MsgConnSend(BuildGetOwner(actor), CharMsgSkillPending{SkillGetSlot(actor, skill)});
        CombatUseSkill(actor, skill, target->agent);
        return true;
    }
    return false;
}
