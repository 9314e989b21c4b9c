// The base of messages that wait in a queue (UiPlacementContainer.h). A message shows once its turn has come
// and its duration is known. Then it fades, lets the next one show, and destroys itself.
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

    // The time from the start of fading in to the start of fading out. Only the first call counts.
    void SetSeconds(float seconds);
    virtual void OnShown() {}

private:
    void ShowWhenDue();
    void FadeOut();

    float m_seconds = 0;
    bool m_hasTurn = false;
};
