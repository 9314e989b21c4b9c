#include <gtest/gtest.h>

#include "Tests/Vq/Clients/ClientsAlone.h"
#include "Vq/Guild/Cli/GuildCli.h"

static GuildKey Key(uint8_t number) { return {std::byte(number)}; }

static GuildMsgBrief Brief(uint32_t id, uint8_t key, uint8_t status = 0, uint32_t points = 0) {
    return {{id, Key(key), u"Name", u"TAGGY", status}, {}, 1, points, 0};
}

static GuildMsgMemberAdd Member(const char16_t* name, EGuildRank rank) {
    return {name, {}, {}, {}, 0, 5, 0, 0, rank};
}

struct GuildCli : testing::Test, CClientsAlone {
    GuildCli() { Deliver(Brief(1, 1, 19, 100), GuildMsgJoin{1, Key(1), GUILD_RANK_MEMBER}); }

    std::string GetAlliance() {
        std::string keys;
        for (const GuildAllianceEntry* entry = nullptr; (entry = GuildCliAllianceNext(entry));)
            keys += char('0' + uint8_t(entry->key[0]));
        return keys;
    }
};

TEST_F(GuildCli, StatusAndRankDecideWhatIsOffered) {
    Deliver(GuildMsgHall{MISSION_HALL});
    EXPECT_FALSE(GuildCliGetTabard(GUILD_OWN));
    Deliver(GuildMsgStatus{1, 39});
    EXPECT_TRUE(GuildCliGetTabard(GUILD_OWN) && GuildCliGetHallMission() == MISSIONS);
    Deliver(GuildMsgStatus{1, 40});
    EXPECT_EQ(GuildCliGetHallMission(), MISSION_HALL);
    EXPECT_EQ(GuildCliGetTag(1), u"TAGG");

    const auto& results = Watch(UI_MSG_GUILD_TRANSACTION_RESULT);
    GuildCliKick(u"Ben", 5);
    GuildCliInviteAccept(3, 6);
    EXPECT_EQ(results[0].result, GUILD_RESULT_RANK);
    EXPECT_EQ(results[1].result, GUILD_RESULT_NOT_FOUND);
    EXPECT_TRUE(net.sent.Take().IsEmpty());
}

TEST_F(GuildCli, MembersKeepTheirIdsAndGetOnlyTheirOwnUpdates) {
    Deliver(Member(u"Ada", GUILD_RANK_LEADER), Member(u"Ben", GUILD_RANK_GUEST),
            Member(u"Cy", GUILD_RANK_MEMBER), Member(u"Bad", EGuildRank(6)));
    // Who comes again keeps his, but nobody gets another's.
    Deliver(GuildMsgMemberRemove{u"Ada"}, GuildMsgMemberRemove{u"Ben"}, Member(u"Di", GUILD_RANK_INVITED),
            Member(u"Cy", GUILD_RANK_MEMBER));
    EXPECT_FALSE(GuildCliGetMember(1) || GuildCliGetMember(2));
    const GuildMember* cy = GuildCliGetMember(3);
    ASSERT_TRUE(cy && cy->character.View() == u"Cy");

    Deliver(GuildMsgMemberRank{GUILD_RANK_LEADER}, GuildMsgMemberApply{u"Nobody"},
            GuildMsgMemberCharacter{u"Cyra"}, GuildMsgMemberApply{u"Cy"});
    EXPECT_TRUE(cy->rank == GUILD_RANK_MEMBER && cy->character.View() == u"Cyra");
    EXPECT_EQ(GuildCliCountHighRanks(), 1u);
    Pass(125'000);
    EXPECT_EQ(GuildCliGetMinutesOffline(*cy), 7u);
}

TEST_F(GuildCli, AlliesGoByKeyBetweenGames) {
    Deliver(Brief(2, 2, 0, 20), Brief(3, 3, 0, 3), GuildMsgAllyAdd{1, Key(1), GUILD_ALLIANCE_MEMBER, 0},
            GuildMsgAllyAdd{3, Key(3), GUILD_ALLIANCE_INVITED, 0},
            GuildMsgAllyAdd{2, Key(2), GUILD_ALLIANCE_LEADER, 0});
    EXPECT_EQ(GetAlliance(), "213");
    EXPECT_EQ(GuildCliGetAllianceFaction(), (GuildFaction{1, 120}));

    GuildCliResetGame();
    Deliver(GuildMsgAllyRemove{Key(3)}, Brief(9, 2));
    EXPECT_EQ(GetAlliance(), "21");
    EXPECT_TRUE(GuildCliGetAllianceLeaderId() == 9 && GuildCliIsAllied(9));
    Deliver(GuildMsgAllyRemove{Key(1)});
    EXPECT_EQ(GetAlliance(), "1");
    EXPECT_FALSE(GuildCliIsAllied(9));
}
