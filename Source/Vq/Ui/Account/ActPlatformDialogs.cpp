// Logging in through the platform, and linking an account to it.
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Basic/CtlTextBtn.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Text/Assets.h"
#include "Vq/Net/Cli/Assets.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Account/Account.h"
#include "Vq/Ui/Account/ActLoginBase.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlUrl.h"
#include "Vq/Ui/Link/UiLink.h"

namespace {

constexpr uint32_t QUESTION_STYLES = DLG_MSG_STYLE_OK_CANCEL | DLG_MSG_STYLE_ICON_INFO;

FrameId Ask(FrameId parent, uint32_t code, ENetPlatformText question, TextId consent, uint32_t styles = 0) {
    const FrameId box = FrameCreate(parent, QUESTION_STYLES | styles, code,
                                    UiQuestionProc(TextEncodeId(NetGameClientPlatformGetText(question))));
    DlgMsgSetOkText(box, TextEncodeId(consent));
    return box;
}

// Each page has two buttons that lead on.
constexpr TFrameNotify<> PAGE_NOTIFY_FIRST, PAGE_NOTIFY_SECOND;

// The parameter says whether the platform's user already has an account.
class CChooseTypePage final : public CActPanel {
    enum { EXISTING, PLATFORM, ICON, CREATE_QUESTION, UNLINKED_QUESTION };

public:
    void OnFrameCreate(bool hasAccount) {
        AddButton(EXISTING, TEXT_PLATFORM_USE_EXISTING, {.name = u"BtnLoginExisting"});
        const TextId caption = NetGameClientPlatformGetText(hasAccount ? NET_PLATFORM_TEXT_CONTINUE
                                                                       : NET_PLATFORM_TEXT_CREATE_ACCOUNT);
        AddButton(PLATFORM, caption, {.name = u"BtnCreatePlatform"});
        // On the button, at its left edge.
        const FrameId icon = Create(ICON, CtlImageListProc({UiArtCreateImageList(PICTURE_PLATFORM_ICON), 0}),
                                    0, u"PlatformIcon");
        FrameSetLayer(icon, 1);
        FrameIgnoreMouse(icon);
        FrameSetForm(m_frame, u"ActDlgLoginPlatformNative-ChooseLoginType");
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(EXISTING, CTL_BTN_NOTIFY_CLICKED, [&] {
            if (NetGameClientPlatformHasAccountLink() || PrefGetFlag(PREF_FLAG_SUPPRESS_UNLINKED_ACCOUNT))
                return FrameNotify(m_frame, PAGE_NOTIFY_FIRST);
            DlgMsgSetCheckText(Ask(m_frame, UNLINKED_QUESTION, NET_PLATFORM_TEXT_UNLINKED_WARNING,
                                   TEXT_PLATFORM_GO_ON, DLG_MSG_STYLE_BTN_CHECK),
                               TextEncodeId(TEXT_PLATFORM_DONT_ASK));
        });
        notify.On(UNLINKED_QUESTION, DLG_MSG_NOTIFY_OK, [&] {
            PrefSetFlag(PREF_FLAG_SUPPRESS_UNLINKED_ACCOUNT, DlgMsgIsChecked(notify.frame));
            FrameNotify(m_frame, PAGE_NOTIFY_FIRST);
        });
        notify.On(PLATFORM, CTL_BTN_NOTIFY_CLICKED, [&] {
            if (!NetGameClientPlatformHasAccountLink()) return FrameNotify(m_frame, PAGE_NOTIFY_SECOND);
            Ask(m_frame, CREATE_QUESTION, NET_PLATFORM_TEXT_CREATE_WARNING, TEXT_PLATFORM_CREATE_ANYWAY);
        });
        notify.On(CREATE_QUESTION, DLG_MSG_NOTIFY_OK, [&] { FrameNotify(m_frame, PAGE_NOTIFY_SECOND); });
    }
};
constinit const TFrameProc<bool> ChooseTypePageProc = FrameProcOf<CChooseTypePage>("ActChooseLoginType");

// Child codes of the two pages with fields. The dialog reads the fields itself.
enum : uint32_t { PAGE_FIELDS, PAGE_CANCEL, PAGE_SUBMIT, PAGE_OWN_CHILDREN };

class CFieldsPage : public CActPanel {
public:
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (notify.childCode == PAGE_FIELDS && !notify.IsOfEngine()) UpdateControls();
        notify.On(PAGE_CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, PAGE_NOTIFY_FIRST); });
        notify.On(PAGE_SUBMIT, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, PAGE_NOTIFY_SECOND); });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(ACT_LOGIN_MSG_RESUME, [&] { UpdateControls(); });
    }

protected:
    void Complete(std::u16string_view form, std::u16string_view submitName, TextId submit) {
        AddButton(PAGE_CANCEL, TEXT_LOGIN_CANCEL, {.name = u"ButtonCancel"});
        FrameSetTextStyle(
            AddButton(PAGE_SUBMIT, submit, {.styles = CTL_BTN_STYLE_DEFAULT, .name = submitName}),
            TEXT_STYLE_EMPHASIS);
        FrameSetForm(m_frame, form);
        UpdateControls();
    }
};

class CExistingPage final : public CFieldsPage {
    enum { FORGOT = PAGE_OWN_CHILDREN, SUPPORT };

public:
    void OnFrameCreate() {
        Create(PAGE_FIELDS, ActCtlLoginProc(ActGetRememberedName()), 0, u"Login");
        AddLink(FORGOT, TEXT_LOGIN_FORGOT, u"ButtonForgot");
        Create(SUPPORT, UiCtlUrlProc(UI_URL_SUPPORT), FRAME_STYLE_PARENT_LAYOUT, u"UrlSupport");
        Complete(u"ActDlgLoginPlatformNative-LoginExisting", u"ButtonLogin", TEXT_LOG_IN);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        CFieldsPage::OnFrameNotify(notify);
        notify.On(PAGE_FIELDS, ACT_CTL_LOGIN_NOTIFY_SUBMIT,
                  [&] { FrameNotify(m_frame, PAGE_NOTIFY_SECOND); });
        notify.On(FORGOT, CTL_TEXTBTN_NOTIFY_CLICKED, [] { UiOpenUrlById(ACT_URL_NEW_PASSWORD); });
    }

private:
    void UpdateControls() override { Enable(PAGE_SUBMIT, ActCtlLoginIsReady(Child(PAGE_FIELDS))); }
};
constinit const TFrameProc<> ExistingPageProc = FrameProcOf<CExistingPage>("ActLoginExisting");

class CDisplayNamePage final : public CFieldsPage {
    enum { HEADER = PAGE_OWN_CHILDREN, DESCRIPTION };
    static constexpr size_t LENGTH_MIN = 3, LENGTH_MAX = 27, EDIT_UNITS = 32;

public:
    void OnFrameCreate() {
        AddLabel(HEADER, TEXT_PLATFORM_DISPLAY_NAME, u"Header");
        const FrameId edit =
            Create(PAGE_FIELDS, UiCtlEditProc(),
                   CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_MULTIWORD | CTL_EDIT_STYLE_ENABLE_IME, u"NameEdit");
        CtlEditSetMaxLength(edit, EDIT_UNITS);
        AddText(DESCRIPTION, TEXT_PLATFORM_DISPLAY_NAME_HELP, {.name = u"Description"});
        Complete(u"ActDlgLoginPlatformNative-DisplayName", u"ButtonSubmit", TEXT_SUBMIT);
        FrameSetFocus(edit);
    }

private:
    void UpdateControls() override {
        const size_t length = CtlEditGetTextLength(Child(PAGE_FIELDS));
        Enable(PAGE_SUBMIT, length >= LENGTH_MIN && length <= LENGTH_MAX);
    }
};
constinit const TFrameProc<> DisplayNamePageProc = FrameProcOf<CDisplayNamePage>("ActDisplayName");

class CPlatformLogin final : public CActLoginDialog {
    enum { HEADER, PAGE, TICKET_REQUEST };
    enum EState { GETTING_TICKET, SIGNING_IN, CHOOSING, EXISTING_ACCOUNT, DISPLAY_NAME };

public:
    CPlatformLogin() : CActLoginDialog("PlatformNative ") {}

    void OnFrameCreate() {
        AddText(HEADER, TEXT_PLATFORM_WELCOME, {.textStyle = TEXT_STYLE_HEADER2, .name = u"Header"});
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        // A platform user without an account is no error.
        notify.On(REQUEST, UI_REQUEST_NOTIFY_FAILED, [&](UiRequestFailure& failure) {
            failure.showsBox = m_state != SIGNING_IN || failure.code != NET_ERR_BAD_LOGIN;
        });
        HearLogin(notify);
        notify.On(TICKET_REQUEST, UI_REQUEST_NOTIFY_SUCCEEDED<>, [&] { Enter(SIGNING_IN); });
        notify.On(TICKET_REQUEST, UI_REQUEST_NOTIFY_GAVE_UP, [&] {
            NetGameClientPlatformCancelTicket();
            Enter(EXISTING_ACCOUNT);
        });
        if (m_state == GETTING_TICKET || m_state == SIGNING_IN) return;
        notify.On(PAGE, PAGE_NOTIFY_FIRST, [&] { OnFirstChoice(); });
        notify.On(PAGE, PAGE_NOTIFY_SECOND, [&] { OnSecondChoice(); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_POST_CREATE, [&] {
            const bool prefersPassword =
                PrefGetValue(PREF_VALUE_LAST_LOGIN_METHOD) == ACT_LOGIN_METHOD_PASSWORD;
            Enter(prefersPassword ? EXISTING_ACCOUNT : GETTING_TICKET);
        });
        msg.On(ACT_LOGIN_MSG_RESUME, [&] {
            if (IsLoggingIn() || m_state == GETTING_TICKET) return;
            FrameEnable(m_frame, true);
            // The player may have gone back from a later step, which logs him out.
            if (!NetGameClientIsLoggedIn()) m_kept.reset();
            if (m_state != EXISTING_ACCOUNT) Enter(CHOOSING);
            if (m_state == EXISTING_ACCOUNT) ActCtlLoginAskAgain(GetFields());
        });
        if (m_state != EXISTING_ACCOUNT) return;
        msg.On(ACT_LOGIN_MSG_LOG_IN, [&](std::u16string_view password) {
            LogIn({ActCtlLoginGetCredentials(GetFields()).account, CSecret(password)});
        });
        msg.On(ACT_LOGIN_MSG_CLEAR, [&] { FrameSendMsg(GetFields(), ACT_CTL_LOGIN_MSG_CLEAR); });
        msg.On(ACT_LOGIN_MSG_GET_CREDENTIALS,
               [&](ActCredentials& credentials) { credentials = ActCtlLoginGetCredentials(GetFields()); });
    }

private:
    FrameId GetFields() const { return FrameGetChild(Child(PAGE), PAGE_FIELDS); }
    void UpdateControls() override {
        if (m_state == EXISTING_ACCOUNT || m_state == DISPLAY_NAME)
            FrameSendMsg(Child(PAGE), ACT_LOGIN_MSG_RESUME);
    }

    void Enter(EState state) {
        m_state = state;
        FrameDestroy(Child(PAGE));
        if (state == GETTING_TICKET || state == SIGNING_IN)
            AddText(PAGE, NetGameClientPlatformGetText(NET_PLATFORM_TEXT_SIGNING_IN),
                    {.styles = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER, .name = u"StateContainer"});
        else
            Create(PAGE,
                   state == CHOOSING           ? ChooseTypePageProc(m_kept.has_value())
                   : state == EXISTING_ACCOUNT ? ExistingPageProc()
                                               : DisplayNamePageProc(),
                   0, u"StateContainer");
        FrameShow(Child(HEADER), state != EXISTING_ACCOUNT);
        FrameSetForm(m_frame, state == EXISTING_ACCOUNT ? u"ActDlgLoginPlatformNative-NoHeader"
                                                        : u"ActDlgLoginPlatformNative");

        if (state == SIGNING_IN) Request([] { NetGameClientPlatformLogin(false); });
        if (state == GETTING_TICKET) RequestTicket();
    }

    void RequestTicket() const {
        const auto onNet = [](FrameId request, const FrameMsgNet& net) {
            net.On(NET_EVENT_PLATFORM_TICKET, [&](const NetResult& ticket) {
                ticket.result ? UiRequestFail(request, UiFailureOf(NET_EVENT_PLATFORM_TICKET, ticket))
                              : UiRequestSucceed(request);
            });
        };
        UiRequestStart(m_frame, TICKET_REQUEST, {.send = NetGameClientPlatformRequestTicket, .onNet = onNet});
    }

    void OnFirstChoice() {
        if (m_state == DISPLAY_NAME) return Enter(CHOOSING);
        if (m_state == CHOOSING) {
            if (m_kept) NetGameClientLogout();
            m_kept.reset();
            return Enter(EXISTING_ACCOUNT);
        }
        PrefSetValue(PREF_VALUE_LAST_LOGIN_METHOD, ACT_LOGIN_METHOD_NONE);
        Enter(GETTING_TICKET);
    }

    void OnSecondChoice() {
        if (m_state == CHOOSING) return m_kept ? Finish(*m_kept, true) : Enter(DISPLAY_NAME);
        if (m_state == EXISTING_ACCOUNT) return LogIn(ActCtlLoginGetCredentials(GetFields()));
        Request([name = CtlEditGetText(GetFields())] { NetGameClientPlatformLogin(true, name); });
    }

    void OnLoggedIn(const NetLoginResult& result) override {
        if (m_state != SIGNING_IN || PrefGetFlag(PREF_FLAG_PLATFORM_AUTO_LOGIN))
            return Finish(result, m_state != EXISTING_ACCOUNT);
        m_kept = result;
        Enter(CHOOSING);
    }

    void OnGaveUp(uint32_t code) override {
        if (m_state == EXISTING_ACCOUNT) FrameSendMsg(GetFields(), ACT_CTL_LOGIN_MSG_FOCUS);
        if (m_state == SIGNING_IN) Enter(code == NET_ERR_BAD_LOGIN ? CHOOSING : EXISTING_ACCOUNT);
    }

    EState m_state = GETTING_TICKET;
    std::optional<NetLoginResult> m_kept;  // the platform's log-in, until the player chooses to go on with it
};

class CAccountLink final : public CActPanel {
    enum { HEADER, ICON, DESCRIPTION, LINK, DONT_LINK, QUESTION, REQUEST };

public:
    void OnFrameCreate() {
        const TextId link = NetGameClientPlatformGetText(NET_PLATFORM_TEXT_LINK);
        AddText(HEADER, link,
                {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_CENTER, .name = u"Header"});
        Create(ICON, CtlImageListProc({UiArtCreateImageList(PICTURE_PLATFORM_ICON), 0}), 0, u"PlatformIcon");
        AddText(DESCRIPTION, NetGameClientPlatformGetText(NET_PLATFORM_TEXT_LINK_DESCRIPTION),
                {.name = u"Description"});
        AddButton(DONT_LINK, TEXT_PLATFORM_DONT_LINK, {.name = u"ButtonDoNotLink"});
        FrameSetTextStyle(AddButton(LINK, link, {.styles = CTL_BTN_STYLE_DEFAULT, .name = u"ButtonLink"}),
                          TEXT_STYLE_EMPHASIS);
        FrameSetForm(m_frame, u"ActDlgPlatformAccountLink");
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const auto finish = [&] { FrameNotify(m_frame, ACT_LINK_NOTIFY_DONE); };
        notify.On(LINK, CTL_BTN_NOTIFY_CLICKED, [&] {
            UiRequestStart(m_frame, REQUEST, NET_EVENT_PLATFORM_LINK, NET_TRANSACTION_LOGIN,
                           NetGameClientPlatformLink);
        });
        notify.On(DONT_LINK, CTL_BTN_NOTIFY_CLICKED, [&] {
            Ask(m_frame, QUESTION, NET_PLATFORM_TEXT_NO_LINK_WARNING, TEXT_PLATFORM_DONT_LINK);
        });
        notify.On(QUESTION, DLG_MSG_NOTIFY_OK, finish);
        notify.On(REQUEST, UI_REQUEST_NOTIFY_SUCCEEDED<NetResult>, finish);
        notify.On(REQUEST, UI_REQUEST_NOTIFY_GAVE_UP, finish);
    }
};

}  // namespace

constinit const TFrameProc<> ActDlgLoginPlatformNativeProc =
    FrameProcOf<CPlatformLogin>("ActDlgLoginPlatformNative");
constinit const TFrameProc<> ActDlgPlatformAccountLinkProc =
    FrameProcOf<CAccountLink>("ActDlgPlatformAccountLink");
