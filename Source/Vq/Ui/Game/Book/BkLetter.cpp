// A letter: a single sheet of parchment.
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Game/Book/BkArt.h"
#include "Vq/Ui/Game/Book/BkBook.h"
#include "Vq/Ui/Game/Book/BkKinds.h"

namespace {

constexpr Coord2f SIZE = {400, 500};

// The parchment with the text.
class CBkLetterPage final : public CFrameClass {
    enum { TEXT };
    static constexpr float MARGIN = 30, MARGIN_TOP = 80;

public:
    void OnFrameCreate() { Create(TEXT, BkTextProc()); }
    void OnFrameLayout(const FrameMsgLayout&) override {
        FrameSetPosSize(Child(TEXT), {MARGIN, MARGIN_TOP}, {SIZE.x - 2 * MARGIN, SIZE.y - 2 * MARGIN_TOP});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            BkArtAdd(m_frame, update.frameRect, PICTURE_BOOK_LETTER, SIZE, FRAME_CONTENT_BACKGROUND);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(BOOK_MSG_REFRESH, [&] {
            const CodedView text = BkGet().GetText(1);
            FrameShow(Child(TEXT), !text.IsEmpty());
            FrameSendMsg(Child(TEXT), BOOK_TEXT_MSG_SET, text);
        });
    }
};
constinit const TFrameProc<> BkLetterPageProc = FrameProcOf<CBkLetterPage>("BkLetterPage");

class CBkLetter final : public CFrameClass {
    enum { CLOSE, PAGE };

public:
    void OnFrameCreate() {
        Create(CLOSE, GmCtlPictureBtnProc(BOOK_BUTTON_CLOSE), 0, BOOK_TAB_NAME);
        FrameSetLayer(Create(PAGE, BkLetterPageProc()), 1);  // the button's tab comes out from behind it
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = SIZE; }
    void OnFrameLayout(const FrameMsgLayout&) override {
        FrameSetPosSize(Child(CLOSE), {391, 450}, FrameMeasureUnbounded(Child(CLOSE)));
        FrameSetPosSize(Child(PAGE), {0, 0}, SIZE);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, BOOK_NOTIFY_CLOSE); });
    }
    void OnMessage(FrameMsg& msg) override {
        for (const auto* change : {&BOOK_MSG_BEGIN, &BOOK_MSG_REFRESH})
            msg.On(*change, [&] { FrameSendMsg(Child(PAGE), BOOK_MSG_REFRESH); });
    }
};

}  // namespace

constinit const TFrameProc<> BkLetterProc = FrameProcOf<CBkLetter>("BkLetter");
