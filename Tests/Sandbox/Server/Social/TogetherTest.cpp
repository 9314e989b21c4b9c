#include "Base/Rtl/Find.h"
#include "Sandbox/Server/Char/Body.h"
#include "Sandbox/Server/Char/Folk.h"
#include "Sandbox/Server/Entry/Creation.h"
#include "Sandbox/Server/Fight/Combat.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/Assets.h"
#include "Sandbox/Server/Social/Departures.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Sandbox/Server/Social/Reach.h"
#include "Sandbox/Server/World/Unseen.h"
#include "Tests/Sandbox/Server/Social/SocialStage.h"
#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Comm/Assets.h"
#include "Vq/Mission/Cli/Feature.h"
#include "Vq/Pref/Pref.h"

struct Together : SocialStage {
    Together() {
        ben.LogIn(NET_FRIEND_ONLINE);
        Settle();
    }

    void FormParty() {
        PartyCliInviteByName(u"Ben Marl");
        Settle();
        EXPECT_TRUE(PartyCliIsPlayerInvited(ben.GetPlayerId()));
        Tell(ben, PartyMsgAcceptInvite{ben.heard.Find<PartyMsgInviteReceived>().Top().party});
        EXPECT_TRUE(PartyCliGetInvitesSent().empty());
        ExpectParty(2);
    }
    void ExpectParty(size_t size) {
        const CParty& party = PartyOf(GetPlayer());
        EXPECT_EQ(party.GetSize(), size);
        EXPECT_EQ(PartyCliGetPartyId(), party.id);
        EXPECT_EQ(PartyCliIsLeader(), &party.GetLeader() == &GetPlayer());
        EXPECT_TRUE(std::ranges::equal(PartyCliGetPlayers(PARTY_OWN), party.players, {}, &PartyPlayer::id,
                                       &CPlayer::id));
        for (const PartyCompanion& companion : party.companions)
            EXPECT_TRUE(PartyCliFindMemberByAgent(PARTY_OWN, companion.agent));
        EXPECT_FALSE(PartyCliGetMember(PARTY_OWN, size));
    }

    void Challenge(CBarePlayer& challenger, std::u16string_view name) {
        Tell(challenger, PartyMsgEnter{});
        const TArray<PartyMsgBattleList> listed = challenger.heard.Find<PartyMsgBattleList>();
        const auto battle = std::ranges::find_if(
            listed, [](const auto& each) { return *each.battle.type == PARTY_BATTLE_CHALLENGE; });
        ASSERT_NE(battle, listed.end());
        Tell(challenger, PartyMsgBattleChoose{uint8_t(*battle->battle.id), name});
    }

    bool HearsWhisper() {
        lines.Clear();
        ben.Type(u"\"Ada Quill,Psst");
        Settle();
        return CountLines(u"Psst") == 1;
    }

    static bool HasHeardOnce(const CBarePlayer& player, const CodedWords& line) {
        return std::ranges::count_if(player.heard.Find<CharMsgChatText>(), [&](const CharMsgChatText& heard) {
                   return heard.piece.View() == line;
               }) == 1;
    }

    CBarePlayer& ben = AddPlayer(u"Ben Marl");
};

TEST_F(Together, FriendsWhisperAlsoBehindALoadingScreen) {
    FriendAdd(u"Ben Marl", u"Ben Marl", FRIEND_CATEGORY_FRIEND);
    for (int line = 0; line < 20; ++line) Type(u"!Hello, all");
    EXPECT_EQ(ben.heard.Find<CharMsgChatOfPlayer>().Count(), 20u);
    EXPECT_EQ(FriendFindByName(u"Ben Marl")->status, FRIEND_STATUS_ONLINE);
    EXPECT_EQ(FriendFindByName(u"Ben Marl")->mission, MISSION_TOWN);
    FriendAdd(u"Ada Quill", u"Ada Quill", FRIEND_CATEGORY_FRIEND);
    Settle();
    EXPECT_EQ(CountLines(TextEncodeId(TEXT_COMM_FRIEND_IS_SELF).GetWords()), 1u);
    Type(u"\"ben marl,Psst");
    ASSERT_EQ(ben.whispers.Count(), 1u);
    EXPECT_EQ(ben.whispers[0].text.View(), u"Psst");
    EXPECT_EQ(CountLines(u"Psst"), 1u);

    ChatLogClearReady();
    ben.Type(u"\"Ada Quill,You crackpot");
    ben.Type(u"\"Ada Quill,Buy cheapgold");
    Travel({MISSION_COUNTRY, true});
    EXPECT_EQ(CountLines(u"You "), 0u);
    ChatLogSetReady();
    ChatLogSetReady();
    EXPECT_EQ(CountLines(u"You --------"), 1u);

    FriendSetCategory(FriendFindByName(u"Ben Marl")->id, FRIEND_CATEGORY_IGNORED);
    Settle();
    ben.Type(u"\"Ada Quill,Buy a hat");
    Settle();
    EXPECT_EQ(CountLines(u"Buy"), 0u);
}

TEST_F(Together, APartyEntersAMissionWithItsCompanions) {
    FormParty();
    for (const CActor* actor : GetPlayer().game.GetActors())
        if (FolkGetKind(*actor) == FOLK_HEALER) PartyCliInviteAgent(actor->agent);
    Tell(own, CharMsgHeroInvite{1});
    ExpectParty(4);
    PartyCliBattleJoin(true);
    Settle();
    EXPECT_FALSE(PartyCliIsMembershipLocked());

    Travel({MISSION_RUIN});
    ExpectParty(4);
    PartyCliBattleJoin(true);
    Settle();
    Tell(ben, PartyMsgLeave{});
    ExpectParty(4);
    PartyCliBattleLeave();
    Advance(DEPARTURE_SECONDS * 1000 + 500);
    EXPECT_TRUE(GetPlayer().game.desc.isOutpost && !PartyCliIsMembershipLocked());

    PartyCliBattleJoin(true);
    Advance(DEPARTURE_SECONDS * 1000 + 500);
    EXPECT_FALSE(GetPlayer().game.desc.isOutpost);
    EXPECT_EQ(&GetPlayer(ben).game, &GetPlayer().game);
    ExpectParty(4);
    EXPECT_EQ(CountLines(u"Ben Marl"), 1u) << "he has joined, and left on no journey";

    const uint32_t player = ben.GetPlayerId();
    const auto isPresent = [&] {
        return (PartyCliFindPlayer(PARTY_OWN, player)->flags & PARTY_PLAYER_PRESENT) != 0;
    };
    ben.Cut();
    Settle();
    EXPECT_FALSE(isPresent());
    ben.Return();
    Advance(1000);
    EXPECT_TRUE(isPresent());
    ExpectParty(4);
}

// As if each coming and going took some time, in which timers fall due that ask for everybody's party.
class CHurry final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;

    void OnActorAdd(CActor& actor) override { AskAll(actor.game); }
    void OnPlayerLeave(CPlayer& player) override { AskAll(player.game); }

    uint32_t asked = 0;

private:
    void AskAll(CGame& game) {
        game.Later(0, [this, &game] {
            for (const CPlayer* player : game.GetPlayers())
                if (player->GetActor()) asked += PartyOf(*player).players.Count() > 0;
        });
    }
};

TEST_F(Together, NoTimerFindsAPlayerWithoutHisParty) {
    const CHurry& hurry = sandbox->game->AddRules<CHurry>();
    ben.Leave();
    Settle();
    ben.Request(MISSION_TOWN);
    Settle();
    EXPECT_GT(hurry.asked, 0u);
}

TEST_F(Together, WhoLosesHisLineInATownFindsHisPartyAgain) {
    FormParty();
    ben.Cut();
    Settle();
    EXPECT_EQ(CountLines(Words(TEXT_PARTY_CUT_OFF, u"Ben Marl")), 1u);
    ExpectParty(1);
    ben.Request(MISSION_TOWN);
    Settle();
    EXPECT_EQ(CountLines(Words(TEXT_PARTY_IS_BACK, u"Ben Marl")), 1u);
    ExpectParty(2);

    ben.Leave();
    Settle();
    ben.Request(MISSION_TOWN);
    Settle();
    ExpectParty(1);
}

TEST_F(Together, WhoAsksToJoinComesToTheAdvertThatHeAnswered) {
    Tell(ben, PartyMsgSearchPublish{PARTY_SEARCH_QUEST, u"Anyone?", 0});
    uint32_t cursor = 0;
    const uint32_t his = PartyCliSearchEnum(cursor)->id;
    PartyCliSearchPublish(PARTY_SEARCH_QUEST, u"Here", 0);
    Settle();
    const uint32_t hers = PartyCliSearchGetOwnId();
    Tell(ben, PartyMsgSearchRequest{hers});
    EXPECT_TRUE(PartyCliSearchTestIncoming(his));
    PartyCliSearchRequestSend(his);
    Settle();
    ExpectParty(2);
    EXPECT_TRUE(PartyCliIsLeader());
    EXPECT_EQ(PartyCliSearchGet(hers)->memberCount, 2);
    EXPECT_EQ(PartyCliSearchGetOwnId(), hers);
    EXPECT_FALSE(PartyCliSearchGet(his));
    lines.Clear();
    Tell(ben, PartyMsgLeave{});
    ExpectParty(1);
    EXPECT_EQ(CountLines(u"Ben Marl"), 1u);

    // From the next district they are seen, but can't be joined.
    ASSERT_TRUE(Enter(MISSION_TOWN, 2));
    Tell(ben, PartyMsgSearchPublish{PARTY_SEARCH_QUEST, u"Anyone?", 0});
    const PartySearchEntry* advert = PartyCliSearchEnum(cursor = 0);
    ASSERT_TRUE(advert && advert->district != MissionCliGetDistrict());
    PartyCliSearchPublish(PARTY_SEARCH_QUEST, u"Here", advert->id);
    Settle();
    EXPECT_TRUE(PartyCliSearchGetOwnId());
    EXPECT_FALSE(PartyCliSearchTestOutgoing(advert->id));
    PartyCliInviteByName(u"Ben Marl");
    Settle();
    EXPECT_EQ(CountLines(Words(TEXT_PARTY_IN_DISTRICT, u"Ben Marl", 1)), 1u);
}

TEST_F(Together, AMemberIsAskedBeforeSheTravelsAwayAndTheLeaderIsTold) {
    Tell(ben, PartyMsgInviteByName{u"Ada Quill"});
    PartyCliInviteAccept(PartyOf(GetPlayer(ben)).id);
    Settle();
    ExpectParty(2);
    Advance(300);
    Teleport(GameGetPoint(GetPlayer().game.GetPlace().GetSpot("exit to the downs")));
    Advance(500);
    ExpectParty(2);
    uint32_t questions = 0;
    const FrameSubscription onQuestion =
        FrameSubscribe(UI_MSG_PARTY_QUESTION, [&](const UiPartyNotice&) { ++questions; });
    const auto travel = [&](uint32_t mission, bool mayAsk) {
        PartyCliTravelToMission(mission, TERRITORY_CURRENT, 0, NET_LANGUAGE_ANY, mayAsk);
        Settle();
    };
    travel(MISSION_HAVEN, true);
    EXPECT_EQ(questions, 1u);
    ExpectParty(2);
    travel(MISSION_HAVEN, false);
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_HAVEN);
    EXPECT_TRUE(HasHeardOnce(ben, Words(TEXT_PARTY_LEAVES, u"Ada Quill")));
    travel(MISSION_TOWN, true);
    EXPECT_EQ(questions, 1u) << "she leads her own";
}

TEST_F(Together, WhoeverIsChallengedTakesItUpAndBothMeetInOneRing) {
    ASSERT_TRUE(TravelSend(GetPlayer(ben), {MISSION_DUELS}));
    Travel({MISSION_DUELS});
    const auto findChallenge = [] {
        for (uint32_t cursor = 0; const PartyBattle* battle = PartyCliBattleNext(cursor);)
            if (battle->name == u"Ben Marl") return *battle->id;
        return 0u;
    };
    Challenge(ben, u"Ada Quill");
    EXPECT_EQ(CountLines(Words(TEXT_PARTY_CHALLENGES, u"Ben Marl")), 1u);
    Advance(DEPARTURE_SECONDS * 1000 + 500);
    EXPECT_TRUE(GetPlayer(ben).game.desc.isOutpost) << "he waits for her";
    // While she chooses, it stays in her list.
    PartyCliEnterMission();
    Advance(2 * CHALLENGE_SECONDS * 1000);
    ASSERT_TRUE(findChallenge());
    Tell(ben, PartyMsgBattleLeave{});
    EXPECT_FALSE(findChallenge());

    Challenge(ben, u"Ada Quill");
    PartyCliBattleChoose(findChallenge(), {});
    Settle();
    EXPECT_TRUE(PartyCliIsBattleStateSet());
    Tell(ben, PartyMsgBattleLeave{});
    EXPECT_FALSE(PartyCliIsBattleStateSet()) << "without him she needn't go";
    EXPECT_EQ(CountLines(Words(TEXT_PARTY_CHALLENGE_ENDS, u"Ben Marl")), 1u) << "the first, unanswered";

    // Otherwise it ends soon.
    PartyCliCancelEnterMission();
    Challenge(ben, u"Ada Quill");
    Advance(CHALLENGE_SECONDS * 1000);
    PartyCliEnterMission();
    Settle();
    EXPECT_FALSE(findChallenge());
    Advance(REACH_REFUSED_MS);

    Challenge(ben, u"Ada Quill");
    PartyCliBattleChoose(findChallenge(), {});
    Advance(DEPARTURE_SECONDS * 1000 + 500);
    CGame& ring = GetPlayer().game;
    EXPECT_TRUE(ring.desc.IsBout());
    EXPECT_EQ(&GetPlayer(ben).game, &ring);
    EXPECT_TRUE(HarmAreFoes(*GetPlayer().GetActor(), *GetPlayer(ben).GetActor()));
    for (const CActor* actor : ring.GetActors()) EXPECT_NE(actor->teamToken, TEAM_MONSTERS);

    // Either of them can win it by holding the middle.
    const AgentPoint middle = GameGetPoint(ring.GetPlace().GetSpot("middle"));
    ring.GetMoves().Teleport(GetPlayer(ben).GetActor()->agent, middle);
    Teleport(*ring.Walk(GetPlayer().GetActor()->GetPoint(), 0, 20));
    Advance(108'000, 250);
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_DUELS);
    EXPECT_EQ(GetPlayer(ben).game.desc.mission, MISSION_DUELS);
}

TEST_F(Together, APartyIsChallengedByOneAtATimeFromItsOwnDistrict) {
    CBarePlayer& cleo = AddPlayer(u"Cleo Slip", MISSION_DUELS);
    ASSERT_TRUE(TravelSend(GetPlayer(ben), {MISSION_DUELS}));
    EPartyReason refusal = PARTY_REASON_OK;
    const FrameSubscription onRefusal = FrameSubscribe(
        UI_MSG_PARTY_REFUSAL, [&](const UiPartyBattleAnswer& answer) { refusal = answer.reason; });
    const auto challengeBen = [&] {
        if (!PartyCliIsEnteringMission()) PartyCliEnterMission();
        Settle();
        for (uint32_t cursor = 0; const PartyBattle* battle = PartyCliBattleNext(cursor);)
            if (battle->type == PARTY_BATTLE_CHALLENGE) PartyCliBattleChoose(battle->id, u"Ben Marl");
        Settle();
        return std::exchange(refusal, PARTY_REASON_OK);
    };
    Travel({.mission = MISSION_DUELS, .district = 2});
    EXPECT_EQ(challengeBen(), PARTY_REASON_OTHER_DISTRICT);
    // Whom he ignores isn't told that.
    IgnoreAda(ben, true);
    EXPECT_EQ(challengeBen(), PARTY_REASON_CHALLENGE_DECLINED);
    IgnoreAda(ben, false);
    Travel({.mission = MISSION_DUELS, .district = 1});
    Challenge(cleo, u"Ben Marl");
    EXPECT_EQ(challengeBen(), PARTY_REASON_OTHER_LOCKED);
    Tell(cleo, PartyMsgBattleLeave{});
    EXPECT_EQ(challengeBen(), PARTY_REASON_OK);
    EXPECT_TRUE(PartyCliIsBattleStateSet());
    Advance(CHALLENGE_SECONDS * 1000);
    EXPECT_EQ(std::exchange(refusal, PARTY_REASON_OK), PARTY_REASON_CHALLENGE_DECLINED);
    EXPECT_FALSE(PartyCliIsBattleStateSet());
    EXPECT_EQ(challengeBen(), PARTY_REASON_CHALLENGE_DECLINED) << "so soon";
}

TEST_F(Together, NoGuildGetsTheNumberOfADissolvedOne) {
    CGuildBook& book = sandbox->game->FindRules<CGuilds>()->book;
    std::set<uint32_t> ids;
    for (const std::u16string_view name : {u"Old Friends", u"New Friends"}) {
        ASSERT_TRUE(GuildFound({book, *sandbox->accounts, ben.character}, {.name = name}));
        EXPECT_TRUE(ids.insert(book.FindByName(name)->id).second);
        EXPECT_TRUE(GuildCarryOut({book, *sandbox->accounts, ben.character}, GuildMsgLeave{}));
    }
}

TEST_F(Together, JoiningAGuildAndBeingPromoted) {
    CGuildBook& book = sandbox->game->FindRules<CGuilds>()->book;
    ASSERT_TRUE(GuildFound(
        {book, *sandbox->accounts, ben.character},
        {.name = u"Marl and Friends", .tag = u"MARL", .status = GUILD_STATUS_HALL, .motd = u"Be kind"}));
    const auto invite = [&] { Tell(ben, GuildMsgInvite{1, u"Ada Quill", GUILD_INVITE_MEMBER}); };
    invite();
    EXPECT_EQ(GuildCliGetInviteCount(GUILD_INVITE_MEMBER), 0u) << "he can't pay for it";
    ItemsGive(GetPlayer(ben), {}, 100);
    invite();
    ASSERT_TRUE(GuildFound({book, *sandbox->accounts, ada}, {.name = u"Quill and Ink"}));
    Advance(1500);
    EXPECT_EQ(GuildCliGetInviteCount(GUILD_INVITE_MEMBER), 0u);
    Tell(own, GuildMsgLeave{1});
    EXPECT_EQ(GuildCliGetInviteCount(GUILD_INVITE_MEMBER), 1u) << "it has outlasted her guild";
    GuildCliInviteAccept(2, 1);
    Settle();
    EXPECT_EQ(GuildCliGetName(GUILD_OWN), u"Marl and Friends");
    EXPECT_EQ(GuildCliGetInviteCount(GUILD_INVITE_MEMBER), 0u);
    Tell(own, GuildMsgKick{{2, u"Ben Marl"}});
    Tell(ben, GuildMsgPromote{{2, u"Ada Quill"}});
    Tell(ben, GuildMsgLeave{3});
    EXPECT_EQ(ben.heard.Find<GuildMsgResult>().Top().result, GUILD_RESULT_HAS_MEMBERS);

    // In the next game she is told only what is new.
    PartyCliTravelByKey(GuildCliGetPlayerGuildKey(), true);
    Settle();
    EXPECT_EQ(MissionCliGetMissionId(), GuildCliGetHallMission());
    EXPECT_EQ(GuildCliGetHostGuildId(), GuildCliGetPlayerGuildId());
    EXPECT_EQ(GuildCliGetPlayerRank(), GUILD_RANK_OFFICER);
    // The maps show its hall, and what it holds.
    EXPECT_TRUE(CharCliGetMissions(CHAR_MISSIONS_UNLOCKED).Test(MISSION_HALL));
    const GuildLocation* haven = GuildCliLocationFind(MISSION_HAVEN);
    EXPECT_TRUE(haven && haven->name == u"Marl and Friends");
    EXPECT_TRUE(GuildCliCountHighRanks() == 2 && GuildCliGetEvent(2) && !GuildCliGetEvent(3));
    EXPECT_EQ(CountLines(u"Be kind"), 1u);
    Type(u"@Thank you");
    EXPECT_EQ(ben.heard.Find<CharMsgChatOfName>().Count(), 1u);

    PartyCliEnterMission();
    Settle();
    PartyCliBattleChoose(1, {});
    Advance(DEPARTURE_SECONDS * 1000 + 500);
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_ARENA);
    ASSERT_TRUE(sandbox->game->FindRules<CTravel>()->SendHome(GetPlayer()));
    Settle();
    EXPECT_EQ(GuildCliGetHostGuildId(), GuildCliGetPlayerGuildId()) << "back to the hall, not to the town";

    const CGuildBook again = *CGuildBook::Open(sandbox->accounts->GetDatabase());
    EXPECT_EQ(again.FindOf(ada.account)->seats, book.FindOf(ada.account)->seats);
    EXPECT_EQ(again.FindOf(ada.account)->history[2].words, GuildCliGetEvent(2)->text.GetWords());
}

TEST_F(Together, TheGuildsAnnouncementIsToldOnceToWhoeverLogsIn) {
    CGuildBook& book = sandbox->game->FindRules<CGuilds>()->book;
    ASSERT_TRUE(
        GuildFound({book, *sandbox->accounts, ada}, {.name = u"Quill", .tag = u"INK", .motd = u"Be kind"}));
    Advance(1500);
    // Before there is a view, no chat shows it.
    const FrameSubscription onView = FrameSubscribe(UI_MSG_AGENT_INIT_REPORTING, [&] { lines.Clear(); });
    MissionCliLeaveGame();
    Settle();
    GuildCliReset();
    ASSERT_TRUE(Enter());
    Advance(2500);
    EXPECT_EQ(CountLines(u"Be kind"), 1u);
    Travel({MISSION_HAVEN});
    Advance(2500);
    EXPECT_EQ(CountLines(u"Be kind"), 0u);
    GuildRecord guild = *book.FindOf(ada.account);
    guild.motd = u"Be brave";
    ASSERT_TRUE(book.Store({guild}));
    Advance(1500);
    EXPECT_EQ(CountLines(u"Be brave"), 1u);
    errors.Clear();
}

TEST_F(Together, AGuildGrowsBeforeItsMembersEyesAndTheyReturnToItsHall) {
    CGuildBook& book = sandbox->game->FindRules<CGuilds>()->book;
    ASSERT_TRUE(GuildFound({book, *sandbox->accounts, ada}, {.name = u"Quill and Ink", .tag = u"INK"}));
    Advance(1500);
    EXPECT_FALSE(GuildCliGetTabard(GUILD_OWN));
    const GuildKey key = GuildCliGetPlayerGuildKey();
    GuildRecord guild = *book.Find(key);
    guild.status = GUILD_STATUS_HALL;
    guild.faction = 1;
    guild.factionPoints = 700;
    const uint32_t today = GuildGetDate(), yesterday = GuildGetDate(1);
    guild.seats.Add({{std::byte{1}}, u"Old Guest", {}, GUILD_RANK_GUEST, yesterday, 0});
    guild.seats.Add({{std::byte{2}}, u"New Guest", {}, GUILD_RANK_GUEST, today, 0});
    ASSERT_TRUE(book.Store({guild}));
    Advance(1500);
    EXPECT_TRUE(GuildCliGetTabard(GUILD_OWN));
    EXPECT_EQ(GuildCliGetAllianceFaction(), (GuildFaction{1, 700}));
    EXPECT_EQ(GuildCliGetHallMission(), MISSION_HALL);
    uint32_t cursor = 0, count = 0;
    while (GuildCliMemberNext(cursor)) ++count;
    EXPECT_EQ(count, 2u) << "a guest stays for eight hours";

    const auto enterByKey = [&] {
        constexpr uint32_t GAME_TYPE_GUILD_HALL = 2;
        MissionCliLeaveGame();
        Settle();
        MissionCliRequestGame(GAME_TYPE_GUILD_HALL, key);
        Settle();
        return MissionCliGetMissionId();
    };
    EXPECT_EQ(enterByKey(), MISSION_HALL);
    guild = *book.Find(key);
    guild.seats.RemoveIf([&](const GuildSeat& seat) { return seat.account == ada.account; });
    ASSERT_TRUE(book.Store({guild}));
    EXPECT_EQ(enterByKey(), MISSION_TOWN) << "it isn't hers any more";
}

TEST_F(Together, LeadingAGuildAndItsAlliance) {
    CGuildBook& book = sandbox->game->FindRules<CGuilds>()->book;
    CBarePlayer& cleo = AddPlayer(u"Cleo Slip");
    for (CPlayer* player : {&GetPlayer(), &GetPlayer(ben)}) ItemsGive(*player, {}, 4000);
    ASSERT_TRUE(GuildFound({book, *sandbox->accounts, ben.character},
                           {.name = u"Marl and Friends", .tag = u"MARL", .status = GUILD_STATUS_HALL}));
    ASSERT_TRUE(
        GuildFound({book, *sandbox->accounts, cleo.character}, {.name = u"Slipware", .tag = u"SLIP"}));
    TArray<UiGuildResult> results;
    const FrameSubscription onResult =
        FrameSubscribe(UI_MSG_GUILD_TRANSACTION_RESULT, [&](const auto& result) { results.Add(result); });
    // Each command is answered once, and then she knows the same people at the same ranks as the server.
    const auto getResult = [&] {
        Settle();
        size_t count = 0;
        const GuildRecord* guild = book.FindOf(ada.account);
        for (uint32_t cursor = 0; const GuildMember* member = GuildCliMemberNext(cursor); ++count) {
            const GuildSeat* seat = guild ? FindBy(guild->seats, &GuildSeat::name, member->name) : nullptr;
            EXPECT_TRUE(seat && seat->rank == member->rank);
        }
        EXPECT_EQ(count, guild ? guild->seats.Count() : 0);
        EXPECT_EQ(results.Count(), 1u);
        return results.IsEmpty() ? GUILD_RESULT_FAILED : results.Pop().result;
    };
    const auto answerInvite = [&](auto answer) {
        Tell(ben, GuildMsgInvite{1, u"Ada Quill", GUILD_INVITE_MEMBER});
        uint32_t cursor = 0;
        answer(GuildCliInviteNext(cursor)->id, 1);
        EXPECT_EQ(getResult(), GUILD_RESULT_OK);
    };
    answerInvite(GuildCliInviteDecline);
    EXPECT_EQ(GuildCliGetPlayerGuildId(), 0u);
    EXPECT_TRUE(HasHeardOnce(ben, Words(TEXT_GUILD_DECLINES, u"Ada Quill"))) << "he has paid for it";
    Advance(REACH_REFUSED_MS);
    answerInvite(GuildCliInviteAccept);
    GuildCliSetMotd(u"Mine now", 2);
    EXPECT_NE(getResult(), GUILD_RESULT_OK);
    Tell(ben, GuildMsgMakeLeader{{2, u"Ada Quill"}});
    EXPECT_EQ(GuildCliGetPlayerRank(), GUILD_RANK_LEADER);

    GuildCliSetMotd(u"Mine now", 3);
    EXPECT_EQ(getResult(), GUILD_RESULT_OK);
    EXPECT_EQ(GuildCliGetMotd().text, u"Mine now");
    GuildCliInviteSend(u"Cleo Slip", GUILD_INVITE_MEMBER, 4);
    EXPECT_EQ(getResult(), GUILD_RESULT_OTHER_GUILD);
    GuildCliInviteSend(u"Cleo Slip", GUILD_INVITE_GUEST, 5);
    EXPECT_EQ(getResult(), GUILD_RESULT_OK);
    GuildCliRemoveGuest(u"Cleo Slip", 6);
    EXPECT_EQ(getResult(), GUILD_RESULT_OK);

    const GuildKey ownKey = GuildCliGetPlayerGuildKey();
    const uint32_t ally = book.FindByName(u"Slipware")->id;
    const auto invite = [&] {
        GuildCliInviteSend(u"Slipware", GUILD_INVITE_ALLIANCE, 7);
        EXPECT_EQ(getResult(), GUILD_RESULT_OK);
    };
    const auto becomeAllied = [&] {
        invite();
        Tell(cleo, GuildMsgAccept{{1, ownKey, GUILD_INVITE_ALLIANCE}});
        EXPECT_TRUE(GuildCliIsAllied(ally) && GuildCliIsAllianceLeader());
        EXPECT_EQ(CountLines(Words(TEXT_GUILD_ALLIED, u"Slipware")), 1u) << "she has paid for it";
        lines.Clear();
    };
    invite();
    GuildCliInviteCancel(u"Slipware", GUILD_INVITE_ALLIANCE, 8);
    EXPECT_EQ(getResult(), GUILD_RESULT_OK);
    EXPECT_FALSE(GuildCliAllianceFind(ally));
    becomeAllied();
    Tell(cleo, GuildMsgLeaveAlliance{2});
    EXPECT_FALSE(GuildCliIsAllied(ally));
    becomeAllied();
    GuildCliAllianceRemove(ally, 9);
    EXPECT_EQ(getResult(), GUILD_RESULT_OK);
    EXPECT_FALSE(GuildCliIsAllied(ally));

    GuildCliDemote(u"Ben Marl", 10);
    EXPECT_EQ(getResult(), GUILD_RESULT_OK);
    GuildCliKick(u"Ben Marl", 11);
    EXPECT_EQ(getResult(), GUILD_RESULT_OK);
    EXPECT_TRUE(HasHeardOnce(ben, Words(TEXT_GUILD_SENT_AWAY, u"Ada Quill", u"Marl and Friends")));
    GuildCliLeave(12);
    EXPECT_EQ(getResult(), GUILD_RESULT_OK);
    EXPECT_FALSE(GuildCliGetPlayerGuildId() || book.Find(ownKey));
}

TEST_F(Together, WhoHasPaidForAnInvitationHearsHowItEnds) {
    CGuildBook& book = sandbox->game->FindRules<CGuilds>()->book;
    CBarePlayer &cleo = AddPlayer(u"Cleo Slip"), &dot = AddPlayer(u"Dot Reed"), &eve = AddPlayer(u"Eve Tarn"),
                &fay = AddPlayer(u"Fay Kiln");
    for (CBarePlayer* player : {&ben, &cleo, &eve}) ItemsGive(GetPlayer(*player), {}, 3000);
    ASSERT_TRUE(
        GuildFound({book, *sandbox->accounts, cleo.character}, {.name = u"Slipware", .tag = u"SLIP"}));
    ASSERT_TRUE(GuildFound({book, *sandbox->accounts, ben.character}, {.name = u"Marl", .tag = u"MARL"}));
    GuildRecord guild = *book.FindByName(u"Marl");
    guild.seats.Add({eve.character.account, u"Eve Tarn", {}, GUILD_RANK_OFFICER, GuildGetDate(), 0});
    ASSERT_TRUE(book.Store({guild}));

    const auto invite = [&](CBarePlayer& host, std::u16string_view name) {
        Tell(host, GuildMsgInvite{1, name, GUILD_INVITE_MEMBER});
    };
    invite(ben, u"Dot Reed");
    Tell(eve, GuildMsgCancelInvite{1, GUILD_INVITE_MEMBER, u"Dot Reed"});
    EXPECT_TRUE(HasHeardOnce(ben, Words(TEXT_GUILD_INVITE_WITHDRAWN, u"Eve Tarn", u"Dot Reed")));
    invite(ben, u"Dot Reed");
    invite(ben, u"Ada Quill");
    invite(cleo, u"Ada Quill");

    ben.Cut();
    Settle();
    Tell(own, GuildMsgAccept{{1, book.FindByName(u"Slipware")->key, GUILD_INVITE_MEMBER}});
    Tell(dot, GuildMsgAccept{{1, guild.key, GUILD_INVITE_MEMBER}});
    ben.Return();
    Advance(6000);
    EXPECT_TRUE(HasHeardOnce(ben, Words(TEXT_GUILD_DECLINES, u"Ada Quill")));
    EXPECT_TRUE(HasHeardOnce(ben, Words(TEXT_GUILD_JOINED, u"Dot Reed", u"Ben Marl")));

    ASSERT_TRUE(GuildFound({book, *sandbox->accounts, fay.character}, {.name = u"Kiln", .tag = u"KILN"}));
    const auto inviteKiln = [&] { Tell(ben, GuildMsgInvite{1, u"Kiln", GUILD_INVITE_ALLIANCE}); };
    inviteKiln();
    Tell(eve, GuildMsgCancelInvite{1, GUILD_INVITE_ALLIANCE, u"Kiln"});
    EXPECT_TRUE(HasHeardOnce(ben, Words(TEXT_GUILD_INVITE_WITHDRAWN, u"Eve Tarn", u"Kiln")));
    inviteKiln();
    Tell(fay, GuildMsgLeave{1});
    EXPECT_TRUE(HasHeardOnce(ben, Words(TEXT_GUILD_DECLINES, u"Kiln"))) << "which is no more";

    invite(eve, u"Fay Kiln");
    Tell(eve, GuildMsgLeave{1});
    invite(cleo, u"Eve Tarn");
    Tell(eve, GuildMsgAccept{{1, book.FindByName(u"Slipware")->key, GUILD_INVITE_MEMBER}});
    Tell(fay, GuildMsgAccept{{1, guild.key, GUILD_INVITE_MEMBER}});
    EXPECT_TRUE(HasHeardOnce(eve, Words(TEXT_GUILD_JOINED, u"Fay Kiln", u"Eve Tarn"))) << "of her old guild";
}

// Ben has a guild, and invites Ada by the name of her other character.
struct OtherName : Together {
    OtherName() {
        ItemsGive(GetPlayer(ben), {}, 1000);
        EXPECT_TRUE(GuildFound({book, *sandbox->accounts, ben.character}, {.name = u"Marl", .tag = u"MARL"}));
    }
    void Join() {
        Tell(ben, GuildMsgInvite{1, u"Bertram Glaze", GUILD_INVITE_MEMBER});
        Tell(*NetGameClientGetGameConn(),
             GuildMsgAccept{{1, book.FindByName(u"Marl")->key, GUILD_INVITE_MEMBER}});
    }

    CGuildBook& book = sandbox->game->FindRules<CGuilds>()->book;
    const Character bertram =
        *CreationMakeCharacter(*sandbox->accounts, ada.account, u"Bertram Glaze", GetPlayer().profile);
};

TEST_F(OtherName, NewsOfTheGuildAreForWhicheverCharacterComesNext) {
    const auto comeAs = [&](const Character& character) {
        lines.Clear();
        Choose(character);
        ASSERT_TRUE(Enter());
        Advance(6000);
    };
    const CodedWords news = Words(TEXT_GUILD_SENT_AWAY, u"Ben Marl", u"Marl");
    for (const auto& [first, then] : {std::pair{ada, bertram}, {bertram, ada}}) {
        Join();
        NetGameClientGameDisconnect(true);
        Settle();
        Tell(ben, GuildMsgKick{{2, u"Bertram Glaze"}});
        comeAs(first);
        EXPECT_EQ(CountLines(news), 1u);
        comeAs(then);
        EXPECT_EQ(CountLines(news), 0u);
    }
    errors.Clear();
}

TEST_F(Together, NewsAreToldAgainUntilTheLineHasProvedSound) {
    const CodedWords news = Words(TEXT_GUILD_DECLINES, u"Ben Marl");
    sandbox->game->GetLine().cutAfterMessagesOut = 0;
    UnseenTell(GetWorld(), ada.account, news);
    struct {
        size_t isTold;
        uint32_t staysMs;
    } constexpr VISITS[] = {{1, 0}, {1, SERVER_LIMITS.silenceMs}, {0, 0}};
    for (const auto& [isTold, staysMs] : VISITS) {
        Settle();
        lines.Clear();
        Choose(ada);
        ASSERT_TRUE(Enter());
        Advance(6000 + staysMs);
        EXPECT_EQ(CountLines(news), isTold);
        sandbox->game->GetLine().Cut();
    }
    errors.Clear();
}

TEST_F(Together, WhoeverIsBackBeforeHisOldLineIsFoundDeadIsToldAgain) {
    const CodedWords news = Words(TEXT_GUILD_DECLINES, u"Cleo Slip"),
                     trade = Words(TEXT_TRADE_UNSEEN_END, u"Cleo Slip");
    UnseenTell(GetWorld(), ben.character.account, news);
    UnseenKeep(GetPlayer(ben), UNSEEN_TRADE, trade);
    CBarePlayer restarted(*sandbox, ben.character);
    restarted.Request(MISSION_TOWN);
    Advance(6000);
    EXPECT_TRUE(HasHeardOnce(restarted, news));
    EXPECT_TRUE(HasHeardOnce(restarted, trade));
}

TEST_F(OtherName, AMemberIsNamedAsInTheListAndWhoGaveTheCommandReadsItsAnswerAlone) {
    Join();
    Tell(ben, GuildMsgPromote{{2, u"Bertram Glaze"}});
    const CodedWords promoted = Words(TEXT_GUILD_PROMOTED, u"Ada Quill", u"Ben Marl");
    EXPECT_EQ(CountLines(promoted), 1u);
    EXPECT_FALSE(HasHeardOnce(ben, promoted));
}

TEST_F(Together, WhispersOfKnownPlayersOnly) {
    PrefSetFlag(PREF_FLAG_WHISPERS_OF_FRIENDS, true);
    EXPECT_FALSE(HearsWhisper());
    FriendAdd(u"Ben Marl", u"Ben Marl", FRIEND_CATEGORY_FRIEND);
    Settle();
    EXPECT_TRUE(HearsWhisper());
    FriendRemove(FriendFindByName(u"Ben Marl")->id);
    Settle();
    EXPECT_FALSE(HearsWhisper());
    FormParty();
    EXPECT_TRUE(HearsWhisper());
    PrefSetFlag(PREF_FLAG_WHISPERS_OF_FRIENDS, false);
}

TEST_F(Together, WhispersReachWhoeverPlaysUnseenButNobodyAtTheCharacterSelection) {
    FriendSetMyStatus(FRIEND_STATUS_OFFLINE);
    Settle();
    EXPECT_TRUE(HearsWhisper());
    MissionCliLeaveGame();
    Settle();
    EXPECT_FALSE(HearsWhisper());
    MissionCliRequestGameDefault(false);
    Settle();
    EXPECT_FALSE(HearsWhisper()) << "who makes another character";
    errors.Clear();
}

TEST_F(Together, CommandsOfTheChat) {
    Type(u"/sit");
    EXPECT_TRUE(BodyOf(*GetPlayer().GetActor()).status & CHAR_STATUS_SITTING);
    Tell(own, CharMsgWalkToPoint{{{300, -60}, 0}});
    EXPECT_FALSE(BodyOf(*GetPlayer().GetActor()).status & CHAR_STATUS_SITTING);

    EXPECT_TRUE(FeatureEnabled(FEATURE_HD_UI) && !FeatureEnabled(FEATURE_GAMEPAD_AUTO_TARGET_SWITCHING));
    for (const auto* line : {u"/feature HdUi 0", u"/feature Gamepad Auto-Target Switching 2",
                             u"/unlock skill 350", u"/unlock upgrade 20", u"/promotion"})
        Type(line);
    EXPECT_TRUE(!FeatureEnabled(FEATURE_HD_UI) && FeatureEnabled(FEATURE_GAMEPAD_AUTO_TARGET_SWITCHING));
    EXPECT_EQ(AccountCliPromotionGetCurrent(), 0u);
    Travel({MISSION_COUNTRY, true});
    EXPECT_TRUE(AccountCliUnlockGetSkillBits().Test(350) && AccountCliUnlockGetUpgradeBits().Test(20));

    CActor& self = *GetPlayer().GetActor();
    const CActor& wolf = FolkAdd(self.game, FOLK_WOLF,
                                 FolkGetSpot(self.game.FindPointNear(self.GetPoint(), 300)), TEAM_MONSTERS);
    Type(u"/sit");
    CharCliAttack(wolf.agent, false);
    Settle();
    EXPECT_EQ(CombatGetFoe(self), wolf.agent);
    EXPECT_FALSE(BodyOf(self).status & CHAR_STATUS_SITTING);
}
