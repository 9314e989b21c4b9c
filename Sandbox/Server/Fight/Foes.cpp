#include "Sandbox/Server/Fight/Foes.h"

#include "Sandbox/Server/Fight/Combat.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/Fight/Tactics.h"

namespace {

constexpr float ROAM = 260, NOTICE = 620, PACK = 420, LEASH = 2400, KEEPERS_LEASH = 1250;
constexpr int32_t STROLL_ONE_IN = 30;  // ticks

struct Lair {
    FoePlan plan;
    Arms arms = {};  // at full strength, and with them the health
    float health = 0;
    bool isGoingHome = false;
};

CActor* ChooseVictim(CActor& actor) {
    const auto getLiving = [&](AgentId agent) {
        CActor* other = actor.game.FindActor(agent);
        return other && !other->isDead && HarmAreFoes(actor, *other) ? other : nullptr;
    };
    if (CActor* foe = getLiving(CombatGetFoe(actor))) return foe;
    if (CActor* foe = getLiving(std::exchange(actor.GetState<HarmMemory>().attacker, 0))) return foe;
    if (CActor* foe = TacticsFindNearestFoe(actor, actor.GetPoint(), NOTICE)) return foe;
    for (CActor* mate : HarmFindAround(actor, actor.GetPoint(), PACK, false))
        if (CActor* foe = getLiving(CombatGetFoe(*mate))) return foe;
    return nullptr;
}

void ThinkOfPrey(CActor& actor, Lair& lair) {
    CMoveWorld& moves = actor.game.GetMoves();
    const AgentPoint& home = lair.plan.home;
    const float fromHome = MathLength(actor.GetPoint().Xy() - home.Xy());
    if (lair.isGoingHome && moves.IsWalking(actor.agent)) return;
    if (std::exchange(lair.isGoingHome, false)) actor.GetState<HarmMemory>().attacker = 0;

    CActor* foe = fromHome > (lair.plan.isKeeper ? KEEPERS_LEASH : LEASH) ? nullptr : ChooseVictim(actor);
    if (foe) {
        CombatAttack(actor, *foe);
        TacticsUseSkill(actor, foe);
    } else if (fromHome > 2 * ROAM) {
        actor.Interrupt();
        lair.isGoingHome = true;
        moves.WalkTo(actor.agent, home, MOVE_RUN);
    } else if (!actor.GetActivity() && !actor.game.GetRandom().GetRange(0, STROLL_ONE_IN - 1)) {
        moves.WalkTo(actor.agent, actor.game.FindPointNear(home, ROAM), MOVE_STROLL);
    }
}

}  // namespace

CActor& FoeAdd(CGame& game, const FoePlan& plan) {
    const PlaceSpot spot = FolkGetSpot(game.FindPointNear(plan.from.value_or(plan.home), ROAM),
                                       game.GetRandom().GetFloat() * 2 * MATH_PI);
    CActor& foe = FolkAdd(game, plan.folk, spot, plan.teamToken, [&](CActor& actor) {
        actor.GetState<Lair>().plan = plan;
        BodyOf(actor).level = plan.level;
    });
    Arms arms = BodyOf(foe).arms;
    arms.health += plan.health;
    arms.damageMin += plan.damage;
    arms.damageMax += plan.damage;
    BodySetArms(foe, arms);
    Lair& lair = foe.GetState<Lair>();
    lair.arms = arms;
    lair.health = BodyOf(foe).health.GetMax();
    FoeSetStrength(foe, plan.strengthPercent);
    return foe;
}

void FoeSetStrength(CActor& foe, uint32_t percent) {
    const Lair& lair = foe.GetState<Lair>();
    const float share = float(percent) / 100;
    Arms arms = lair.arms;
    arms.damageMin = uint32_t(std::lround(float(arms.damageMin) * share));
    arms.damageMax = uint32_t(std::lround(float(arms.damageMax) * share));
    arms.health += int32_t(lair.health * (share - 1));
    BodySetArms(foe, arms);
}

void CFoes::OnGameTick(CGame& game) {
    for (CActor* actor : game.GetActors())
        if (Lair* lair = actor->FindState<Lair>(); lair && !actor->isDead && !HarmIsKnockedDown(*actor))
            ThinkOfPrey(*actor, *lair);
}

void CFoes::OnActorDeath(CActor& victim, CActor*) {
    const Lair* lair = victim.FindState<Lair>();
    if (!lair) return;
    CGame& game = victim.game;
    game.Later(FOE_CORPSE_MS, [&game, agent = victim.agent, plan = lair->plan] {
        CActor* corpse = game.FindActor(agent);
        if (!corpse || !corpse->isDead) return;
        game.RemoveActor(*corpse);
        if (plan.isKeeper) return;
        game.Later(plan.returnMs - FOE_CORPSE_MS, [=, &game] {
            if (!HarmHaveFightsEnded(game)) FoeAdd(game, plan);
        });
    });
}
