#include "Engine/Dialog/DlgMsg.h"

#include "Sandbox/Content/Sample/Assets.h"
#include "Tests/Engine/Controls/Host.h"
#include "Vq/Ui/ControlArt/UiControlArt.h"

namespace {

struct MessageBox : HostTest {
    UiTarget Open(uint32_t styles, std::u16string_view text = u"Break camp?") {
        const FrameId box = FrameCreate(host, styles, 0, DlgMsgProc(Literal(TextMarkup(text))));
        DlgMsgSetNoText(box, TextEncodeId(TEXT_SAMPLE_NO));
        DlgMsgSetCheckText(box, TextEncodeId(TEXT_SAMPLE_REMEMBER));
        return ui.Find("DlgMsg");
    }
};

TEST_F(MessageBox, EnterAndEscapeChooseInEachLayout) {
    const std::pair<uint32_t, const char*> layouts[] = {
        {0, "0:CANCEL 0:CANCEL"},
        {DLG_MSG_STYLE_BTN_OK, "0:OK 0:OK"},
        {DLG_MSG_STYLE_OK_CANCEL, "0:OK 0:CANCEL"},
        {DLG_MSG_STYLE_YES_NO, "0:YES 0:NO"},
        {DLG_MSG_STYLE_YES_NO_CANCEL, "0:YES 0:CANCEL"},
    };
    for (const auto& [styles, heard] : layouts) {
        for (const uint32_t key : {KEY_RETURN, KEY_ESCAPE}) {
            const UiTarget box = Open(styles);
            EXPECT_EQ(box.GetRect().Width(), styles == DLG_MSG_STYLE_YES_NO_CANCEL ? 360 : 330);
            ui.Key(key);
            EXPECT_FALSE(box.Exists());
        }
        EXPECT_EQ(Heard(), heard);
    }
}

TEST_F(MessageBox, OneThatLeavesTheKeysIsAnsweredByNoKeyThatWasMeantForSomethingElse) {
    Open(DLG_MSG_STYLE_YES_NO | FRAME_STYLE_LEAVES_KEYS);
    for (const uint32_t key : {KEY_RETURN, KEY_SPACE}) ui.Key(key);
    EXPECT_EQ(Heard(), "");
    ui.Key(KEY_ESCAPE);
    EXPECT_EQ(Heard(), "0:NO");
}

TEST_F(MessageBox, TheCheckBoxLeavesItOpenAndALinkClosesIt) {
    const auto& links = ui.Spy(DLG_MSG_NOTIFY_LINK);
    UiTarget box = Open(DLG_MSG_STYLE_BTN_CHECK, u"Read <a=7>this</a>.");
    ui.FindText(u"Remember this").Click();
    EXPECT_TRUE(DlgMsgIsChecked(box));
    ui.FindText(u"this").Click();
    EXPECT_EQ(Heard(), "0:CHECK 0:LINK");
    EXPECT_EQ(links, std::vector{7u});
    EXPECT_FALSE(box.Exists());

    box = Open(DLG_MSG_STYLE_YES_NO | DLG_MSG_STYLE_STAY_OPEN);
    ui.Key('N');
    EXPECT_EQ(Heard(), "0:NO");
    EXPECT_TRUE(box.Exists());
}

TEST_F(MessageBox, GrowsWithALateTextAndScrollsOnlyWhenTheScreenIsFull) {
    UiControlArtDefine();
    ui.LateTexts();
    const UiTarget box = Open(DLG_MSG_STYLE_WIDE | DLG_MSG_STYLE_ICON_WARNING | DLG_MSG_STYLE_BTN_CHECK);
    CodedString text;
    for (int sentences = 1; sentences <= 256; sentences *= 4) {
        text = CodedView();
        for (int i = 0; i < sentences; ++i)
            TextAppendId(text, TEXT_ID_LITERAL, u"The ferryman will not cross before dawn. ");
        DlgMsgSetText(box, text);
        EXPECT_EQ(ui.Shows("CtlScroll"), sentences == 256) << sentences;
        EXPECT_LE(box.GetRect().Width(), 600.1);
        EXPECT_EQ(ui.Audit(), "");
    }
    EXPECT_GT(box.GetRect().Width(), 560);
}

}  // namespace
