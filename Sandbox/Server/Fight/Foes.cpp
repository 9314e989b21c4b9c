#include "Sandbox/Server/Fight/Foes.h"

#include "Sandbox/Server/Fight/Combat.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/Fight/Tactics.h"

namespace {

constexpr float ROAM = 260, NOTICE = 620, PACK = 420, LEASH = 2400;
constexpr int32_t STROLL_ONE_IN = 30;  // ticks

struct Lair {
    AgentPoint home;
    bool isGoingHome = false;
};

CActor* ChooseFoe(CActor& actor) {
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

void Think(CActor& actor, Lair& lair) {
    CMoveWorld& moves = actor.game.GetMoves();
    const float fromHome = MathLength(actor.GetPoint().Xy() - lair.home.Xy());
    if (lair.isGoingHome && moves.IsWalking(actor.agent)) return;
    if (std::exchange(lair.isGoingHome, false)) actor.GetState<HarmMemory>().attacker = 0;

    CActor* foe = fromHome > LEASH ? nullptr : ChooseFoe(actor);
    if (foe) {
        CombatAttack(actor, *foe);
        TacticsUseSkill(actor, foe);
    } else if (fromHome > 2 * ROAM) {
        actor.Interrupt();
        lair.isGoingHome = true;
        moves.WalkTo(actor.agent, lair.home, MOVE_RUN);
    } else if (!actor.GetActivity() && !actor.game.GetRandom().GetRange(0, STROLL_ONE_IN - 1)) {
        moves.WalkTo(actor.agent, actor.game.FindPointNear(lair.home, ROAM), MOVE_STROLL);
    }
}

}  // namespace

CActor& FoeAdd(CGame& game, EFolk folk, const AgentPoint& home, uint32_t teamToken) {
    const PlaceSpot spot =
        FolkGetSpot(game.FindPointNear(home, ROAM), game.GetRandom().GetFloat() * 2 * MATH_PI);
    return FolkAdd(game, folk, spot, teamToken, [&](CActor& actor) { actor.GetState<Lair>().home = home; });
}

void CFoes::OnGameTick(CGame& game) {
    for (CActor* actor : game.GetActors())
        if (Lair* lair = actor->FindState<Lair>(); lair && !actor->isDead && !HarmIsKnockedDown(*actor))
            Think(*actor, *lair);
}

void CFoes::OnActorDeath(CActor& victim, CActor*) {
    const Lair* lair = victim.FindState<Lair>();
    if (!lair) return;
    CGame& game = victim.game;
    game.Later(FOE_CORPSE_MS, [&game, agent = victim.agent, folk = FolkGetKind(victim), home = lair->home,
                               team = victim.teamToken] {
        CActor* corpse = game.FindActor(agent);
        if (!corpse || !corpse->isDead) return;
        game.RemoveActor(*corpse);
        game.Later(FOE_RETURN_MS - FOE_CORPSE_MS, [=, &game] { FoeAdd(game, folk, home, team); });
    });
}
