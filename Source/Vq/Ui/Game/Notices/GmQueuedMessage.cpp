#include "Vq/Ui/Game/Notices/GmQueuedMessage.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Widgets/UiPlacementContainer.h"

static constexpr uint32_t TIMER_READ = 0;

CGmQueuedMessage::CGmQueuedMessage() { FrameSetOpacity(m_frame, 0); }

float CGmQueuedMessage::GetReadingTime(std::u16string_view text) {
    constexpr size_t countedMax = 128;
    return GmApiEstimateReadingTime(text.substr(0, countedMax));
}

void CGmQueuedMessage::SetSeconds(float seconds) {
    if (m_seconds > 0) return;
    m_seconds = seconds;
    ShowWhenDue();
}

void CGmQueuedMessage::OnFrameTimer(const FrameMsgTimer& timer) {
    if (timer.code != TIMER_READ) return;
    if (m_seconds <= 0) return FrameDestroy(m_frame);
    FadeOut();
    FrameNotify(m_frame, UI_QUEUED_NOTIFY_YIELD);
}

void CGmQueuedMessage::OnMessage(FrameMsg& msg) {
    msg.On(UI_QUEUED_MSG_ACTIVATED, [&] {
        m_hasTurn = true;
        FrameRestartTimer(m_frame, TIMER_READ, GM_WORDS_PATIENCE_SECONDS);
        ShowWhenDue();
    });
    msg.On(UI_QUEUED_MSG_DEQUEUED, [&](bool& hides) {
        hides = false;
        FadeOut();
    });
}

void CGmQueuedMessage::ShowWhenDue() {
    if (!m_hasTurn || m_seconds <= 0) return;
    FrameFadeOpacity(m_frame, 0, 1, FADE_SECONDS);
    FrameRestartTimer(m_frame, TIMER_READ, m_seconds);
    OnShown();
}

void CGmQueuedMessage::FadeOut() {
    m_hasTurn = false;
    FrameKillTimer(m_frame, TIMER_READ);
    FrameFadeOpacity(m_frame, 1, 0, FADE_SECONDS, FRAME_FADE_DESTROY);
}
