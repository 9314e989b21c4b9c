// The two who fight in the yard, each with three heroes, while somebody watches.
#include "Sandbox/Server/Entry/Travel.h"
#include "Sandbox/Server/Fight/Combat.h"
#include "Sandbox/Server/Fight/Tactics.h"
#include "Sandbox/Server/Match/Observing.h"
#include "Sandbox/Server/Sim/SimPlayer.h"
#include "Sandbox/Server/Social/Party.h"

// Each one's heroes, by their ids, which are those of their professions.
static constexpr uint32_t TEAMS[][3] = {{1, 3, 5}, {2, 4, 6}};

void CSimPlayer::Duel(CPlayer* self) {
    constexpr float SIGHT = 1500, AROUND_MIDDLE = 170;
    if (!self || self->game.desc.mission != MISSION_ARENA) {
        // He may be on his way, or with somebody who is.
        if (m_waitSeconds && m_waitSeconds--) return;
        if (self)
            (void)TravelSend(*self, {MISSION_ARENA});
        else
            Request(MISSION_ARENA);
        return Wait(20, 30);
    }
    Wait(20, 30);
    CActor& actor = *self->GetActor();
    CGame& game = self->game;
    if (!game.desc.isOutpost) {
        if (actor.isDead || CombatGetFoe(actor)) return;
        if (const CActor* foe = TacticsFindNearestFoe(actor, actor.GetPoint(), SIGHT))
            return MsgConnSend(*this, CharMsgAttack{{foe->agent, true}});
        return WalkTo(game.FindPointNear(GameGetPoint(game.GetPlace().GetSpot("middle")), AROUND_MIDDLE));
    }
    if (PartyOf(*self).players.Count() > 1) return MsgConnSend(*this, PartyMsgLeave{});
    const auto& heroes = TEAMS[m_role.haunt == "blue team"];
    const size_t companions = PartyOf(*self).companions.Count();
    if (companions < std::size(heroes)) {
        for (const uint32_t hero : heroes) MsgConnSend(*this, CharMsgHeroInvite{hero});
        return;
    }
    if (const CGame* match = ObservingFindGuildMatch(m_world))
        (void)TravelSend(
            *self, {.mission = MISSION_ARENA, .isGameMap = true, .spot = m_role.haunt, .game = match->id});
}
