// What one player sends another, who may ignore him, or doesn't want to be asked all the time.
#include "Sandbox/Server/Entry/Creation.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/Assets.h"
#include "Sandbox/Server/Social/Departures.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Sandbox/Server/Social/Reach.h"
#include "Sandbox/Server/Social/Trades.h"
#include "Tests/Sandbox/Server/Social/SocialStage.h"
#include "Vq/Protocol/CharSceneMsg.h"

struct Reach : SocialStage {
    Reach() {
        ben.LogIn(NET_FRIEND_ONLINE);
        Settle();
    }
    template <class Message>
    size_t CountHeard() const {
        return ben.heard.Find<Message>().Count();
    }

    CBarePlayer& ben = AddPlayer(u"Ben Marl");
    const AgentId his = GetPlayer(ben).GetActor()->agent;
};

TEST_F(Reach, WhoeverIsIgnoredComesThroughInNoWay) {
    ItemsGive(GetPlayer(), {}, 1000);
    CGuildBook& book = sandbox->game->FindRules<CGuilds>()->book;
    ASSERT_TRUE(GuildFound({book, *sandbox->accounts, ada},
                           {.name = u"Quill and Ink", .tag = u"INK", .status = GUILD_STATUS_HALL}));
    Tell(ben, PartyMsgSearchPublish{PARTY_SEARCH_QUEST, u"Anyone?", 0});
    uint32_t cursor = 0;
    const uint32_t advert = PartyCliSearchEnum(cursor)->id;
    // What of all that she tries comes to him.
    const auto tryAll = [&] {
        (void)ben.heard.Take();
        ben.whispers.Clear();
        for (const auto* line : {u"!Hello", u"$Lenses!", u"/wave", u"\"Ben Marl,Psst"}) Type(line);
        std::string came = StrPrintf("%u lines, ", CountHeard<CharMsgChatText>());
        PartyCliSearchPublish(PARTY_SEARCH_QUEST, u"Hello", advert);
        PartyCliInviteByName(u"Ben Marl");
        Tell(own, CharMsgRequestTrade{his});
        GuildCliInviteSend(u"Ben Marl", GUILD_INVITE_MEMBER, 1);
        Advance(1500);
        const auto add = [&](bool has, const char* what) { came += has ? what : "-"; };
        add(!ben.whispers.IsEmpty(), "whisper ");
        add(std::ranges::any_of(ben.heard.Find<PartyMsgSearchEntry>(),
                                [](const auto& heard) { return heard.entry.description == u"Hello"; }),
            "advert ");
        add(CountHeard<PartyMsgSearchRequestAdd>(), "request ");
        add(CountHeard<PartyMsgInviteReceived>(), "party ");
        add(CountHeard<TradeMsgAsked>(), "trade ");
        add(CountHeard<GuildMsgInviteAdd>(), "guild");
        return came;
    };
    IgnoreAda(ben, true);
    EXPECT_EQ(tryAll(), "0 lines, ------");
    IgnoreAda(ben, false);
    EXPECT_EQ(tryAll(), "3 lines, whisper advert request party trade guild");
}

TEST_F(Reach, WhoeverIsIgnoredSeesNeitherWhereNorAsWhomOneIs) {
    const auto sees = [&] {
        const Friend& entry = *FriendFindByName(u"Ben Marl");
        return entry.status != FRIEND_STATUS_OFFLINE || entry.mission;
    };
    IgnoreAda(ben, true);
    FriendAdd(u"Ben Marl", u"Ben Marl", FRIEND_CATEGORY_FRIEND);
    Settle();
    EXPECT_FALSE(sees());
    ASSERT_TRUE(TravelSend(GetPlayer(ben), {MISSION_HAVEN}));
    Settle();
    EXPECT_FALSE(sees());
    // Neither do an invitation and a whisper tell whether he is there, or in which district.
    lines.Clear();
    PartyCliInviteByName(u"Ben Marl");
    ben.Leave();
    Settle();
    PartyCliInviteByName(u"Ben Marl");
    Settle();
    EXPECT_EQ(CountLines(PartyCliGetReasonText(PARTY_REASON_IGNORED).GetWords()), 2u);
}

TEST_F(Reach, WhoeverHasGoneIsKnownByWhomHePlayedToFriendsAndHisGuild) {
    ASSERT_TRUE(CreationMakeCharacter(*sandbox->accounts, ben.character.account, u"Bo Glaze",
                                      GetPlayer(ben).profile));
    FriendAdd(u"Bo Glaze", u"Benny", FRIEND_CATEGORY_FRIEND);
    CGuildBook& book = sandbox->game->FindRules<CGuilds>()->book;
    ASSERT_TRUE(GuildFound({book, *sandbox->accounts, ada}, {.name = u"Quill and Ink", .tag = u"INK"}));
    GuildRecord guild = *book.FindOf(ada.account);
    guild.seats.Add({ben.character.account, u"Bo Glaze", {}, GUILD_RANK_MEMBER, GuildGetDate(), 0});
    ASSERT_TRUE(book.Store({guild}));
    Advance(1500);
    ben.LogOut();
    Advance(1500);
    uint32_t cursor = 0;
    const GuildMember* member = GuildCliMemberNext(cursor);
    while (member && std::u16string_view(member->name) != u"Bo Glaze") member = GuildCliMemberNext(cursor);
    ASSERT_TRUE(member);
    EXPECT_FALSE(member->status);
    EXPECT_EQ(std::u16string_view(member->character), u"Ben Marl");
    const Friend& entry = *FriendFindByName(u"Benny");
    EXPECT_EQ(entry.status, FRIEND_STATUS_OFFLINE);
    EXPECT_EQ(entry.character, u"Ben Marl");
}

// Each kind of request, what withdraws it and what declines it. Who closes a trade may have looked at it
// first.
TEST_F(Reach, WhoeverAsksAgainAndAgainHasToWait) {
    const uint32_t party = PartyOf(GetPlayer()).id, hisParty = PartyOf(GetPlayer(ben)).id;
    struct Case {
        std::function<void()> ask, withdraw, decline;
        std::function<size_t()> count;
        bool isRefusal;
    };
    const Case cases[] = {
        {[&] { Tell(own, CharMsgRequestTrade{his}); }, [&] { Tell(own, TradeMsgCancel{}); },
         [&] { Tell(ben, TradeMsgCancel{}); }, [&] { return CountHeard<TradeMsgAsked>(); }, false},
        {[&] { Tell(own, PartyMsgInviteByName{u"Ben Marl"}); },
         [&] { Tell(own, PartyMsgCancelInvite{hisParty}); }, [&] { Tell(ben, PartyMsgDeclineInvite{party}); },
         [&] { return CountHeard<PartyMsgInviteReceived>(); }, true},
    };
    for (const auto& [ask, withdraw, decline, count, isRefusal] : cases) {
        for (int time = 0; time < 100; ++time) {
            ask();
            withdraw();
            Advance(200);
        }
        EXPECT_LE(count(), 5u);
        Advance(REACH_REFUSED_MS);
        (void)ben.heard.Take();
        ask();
        decline();
        ask();
        EXPECT_EQ(count(), isRefusal ? 1u : 2u);
        decline();
        Advance(REACH_REFUSED_MS);
        ask();
        EXPECT_EQ(count(), isRefusal ? 2u : 3u);
    }
}

TEST_F(Reach, AnUnansweredRequestForATradeKeepsNobody) {
    CBarePlayer& cleo = AddPlayer(u"Cleo Slip");
    Tell(own, PartyMsgInviteByName{u"Cleo Slip"});
    Tell(cleo, PartyMsgAcceptInvite{PartyOf(GetPlayer()).id});
    const auto setsOut = [&] {
        PartyCliBattleJoin(false);
        Settle();
        return PartyCliIsBattleStateSet();
    };
    Travel({MISSION_RUIN});
    CBarePlayer& dot = AddPlayer(u"Dot Reed", MISSION_RUIN);
    Tell(dot, CharMsgRequestTrade{GetPlayer().GetActor()->agent});
    ASSERT_TRUE(TradeCliIsOpen());
    Tell(own, TradeMsgSubmit{0});
    EXPECT_FALSE(setsOut()) << "she trades";
    Tell(own, TradeMsgCancel{});
    Tell(dot, CharMsgRequestTrade{GetPlayer().GetActor()->agent});
    ASSERT_TRUE(TradeCliIsOpen());
    EXPECT_TRUE(setsOut());
}
