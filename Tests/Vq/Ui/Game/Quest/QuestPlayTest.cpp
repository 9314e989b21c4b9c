// Quests and missions as a player has them, from the offer to the reward.
#include <random>

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/Match/Assets.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/Story/Quest.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Protocol/CharQuestMsg.h"
#include "Vq/Protocol/CharStatMsg.h"
#include "Vq/Ui/Game/Quest/Assets.h"
#include "Vq/Ui/Game/Quest/QuestLog.h"

namespace {

class QuestPlay : public testing::Test {
protected:
    void Ask(EFolk whom, std::initializer_list<TextId> replies) {
        stage.TalkTo(whom);
        stage.Reply(replies);
    }
    void SlayWolf() {
        HarmKill(stage.Find(FOLK_WOLF), &stage.GetOwn());
        stage.Wait(0.3f);
    }
    void LearnSkill() {
        BuildLearnSkill(stage.client.GetPlayer(), SKILL_COMMONS.first);
        stage.Wait(0.3f);
    }
    void OpenLog() {
        if (!stage.GetDialog(DLG_QUEST)) stage.Command(CONST_KEY_PANEL_QUESTS);
        stage.Wait(0.2f);
    }
    bool Tracks(CodedView text) {
        return CtlTextMlGetDecodedText(ui.Find("QuestTaskTracker/1")).find(ui.Decode(text)) !=
               std::u16string::npos;
    }
    uint32_t GetActive() { return CharCliQuestGetActive() ? CharCliQuestGetActive()->id : 0; }

    Character ada;
    CPlayStage stage{
        {.makeCharacter = [&](CClientStage& client) { return ada = client.MakeCharacter(u"Ada Quill"); }}};
    UiTest& ui = stage.ui;
};

TEST_F(QuestPlay, TheWolvesAreCountedAndWhatIsChosenLasts) {
    Ask(FOLK_ELDER, {TEXT_QUEST_ASK, TEXT_QUEST_ACCEPT});
    EXPECT_EQ(CharCliGetStat(CHAR_STAT_SKILL_POINTS), 1u) << "for the lesson that is asked of him";
    OpenLog();
    Ask(FOLK_CAPTAIN, {TEXT_CAPTAIN_ASK, TEXT_CAPTAIN_ACCEPT});
    EXPECT_TRUE(Tracks(TextEncodeId(TEXT_QUEST_NAME)));
    EXPECT_TRUE(ui.ShowsText(TextEncodeId(TEXT_QUEST_HUNT, 0, QUEST_WOLF_COUNT)));

    stage.Travel(MISSION_COUNTRY);
    EXPECT_EQ(GetActive(), QUEST_WOLVES);
    OpenLog();
    SlayWolf();
    EXPECT_TRUE(Tracks(TextEncodeId(TEXT_QUEST_HUNT, 1, QUEST_WOLF_COUNT)));
    ui.FindText(TEXT_LESSON_QUEST).Click();
    stage.Wait(0.2f);
    EXPECT_TRUE(Tracks(TextEncodeId(TEXT_LESSON_STEP)));
    for (uint32_t i = 1; i < QUEST_WOLF_COUNT; ++i) SlayWolf();
    EXPECT_FALSE(Tracks(TextEncodeId(TEXT_QUEST_RETURN)));

    // The lesson has no marker, and stays the active one all the same.
    for (const bool isLogOpen : {true, false}) {
        if (!isLogOpen) FrameClose(stage.GetDialog(DLG_QUEST));
        stage.Travel(isLogOpen ? MISSION_TOWN : MISSION_COUNTRY);
        EXPECT_EQ(GetActive(), QUEST_LESSON);
    }
    OpenLog();
    ui.FindText(TextEncodeId(TEXT_QUEST_RETURNING, TextEncodeId(TEXT_QUEST_NAME))).Click();
    EXPECT_FALSE(FrameIsEnabled(ui.FindText(TEXT_QUEST_ABANDON))) << "outside the towns";
    stage.Travel(MISSION_TOWN);
    Ask(FOLK_CAPTAIN, {TEXT_CAPTAIN_REWARD});
    EXPECT_FALSE(CharCliQuestFind(QUEST_WOLVES));
    EXPECT_EQ(GetActive(), QUEST_LESSON);
    EXPECT_TRUE(Tracks(TextEncodeId(TEXT_LESSON_STEP)));

    Ask(FOLK_TRAINER, {TEXT_QUEST_ASK, TEXT_QUEST_ACCEPT});
    EXPECT_TRUE(CharCliQuestFind(QUEST_TOUR));
    for (const TextId press : {TEXT_QUEST_ABANDON, TEXT_OK}) ui.FindText(press).Click();
    stage.Wait(0.3f);
    EXPECT_FALSE(CharCliQuestFind(QUEST_TOUR));
}

TEST_F(QuestPlay, ALessonCountsWhereverItWas) {
    Ask(FOLK_ELDER, {TEXT_QUEST_ASK, TEXT_QUEST_ACCEPT});
    EXPECT_TRUE(Tracks(TextEncodeId(TEXT_LESSON_STEP)));
    LearnSkill();
    Ask(FOLK_ELDER, {TEXT_QUEST_DONE});
    EXPECT_FALSE(CharCliQuestFind(QUEST_LESSON));
}

TEST_F(QuestPlay, ALessonCountsThatCameBeforeTheQuest) {
    LearnSkill();
    Ask(FOLK_ELDER, {TEXT_QUEST_ASK, TEXT_QUEST_ACCEPT});
    EXPECT_TRUE(Tracks(TextEncodeId(TEXT_LESSON_RETURN)));
}

TEST_F(QuestPlay, AMatchIsTrackedUntilItIsWon) {
    stage.Travel(MISSION_ARENA);
    EXPECT_TRUE(Tracks(TextEncodeId(TEXT_MATCH_FIND_RING)));
    stage.client.Teleport(GameGetPoint(stage.GetOwn().game.GetPlace().GetSpot("middle")));
    stage.Wait(0.5f);
    EXPECT_FALSE(Tracks(TextEncodeId(TEXT_MATCH_FIND_RING)));
    for (uint32_t fallen = 0; const EFolk keeper : {FOLK_WARDEN, FOLK_WARDEN_ARCHER}) {
        HarmKill(stage.Find(keeper), &stage.GetOwn());
        stage.Wait(0.3f);
        EXPECT_EQ(Tracks(TextEncodeId(TEXT_MATCH_FELL_KEEPERS, ++fallen, 2u)), keeper == FOLK_WARDEN);
    }
    // Others come to relieve them.
    const auto isWon = [&] {
        for (CActor* actor : stage.GetOwn().game.GetActors())
            if (actor->IsCharacter() && actor->teamToken == TEAM_MONSTERS && !actor->isDead)
                HarmKill(*actor, &stage.GetOwn());
        return ui.Find("QuestTaskTracker").GetText().empty();
    };
    EXPECT_TRUE(stage.WaitFor(isWon, 100));
}

TEST_F(QuestPlay, NoNewsBreaksTheLogOrItsQuestion) {
    std::mt19937 random(3);
    const auto roll = [&](uint32_t count) { return static_cast<uint32_t>(random() % count); };
    const auto text = [&] { return roll(3) ? Words(TEXT_QUEST_GROUP_TOWN + roll(16)) : CodedWords(); };
    for (uint32_t round = 0; round < 40; ++round) {
        OpenLog();
        if (ui.ShowsText(TEXT_QUEST_ABANDON) && FrameIsEnabled(ui.FindText(TEXT_QUEST_ABANDON)) &&
            !ui.Shows("UiQuestion"))
            CtlBtnClick(ui.FindText(TEXT_QUEST_ABANDON));
        CPlayer& player = stage.client.GetPlayer();
        for (uint32_t i = 0; i < 12; ++i) {
            const uint32_t id = roll(6);
            const CharMsgQuestTitles titles = {text(), text(), text(), roll(2) ? MISSION_TOWN : MISSIONS};
            const CharMsgQuestMarker marker = {GAME_MSG_NOWHERE, MISSION_TOWN};
            switch (roll(10)) {
                case 0: MsgConnSend(player, CharMsgQuestTake{id, marker, roll(128) & ~1u, titles}); break;
                case 1:
                case 2: MsgConnSend(player, CharMsgQuestAdd{id, roll(128) & ~1u, titles}); break;
                case 3: MsgConnSend(player, CharMsgQuestRemove{id}); break;
                case 4: MsgConnSend(player, CharMsgQuestDescribe{id, text(), text()}); break;
                case 5: MsgConnSend(player, CharMsgQuestReturn{id, marker}); break;
                case 6: MsgConnSend(player, CharMsgQuestActive{id, marker}); break;
                case 7: MsgConnSend(player, CharMsgObjectiveAdd{id, roll(4), text()}); break;
                case 8: MsgConnSend(player, CharMsgObjectiveDone{id}); break;
                case 9: MsgConnSend(player, CharMsgObjectiveText{id, text()}); break;
            }
        }
        stage.Wait(0.05f);
        // In the log alone, so that he stays in the game.
        const RectF log = FrameGetScreenRect(stage.GetDialog(DLG_QUEST));
        for (int i = 0; i < 5; ++i)
            ui.ClickAt({log.x0 + 20 + static_cast<float>(roll(static_cast<uint32_t>(log.Width()) - 40)),
                        log.y0 + 20 + static_cast<float>(roll(static_cast<uint32_t>(log.Height()) - 60))});
    }
    ui.ForgiveErrors("isn't in the log");
    ui.ForgiveErrors("No description text found");
}

TEST_F(QuestPlay, WhatIsActiveOutlastsACutLine) {
    Ask(FOLK_ELDER, {TEXT_QUEST_ASK, TEXT_QUEST_ACCEPT});
    Ask(FOLK_TRAINER, {TEXT_QUEST_ASK, TEXT_QUEST_ACCEPT});
    OpenLog();
    ui.FindText(TEXT_LESSON_QUEST).Click();
    stage.Wait(0.3f);
    stage.client.sandbox->game->GetLine().Cut();
    stage.Wait(2);
    stage.client.BeginPlay(ada, MISSION_TOWN);
    stage.client.WaitForGame();
    EXPECT_EQ(GetActive(), QUEST_LESSON);
    EXPECT_TRUE(Tracks(TextEncodeId(TEXT_LESSON_STEP)));
}

}  // namespace
