#include "Vq/Ui/Account/ActLoginBase.h"

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Name/GmEmail.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Account/Account.h"

void ActLoginRequest(FrameId dialog, uint32_t childCode, std::function<void()> send) {
    UiRequestStart(dialog, childCode, NET_EVENT_LOGIN, NET_TRANSACTION_LOGIN, std::move(send));
}

void ActLoginPrepareFailure(UiRequestFailure& failure) {
    if (failure.code == NET_ERR_WRONG_TERRITORY) NetGameClientLogout();
    if (failure.code == NET_ERR_PORTAL_TOO_MANY_TRIES) failure.code = NET_ERR_PORTAL_REFUSED;
}

void CActLoginDialog::OnFrameNet(const FrameMsgNet& net) {
    if (!m_isLoggingIn) return;
    net.On(NET_EVENT_MAIL_STATUS, [&](const NetMailStatus& mail) { m_mail = mail.status; });
    net.On(NET_EVENT_CHOOSE_GAME_ACCOUNT, [&] { FrameNotify(m_frame, ACT_LOGIN_NOTIFY_CHOOSE_ACCOUNT); });
    net.On(NET_EVENT_SECOND_FACTOR, [&](const NetSecondFactor& factor) {
        FrameNotify(m_frame, ACT_LOGIN_NOTIFY_SECOND_FACTOR, factor.kind);
    });
}

void CActLoginDialog::LogIn(const ActCredentials& credentials) {
    if (const CodedView fault = ActCheckAddress(credentials.account, EMAIL_MODE_LOGIN); !fault.IsEmpty()) {
        UiMsgBoxCreate(m_frame, BAD_NAME_BOX, fault);
        return;
    }
    Request([credentials] {
        NetGameClientLogin(credentials.account, credentials.password.View(),
                           ParamGetString(PARAM_STRING_CHARACTER));
    });
}

void CActLoginDialog::Request(std::function<void()> send) {
    if (std::exchange(m_isLoggingIn, true)) return;
    m_mail = NET_MAIL_VALIDATION_DONE;
    FrameRegisterMsg(m_frame, FRAME_MSG_NET);
    FriendClear();
    ActLoginRequest(m_frame, REQUEST, std::move(send));
}

void CActLoginDialog::HearLogin(const FrameNotifyMsg& notify) {
    notify.On(BAD_NAME_BOX, UI_MSG_BOX_NOTIFY_CLOSED, [&] { OnGaveUp(NET_ERR_BAD_REQUEST); });
    notify.On(REQUEST, UI_REQUEST_NOTIFY_FAILED, [&](UiRequestFailure& failure) {
        LogPrintf(LOG_DEBUG, "%sOnAccountLogin err=%u", m_logPrefix, failure.code);
        ActLoginPrepareFailure(failure);
    });
    notify.On(REQUEST, UI_REQUEST_NOTIFY_GAVE_UP, [&](uint32_t code) {
        if (code == NET_ERR_CANCELED) LogPrintf(LOG_DEBUG, "%sOnAccountLogin err=%u", m_logPrefix, code);
        m_isLoggingIn = false;
        OnGaveUp(code);
    });
    notify.On(REQUEST, UI_REQUEST_NOTIFY_SUCCEEDED<NetLoginResult>, [&](const NetLoginResult& result) {
        m_isLoggingIn = false;
        const std::u16string& wanted = ParamGetString(PARAM_STRING_CHARACTER);
        if (!wanted.empty() && !NetGameClientFindCharacter(wanted))
            LogPrintf(LOG_PLAYER, "This account has no character '%s'", StrToUtf8(wanted));
        OnLoggedIn(result);
    });
}

void CActLoginDialog::Finish(const NetLoginResult& result, bool isByPlatform) {
    if (isByPlatform) {
        PrefSetFlag(PREF_FLAG_PLATFORM_AUTO_LOGIN, true);
    } else {
        PrefSetString(PREF_STRING_EMAIL,
                      PrefGetFlag(PREF_FLAG_EMAIL_ADDRESS) ? result.accountName.View() : u"");
        PrefSetString(PREF_STRING_SECURITY_CHARACTER_NAME, {});
    }
    PrefSetValue(PREF_VALUE_LAST_LOGIN_METHOD,
                 isByPlatform ? ACT_LOGIN_METHOD_PLATFORM : ACT_LOGIN_METHOD_PASSWORD);
    FrameNotify(m_frame, ACT_LOGIN_NOTIFY_DONE, {result, m_mail, isByPlatform});
}
