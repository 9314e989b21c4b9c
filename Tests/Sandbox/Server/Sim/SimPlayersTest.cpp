#include "Base/Rtl/Find.h"
#include "Sandbox/Server/Char/Body.h"
#include "Sandbox/Server/Fight/Combat.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/Sim/SimCast.h"
#include "Sandbox/Server/Sim/SimPlayers.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Tests/Sandbox/Server/Social/SocialStage.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Mission/MsnTeam.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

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

    // One by the gate asks whoever stands there alone, and one thinks for so long that he can be asked in
    // vain.
    Teleport(GameGetPoint(GetPlayer().game.GetPlace().GetSpot("before the gate")));
    Advance(3000, FRAME_MS);
    ASSERT_EQ(PartyCliGetInvitesReceived().size(), 1u);
    PartyCliInviteDecline(PartyCliGetInvitesReceived()[0]);
    PartyCliInviteByName(u"Old Man Lime");
    Advance(8000, FRAME_MS);
    ASSERT_EQ(PartyCliGetInvitesSent().size(), 1u);
    PartyCliInviteCancel(PartyCliGetInvitesSent()[0]);
    Advance(4000, FRAME_MS);
    EXPECT_EQ(PartyCliGetPlayers(PARTY_OWN).size(), 1u);

    // One would go with anybody who looks for company.
    PartyCliSearchPublish(PARTY_SEARCH_HUNTING, u"To the downs", 0);
    Advance(4000, FRAME_MS);
    uint32_t requests = 0;
    for (cursor = 0; const PartySearchEntry* advert = PartyCliSearchEnum(cursor);)
        requests += PartyCliSearchTestIncoming(advert->id);
    EXPECT_EQ(requests, 1u);
    PartyCliSearchUnpublish();

    Type(u"\"Petra Grout,May I join your guild?");
    PartyCliInviteByName(u"Rollo Burnish");
    // He buys though his bags are full.
    CPlayer& buyer = *GetWorld().FindPlayer(u"Bram Ochre");
    const Ware lens = WareOfSundry(SUNDRY_LENS);
    OwnerChange(buyer, [&](Belongings& his) {
        while (his.Add(lens)) {
        }
        return OWNER_DONE;
    });
    const TArray<ItemId> before = ItemCliCollectItemIds(ItemCliGetPlayerInventoryId());
    const uint32_t lenses = ItemsCount(GetPlayer(), lens);
    ItemsGive(GetPlayer(), {lens});
    Tell(own, CharMsgRequestTrade{buyer.GetActor()->agent});
    for (const ItemId item : ItemCliCollectItemIds(ItemCliGetPlayerInventoryId()))
        if (!std::ranges::count(before, item)) TradeCliOfferItem(item, 1);
    Settle();
    TradeCliSubmitOffer(0);
    Advance(4000, FRAME_MS);
    TradeCliAccept();
    GuildCliInviteAccept(1, 1);
    Settle();
    EXPECT_FALSE(TradeCliIsOpen());
    EXPECT_EQ(ItemsCount(GetPlayer(), lens), lenses);
    EXPECT_EQ(CountLines(u"Gladly"), 1u);
    EXPECT_TRUE(GuildCliGetTabard(GUILD_OWN) && GuildCliAllianceNext(GuildCliAllianceNext(nullptr)));

    EXPECT_TRUE(PartyCliIsPlayerReady(PARTY_OWN, GetWorld().FindPlayer(u"Rollo Burnish")->id));
    // Rollo draws a ring around what the player points at.
    size_t knots = 0;
    const FrameSubscription onStroke = FrameSubscribe(
        UI_MSG_COMPASS_STROKE, [&](const UiCompassStroke& stroke) { knots += stroke.knots.size(); });
    CharCliCompassSendStroke(1, std::array{CharKnot{20, -30}});
    Advance(2000, FRAME_MS);
    EXPECT_EQ(knots, CHAR_MAX_DRAW_MINIMAP_KNOT_COUNT);

    Travel({MISSION_COUNTRY, true});
    ASSERT_EQ(PartyCliGetPlayers(PARTY_OWN).size(), 2u);
    Teleport({-7000, -3000, 0});
    Advance(8000, FRAME_MS);
    EXPECT_LT(GetWorld().FindPlayer(u"Rollo Burnish")->GetActor()->GetDistance(*GetPlayer().GetActor()), 400);
}

TEST_F(SimPlayers, WhoeverInvitesAPlayerGoesWhereHeLeads) {
    constexpr uint32_t FRAME_MS = 250;
    const CSimPlayers company(*sandbox->port, *sandbox->auth);
    Advance(8000, FRAME_MS);
    Teleport(GameGetPoint(GetPlayer().game.GetPlace().GetSpot("before the gate")));
    Advance(3000, FRAME_MS);
    ASSERT_EQ(PartyCliGetInvitesReceived().size(), 1u);
    PartyCliInviteAccept(PartyCliGetInvitesReceived()[0]);
    Advance(2000, FRAME_MS);
    ASSERT_TRUE(PartyCliIsLeader());
    PartyCliInviteByName(u"nessa");
    Settle();
    Travel({MISSION_COUNTRY, true});
    EXPECT_EQ(PartyCliGetPlayers(PARTY_OWN).size(), 2u);
    EXPECT_EQ(PartyCliGetHenchmen(PARTY_OWN).size(), 1u);
}

TEST_F(SimPlayers, SomeFollowAVisitorIntoAnotherDistrict) {
    constexpr uint32_t FRAME_MS = 250;
    const CSimPlayers company(*sandbox->port, *sandbox->auth);
    Advance(8000, FRAME_MS);
    Travel({.mission = MISSION_TOWN, .district = 2});
    Advance(20'000, FRAME_MS);
    EXPECT_EQ(GetPlayer().game.GetPlayers().Count(), 11u);
    Travel({.mission = MISSION_TOWN, .district = 1});
    EXPECT_GE(GetPlayer().game.GetPlayers().Count(), 20u);
    Advance(20'000, FRAME_MS);
    EXPECT_GE(GetPlayer().game.GetPlayers().Count(), 27u) << "some are at home for a while";
}

TEST_F(SimPlayers, JoinASandboxThatWasMadeBeforeThem) {
    CAccounts& accounts = *sandbox->accounts;
    CGuildBook& guilds = sandbox->game->FindRules<CGuilds>()->book;
    const Character last = *SimGetCharacters(accounts, guilds)->Top();
    EXPECT_TRUE(GuildCarryOut({guilds, accounts, last}, GuildMsgLeave{}));
    for (const char* forget :
         {"DELETE FROM Characters WHERE account = ?", "DELETE FROM Accounts WHERE id = ?"})
        ASSERT_TRUE(accounts.GetDatabase().Run(forget, {last.account}));

    const Character again = *SimGetCharacters(accounts, guilds)->Top();
    EXPECT_EQ(again.info.name, last.info.name);
    EXPECT_NE(again.account, last.account);
    EXPECT_TRUE(guilds.FindOf(again.account));
}

TEST_F(SimPlayers, AreHeardByEverybodyInHisOwnLanguage) {
    const CSimPlayers company(*sandbox->port, *sandbox->auth);
    std::u16string heard;
    const FrameSubscription listener = FrameSubscribe(
        UI_MSG_CHAT_PLAYER_TEXT, [&](const UiChatPlayerText& line) { heard += line.text.GetWords(); });
    for (const auto& [language, words] :
         {std::pair{TEXT_LANGUAGE_GERMAN, u"werden frech"}, {TEXT_LANGUAGE_ENGLISH, u"grow bold"}}) {
        Tell(own, MissionMsgTextLanguage{uint8_t(language)});
        Type(u"!The wolves grow bold.");
        EXPECT_NE(std::exchange(heard, {}).find(words), heard.npos);
    }
}

TEST_F(SimPlayers, TwoTeamsFightInTheYardForWhoeverWatches) {
    constexpr uint32_t FRAME_MS = 250;
    CGuildBook& guilds = GetWorld().server.FindRules<CGuilds>()->book;
    // The guild's head doesn't fight in the yard.
    ASSERT_TRUE(
        GuildFound({guilds, sandbox->auth->GetAccounts(), ada}, {.name = GUILD_PREPARED, .tag = u"SPAR"}));
    const CSimPlayers company(*sandbox->port, *sandbox->auth);
    Advance(8000, FRAME_MS);
    // The teams come while the player looks at the list.
    MissionCliObserveRefresh();
    Advance(4000, FRAME_MS);
    const ObservedGame listed = MissionCliObserveGetGames()[0];
    uint32_t firstTeam = 0;
    const FrameSubscription onTeams =
        FrameSubscribe(UI_MSG_OBSERVER_TEAMS, [&](std::span<const uint32_t> tokens) {
            if (!firstTeam && !tokens.empty()) firstTeam = tokens[0];
        });
    MissionCliObserveGame(listed.key);
    Settle();
    CGame& show = GetPlayer().game;
    const auto isAtBlows = [&](uint32_t team) {
        return std::ranges::any_of(show.GetActors(), [&](const CActor* actor) {
            const CActor* foe = actor->IsCharacter() ? show.FindActor(CombatGetFoe(*actor)) : nullptr;
            return foe && actor->teamToken == team && foe->teamToken != TEAM_MONSTERS;
        });
    };
    for (int i = 0; i < 40 && !(isAtBlows(TEAM_PLAYERS) && isAtBlows(TEAM_RIVALS)); ++i)
        Advance(1000, FRAME_MS);
    EXPECT_EQ(firstTeam, TEAM_PLAYERS) << "its points stand on the left";
    for (const uint32_t team : {TEAM_PLAYERS, TEAM_RIVALS}) {
        EXPECT_TRUE(isAtBlows(team));
        const uint32_t party = MissionCliFindTeam(team);
        ASSERT_TRUE(party);
        EXPECT_EQ(PartyCliGetPlayers(party).size(), 1u);
        EXPECT_EQ(PartyCliGetHeroes(party).size(), 3u);
        const ObservedTeam* announced =
            FindBy(listed.teams, &ObservedTeam::colorId, MissionCliGetTeamColor(party));
        ASSERT_TRUE(announced);
        EXPECT_EQ(announced->tabard, MissionCliGetTeamGuildInfo(party)->tabard);
    }

    Advance(310'000, 2500);
    EXPECT_EQ(
        std::ranges::count_if(guilds.GetAll(),
                              [](const auto& entry) { return entry.second.rating != GuildRecord().rating; }),
        2)
        << "it counts for the ladder";
}
