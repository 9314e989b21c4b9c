#include "Sandbox/Server/Fight/Harm.h"

#include "Sandbox/Server/Fight/Buffs.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Sandbox/Server/Fight/Skills.h"
#include "Sandbox/Server/World/Walking.h"

namespace {

constexpr float USUAL_ARMOR = 60;
constexpr uint32_t MORALE_PER_DEATH = 10, MORALE_MIN = 70;

struct Fall {
    bool isDown = false;
};

struct Arrival {
    Coord2f at = {};
    uint32_t ms = 0;
};

// Kept for a game, once its fights have ended.
struct Peace {};

void Halt(CActor& actor) {
    actor.Interrupt();
    actor.game.GetMoves().Stop(actor.agent);
}

// The living go round each other, and walk over the dead.
void SetInTheWay(CActor& actor, bool isInTheWay) {
    CMoveWorld& moves = actor.game.GetMoves();
    const uint8_t flags = moves.Get(actor.agent).Describe().flags & ~AGENT_FLAG_INVISIBLE;
    moves.Order(AgentMsgFlags{actor.agent, uint8_t(isInTheWay ? flags : flags | AGENT_FLAG_INVISIBLE)});
}

}  // namespace

bool HarmAreFoes(const CActor& a, const CActor& b) {
    return a.IsCharacter() && b.IsCharacter() && !a.game.desc.isOutpost && !HarmHaveFightsEnded(a.game) &&
           a.teamToken != b.teamToken && a.teamToken != CHAR_TEAM_TOWNSFOLK &&
           b.teamToken != CHAR_TEAM_TOWNSFOLK;
}

TArray<CActor*> HarmFindAround(const CActor& actor, const AgentPoint& point, float distance, bool wantsFoes) {
    TArray<CActor*> found = actor.game.GetActors();
    found.RemoveIf([&](const CActor* other) {
        const bool fits = wantsFoes ? HarmAreFoes(actor, *other) : other->teamToken == actor.teamToken;
        return !fits || !other->IsCharacter() || other->isDead ||
               MathLength(other->GetPoint().Xy() - point.Xy()) > distance;
    });
    return found;
}

void HarmDamage(CActor& victim, CActor* source, float amount, uint32_t skill, bool isCritical) {
    if (victim.isDead) return;
    const auto armor = float(BodyOf(victim).arms.armor + BuffGetTotal(victim, SKILL_DEED_BRACE));
    const float damage =
        std::round(amount * USUAL_ARMOR / armor) - float(BuffGetTotal(victim, SKILL_DEED_SHIELD));
    const ECharChange kind = damage <= 0  ? CHAR_CHANGE_DAMAGE_ABSORBED
                             : isCritical ? CHAR_CHANGE_DAMAGE_CRITICAL
                                          : CHAR_CHANGE_DAMAGE;
    BuffNoteFighting(victim);
    BodyChangeHealth(victim, kind, -std::max(damage, 0.0f), source ? source->agent : 0, skill);
    if (source) {
        BuffNoteFighting(*source);
        victim.GetState<HarmMemory>().attacker = source->agent;
        victim.game.GetState<HarmTally>().byTeam[source->teamToken].damage += std::max(damage, 0.0f);
    }
    if (BodyGetHealth(victim) <= 0) HarmKill(victim, source);
}

void HarmHeal(CActor& target, CActor& source, float amount, uint32_t skill) {
    if (target.isDead) return;
    target.game.GetState<HarmTally>().byTeam[source.teamToken].healing += amount;
    BodyChangeHealth(target, CHAR_CHANGE_HEALTH, amount, source.agent, skill);
}

void HarmKnockDown(CActor& victim, uint32_t ms) {
    if (victim.isDead || std::exchange(victim.GetState<Fall>().isDown, true)) return;
    Halt(victim);
    ++victim.GetState<WalkingHolds>().count;
    BodyTell(victim, CHAR_EVENT_HELD, true);
    MsgConnSend(victim.game, CharMsgChange{CHAR_CHANGE_KNOCK_DOWN, victim.agent, float(ms) / 1000});
    victim.game.Later(ms, [&game = victim.game, agent = victim.agent] {
        CActor* actor = game.FindActor(agent);
        if (!actor || !std::exchange(actor->GetState<Fall>().isDown, false)) return;
        if (!--actor->GetState<WalkingHolds>().count) BodyTell(*actor, CHAR_EVENT_HELD, false);
    });
}

bool HarmIsKnockedDown(CActor& actor) { return actor.GetState<Fall>().isDown; }

void HarmKill(CActor& victim, CActor* killer) {
    if (victim.isDead) return;
    Halt(victim);
    SetInTheWay(victim, false);
    victim.GetState<HarmMemory>() = {.deathMs = victim.game.GetTime()};
    // What it leaves behind is announced first, and shows as it falls.
    victim.isDead = true;
    victim.game.world.Tell(&CWorldRules::OnActorDeath, victim, killer);
    BodySetStatus(victim, CHAR_STATUS_DEAD, true);
    BuffClear(victim);
    SkillClearAdrenaline(victim);
    if (victim.player) BodySetMorale(victim, std::max(BodyOf(victim).morale - MORALE_PER_DEATH, MORALE_MIN));
}

void HarmRaise(CActor& actor, float healthFraction) {
    if (!actor.isDead) return;
    SetInTheWay(actor, true);
    BodySetStatus(actor, CHAR_STATUS_DEAD, false);
    BodySetFractions(actor, healthFraction, healthFraction);
    BodyTell(actor, CHAR_EVENT_EFFECT, EFFECT_REVIVAL);
    BuffUpdate(actor);
}

HarmToll HarmGetToll(CActor& actor) {
    return {BodyOf(actor).morale, actor.isDead, actor.GetState<HarmMemory>().deathMs};
}

void HarmTakeOver(CActor& actor, const HarmToll& toll) {
    BodySetMorale(actor, toll.morale);
    BodySetFractions(actor, 1, 1);
    if (!toll.isDead) return;
    actor.GetState<HarmMemory>().deathMs = toll.deathMs;
    SetInTheWay(actor, false);
    BodySetStatus(actor, CHAR_STATUS_DEAD, true);
}

void HarmNoteArrival(CPlayer& player) {
    player.GetState<Arrival>() = {player.GetActor()->GetPoint().Xy(), player.game.GetTime()};
}

bool HarmIsArriving(const CActor& actor) {
    constexpr uint32_t ARRIVAL_MS = 8000;
    const CPlayer* player = actor.player ? actor.player : CompanionGetLeader(actor);
    const Arrival* arrival = player ? player->FindState<Arrival>() : nullptr;
    const CActor* self = arrival ? player->GetActor() : nullptr;
    return self && player->game.GetTime() - arrival->ms < ARRIVAL_MS &&
           self->GetPoint().Xy() == arrival->at && !self->GetActivity();
}

bool HarmHaveFightsEnded(const CGame& game) { return game.FindState<Peace>(); }

void HarmEndFights(CGame& game) {
    game.GetState<Peace>();
    for (CActor* actor : game.GetActors()) {
        if (!actor->IsCharacter()) continue;
        if (actor->isDead) {
            if (actor->teamToken != TEAM_MONSTERS) HarmRaise(*actor, 1);
            continue;
        }
        Halt(*actor);
        BuffClear(*actor);
    }
}
