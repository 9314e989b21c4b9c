#include "Engine/Frame/Input/FrameGamepad.h"
#include "Vq/Ui/Account/Account.h"
#include "Vq/Ui/Account/ActLoginBase.h"

namespace {

class CActDlgAuth final : public CActPanel {
    enum { TITLE, FIELDS, LOG_IN, CANCEL, REQUEST };

public:
    void OnFrameCreate() {
        AddText(TITLE, TEXT_AUTH_TITLE, {.textStyle = TEXT_STYLE_EMPHASIS, .name = u"TxtTitle"});
        Create(FIELDS, ActCtlLoginProc(NetGameClientGetAccountName()),
               ACT_CTL_LOGIN_STYLE_FIXED_NAME | ACT_CTL_LOGIN_STYLE_NO_REMEMBER, u"CtlLogin");
        AddButton(LOG_IN, TEXT_AUTH_CONFIRM, {.styles = CTL_BTN_STYLE_DEFAULT, .name = u"BtnLogin"});
        AddButton(CANCEL, TEXT_LOGIN_CANCEL, {.styles = CTL_BTN_STYLE_CANCEL, .name = u"BtnCancel"});
        FrameSetForm(m_frame, u"ActDlgAuth");
        FrameGamepadRegister(m_frame);
        UpdateControls();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(FIELDS, ACT_CTL_LOGIN_NOTIFY_CHANGED, [&] { UpdateControls(); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, UI_QUESTION_NOTIFY_DECLINED); });
        notify.On(LOG_IN, CTL_BTN_NOTIFY_CLICKED, [&] {
            ActLoginRequest(m_frame, REQUEST, [typed = ActCtlLoginGetCredentials(Child(FIELDS))] {
                NetGameClientLogin(typed.account, typed.password.View());
            });
        });
        notify.On(REQUEST, UI_REQUEST_NOTIFY_FAILED, ActLoginPrepareFailure);
        notify.On(REQUEST, UI_REQUEST_NOTIFY_GAVE_UP,
                  [&] { FrameSendMsg(Child(FIELDS), ACT_CTL_LOGIN_MSG_FOCUS); });
        notify.On(REQUEST, UI_REQUEST_NOTIFY_SUCCEEDED<NetLoginResult>,
                  [&] { FrameNotify(m_frame, UI_QUESTION_NOTIFY_ACCEPTED); });
    }

private:
    void UpdateControls() override { Enable(LOG_IN, ActCtlLoginIsReady(Child(FIELDS))); }
};

}  // namespace

constinit const TFrameProc<> ActDlgAuthProc = FrameProcOf<CActDlgAuth>("ActDlgAuth");
