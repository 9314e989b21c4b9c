// Opens web pages, after showing the player where they lead.
#include "Base/Os/Window/Window.h"
#include "Base/Rtl/Recall.h"
#include "Base/Rtl/Str.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Event/Event.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Link/UiLink.h"
#include "Vq/Ui/Root/Assets.h"
#include "Vq/Ui/Root/IUiRoot.h"

namespace {

constexpr TEventMessage<bool> EVENT_BROWSER_FAILED{0x5C01};

EPrefFlag GetWarningPref(std::string_view address) {
    return UiUrlIsWiki(address) ? PREF_FLAG_CONFIRM_WIKI : PREF_FLAG_CONFIRM_WEB;
}

class CRootLinks final : public CFrameClass {
public:
    void OnFrameCreate() { FrameRegisterMsg(m_frame, UI_MSG_OPEN_URL); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ROOT_LINK_QUESTION, DLG_MSG_NOTIFY_CANCEL,
                  [&] { FrameBroadcastMsg(UI_MSG_URL_DECLINED, m_address); });
        notify.On(ROOT_LINK_QUESTION, DLG_MSG_NOTIFY_OK, [&] {
            if (DlgMsgIsChecked(notify.frame)) PrefSetFlag(GetWarningPref(m_address), false);
            Open(m_address);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_OPEN_URL, [&](std::string_view address) {
            if (!address.empty()) PrefGetFlag(GetWarningPref(address)) ? Ask(address) : Open(address);
        });
    }

private:
    void Ask(std::string_view address) {
        m_address = address;
        CodedView text = TextEncodeId(TEXT_LINK_WARNING);
        if (UiUrlIsWiki(address)) text = TextConcatId(TextConcatId(text, TEXT_ID_LINE_BREAK), TEXT_LINK_WIKI);
        const FrameId box = UiQuestionShow(m_frame, ROOT_LINK_QUESTION,
                                           TextEncodeId(TEXT_LINK_ADDRESS, text, StrFromUtf8(address)),
                                           DLG_MSG_STYLE_OK_CANCEL | DLG_MSG_STYLE_BTN_CHECK |
                                               DLG_MSG_STYLE_ICON_ERROR | DLG_MSG_STYLE_WIDE);
        DlgMsgSetCheckText(box, TextEncodeId(TEXT_LINK_DONT_ASK));
    }

    void Open(std::string_view address) {
        m_opened = address;
        if (!Recall(UiBrowserOpen(address, [] { EventPost(EVENT_BROWSER_FAILED, true); })))
            return TellFailure();
        // Over a full screen the browser couldn't be seen.
        if (IWindow* window = GrDeviceGetWindow(); window && GrDeviceGetMode() == GR_MODE_FULLSCREEN)
            window->Minimize();
        FrameBroadcastMsg(UI_MSG_URL_OPENED, address);
    }

    void TellFailure() const {
        UiMsgBoxCreate(m_frame, ROOT_LINK_FAILED,
                       TextEncodeId(TEXT_LINK_ADDRESS, TextEncodeId(TEXT_LINK_FAILED), StrFromUtf8(m_opened)),
                       UI_MSG_BOX_STYLE_WIDE);
    }

    std::string m_address;  // that the question is about
    std::string m_opened;   // the last
    // It may take the system a while to find that there is no browser.
    const EventHandler m_onFailed = EventRegister(EVENT_BROWSER_FAILED, [this](bool) { TellFailure(); });
};

}  // namespace

constinit const TFrameProc<> UiRootLinksProc = FrameProcOf<CRootLinks>("UiRootLinks");
