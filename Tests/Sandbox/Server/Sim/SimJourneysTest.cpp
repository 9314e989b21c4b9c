#include <gtest/gtest.h>

#include "Sandbox/Server/Fight/Tactics.h"
#include "Sandbox/Server/Sim/SimPlayers.h"
#include "Tests/Vq/GameStage/GameStage.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/MissionBoardMsg.h"
#include "Vq/Protocol/PartyMsg.h"

// Two players who go anywhere with townsfolk, and leave them at any moment.
struct SimJourneys : testing::Test, CGameStage {
    SimJourneys() : CGameStage({.hasNoClient = true}) {}

    uint32_t Draw(size_t count) { return static_cast<uint32_t>((m_random.GetUnsigned() >> 8) % count); }
    auto Pick(const auto& list) { return list[Draw(std::size(list))]; }
    CPlayer* FindSelf(const CBarePlayer& player) const {
        return player.HasEntered() ? GetWorld().FindPlayer(player.character.info.id) : nullptr;
    }

    void GatherParty(CBarePlayer& player) {
        constexpr std::u16string_view MATES[] = {u"Corin Wedge", u"Rollo Burnish", u"Perrin Quarry",
                                                 u"Rook Cobalt", u"Ada Quill",     u"Ben Marl"};
        if (CPlayer* self = FindSelf(player))
            (void)TravelSend(*self, {Draw(4) ? MISSION_TOWN : MISSION_ARENA});
        else
            player.Request(MISSION_TOWN);
        Advance(Draw(2000), 250);
        for (int i = 0; i < 4; ++i) MsgConnSend(player, PartyMsgInviteByName{Pick(MATES)});
        Advance(3000, 250);
    }

    void Act(CBarePlayer& player) {
        CPlayer* self = FindSelf(player);
        if (!self) return player.Return();
        const PlaceMission& goal = Pick(PLACE_MISSIONS);
        switch (Draw(12)) {
            case 0: return player.Cut();
            case 1: return player.Leave();
            case 2: player.LogOut(); return player.LogIn(NET_FRIEND_ONLINE);
            case 3: return player.Request(goal.mission);
            case 4: return MsgConnSend(player, PartyMsgTravelDefault{});
            case 5: return MsgConnSend(player, PartyMsgBattleJoin{});
            case 6: return MsgConnSend(player, PartyMsgSetHardMode{true});
            case 7: return Watch(player);
            case 8: return Fight(player, *self);
            case 9:
                for (const auto& invite : player.heard.Find<PartyMsgInviteReceived>())
                    MsgConnSend(player, PartyMsgAcceptInvite{invite.party});
                return (void)player.heard.Take();
            default: return (void)TravelSend(*self, {goal.mission, !goal.isOutpost});
        }
    }

    void Watch(CBarePlayer& player) {
        MsgConnSend(player, MissionMsgObserveRefresh{});
        Settle();
        for (const auto& listed : player.heard.Find<MissionMsgObservable>())
            MsgConnSend(player, MissionMsgObserve{listed.key});
        player.heard.Take();
    }
    static void Fight(CBarePlayer& player, CPlayer& self) {
        constexpr float ANYWHERE = 50'000;
        const CActor* actor = self.GetActor();
        const CActor* foe = actor ? TacticsFindNearestFoe(*actor, actor->GetPoint(), ANYWHERE) : nullptr;
        if (!foe) return;
        self.game.GetMoves().Teleport(actor->agent, foe->GetPoint());
        MsgConnSend(player, CharMsgAttack{{foe->agent, true}});
    }

private:
    CRandom m_random{7};
};

TEST_F(SimJourneys, EndNoServerAndStrandNobody) {
    constexpr uint32_t FRAME_MS = 250, WILD_MS = 6 * 60'000, WAY_HOME_MS = 200'000;
    const CSimPlayers company(*sandbox->port, *sandbox->auth);
    CBarePlayer* const players[] = {&AddPlayer(u"Ada Quill"), &AddPlayer(u"Ben Marl")};
    for (CBarePlayer* player : players) player->LogIn(NET_FRIEND_ONLINE);
    Advance(8000, FRAME_MS);
    MsgConnSend(*players[0], PartyMsgInviteByName{u"Corin Wedge"});
    Advance(3000, FRAME_MS);
    ASSERT_TRUE(TravelSend(*FindSelf(*players[0]), {MISSION_HAVEN}));
    Settle();
    MsgConnSend(*players[0], PartyMsgLeave{});
    Advance(WAY_HOME_MS, FRAME_MS);

    for (const uint64_t endMs = loop.GetMs() + WILD_MS; loop.GetMs() < endMs;) {
        CBarePlayer& player = *Pick(players);
        Draw(5) ? Act(player) : GatherParty(player);
        Advance(Draw(4) ? Draw(400) : Draw(20'000), FRAME_MS);
    }

    for (CBarePlayer* player : players) player->LogOut();
    Advance(WAY_HOME_MS, FRAME_MS);
    size_t count = 0;
    for (const CGame* game : GetWorld().GetGames())
        for (const CPlayer* player : game->GetPlayers()) {
            const uint32_t mission = game->desc.mission;
            EXPECT_TRUE(mission == MISSION_TOWN || mission == MISSION_ARENA) << StrToUtf8(player->GetName());
            ++count;
        }
    EXPECT_GE(count, 25u) << "some are at home for a while";
}
