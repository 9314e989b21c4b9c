#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

struct GuildWindow : testing::Test {
    template <class Message>
    static void Deliver(const Message& message) {
        MsgChannelGet().Deliver(message);
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(GuildWindow, WhoHasNoGuildReadsHowToFindOne) {
    stage.Command(CONST_KEY_PANEL_GUILD);
    ui.Wait(0.5f);
    stage.Photograph("GuildNone");
    EXPECT_EQ(ui.Audit(), "");
    EXPECT_TRUE(ui.ShowsText(ui.Decode(TextEncodeId(TEXT_GUILD_FOUNDING))));
}

TEST_F(GuildWindow, LeadsThroughAllThatALeaderDoes) {
    constexpr GuildKey KEY = {std::byte{1}}, ALLY_KEY = {std::byte{2}};
    const auto describe = [](uint32_t id, const GuildKey& key, std::u16string_view name,
                             std::u16string_view tag) {
        GuildMsgFull guild = {};
        guild.guild = {{id}, key, name, tag, GUILD_STATUS_HALL};
        guild.territory = {GUILD_TERRITORY_NONE};
        guild.faction = {0};
        guild.rating = 1240;
        return guild;
    };
    Deliver(describe(700, KEY, u"The Lantern Keepers", u"LK"));
    Deliver(describe(701, ALLY_KEY, u"Salt and Reed", u"SR"));
    Deliver(GuildMsgJoin{{700}, KEY, {GUILD_RANK_LEADER}});
    Deliver(GuildMsgAllyAdd{{700}, KEY, {GUILD_ALLIANCE_LEADER}, 0});
    Deliver(GuildMsgAllyAdd{{701}, ALLY_KEY, {GUILD_ALLIANCE_MEMBER}, 45'000});
    const auto add = [](std::u16string_view name, EGuildRank rank, uint32_t status, uint32_t minutesOffline) {
        Deliver(GuildMsgMemberAdd{name, name, u"Ada Quill", {}, 0, minutesOffline, 46'000, {status}, {rank}});
    };
    add(u"Ada Quill", GUILD_RANK_LEADER, 1, 0);
    add(u"Ivo Marsh", GUILD_RANK_OFFICER, 2, 0);
    add(u"Hale Osier", GUILD_RANK_MEMBER, 0, 5000);
    add(u"Wren Tally", GUILD_RANK_MEMBER, 0, 90);
    add(u"Odd Cooper", GUILD_RANK_MEMBER, 1, 0);
    add(u"Pia Lund", GUILD_RANK_GUEST, 0, 0);
    for (const std::u16string_view text : {u"Founded by Ada Quill.", u"Ivo Marsh has joined."})
        Deliver(GuildMsgEvent{46'000, TextEncodeId(TEXT_ID_LITERAL, text).GetWords()});
    Deliver(GuildMsgReady{});

    stage.Command(CONST_KEY_PANEL_GUILD);
    ui.Wait(0.5f);
    stage.Photograph("GuildRoster");
    EXPECT_EQ(ui.Audit(), "");
    // Who is here comes first, and then who was here last.
    EXPECT_GT(ui.FindText(u"Odd Cooper").GetPoint().y, ui.FindText(u"Wren Tally").GetPoint().y);
    EXPECT_GT(ui.FindText(u"Wren Tally").GetPoint().y, ui.FindText(u"Hale Osier").GetPoint().y);

    const std::pair<TextId, const char*> pages[] = {{TEXT_GUILD_STATUS.id, "GuildStatus"},
                                                    {TEXT_GUILD_INVITATIONS.id, "GuildInvitations"},
                                                    {TEXT_GUILD_ALLIANCE.id, "GuildAlliance"}};
    for (const auto& [title, picture] : pages) {
        ui.FindText(title).Click();
        ui.Wait(0.3f);
        stage.Photograph(picture);
        EXPECT_EQ(ui.Audit(), "") << picture;
    }

    // A guild may go while he is asked about it.
    ui.FindText(u"Salt and Reed \u2039SR\u203a").Click();
    ui.FindText(TEXT_GUILD_ALLIANCE_REMOVE).Click();
    Deliver(GuildMsgAllyRemove{ALLY_KEY});
    ui.FindText(u"Yes").Click();
    EXPECT_FALSE(ui.ShowsText(u"Salt and Reed \u2039SR\u203a"));

    // It opens where it was left, and a late answer to nobody does nothing.
    stage.Command(CONST_KEY_PANEL_GUILD);
    Deliver(GuildMsgResult{1, GUILD_RESULT_RANK});
    stage.Command(CONST_KEY_PANEL_GUILD);
    EXPECT_TRUE(ui.ShowsText(ui.Decode(TextEncodeId(TEXT_GUILD_ALLIANCE_LEADER))));
    ui.Monkey(7, 300);
    Deliver(GuildMsgLeft{});
    EXPECT_TRUE(ui.ShowsText(ui.Decode(TextEncodeId(TEXT_GUILD_FOUNDING))) || !stage.GetDialog(DLG_GUILD));
}

}  // namespace
