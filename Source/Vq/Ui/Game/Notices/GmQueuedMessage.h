// The base of the messages that wait their turn in a queue (UiPlacementContainer.h). One is shown when its
// turn has come and it knows for how long; then it fades, lets the next come, and ends.
//
//     notify.On(TEXT, CTLTEXT_NOTIFY_DECODED, [&] { SetSeconds(GetReadingTime(CtlTextGetDecodedText(notify.frame))); });
#pragma once

#include "Vq/Ui/Controls/UiPanel.h"

class CGmQueuedMessage : public CUiPanel {
public:
    CGmQueuedMessage();

    void OnFrameTimer(const FrameMsgTimer& timer) override;
    void OnMessage(FrameMsg& msg) override;

protected:
    static constexpr float FADE_SECONDS = 1;
    static float GetReadingTime(std::u16string_view text);

    // From the beginning of its fading in to that of its fading out. Only the first call counts.
    void SetSeconds(float seconds);
    virtual void OnShown() {}

private:
    void ShowWhenDue();
    void FadeOut();

    float m_seconds = 0;
    bool m_hasTurn = false;
};
