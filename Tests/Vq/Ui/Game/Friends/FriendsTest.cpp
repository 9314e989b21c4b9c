#include "Base/Rtl/Random.h"
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/Vq/Ui/Game/Fixture/Observe.h"
#include "Vq/Comm/Assets.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetEvents.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Friends/Assets.h"
#include "Vq/Ui/Game/Friends/GmFriendsList.h"
#include "Vq/Ui/Game/Friends/GmPerson.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

struct Friends : testing::Test {
    // The test's own lists, which no server knows of.
    void Meet(std::u16string_view name, EFriendCategory category = FRIEND_CATEGORY_PARTY) {
        FriendAdd(name, name, category);
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(Friends, AddsMovesAndForgetsPeopleAndLosesNoLetterMeanwhile) {
    stage.Command(CONST_KEY_PANEL_FRIENDS);
    for (const std::u16string_view name : {u"Zora Finch", u"abe Loam", u"Mica Dell"}) Meet(name);
    const UiTarget add = ui.FindText(TEXT_FRIENDS_ADD);
    add.Click();
    ui.Type(u"  ");
    ui.Key(KEY_RETURN);
    ui.Type(u"nobody  kn");
    Meet(u"Late Comer");
    ui.Type(u"ows");
    EXPECT_EQ(add.GetText(), u"Nobody Knows");
    stage.Photograph("Friends");
    EXPECT_EQ(ui.Audit(), "");
    EXPECT_GT(ui.FindText(u"abe Loam").GetPoint().y, ui.FindText(u"Mica Dell").GetPoint().y);

    // The server has no such character: the name stays for another try.
    ui.Key(KEY_RETURN);
    EXPECT_TRUE(ui.WaitFor([&] { return FrameIsEnabled(add); }));
    EXPECT_EQ(add.GetText(), u"Nobody Knows");
    ui.Key(KEY_ESCAPE);
    EXPECT_EQ(FrameGetFocus(), FrameId()) << "her keys don't walk";

    const auto& whispers = ui.Spy(UI_MSG_CHAT_WHISPER);
    const UiTarget mica = ui.FindText(u"Mica Dell");
    mica.DoubleClick();
    EXPECT_EQ(whispers.size(), 1u);
    const auto choose = [&](std::u16string_view entry) {
        UiTarget(ui, FrameGetChild(FrameGetParent(mica), 0)).Click();
        ui.FindText(entry).Click();
    };
    choose(u"Whisper to Mica Dell");
    EXPECT_EQ(whispers.size(), 2u);
    choose(u"Ignore Mica Dell");
    EXPECT_FALSE(FriendFindByName(u"Mica Dell")) << "It is the server's to list her now";
    // Whoever is gone takes his menu along.
    UiTarget(ui, FrameGetChild(FrameGetParent(ui.FindText(u"abe Loam")), 0)).Click();
    for (uint32_t cursor = 0; const Friend* person = FriendGetNext(cursor);) {
        FriendRemove(person->id);
        cursor = 0;
    }
    ui.Step();
    EXPECT_FALSE(ui.Shows("GmFriendsListEntry"));
}

TEST_F(Friends, HaveHerNameOverThemAlsoWhileSheWatchesAMatch) {
    Observe(stage);
    stage.Command(CONST_KEY_PANEL_FRIENDS);
    EXPECT_EQ(ui.Find("GmFriendsListStatus/0").GetText(), MissionCliGetCharacterName());
    EXPECT_EQ(ui.Audit(), "");
}

TEST_F(Friends, AreKnownByTheNamesThatThePlayerGivesThem) {
    for (const std::u16string_view name : {u"Ben Marl", u"Cleo Varn"}) stage.client.AddPlayer(name);
    stage.Command(CONST_KEY_PANEL_FRIENDS);
    const UiTarget add = ui.FindText(TEXT_FRIENDS_ADD);
    const auto addFriend = [&](std::u16string_view name) {
        add.Click();
        ui.Type(name);
        ui.Key(KEY_RETURN);
        EXPECT_TRUE(ui.WaitFor([&] { return FrameIsEnabled(add); }, 3)) << "for an answer that has come";
    };
    for (const std::u16string_view name : {u"Ben Marl", u"Cleo Varn"}) addFriend(name);
    const auto rename = [&](std::u16string_view oldName, std::u16string_view newName) {
        UiTarget(ui, FrameGetChild(FrameGetParent(ui.FindText(oldName)), 0)).Click();
        ui.FindText(TEXT_RENAME_ACCEPT).Click();
        ui.Type(newName);
        ui.Key(KEY_RETURN);
        stage.Wait(1);
    };
    rename(u"Ben Marl", u"Cleo Varn");
    stage.Photograph("FriendsRefused");
    EXPECT_EQ(ui.Audit(), "");
    const std::u16string refusal = ui.Decode(TextEncodeId(TEXT_COMM_FRIEND_LISTED));
    EXPECT_NE(ui.Find("GmFriendsListRename").GetText().find(refusal.substr(0, 20)), std::u16string::npos);
    ui.Key(KEY_ESCAPE);
    EXPECT_FALSE(ui.Shows("GmFriendsListRename"));
    rename(u"Ben Marl", u"Benny");
    EXPECT_TRUE(FriendFindByName(u"Benny"));
    addFriend(u"Ben Marl");  // who keeps his name on the list
    EXPECT_TRUE(FriendFindByName(u"Benny"));
}

// Whatever comes, with menus and questions open, everybody who is listed has one row.
TEST_F(Friends, FollowsAServerThatSaysAnything) {
    CRandom random(3);
    const auto draw = [&](uint32_t count) { return (random.GetUnsigned() >> 8) % count; };
    const auto drawName = [&] { return StrPrintf(u"Somebody %u", draw(12)); };
    const auto drawUser = [&] { return NetGuid{std::byte(draw(12) + 1)}; };
    uint32_t checks = 0;
    for (uint32_t step = 0; step < 500; ++step) {
        if (!stage.GetDialog(DLG_FRIENDS)) stage.Command(CONST_KEY_PANEL_FRIENDS);
        switch (draw(6)) {
            case 0:
                EventPost(NET_EVENT_FRIEND,
                          NetFriendResult{0, draw(8) ? NET_SUCCESS : NET_ERR_LIST_FULL,
                                          ENetFriendType(draw(4)), drawUser(), drawName(), drawName()});
                break;
            case 1: EventPost(NET_EVENT_FRIEND_MAP, NetFriendMap{drawName(), draw(2000)}); break;
            case 2:
                EventPost(NET_EVENT_FRIEND_RENAME,
                          NetFriendRenameResult{0, NET_SUCCESS, drawUser(), drawName()});
                break;
            case 3: Meet(drawName(), draw(2) ? FRIEND_CATEGORY_PARTY : FRIEND_CATEGORY_TRADE); break;
            default:
                EventPost(NET_EVENT_FRIEND_STATUS,
                          NetFriendStatus{drawUser(), drawName(), drawName(), ENetFriendStatus(draw(6))});
        }
        if (!draw(25)) ui.Monkey(step, 12);
        ui.Step();
        if (!ui.Shows("GmFriendsListPanel/0")) continue;
        ++checks;
        const FrameId list = CtlViewGetPage(ui.Find("GmFriendsListPanel/0"));
        for (uint32_t cursor = 0; const Friend* person = FriendGetNext(cursor);) {
            const bool isOffline =
                person->status == FRIEND_STATUS_OFFLINE || person->status == FRIEND_STATUS_UNKNOWN;
            const uint32_t group =
                person->category == FRIEND_CATEGORY_FRIEND ? isOffline : 0u + person->category;
            EXPECT_EQ(bool(FrameGetChild(list, person->id)), GmCtlGroupListIsOpen(list, group));
        }
    }
    EXPECT_GT(checks, 100u);
}

TEST_F(Friends, ComingAndGoingIsToldOnceForAllLists) {
    const auto& lines = ui.Spy(UI_MSG_CHAT_TEXT);
    const size_t before = lines.size();
    GmPersonQueue({false, true, u"Nell", u"Nell Ashby"});
    GmPersonQueue({true, true, u"Nell Ashby", u"nell ashby"});
    GmPersonQueue({false, false, u"Nell", u"Nell Ashby"});
    GmPersonQueue({true, true, u"", u""});
    ui.Wait(1.5f);
    EXPECT_EQ(lines.size(), before);
    ui.Wait(1);
    EXPECT_EQ(lines.size(), before + 2);
}

}  // namespace
