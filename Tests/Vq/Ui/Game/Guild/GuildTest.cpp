#include "Base/Rtl/Random.h"
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmCtlPersonRow.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Guild/GuildContext.h"
#include "Vq/Ui/Game/Guild/GuildPages.h"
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
    EXPECT_TRUE(ui.ShowsText(TEXT_GUILD_FOUNDING));
}

TEST_F(GuildWindow, LeadsThroughAllThatALeaderDoes) {
    constexpr GuildKey KEY = {std::byte{1}}, ALLY_KEY = {std::byte{2}}, OTHER_KEY = {std::byte{3}};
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

    // While she writes, nothing overwrites it. The server doesn't know of her guild, and refuses.
    ui.FindText(TEXT_GUILD_STATUS).Click();
    Deliver(GuildMsgMotd{u"Old words", u"Ivo Marsh"});
    ui.FindText(TEXT_GUILD_MOTD_EDIT).Click();
    const UiTarget motd = ui.Find("GuildMotd/2");
    ui.Type(u"New words");
    Deliver(GuildMsgMotd{u"Other words", u"Ivo Marsh"});
    Deliver(GuildMsgOwnRank{{GUILD_RANK_LEADER}});
    EXPECT_EQ(motd.GetText(), u"New words");
    ui.Key(KEY_RETURN);
    EXPECT_TRUE(ui.WaitFor([&] { return ui.ShowsText(TEXT_GUILD_MOTD_REFUSED); }));
    ui.Find("UiMsgBox/UiCtlDlg/5").Click();
    EXPECT_EQ(motd.GetText(), u"Other words");
    EXPECT_EQ(FrameGetFocus(), FrameId()) << "her keys don't walk";

    // A guild may go while she is asked about it, and the next get its id.
    ui.FindText(TEXT_GUILD_ALLIANCE).Click();
    ui.FindText(u"Salt and Reed \u2039SR\u203a").Click();
    ui.FindText(TEXT_GUILD_ALLIANCE_REMOVE).Click();
    Deliver(GuildMsgAllyRemove{ALLY_KEY});
    Deliver(describe(701, OTHER_KEY, u"The Night Owls", u"NO"));
    Deliver(GuildMsgAllyAdd{{701}, OTHER_KEY, {GUILD_ALLIANCE_MEMBER}, 45'000});
    ui.FindText(u"Yes").Click();
    ui.Wait(1);
    EXPECT_FALSE(ui.Shows("UiMsgBox")) << "the server has refused";
    EXPECT_FALSE(ui.ShowsText(u"Salt and Reed \u2039SR\u203a"));

    // The window opens where it was left, and a late answer to nobody does nothing.
    stage.Command(CONST_KEY_PANEL_GUILD);
    Deliver(GuildMsgResult{1, GUILD_RESULT_RANK});
    stage.Command(CONST_KEY_PANEL_GUILD);
    EXPECT_TRUE(ui.ShowsText(TEXT_GUILD_ALLIANCE_LEADER));
    ui.Monkey(7, 300);
    Deliver(GuildMsgLeft{});
    EXPECT_TRUE(ui.ShowsText(TEXT_GUILD_FOUNDING) || !stage.GetDialog(DLG_GUILD));
}

// Whatever comes, with menus, tips and questions open, the rows are those of the guild, by rank.
TEST_F(GuildWindow, FollowsAServerThatSaysAnything) {
    constexpr uint32_t GUILDS = 4, PEOPLE = 12, STEPS = 600;
    CRandom random(7);
    const auto draw = [&](uint32_t count) { return (random.GetUnsigned() >> 8) % count; };
    const auto getKey = [](uint32_t guild) { return GuildKey{std::byte(guild)}; };
    const auto drawName = [&] { return StrPrintf(u"Somebody %u", draw(PEOPLE)); };
    const auto drawGuild = [&] { return 700 + draw(GUILDS); };
    const std::function<void()> messages[] = {
        [&] {
            GuildMsgFull message = {};
            const uint32_t guild = drawGuild();
            message.guild = {{guild}, getKey(guild), drawName(), u"TAG", uint8_t(draw(60))};
            Deliver(message);
        },
        [&] {
            const uint32_t guild = drawGuild();
            Deliver(GuildMsgJoin{{guild}, getKey(guild), {EGuildRank(draw(GUILD_RANKS))}});
        },
        [&] { Deliver(GuildMsgOwnRank{{EGuildRank(draw(GUILD_RANKS))}}); },
        [&] {
            draw(8)   ? Deliver(GuildMsgReady{})
            : draw(2) ? Deliver(GuildMsgLeft{})
                      : Deliver(GuildMsgForget{});
        },
        [&] {
            const uint32_t guild = drawGuild();
            Deliver(GuildMsgAllyAdd{
                {guild}, getKey(guild), {EGuildAllianceRank(draw(GUILD_ALLIANCE_RANKS))}, draw(50'000)});
        },
        [&] { Deliver(GuildMsgAllyRemove{getKey(drawGuild())}); },
        [&] {
            Deliver(GuildMsgInviteAdd{getKey(drawGuild()),
                                      drawName(),
                                      u"TAG",
                                      drawName(),
                                      draw(50'000),
                                      draw(600),
                                      {EGuildInviteKind(draw(GUILD_INVITE_KINDS))}});
        },
        [&] {
            Deliver(GuildMsgInviteRemove{getKey(drawGuild()), {EGuildInviteKind(draw(GUILD_INVITE_KINDS))}});
        },
        [&] { Deliver(GuildMsgMemberRemove{drawName()}); },
        [&] {
            Deliver(GuildMsgMotd{drawName(), drawName()});
        },
        [&] {
            Deliver(GuildMsgResult{draw(40), EGuildResult(draw(40))});
        },
        [&] {
            Deliver(GuildMsgEvent{draw(50'000), TextEncodeId(TEXT_ID_LITERAL, drawName()).GetWords()});
        },
    };
    const auto addMember = [&] {
        const std::u16string name = drawName();
        Deliver(GuildMsgMemberAdd{
            name, name, u"", {}, 0, draw(9000), 46'000, {draw(4)}, {EGuildRank(1 + draw(5))}});
    };
    const auto changeMember = [&] {
        Deliver(GuildMsgMemberPresence{draw(9000), {draw(4)}});
        Deliver(GuildMsgMemberRank{{EGuildRank(1 + draw(5))}});
        Deliver(GuildMsgMemberApply{drawName()});
    };
    uint32_t checks = 0;
    Deliver(GuildMsgReady{});
    for (uint32_t step = 0; step < STEPS; ++step) {
        if (!stage.GetDialog(DLG_GUILD)) stage.Command(CONST_KEY_PANEL_GUILD);
        const uint32_t kind = draw(2 * std::size(messages));
        kind < std::size(messages) ? messages[kind]() : kind % 2 ? addMember() : changeMember();
        if (!draw(30)) {
            ui.Monkey(step, 12);
            GuildContextGet() = {};
            Deliver(GuildMsgReady{});
        }
        ui.Step();
        if (!ui.Shows("GuildRoster/0")) continue;
        ++checks;
        const auto getOrder = [](const GuildMember& member) {
            constexpr uint32_t ORDER[GUILD_RANKS] = {5, 3, 4, 2, 1, 0};
            return std::pair(ORDER[member.rank], member.status == 0);
        };
        TArray<uint32_t> shown, members;
        for (const FrameId row : CtlGetChildren(CtlViewGetPage(ui.Find("GuildRoster/0"))))
            if (const uint32_t id = FrameGetChildCode(row); GuildCliGetMember(id)) shown.Add(id);
        EXPECT_TRUE(
            std::ranges::is_sorted(shown, {}, [&](uint32_t id) { return getOrder(*GuildCliGetMember(id)); }));
        for (uint32_t cursor = 0; const GuildMember* member = GuildCliMemberNext(cursor);)
            if (member->rank) members.Add(member->id);
        std::ranges::sort(shown);
        std::ranges::sort(members);
        EXPECT_EQ(shown, members);
    }
    EXPECT_GT(checks, STEPS / 10);
    ui.ForgiveErrors("uild");
}

// Ada leads a guild, and Ben comes along.
struct GuildOfTwo : GuildWindow {
    GuildOfTwo() {
        CClientStage& client = stage.client;
        const GuildAsker leader = {client.sandbox->game->FindRules<CGuilds>()->book,
                                   *client.sandbox->accounts, client.GetPlayer().character};
        EXPECT_TRUE(
            GuildFound(leader, {.name = u"Quill and Ink", .tag = u"INK", .status = GUILD_STATUS_HALL}));
        ItemsGive(client.GetPlayer(), {}, 1000);
        EXPECT_TRUE(ui.WaitFor([] { return GuildCliGetPlayerRank() == GUILD_RANK_LEADER; }));
        stage.Command(CONST_KEY_PANEL_GUILD);
    }

    static const GuildMember* FindMember(std::u16string_view name) {
        for (uint32_t cursor = 0; const GuildMember* member = GuildCliMemberNext(cursor);)
            if (member->name.View() == name) return member;
        return nullptr;
    }
    bool BecomesOfBen(EGuildRank rank) {
        return ui.WaitFor([&] {
            const GuildMember* member = FindMember(u"Ben Marl");
            return member && member->rank == rank;
        });
    }
    FrameId GetList() { return CtlViewGetPage(ui.Find("GuildRoster/0")); }
    void Choose(std::u16string_view member, TTextId<0, 1> entry) {
        const FrameId row = FrameGetChild(GetList(), FindMember(member)->id);
        UiTarget(ui, FrameGetChild(row, GM_CTL_PERSON_ROW_MENU)).Click();
        ui.FindText(TextEncodeId(entry, member)).Click();
        ui.FindText(u"Yes").Click();
    }

    CBarePlayer& ben = stage.client.AddPlayer(u"Ben Marl");
};

TEST_F(GuildOfTwo, ShareTheLeadAndPart) {
    // The second goes out before the first is answered.
    stage.client.AddPlayer(u"Cleo Varn");
    stage.client.sandbox->game->GetLine().delayMs = 300;
    const FrameId invitation = GmCtlGroupListGetPart(GetList(), GUILD_INVITE_MEMBER);
    for (const std::u16string_view name : {u"cleo varn", u"ben marl"}) {
        UiTarget(ui, FrameGetChild(invitation, 1)).Click();
        ui.Type(name);
        ui.Key(KEY_RETURN);
        ui.FindText(u"Yes").Click();
    }
    EXPECT_TRUE(BecomesOfBen(GUILD_RANK_INVITED));
    EXPECT_TRUE(FindMember(u"Cleo Varn"));
    stage.client.sandbox->game->GetLine().delayMs = 0;
    MsgConnSend(ben, GuildMsgAccept{{1, GuildCliGetPlayerGuildKey(), {GUILD_INVITE_MEMBER}}});
    EXPECT_TRUE(BecomesOfBen(GUILD_RANK_MEMBER));

    // What is asked about him goes with him, whoever comes next.
    const FrameId row = FrameGetChild(GetList(), FindMember(u"Ben Marl")->id);
    UiTarget(ui, FrameGetChild(row, GM_CTL_PERSON_ROW_MENU)).Click();
    ui.FindText(TextEncodeId(TEXT_GUILD_KICK, u"Ben Marl")).Click();
    const auto replace = [](std::u16string_view gone, std::u16string_view comes) {
        Deliver(GuildMsgMemberRemove{gone});
        Deliver(GuildMsgMemberAdd{comes, comes, u"", {}, 0, 0, 46'000, {1}, {GUILD_RANK_MEMBER}});
    };
    replace(u"Ben Marl", u"Dan Osier");
    EXPECT_FALSE(ui.Shows("UiQuestion"));
    replace(u"Dan Osier", u"Ben Marl");

    Choose(u"Ben Marl", TEXT_GUILD_PROMOTE);
    EXPECT_TRUE(BecomesOfBen(GUILD_RANK_OFFICER));
    Choose(u"Ben Marl", TEXT_GUILD_DEMOTE);
    EXPECT_TRUE(BecomesOfBen(GUILD_RANK_MEMBER));
    Choose(u"Ben Marl", TEXT_GUILD_MAKE_LEADER);
    EXPECT_TRUE(BecomesOfBen(GUILD_RANK_LEADER));
    EXPECT_EQ(GuildCliGetPlayerRank(), GUILD_RANK_OFFICER);

    ui.FindText(TEXT_GUILD_STATUS).Click();
    ui.FindText(TEXT_GUILD_MOTD_EDIT).Click();
    ui.Type(u"Be kind");
    ui.Key(KEY_RETURN);
    EXPECT_TRUE(ui.WaitFor([] { return GuildCliGetMotd().text == u"Be kind"; }));

    // To the hall, where the window is on the same page, and back.
    ui.FindText(TEXT_GUILD_HALL).Click();
    stage.WaitForMap(MISSION_HALL);
    EXPECT_TRUE(ui.ShowsText(u"Be kind"));
    // Who leaves the game there comes back to it.
    const Character ada = stage.client.GetPlayer().character;
    MissionCliLeaveGame();
    EXPECT_TRUE(ui.WaitFor([] { return UiGetState() == UI_STATE_PREGAME_CHAR_SELECT; }));
    stage.client.BeginPlay(ada);
    stage.WaitForMap(MISSION_HALL);
    ui.FindText(TEXT_GUILD_HALL_LEAVE).Click();
    stage.WaitForMap(MISSION_TOWN);

    ui.FindText(TEXT_GUILD_ROSTER).Click();
    Choose(u"Ada Quill", TTextId<0, 1>{TEXT_GUILD_LEAVE.id});
    EXPECT_TRUE(ui.WaitFor([&] { return ui.ShowsText(TEXT_GUILD_FOUNDING); }));
}

}  // namespace
