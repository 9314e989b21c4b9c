#include "Vq/Ui/Dialog/UiRequest.h"

#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameMouse.h"

namespace {

class CUiRequest final : public CFrameClass {
    enum { WAIT, ERROR_BOX };

public:
    void OnFrameCreate(const UiRequestDesc& desc) {
        m_desc = desc;
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, FRAME_MSG_NET);
        FrameEnable(m_dialog, false);
    }
    void OnFrameDestroy() override { GiveDialogBack(); }

    void OnFrameNet(const FrameMsgNet& net) override {
        if (Child(WAIT) && m_desc.onNet) m_desc.onNet(m_frame, net);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(WAIT, DLG_MSG_NOTIFY_CANCEL, [&] {
            if (!m_desc.cancel) return GiveUp(NET_ERR_CANCELED);
            FrameEnable(Child(WAIT), false);
            m_desc.cancel();
        });
        notify.On(ERROR_BOX, UI_MSG_BOX_NOTIFY_CLOSED, [&] { GiveUp(m_code); });
        notify.On(ERROR_BOX, UI_MSG_BOX_NOTIFY_RETRY, [&] { Send(); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_POST_CREATE, [&] { Send(); });
        if (!Child(WAIT)) return;
        msg.On(UI_REQUEST_MSG_SUCCEED, [&](const FrameMsg* content) { End(*content); });
        msg.On(UI_REQUEST_MSG_FAIL, [&](const UiFailure& failure) { OnFailure(failure); });
    }

private:
    void Send() {
        Create(WAIT, DlgNetCancelProc());
        m_desc.send();
    }

    void OnFailure(const UiFailure& failure) {
        FrameDestroy(Child(WAIT));
        m_code = failure.code;
        if (m_code == NET_ERR_CANCELED) return GiveUp(m_code);
        UiRequestFailure shown = {failure};
        FrameNotify(m_frame, UI_REQUEST_NOTIFY_FAILED, {}, shown);
        shown.showsBox ? void(UiErrorShow(m_frame, ERROR_BOX, shown)) : GiveUp(m_code);
    }

    void GiveUp(uint32_t code) {
        FrameNothing nothing;
        End(FrameMsg(UI_REQUEST_NOTIFY_GAVE_UP.msg, code, nothing));
    }

    // The dialog is enabled before it hears of the end, so that it may disable itself again.
    void End(const FrameMsg& content) {
        FrameDestroyChildren(m_frame);
        GiveDialogBack();
        FrameNotify(m_frame, content);
        FrameDestroy(m_frame);
    }

    void GiveDialogBack() {
        if (std::exchange(m_holdsDialog, false) && !FrameIsDestroying(m_dialog)) FrameEnable(m_dialog, true);
    }

    const FrameId m_dialog = FrameGetParent(m_frame);
    bool m_holdsDialog = true;
    UiRequestDesc m_desc;
    uint32_t m_code = NET_SUCCESS;
};

constinit const TFrameProc<UiRequestDesc> UiRequestProc = FrameProcOf<CUiRequest>("UiRequest");

}  // namespace

FrameId UiRequestStart(FrameId dialog, uint32_t childCode, UiRequestDesc desc) {
    FrameDestroy(FrameGetChild(dialog, childCode));
    return FrameCreate(dialog, FRAME_STYLE_FILL_PARENT, childCode, UiRequestProc(std::move(desc)));
}
