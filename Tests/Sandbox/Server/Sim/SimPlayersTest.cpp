#include "Sandbox/Server/Char/Body.h"
#include "Sandbox/Server/Sim/SimPlayers.h"
#include "Tests/Sandbox/Server/Social/SocialStage.h"

using SimPlayers = SocialStage;

TEST_F(SimPlayers, KeepALonePlayerCompany) {
    constexpr uint32_t FRAME_MS = 250;
    const CSimPlayers company(*sandbox->port, *sandbox->auth);
    Advance(8000, FRAME_MS);
    const TArray<CPlayer*> players = GetPlayer().game.GetPlayers();
    ASSERT_EQ(players.Count(), 31u);
    const auto sits = [](CPlayer* player) {
        return BodyOf(*player->GetActor()).status & CHAR_STATUS_SITTING;
    };
    EXPECT_GE(std::ranges::count_if(players, sits), 3);
    uint32_t cursor = 0;
    EXPECT_TRUE(PartyCliSearchEnum(cursor));

    Type(u"\"Petra Grout,May I join your guild?");
    PartyCliInviteByName(u"Rollo Burnish");
    Tell(own, CharMsgRequestTrade{GetWorld().FindPlayer(u"Bram Ochre")->GetActor()->agent});
    TradeCliSubmitOffer(0);
    Advance(4000, FRAME_MS);
    TradeCliAccept();
    GuildCliInviteAccept(1, 1);
    Settle();
    EXPECT_FALSE(TradeCliIsOpen());
    EXPECT_EQ(CountLines(u"Gladly"), 1u);
    EXPECT_TRUE(GuildCliGetTabard(GUILD_OWN) && GuildCliAllianceNext(GuildCliAllianceNext(nullptr)));

    Travel({MISSION_COUNTRY, true});
    ASSERT_EQ(PartyCliGetPlayers(PARTY_OWN).size(), 2u);
    Teleport({-7000, -3000, 0});
    Advance(8000, FRAME_MS);
    EXPECT_LT(GetWorld().FindPlayer(u"Rollo Burnish")->GetActor()->GetDistance(*GetPlayer().GetActor()), 400);
}
