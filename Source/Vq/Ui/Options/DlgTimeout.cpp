#include "Base/Rtl/Math.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Options/Assets.h"
#include "Vq/Ui/Options/IOptions.h"

namespace {

class CTimeoutBox final : public CFrameClass {
public:
    static FrameRecipe Base(const DlgTimeout& box, uint32_t& styles) {
        styles |= DLG_MSG_STYLE_YES_NO;
        return UiQuestionProc(box.question);
    }

    void OnFrameCreate(const DlgTimeout& box) {
        m_question = box.question;
        Count(box.seconds);
    }

    // The timer's code is the number of seconds that were left when it was set.
    void OnFrameTimer(const FrameMsgTimer& timer) override {
        Count(timer.code - std::min(MathRoundToUnsigned(timer.elapsed), timer.code));
    }

private:
    void Count(uint32_t seconds) {
        if (!seconds) {
            FrameNotify(m_frame, DLG_MSG_NOTIFY_NO);
            return FrameDestroy(m_frame);
        }
        DlgMsgSetText(m_frame, TextEncodeId(TEXT_OPT_COUNTDOWN, m_question, seconds));
        FrameSetTimer(m_frame, seconds, 1);
    }

    CodedString m_question;
};

}  // namespace

constinit const TFrameProc<DlgTimeout> DlgTimeoutProc = FrameProcOf<CTimeoutBox>("DlgTimeout");
