#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Ui/Game/Friends/Assets.h"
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
    ui.FindText(u"Mica Dell").DoubleClick();
    EXPECT_EQ(whispers.size(), 1u);
    // Whoever is gone takes his menu along.
    ui.Find("Friends/0/3/0/0/1/0").Click();
    for (uint32_t cursor = 0; const Friend* person = FriendGetNext(cursor);) {
        FriendRemove(person->id);
        cursor = 0;
    }
    ui.Step();
    EXPECT_FALSE(ui.Shows("GmFriendsListEntry"));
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
