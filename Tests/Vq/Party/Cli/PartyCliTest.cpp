#include <gtest/gtest.h>

#include "Tests/Vq/Clients/ClientsAlone.h"
#include "Vq/Party/Cli/PartyCli.h"

struct PartyCli : testing::Test, CClientsAlone {
    PartyCli() {
        Deliver(PartyMsgBuildBegin{7}, PartyMsgPlayerAdd{7, 30, 1}, PartyMsgPlayerAdd{7, 10, 1},
                PartyMsgPlayerAdd{7, 20, 1}, PartyMsgBuildEnd{7}, PartyMsgAssign{7, true});
    }
};

TEST_F(PartyCli, HeroesStandBehindTheirOwnersAndRebuildingKeepsMinions) {
    PartyCliMinionAdd(7, 900);
    Deliver(PartyMsgHenchmanAdd{7, 500, {}, {}, 3}, PartyMsgHeroAdd{7, 30, 600, 1, 5},
            PartyMsgHeroAdd{7, 99, 700, 2, 5});
    TArray<uint32_t> ids;
    while (const PartyMember* member = PartyCliGetMember(PARTY_OWN, ids.Count())) ids.Add(member->id);
    EXPECT_EQ(ids, (TArray<uint32_t>{30, 600, 10, 20, 500, 900}));
    EXPECT_EQ(PartyCliFindMemberByPlayer(PARTY_OWN, 10)->position, 2u);
    EXPECT_FALSE(PartyCliFindMemberByAgent(PARTY_OWN, 700));
    EXPECT_FALSE(PartyCliFindMemberByAgent(PARTY_OWN, 10));

    Deliver(PartyMsgBuildBegin{7}, PartyMsgPlayerAdd{7, 20, 1}, PartyMsgBuildEnd{7});
    EXPECT_EQ(PartyCliFindMemberByAgent(PARTY_OWN, 900)->position, 1u);
}

TEST_F(PartyCli, CallersStayThemselvesWhenSomebodyLeaves) {
    const auto& calls = Watch(UI_MSG_PARTY_CALLED_TARGET);
    for (const uint32_t player : {30, 10, 20}) PartyCliPlayerSetTarget(player, player + 100);
    Deliver(PartyMsgPlayerRemove{7, 30});
    EXPECT_EQ(PartyCliGetCaller(1)->id, 10u);
    EXPECT_FALSE(PartyCliGetCaller(2));
    PartyCliPlayerSetTarget(20, 0);
    EXPECT_EQ(calls.Top(), (UiPartyCalledTarget{10, 110, 20}));
}

TEST_F(PartyCli, OneRequestAtATimeAndTheLockIsShared) {
    const auto& notices = Watch(UI_MSG_PARTY_NOTICE);
    int lockChanges = 0;
    const auto onLock = FrameSubscribe(UI_MSG_PARTY_MEMBERSHIP_LOCK, [&] { ++lockChanges; });
    PartyCliCancelEnterMission();
    PartyCliEnterMission();
    PartyCliEnterMission();
    ASSERT_EQ(notices.Count(), 2u);
    EXPECT_EQ(notices[0].reason, PARTY_REASON_STATE);
    EXPECT_EQ(notices[1].reason, PARTY_REASON_PENDING);
    EXPECT_EQ(net.sent.Take().Count(), 1u);

    Deliver(PartyMsgEnteringEnd{}, PartyMsgEnteringBegin{},
            PartyMsgBattleState{PARTY_BATTLE_STATE_WAITING, true, {}}, PartyMsgEnteringEnd{});
    EXPECT_TRUE(PartyCliIsMembershipLocked());
    Deliver(PartyMsgBattleState{});
    EXPECT_FALSE(PartyCliIsMembershipLocked());
    EXPECT_EQ(lockChanges, 2);
}

TEST_F(PartyCli, WhatDoesNotFitChangesNothing) {
    const auto& notices = Watch(UI_MSG_PARTY_NOTICE);
    Deliver(PartyMsgRefused{PARTY_REASON_OK}, PartyMsgAssign{8, false}, PartyMsgInviteSent{9},
            PartyMsgBuildEnd{7}, PartyMsgPlayerAdd{7, 10, 0}, PartyMsgPlayerReady{7, 11, true},
            PartyMsgSearchRemove{3}, PartyMsgBattleAdd{{200, PARTY_BATTLE_PRACTICE, u"", 0, 0, 0}});
    uint32_t cursor = 0;
    EXPECT_TRUE(notices.IsEmpty() && PartyCliIsLeader() && PartyCliGetInvitesSent().empty() &&
                !PartyCliBattleNext(cursor));
    EXPECT_EQ(PartyCliGetPlayers(PARTY_OWN).size(), 3u);
}

TEST_F(PartyCli, WhoHasNoPartyYetCannotCommandIt) {
    PartyCliReset();
    const auto& notices = Watch(UI_MSG_PARTY_NOTICE);
    PartyCliLeave();
    PartyCliSetReady(true);
    PartyCliInvitePlayer(10);
    PartyCliEnterMission();
    PartyCliBattleLeave();
    EXPECT_TRUE(net.sent.Take().IsEmpty());
    EXPECT_EQ(notices.Count(), 2u);
}

TEST_F(PartyCli, BytesOnTheWire) {
    const uint8_t hero[] = {0xc2, 0x01, 7, 0, 30, 0, 0x58, 0x02, 3, 12};
    MsgChannelGet().Dispatch(std::as_bytes(std::span(hero)));
    EXPECT_EQ(PartyCliFindHero(PARTY_OWN, 600)->level, 12u);
    PartyCliTravelToMission(0x102, -2, 3, -1, true);
    const uint8_t travel[] = {0xb1, 0, 2, 1, 0xfe, 3, 0, 0xff, 1};
    EXPECT_TRUE(std::ranges::equal(net.sent.Take()[0].bytes, std::as_bytes(std::span(travel))));
}
