#include "Vq/Ui/Game/Talk/GmAgentDialogue.h"

#include "Base/Rtl/Time.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Doll/GmPortrait.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmNoticeMsg.h"
#include "Vq/Ui/Game/Talk/Assets.h"
#include "Vq/Ui/Widgets/UiPlacementContainer.h"

namespace {

constexpr float FADE_SECONDS = 1;
constexpr float HURRIED_SECONDS = 4;  // while another line waits

class CAgentDialogue final : public CUiPanel {
    enum { NAME, TEXT, PORTRAIT };
    enum { TIMER_END };

public:
    void OnFrameCreate(const UiSpokenLine& line) {
        m_speaker = line.agent;
        m_name = line.name;
        m_text = line.text;
        FrameSetOpacity(m_frame, 0);
        FrameIgnoreMouse(AddMarkup(NAME, m_name, {.textStyle = TEXT_STYLE_HEADER2}));
        FrameIgnoreMouse(AddMarkup(TEXT, m_text, {.textStyle = TEXT_STYLE_HEADER1}));
        AddPortrait();
    }

    void Arrange(CFrameMargins& margins) override {
        const uint32_t side =
            HasStyle(SPOKEN_LINE_STYLE_PORTRAIT_RIGHT) ? FRAME_MARGINS_RIGHT : FRAME_MARGINS_LEFT;
        margins.Place(Child(PORTRAIT), side | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                      {FrameExactly(70), FrameExactly(70)});
        if (Child(PORTRAIT)) margins.Shrink(4, side);
        margins.PlaceRow(Child(NAME));
        margins.Shrink(FrameGetFontHeight(m_frame), FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(TEXT));
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TEXT, CTL_TEXTML_NOTIFY_DECODED, [&] {
            if (m_seconds) return;
            m_seconds = GmApiEstimateReadingTime(CtlTextMlGetDecodedText(notify.frame));
            if (m_isActive) Show();
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_QUEUED_MSG_ACTIVATED, [&] {
            m_isActive = true;
            m_seconds ? Show() : FrameRestartTimer(m_frame, TIMER_END, GM_WORDS_PATIENCE_SECONDS);
        });
        msg.On(UI_QUEUED_MSG_DEQUEUED, [&](bool& hides) {
            hides = false;
            FadeOut();
        });
        msg.On(UI_QUEUED_MSG_OTHER_WAITS, [&] { Hurry(); });
    }

    void OnFrameTimer(const FrameMsgTimer&) override { m_startMs ? End() : FrameDestroy(m_frame); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT && mouse.flags & FRAME_MOUSE_DOUBLE_CLICK) FrameDestroy(m_frame);
    }

private:
    // Called again while the line waits, since the speaker may come into sight late.
    void AddPortrait() const {
        if (Child(PORTRAIT) || !AvIsChar(m_speaker)) return;
        FrameIgnoreMouse(Create(PORTRAIT, GmPortraitProc(m_speaker), FRAME_STYLE_MEASURED));
    }

    void Show() {
        const bool isHurried =
            FrameNotify(m_frame, UI_QUEUED_NOTIFY_IS_SIBLING_QUEUED) && *m_seconds > HURRIED_SECONDS;
        const bool isFirstTime = !m_startMs;
        m_startMs = TimeGetMs();
        m_shownSeconds = isHurried ? HURRIED_SECONDS : *m_seconds + FADE_SECONDS;
        AddPortrait();
        FrameFadeOpacity(m_frame, 0, 1, FADE_SECONDS);
        FrameRestartTimer(m_frame, TIMER_END, m_shownSeconds);
        if (!isFirstTime) return;
        UiPlaySound(SOUND_SPOKEN_LINE);
        FrameBroadcastMsg(UI_MSG_CHAT_NAMED_TEXT, {COMM_TYPE_PARTY, m_text, m_name, m_speaker, true});
    }

    void Hurry() {
        if (!m_isActive || !m_startMs) return;
        const float left = HURRIED_SECONDS - static_cast<float>(TimeGetMs() - *m_startMs) / 1000;
        if (left <= 0) return End();
        if (m_shownSeconds > HURRIED_SECONDS) FrameRestartTimer(m_frame, TIMER_END, m_shownSeconds = left);
    }

    void FadeOut() {
        m_isActive = false;
        FrameKillTimer(m_frame, TIMER_END);
        FrameFadeOpacity(m_frame, 1, 0, FADE_SECONDS, FRAME_FADE_DESTROY);
    }

    void End() {
        FadeOut();
        FrameNotify(m_frame, UI_QUEUED_NOTIFY_YIELD);
    }

    AgentId m_speaker = 0;
    CodedString m_name, m_text;
    bool m_isActive = false;
    std::optional<float> m_seconds;  // the reading time, once the text is decoded
    float m_shownSeconds = 0;
    std::optional<uint32_t> m_startMs;
};

}  // namespace

constinit const TFrameProc<UiSpokenLine> GmAgentDialogueProc = FrameProcOf<CAgentDialogue>("GmAgentDialogue");
