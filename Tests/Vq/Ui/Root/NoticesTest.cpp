// What shows only now and then.
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Text/Assets.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Ui/Common/UiContext.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

namespace {

struct Notices : testing::Test {
    CClientStage stage{{.screens = {}}};
    UiTest& ui = stage.ui;
};

// Takes every message for a change.
class CEagerTip final : public UiTip {
public:
    explicit CEagerTip(const uint32_t& number) : m_number(number) {}
    CodedString GetText() override { return CodedString(TextEncodeId(TEXT_ID_NUMBER, m_number)); }
    bool OnMessage(FrameMsg&) override { return true; }
    TArray<FrameMsgId> GetMessages() override { return {&FRAME_MSG_UPDATE}; }

private:
    const uint32_t& m_number;
};

}  // namespace

TEST_F(Notices, ThePlayTimeIsToldOnceAnHour) {
    stage.Play();
    UiContext& context = UiContextGet();
    for (const bool wasLoggedOut : {false, true}) {
        const auto& lines = ui.Spy(UI_MSG_CHAT_TEXT);
        context.loginMinute -= 61;
        context.reminderMinute -= 61;
        if (wasLoggedOut) context.SetAccount(context.GetAccount());
        // Long enough for the timer to come twice.
        for (uint32_t ms = 0; ms < 650'000; ms += 250) ui.Step(250);
        EXPECT_EQ(lines.size(), wasLoggedOut ? 0u : 1u);
    }
}

TEST_F(Notices, AnOpenTipFollowsItsContentWithoutChasingItself) {
    uint32_t number = 41;
    const UiTarget button = ui.Open(UiCtlBtnProc(TextEncodeId(TEXT_OK)), {100, 100, 200, 200});
    FrameSetTip(button, 0, UiTipFactoryProc([&] { return std::make_unique<CEagerTip>(number); }));
    button.Hover();
    ui.WaitFor([&] { return ui.ShowsText(u"41"); });
    ++number;
    ui.WaitFor([&] { return ui.ShowsText(u"42"); });
    FrameDestroy(button);
}
