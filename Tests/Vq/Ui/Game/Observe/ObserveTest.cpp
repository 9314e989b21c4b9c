#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Observe/Assets.h"
#include "Vq/Ui/Game/Observe/ObAutoPool.h"
#include "Vq/Ui/Game/Observe/ObGameSelect.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

namespace {

// Lists games with keys that the sandbox doesn't use.
struct Observe : testing::Test {
    void List(std::initializer_list<MissionMsgObservable> games) {
        for (const MissionMsgObservable& game : games) MsgChannelGet().Deliver(game);
        MsgChannelGet().Deliver(MissionMsgObservablesEnd{});
    }
    static MissionMsgObservable MakeGame(uint32_t key, uint16_t minutes, uint8_t category, uint8_t type = 0) {
        MissionMsgObservable game = {key, {MISSION_ARENA}, minutes, {category}, type, 0, {}};
        for (const std::u16string_view name : {u"Red Foxes", u"Night Owls"})
            game.teams.Add(
                {.colorId = {static_cast<uint8_t>(1 + game.teams.Count())},
                 .name = TextEncodeId(TEXT_ID_LITERAL, StrPrintf(u"%s %u", name, key)).GetWords()});
        return game;
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(Observe, ListsMatchesInGroupsAndWaitsForTheAnswer) {
    stage.Command(CONST_KEY_PANEL_OBSERVE);
    List({});
    EXPECT_TRUE(ui.ShowsText(TEXT_OBSERVE_NO_GAMES));
    List({MakeGame(91, 9, 1), MakeGame(92, 4, 1), MakeGame(93, 1, 0, 2), MakeGame(94, 2, 9)});
    ui.Wait(0.5f);
    stage.Photograph("ObserveSelect");
    EXPECT_EQ(ui.Audit(), "");
    // The event comes first and is chosen.
    EXPECT_TRUE(ui.ShowsText(u"Red Foxes 93"));
    EXPECT_LT(ui.FindText(u"Red Foxes 91 against Night Owls 91").GetPoint().y,
              ui.FindText(u"Red Foxes 92 against Night Owls 92").GetPoint().y);

    ui.FindText(u"Red Foxes 94 against Night Owls 94").Click();
    EXPECT_TRUE(ui.ShowsText(u"Night Owls 94"));
    const UiTarget observe = ui.Find("ObserveSelect/4");
    observe.Click();
    EXPECT_FALSE(FrameIsEnabled(observe));
    // The server knows of no such match, says so in a box, and sends its own list.
    EXPECT_TRUE(ui.WaitFor([&] { return !ui.ShowsText(u"Red Foxes 94"); }, 2));
    EXPECT_FALSE(FrameIsEnabled(observe));
    ui.Key(KEY_RETURN);
    List({MakeGame(91, 9, 1), MakeGame(92, 4, 1)});
    ui.Step();
    EXPECT_TRUE(ui.ShowsText(u"Red Foxes 92"));
    EXPECT_TRUE(FrameIsEnabled(observe));

    // What is closed stays so in the next window, and can be chosen for all that.
    ui.FindText(u"Guild Matches").Click();
    for (int times = 0; times < 2; ++times) stage.Command(CONST_KEY_PANEL_OBSERVE);
    EXPECT_FALSE(ui.ShowsText(u"Red Foxes 92 against Night Owls 92"));
    EXPECT_TRUE(ui.ShowsText(u"Red Foxes 92"));
}

TEST_F(Observe, ChoosesByItself) {
    stage.Command(CONST_KEY_PANEL_OBSERVE);
    List({MakeGame(91, 9, 1)});
    ui.FindText(TEXT_OBSERVE_AUTO).Click();
    EXPECT_TRUE(PrefGetFlag(PREF_FLAG_OBSERVE_AUTO));
    const UiTarget observe = ui.Find("ObserveSelect/4");
    EXPECT_TRUE(ui.WaitFor([&] { return !FrameIsEnabled(observe); }, 16));
}

TEST_F(Observe, ChoosesByItselfOnlyAmongOpenGroupsAndForNobodyWhoHasChosen) {
    constexpr uint32_t GROUP = 7;  // of the category 1
    PrefSetFlag(EPrefFlag(PREF_FLAG_OBSERVE_CATEGORY_0_COLLAPSED + GROUP), true);
    stage.Command(CONST_KEY_PANEL_OBSERVE);
    ui.Wait(1);
    stage.client.sandbox->game->GetLine().delayMs = 5000;
    ui.FindText(TEXT_OBSERVE_AUTO).Click();
    ui.Wait(14);
    List({MakeGame(91, 9, 1)});
    ui.Wait(2);
    EXPECT_FALSE(ui.ShowsText(u"Night Owls 91")) << "of a closed group";

    ui.Wait(12);
    List({MakeGame(91, 9, 1), MakeGame(92, 4, 2)});
    CtlFrameListSelect(ui.Find("ObserveSelect/1"), 91);
    ui.Find("ObserveSelect/4").Click();
    ui.Wait(3);
    EXPECT_TRUE(ui.ShowsText(u"Night Owls 91")) << "what the player has chosen";
}

TEST_F(Observe, AsksForANewListEveryQuarterOfAMinute) {
    stage.Command(CONST_KEY_PANEL_OBSERVE);
    const auto isListed = [&] { return ui.ShowsText(u"Red Foxes 91 against Night Owls 91"); };
    for (int times = 0; times < 3; ++times) {
        ui.Wait(1);
        List({MakeGame(91, 9, 1)});
        EXPECT_TRUE(isListed());
        // The server knows of no such match.
        EXPECT_TRUE(ui.WaitFor([&] { return !isListed(); }, 15));
    }
}

TEST_F(Observe, TheClientPicksEachOnceAndThenAgainButNeverOneTwiceInARow) {
    CObAutoPool pool;
    EXPECT_EQ(pool.Pick(), 0u);
    pool.Update(std::array{1u, 2u, 3u, 4u});
    pool.SetExcluded(std::array{4u});
    std::set<uint32_t> first;
    for (uint32_t i = 0; i < 3; ++i) first.insert(pool.Pick());
    EXPECT_EQ(first, (std::set<uint32_t>{1, 2, 3}));
    uint32_t last = 0;
    for (uint32_t i = 0; i < 100; ++i) {
        const uint32_t game = pool.Pick();
        EXPECT_NE(game, last);
        EXPECT_NE(game, 4u);
        if (game) last = game;
        // Games come and go all the time.
        if (i % 7 == 3) pool.Update(std::array{2u, 3u, 4u, 5u + i});
    }
    pool.Update(std::array{last});
    EXPECT_EQ(pool.Pick(), 0u);
}

}  // namespace
