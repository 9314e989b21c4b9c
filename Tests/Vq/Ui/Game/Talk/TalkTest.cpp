#include "Base/Services/Url.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Game/Panels/GmTalkMsg.h"

namespace {

CodedView Literal(TextParam text) { return TextEncodeId(TEXT_ID_LITERAL, text); }

class Talk : public testing::Test {
protected:
    void SetUp() override { CharCliSetConnection(&sent); }
    void TearDown() override { CharCliSetConnection(nullptr); }

    void Open(std::u16string_view text, std::initializer_list<UiNpcOption> options = {}) {
        FrameBroadcastMsg(UI_MSG_NPC_INTERACT_OPEN, {UI_SPEAKER_CHAR, captain, Literal(TextMarkup(text))});
        for (const UiNpcOption& option : options) FrameBroadcastMsg(UI_MSG_NPC_OPTION, option);
    }
    std::vector<uint32_t> TakeReplies() {
        std::vector<uint32_t> replies;
        for (const CharMsgDialogReply& message : sent.Find<CharMsgDialogReply>())
            replies.push_back(message.reply);
        sent.Take();
        return replies;
    }
    void Say(std::u16string_view text) {
        FrameBroadcastMsg(UI_MSG_CHAR_DIALOGUE, {captain, Literal(u"Dask"), Literal(text), true});
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
    const AgentId captain = stage.Find(FOLK_CAPTAIN).agent;
    CMsgRecorder sent;
};

TEST_F(Talk, APageIsAnsweredOnce) {
    ui.LateTexts();
    Open(u"Well?", {{3, Literal(u"Yes"), 1, 0},
                    {11, Literal(u"No"), 2, 0},
                    {CHAR_DIALOG_OPTION_BUTTON, Literal(u"Later"), 3, 0}});
    EXPECT_EQ(ui.Find("GmNpcButtons").GetText(), u"Later");
    EXPECT_EQ(ui.Audit(), "");
    for (const std::u16string_view reply : {u"Later", u"Yes"}) ui.FindText(reply).Click();
    EXPECT_EQ(TakeReplies(), std::vector{3u});

    Open(u"Read on. <a=130>More</a> <a=128>Enough</a>");
    ui.FindText(u"Enough").Click();
    EXPECT_FALSE(stage.GetDialog(DLG_NPC_INTERACT));
    EXPECT_TRUE(TakeReplies().empty());
}

TEST_F(Talk, ALinkIsAnsweredWhenItHasOpenedAndAnUnknownOneAtOnce) {
    PrefSetFlag(PREF_FLAG_CONFIRM_WEB, false);
    PrefSetFlag(PREF_FLAG_CONFIRM_WIKI, false);
    for (const uint32_t url : {uint32_t{URL_ID_WIKI}, uint32_t{URL_IDS}}) {
        Open(u"See for yourself.", {{CHAR_DIALOG_OPTION_LINK, Literal(u"Look"), 7, url}});
        ui.FindText(u"Look").Click();
        EXPECT_EQ(TakeReplies(), std::vector{7u});
        EXPECT_EQ(stage.client.openedAddresses.size(), 1u);
    }
}

TEST_F(Talk, ALongPageScrollsAndWalkingAwayClosesIt) {
    Open(u"Choose.");
    for (uint32_t type = 0; type < CHAR_DIALOG_OPTION_TYPES; ++type)
        FrameBroadcastMsg(UI_MSG_NPC_OPTION, {type, Literal(StrPrintf(u"Reply of kind %u", type)), type, 1});
    EXPECT_LT(ui.Find("NPCInteract").GetRect().Height(), 620);
    Say(u"Mind the wolves on the road, and be back before the bell.");
    stage.Wait(1.5f);
    stage.Photograph("TalkReplies");
    ui.Key('W');
    EXPECT_FALSE(stage.GetDialog(DLG_NPC_INTERACT));
}

TEST_F(Talk, ASpokenLineStaysForItsLengthUnlessAnotherWaits) {
    const auto& logged = ui.Spy(UI_MSG_CHAT_NAMED_TEXT);
    Say(std::u16string(250, u'o'));
    stage.Wait(1);
    Say(u"Twenty letters here.");
    stage.Wait(2.7f);
    EXPECT_EQ(logged.size(), 1u);
    stage.Wait(0.6f);
    EXPECT_EQ(logged.size(), 2u) << "four seconds after the first began";
    stage.Wait(3);
    EXPECT_EQ(FrameGetOpacity(ui.Find("GmAgentDialogue")), 1);
    stage.Wait(1.5f);
    EXPECT_FALSE(FrameGetRelative(stage.GetChild(CONTROL_NPC_DIALOGUE_1), FRAME_REL_FIRST_CHILD));
}

TEST_F(Talk, ASpokenLineWithoutWordsHoldsNobodyUp) {
    const auto& logged = ui.Spy(UI_MSG_CHAT_NAMED_TEXT);
    FrameBroadcastMsg(UI_MSG_CHAR_DIALOGUE, {captain, Literal(u"Dask"), {}, true});
    TextHoldDecodes(true);
    Say(u"Nobody can read this.");
    FrameBroadcastMsg(UI_MSG_MISSION_TEXT, Literal(u"Nor this."));
    stage.Wait(22);
    TextHoldDecodes(false);
    Say(u"Twenty letters here.");
    stage.Wait(1);
    EXPECT_EQ(logged.size(), 1u);
    EXPECT_EQ(ui.Find("GmAgentDialogue/1").GetText(), u"Twenty letters here.");
}

TEST_F(Talk, ASpokenLineGoesWithADoubleClickAndNotWithAStrayOne) {
    Say(std::u16string(250, u'o'));
    stage.Wait(1);
    ui.Find("GmAgentDialogue").Click();
    ASSERT_TRUE(FrameGetRelative(stage.GetChild(CONTROL_NPC_DIALOGUE_1), FRAME_REL_FIRST_CHILD));
    stage.Wait(1);
    ui.Find("GmAgentDialogue").DoubleClick();
    EXPECT_FALSE(FrameGetRelative(stage.GetChild(CONTROL_NPC_DIALOGUE_1), FRAME_REL_FIRST_CHILD));
}

}  // namespace
