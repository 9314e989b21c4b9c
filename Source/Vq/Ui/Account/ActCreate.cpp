// The wizard that makes an account.
#include "Base/Rtl/Recall.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Text/Assets.h"
#include "Vq/Name/GmEmail.h"
#include "Vq/Ui/Account/Account.h"
#include "Vq/Ui/Account/ActCtlLogin.h"
#include "Vq/Ui/Account/ActPanel.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Dialog/UiRequest.h"
#include "Vq/Ui/Screen/UiPageChildren.h"

namespace {

constexpr TFrameNotify<> START_PAGE_NOTIFY_CHOSEN;

class CStartPage final : public CActPanel {
    enum { BORDER, CREATE, BANNER, HEADER };

public:
    static FrameRecipe Base() { return UiArtPanelProc(); }

    void OnFrameCreate() {
        Create(BANNER, CtlImageListProc({UiArtCreateImageList(PICTURE_CREATE_BANNER), 0}), 0, u"ImgBanner");
        AddText(HEADER, TEXT_CREATE_WELCOME, {.textStyle = TEXT_STYLE_HEADER2, .name = u"Header"});
        const FrameId border =
            Create(BORDER, UiCtlPanelProc().WithFlags(UI_CTL_PANEL_FRAMED), 0, u"BorderCreate");
        FrameIgnoreMouse(border);
        FrameSetLayer(border, -1);
        Create(CREATE, UiCtlBtnProc(TextEncodeId(TEXT_CREATE_NEW)),
               CTL_BTN_STYLE_RADIO | FRAME_STYLE_PARENT_LAYOUT, u"BtnCreate");
        FrameSetForm(m_frame, u"ActCreate-CreateLogin");
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CREATE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, START_PAGE_NOTIFY_CHOSEN); });
    }
};
constinit const TFrameProc<> StartPageProc = FrameProcOf<CStartPage>("ActCreateStart");

constexpr TFrameNotify<bool> EMAIL_PAGE_NOTIFY_VALID;
constexpr TFrameMsg<FrameNothing, ActCredentials> EMAIL_PAGE_MSG_GET_CREDENTIALS;

// Address and password, each typed twice. Every field has a label, a sign for whether it is good, and its
// rule.
class CEmailPage final : public CActPanel {
    enum EField : uint32_t { ADDRESS, ADDRESS_AGAIN, PASSWORD, PASSWORD_AGAIN, FIELDS };
    // A field's children have these codes plus the field's number.
    enum : uint32_t {
        EDIT = 0,
        LABEL = FIELDS,
        SIGN = 2 * FIELDS,
        RULE = 3 * FIELDS,
        EXPLAIN = 4 * FIELDS,
        POLICY,
        AGE,
        BORDER
    };
    static constexpr uint32_t SIGN_GOOD = 1, SIGN_BAD = 3, PASSWORD_LENGTH_MIN = 7;

public:
    void OnFrameCreate() {
        AddText(POLICY, TEXT_CREATE_POLICY, {.textStyle = TEXT_STYLE_HEADER2, .name = u"EmailPolicyText"});
        AddText(EXPLAIN, TEXT_CREATE_EXPLAIN, {.name = u"EmailExplain"});
        AddText(AGE, TEXT_CREATE_AGE, {.textStyle = TEXT_STYLE_HEADER2, .name = u"EmailAgeText"});
        const FrameId border = Create(BORDER, UiCtlPanelProc().WithFlags(UI_CTL_PANEL_FRAMED), 0, u"Border");
        FrameIgnoreMouse(border);
        FrameSetLayer(border, -1);

        AddField(ADDRESS, u"Email", TEXT_CREATE_ADDRESS, TextEncodeId(TEXT_CREATE_RULE_ADDRESS));
        AddField(ADDRESS_AGAIN, u"EmailVerify", TEXT_CREATE_ADDRESS_AGAIN,
                 TextEncodeId(TEXT_CREATE_RULE_SAME_ADDRESS));
        AddField(PASSWORD, u"Password", TEXT_ACCOUNT_PASSWORD,
                 TextEncodeId(TEXT_CREATE_RULE_PASSWORD, PASSWORD_LENGTH_MIN));
        AddField(PASSWORD_AGAIN, u"PasswordVerify", TEXT_CREATE_PASSWORD_AGAIN,
                 TextEncodeId(TEXT_CREATE_RULE_SAME_PASSWORD));
        FrameSetForm(m_frame, u"ActCrEmail");
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (notify.childCode < FIELDS) notify.On(CTL_EDIT_NOTIFY_CHANGED, [&] { Validate(); });
        if (notify.childCode >= RULE && notify.childCode < EXPLAIN)
            notify.On(RULE_NOTIFY_PRESSED, [&] { FrameSetFocus(Child(EDIT + notify.childCode - RULE)); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_POST_CREATE, [&] {
            FrameAddClass(m_frame, ActPageArtProc());
            FrameAddClass(m_frame, UiArtPanelProc());
        });
        msg.On(EMAIL_PAGE_MSG_GET_CREDENTIALS, [&](ActCredentials& credentials) {
            credentials = {CtlEditGetText(Child(ADDRESS)), CtlEditGetSecret(Child(PASSWORD))};
        });
    }

private:
    static constexpr TFrameNotify<> RULE_NOTIFY_PRESSED{};
    struct Rule final : CFrameClass {
        static FrameRecipe Base(const CodedString& text) { return CtlTextProc(text); }
        void OnFrameCreate() { FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_LEFT, 0); }
        void OnFrameMouseDown(const FrameMsgMouse&) override { FrameNotify(m_frame, RULE_NOTIFY_PRESSED); }
    };

    void AddField(uint32_t field, const std::u16string& name, TextId label, CodedView rule) const {
        static constinit const TFrameProc<CodedString> ruleProc = FrameProcOf<Rule>("ActCreateRule");
        AddLabel(LABEL + field, label, name + u"Text");
        if (field < PASSWORD)
            CtlEditSetMaxLength(Create(EDIT + field, UiCtlEditProc(), 0, name + u"Edit"), ACT_NAME_UNITS);
        else
            AddPasswordEdit(EDIT + field, name + u"Edit");
        Create(SIGN + field, CtlImageListProc({m_signs, SIGN_BAD}), 0, u"Error" + name + u"Img");
        Create(RULE + field, ruleProc(rule), CTLTEXT_STYLE_VCENTER, u"Error" + name);
    }

    void Validate() const {
        const std::u16string address = CtlEditGetText(Child(ADDRESS));
        const CSecret password = CtlEditGetSecret(Child(PASSWORD));
        std::array<bool, FIELDS> isGood;
        isGood[ADDRESS] = !GmNameCheckEmail(address, EMAIL_MODE_NEW);
        isGood[ADDRESS_AGAIN] = isGood[ADDRESS] && CtlEditGetText(Child(ADDRESS_AGAIN)) == address;
        isGood[PASSWORD] = NetPasswordIsLongEnough(password.View());
        // A playback types the same stand-ins for all passwords.
        isGood[PASSWORD_AGAIN] =
            isGood[PASSWORD] && Recall(CtlEditGetSecret(Child(PASSWORD_AGAIN)).View() == password.View());
        for (uint32_t field = 0; field < FIELDS; ++field)
            CtlImageListSetIndex(Child(SIGN + field), isGood[field] ? SIGN_GOOD : SIGN_BAD);
        FrameNotify(m_frame, EMAIL_PAGE_NOTIFY_VALID, std::ranges::all_of(isGood, std::identity()));
    }

    const HFrameImageList m_signs = UiArtCreateImageList(PICTURE_LARGE_MARKS);
};
constinit const TFrameProc<> EmailPageProc = FrameProcOf<CEmailPage>("ActCrEmail");

enum EPage : uint32_t { CREATE_STATE_START, CREATE_STATE_EMAIL, CREATE_STATE_DONE, CREATE_STATES };
enum : uint32_t { BOTTOM_BAR, TITLE, START_PAGE, EMAIL_PAGE, CANCEL, NEXT, BACK, CREATE, REQUEST, DONE_BOX };

constexpr uint32_t ON_START = UiPages(CREATE_STATE_START), ON_EMAIL = UiPages(CREATE_STATE_EMAIL);
constexpr UiPageChild CHILDREN[] = {
    {BOTTOM_BAR, u"BottomBar", UI_PAGES_ALL, [] { return ActBottomBarProc(); }, 0, 0, -1},
    {TITLE, u"TopBarText", UI_PAGES_ALL, [] { return UiCtlTextStripProc(); }, ACT_STYLES_TITLE},
    {START_PAGE, u"Login", ON_START, [] { return StartPageProc(); }},
    {CANCEL, u"BtnCancel", ON_START, ActGetButton<TEXT_CANCEL>, ACT_STYLES_BACK},
    {NEXT, u"BtnNext", ON_START, ActGetButton<TEXT_NEXT>, ACT_STYLES_NEXT, UI_PAGE_CHILD_NEXT},
    {EMAIL_PAGE, u"Email", ON_EMAIL, [] { return EmailPageProc(); }, 0, UI_PAGE_CHILD_FOCUS},
    {BACK, u"BtnPrev", ON_EMAIL, ActGetButton<TEXT_BACK>, ACT_STYLES_BACK},
    {CREATE, u"BtnCreate", ON_EMAIL, ActGetButton<TEXT_CREATE>, ACT_STYLES_NEXT, UI_PAGE_CHILD_NEXT},
};

class CActCreate final : public CActPanel {
public:
    void OnFrameCreate() {
        m_pages.SetBackOf(CREATE_STATE_EMAIL, CREATE_STATE_START);
        ShowPage(CREATE_STATE_START);
        FrameGamepadRegister(m_frame);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { Close(); });
        notify.On(START_PAGE, START_PAGE_NOTIFY_CHOSEN, [&] {
            m_pages.SetForwardOf(CREATE_STATE_START, CREATE_STATE_EMAIL);
            UpdateControls();
        });
        notify.On(NEXT, CTL_BTN_NOTIFY_CLICKED, [&] { ShowPage(m_pages.GetForward()); });
        notify.On(BACK, CTL_BTN_NOTIFY_CLICKED, [&] { ShowPage(m_pages.GetBack()); });
        notify.On(EMAIL_PAGE, EMAIL_PAGE_NOTIFY_VALID, [&](bool isValid) {
            m_pages.SetForwardOf(CREATE_STATE_EMAIL, isValid ? CREATE_STATE_DONE : UiInterfaceState::NONE);
            UpdateControls();
        });
        notify.On(CREATE, CTL_BTN_NOTIFY_CLICKED, [&] {
            UiRequestStart(m_frame, REQUEST, NET_EVENT_ACCOUNT_CREATE, NET_TRANSACTION_ACCOUNT_CREATE,
                           [typed = FrameSendMsg(Child(EMAIL_PAGE), EMAIL_PAGE_MSG_GET_CREDENTIALS)] {
                               NetGameClientAccountCreate(typed.account, typed.password.View());
                           });
        });
        notify.On(REQUEST, UI_REQUEST_NOTIFY_SUCCEEDED<NetAccountCreateResult>,
                  [&] { UiMsgBoxCreate(m_frame, DONE_BOX, TextEncodeId(TEXT_CREATE_DONE)); });
        notify.On(DONE_BOX, UI_MSG_BOX_NOTIFY_CLOSED, [&] { Close(); });
    }

private:
    void UpdateControls() override { UiPageChildrenShow(m_frame, CHILDREN, m_pages); }

    void ShowPage(uint32_t page) {
        m_pages.Set(page);
        UpdateControls();
        CtlTextSetCodedText(Child(TITLE), TextEncodeId(page == CREATE_STATE_START ? TEXT_CREATE_TITLE
                                                                                  : TEXT_CREATE_TITLE_EMAIL));
        FrameSetForm(m_frame, u"ActCreate-Base");
    }

    void Close() const {
        ActCloseScreen(m_frame);
        NetGameClientLogout();
    }

    UiInterfaceState m_pages{CREATE_STATES};
};

}  // namespace

constinit const TFrameProc<> ActCreateProc = FrameProcOf<CActCreate>("ActCreate");
