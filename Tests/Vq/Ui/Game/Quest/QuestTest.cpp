// The log and the tracker, as what the server tells comes and goes.
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Sandbox/Server/World/Words.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Protocol/CharQuestMsg.h"
#include "Vq/Ui/Game/Quest/Assets.h"
#include "Vq/Ui/Game/Quest/QuestLog.h"
#include "Vq/Ui/Game/Quest/QuestSteps.h"

namespace {

CodedWords Say(std::u16string_view text) {
    return text.empty() ? CodedWords() : Words(TEXT_ID_LITERAL, text);
}

class Quests : public testing::Test {
protected:
    void TearDown() override { CharCliSetConnection(nullptr); }

    template <class... Messages>
    void Tell(const Messages&... messages) {
        (MsgConnSend(stage.client.GetPlayer(), messages), ...);
        stage.Wait(0.1f);
    }
    static CharMsgQuestAdd Quest(uint32_t id, std::u16string_view name, std::u16string_view group = u"Fen",
                                 uint32_t flags = 0) {
        return {id, flags, {Say(group), Say(name), Say(u"Odo"), MISSION_TOWN}};
    }
    void OpenLog() {
        if (!stage.GetDialog(DLG_QUEST)) stage.Command(CONST_KEY_PANEL_QUESTS);
        FrameSetSize(stage.GetDialog(DLG_QUEST), {400, 680});
        stage.Wait(0.1f);
    }
    uint32_t CountRows() {
        const FrameId list = log().Find("GmCtlGroupList");
        uint32_t rows = 0;
        for (uint32_t id = 0; id <= CHAR_QUESTS; ++id) rows += bool(FrameGetChild(list, id));
        return rows;
    }
    UiTarget log() { return ui.Find("QuestLog"); }
    std::u16string GetTracked() { return ui.Find("QuestTaskTracker").GetText(); }
    // What the player has made active since the last time; the mission is 0.
    std::vector<uint32_t> TakeChosen() {
        std::vector<uint32_t> chosen;
        for (const CharMsgQuestChoose& message : sent.Find<CharMsgQuestChoose>())
            chosen.push_back(message.quest);
        chosen.resize(chosen.size() + sent.Find<CharMsgQuestChooseMission>().Count());
        sent.Take();
        return chosen;
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
    CMsgRecorder sent;
};

TEST(QuestSteps, FollowTheirTags) {
    const auto cut = [](std::u16string_view objectives) {
        std::u16string all;
        for (const QuestStep& step : QuestCutSteps(objectives))
            all += (step.isDone ? u"+" : u"-") + step.text + u"|";
        return all;
    };
    EXPECT_EQ(cut(u"{s}Slay them{SC}Tell her"), u"-Slay them|+Tell her|");
    EXPECT_EQ(cut(u"First{sc}Second{x}third{sc}"), u"-First|+Second|-{x}third|");
    EXPECT_EQ(cut(u"{"), u"-{|");
    EXPECT_EQ(cut(u"") + cut(u"{s}"), u"");
}

TEST_F(Quests, OnlyThePlayerMakesOneActive) {
    Tell(Quest(5, u"Ants"), Quest(6, u"Bees"),
         CharMsgObjectiveAdd{1, CHAR_OBJECTIVE_BULLET, Say(u"Hold the hill")});
    CharCliSetConnection(&sent);
    OpenLog();
    EXPECT_TRUE(log().Find("QuestPage").GetText().find(u"Hold the hill") != std::u16string::npos);
    Tell(Quest(7, u"Crow"));
    EXPECT_EQ(TakeChosen(), std::vector<uint32_t>());
    for (const std::u16string_view name : {u"Crow", u"Ants", u"Ants"}) ui.FindText(name).Click();
    ui.FindText(TEXT_QUEST_MISSION).Click();
    EXPECT_EQ(TakeChosen(), (std::vector<uint32_t>{7, 5, 0}));
}

TEST_F(Quests, TheLogKeepsUpWithTheServer) {
    ui.LateTexts();
    Tell(Quest(5, u"Ants"), Quest(6, u"Bees"), Quest(7, u"Lead", u"Fen", CHAR_CHALLENGE_FLAG_GUIDE),
         Quest(8, u"", u"Bay"),
         Quest(9, u"Saga", u"", CHAR_CHALLENGE_FLAG_OF_STORY | CHAR_CHALLENGE_FLAG_KEPT));
    OpenLog();
    const auto above = [&](std::u16string_view a, std::u16string_view b) {
        return ui.FindText(a).GetRect().y0 > ui.FindText(b).GetRect().y0;
    };
    EXPECT_TRUE(above(u"Saga", u"?") && above(u"?", u"Lead") && above(u"Lead", u"Ants") &&
                above(u"Ants", u"Bees"));

    Tell(Quest(5, u"Ants", u"Bay"));
    EXPECT_TRUE(above(u"Ants", u"Lead"));
    EXPECT_EQ(CountRows(), 5u);
    Tell(CharMsgQuestDescribe{5, Say(u"Too many."), Say(u"{sc}Count them{s}Chase them")},
         CharMsgQuestReturn{5, {GAME_MSG_NOWHERE, MISSION_TOWN}});
    EXPECT_TRUE(ui.ShowsText(u"Too many.") && ui.ShowsText(u"Chase them"));
    EXPECT_TRUE(ui.ShowsText(TextEncodeId(TEXT_QUEST_RETURNING, u"Ants")));
    const std::string faults = ui.Audit();
    EXPECT_EQ(faults.find("/Quest"), std::string::npos) << faults;

    ui.FindText(u"Saga").Click();
    EXPECT_FALSE(FrameIsEnabled(ui.FindText(TEXT_QUEST_ABANDON)));
    ui.FindText(u"Bees").Click();
    for (const bool isSure : {false, true}) {
        ui.FindText(TEXT_QUEST_ABANDON).Click();
        EXPECT_TRUE(ui.Shows("UiQuestion"));
        isSure ? Tell(CharMsgQuestRemove{6}) : ui.FindText(TEXT_CANCEL).Click();
        EXPECT_FALSE(ui.Shows("UiQuestion"));
    }
    EXPECT_EQ(CountRows(), 4u);
    ui.Monkey(1, 100);
}

TEST_F(Quests, TheTrackerShowsWhatIsNext) {
    EXPECT_EQ(GetTracked(), u"");
    Tell(CharMsgQuestTake{5, {GAME_MSG_NOWHERE, MISSION_TOWN}, 0, Quest(5, u"Ants").titles});
    EXPECT_EQ(GetTracked(), u"Ants");
    Tell(CharMsgQuestDescribe{5, {}, Say(u"{sc}One{s}Two{s}Three{s}Four{s}Five")});
    EXPECT_EQ(GetTracked(), u"AntsTwoThreeFour");
    const float left = ui.Find("QuestTaskTracker/0").GetRect().x0;
    EXPECT_LT(left, ui.Find("QuestTaskTracker/1").GetRect().x0);

    Tell(CharMsgObjectiveAdd{1, 0, Say(u"Hold")}, CharMsgObjectiveAdd{2, 0, {}});
    EXPECT_TRUE(GetTracked().ends_with(u"Hold"));
    Tell(CharMsgObjectiveText{1, Say(u"Hold on")});
    EXPECT_TRUE(GetTracked().ends_with(u"Hold on"));
    Tell(CharMsgObjectiveDone{1}, CharMsgObjectiveDone{2});
    EXPECT_EQ(GetTracked(), u"");

    PrefSetWindowVisible(PREF_WINDOW_TASK_TRACKER, false);
    ui.Step();
    EXPECT_FALSE(ui.Shows("QuestTaskTracker"));
}

}  // namespace
