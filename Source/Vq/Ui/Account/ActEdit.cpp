// The account's settings. All of them are changed on the website, so this only explains and leads there.
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Account/Account.h"
#include "Vq/Ui/Account/ActPanel.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Link/UiLink.h"
#include "Vq/Ui/Screen/UiPageChildren.h"

namespace {

// A page for each kind of account. WEBSITE stands for the website that the pages link to, and is never shown.
enum EPage : uint32_t { PASSWORD_RESET, OWN, PARTNER, SECOND_PARTNER, PORTAL, PUBLISHER, WEBSITE, PAGES };

constexpr struct {
    TextId title;
    std::u16string_view form;
} PAGE_LOOKS[WEBSITE] = {
    {TEXT_EDIT_TITLE_RESET, u"ActEdit-Base"},
    {TEXT_EDIT_TITLE, u"ActEdit-TypeDefault"},
    {TEXT_EDIT_TITLE_PARTNER, u"ActEdit-TypeQuillet"},
    {TEXT_EDIT_TITLE_SECOND_PARTNER, u"ActEdit-TypeQuillet"},
    {TEXT_EDIT_TITLE, u"ActEdit-TypePlatformNative"},
    {TEXT_EDIT_TITLE_PUBLISHER, u"ActEdit-TypeBrevo"},
};

EPage GetAccountsPage() {
    constexpr uint32_t typePartnerOld = 4, typePublisher = 8, typePartner = 9, typePartnerNew = 13;
    if (NetGameClientGetLoginProvider() == NET_LOGIN_PORTAL) return PORTAL;
    switch (NetGameClientGetAccountType()) {
        case typePartnerOld:
        case typePartnerNew: return SECOND_PARTNER;
        case typePublisher: return PUBLISHER;
        case typePartner: return PARTNER;
        default: return OWN;
    }
}

// A panel with a heading, for the choices to lie on.
class CPage final : public CActPanel {
    enum { TITLE };

public:
    static FrameRecipe Base() { return UiArtPanelProc(); }

    void OnFrameCreate(TextId title) {
        AddText(TITLE, title,
                {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_CENTER, .name = u"Title"});
        FrameSetForm(m_frame, u"ActEditWeb");
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_POST_CREATE,
               [&] { FrameAddClass(m_frame, ActPageArtProc().WithFlags(GetClassFlags())); });
    }
};
constinit const TFrameProc<TextId> PageProc = FrameProcOf<CPage>("ActEditPage");

enum : uint32_t {
    BOTTOM_BAR,
    TITLE,
    BACK,
    NEXT,
    RESET,
    RESET_PAGE,
    PAGE,
    EXPLANATION,
    NAME,
    PASSWORD,
    ADDRESS
};

constexpr uint32_t ON_RESET = UiPages(PASSWORD_RESET),
                   ON_CHOICES = UiPages(OWN, PARTNER, SECOND_PARTNER, PUBLISHER);
constexpr uint32_t CHOICE = CTL_BTN_STYLE_RADIO | FRAME_STYLE_PARENT_LAYOUT;
constexpr UiPageChild CHILDREN[] = {
    {BOTTOM_BAR, u"BottomBar", UI_PAGES_ALL, [] { return ActBottomBarProc(); }, 0, 0, -1},
    {TITLE, u"TopBarText", UI_PAGES_ALL, [] { return UiCtlTextStripProc(); }, ACT_STYLES_TITLE},
    {BACK, u"BtnPrev", UI_PAGES_ALL, ActGetButton<TEXT_BACK>, ACT_STYLES_BACK},
    {NEXT, u"BtnNext", ~ON_RESET, ActGetButton<TEXT_NEXT>, ACT_STYLES_NEXT, UI_PAGE_CHILD_NEXT},
    {RESET, u"BtnReset", ON_RESET, ActGetButton<TEXT_SUBMIT>, ACT_STYLES_NEXT, UI_PAGE_CHILD_NEXT},
    {RESET_PAGE, u"PasswordReset", ON_RESET,
     [] { return PageProc(TEXT_EDIT_RESET).WithFlags(ACT_PAGE_ART_WEB); }},
    {PAGE, u"TypeExplainText", ~ON_RESET, [] { return PageProc(TEXT_EDIT_QUESTION); }, 0, 0, -1},
    {EXPLANATION, u"BrevoExplain", ~ON_RESET, [] { return CtlTextMlProc(TextEncodeId(TEXT_EDIT_EXPLAIN)); }},
    {NAME, u"TypeAccountNameBtn", UiPages(OWN), ActGetButton<TEXT_EDIT_NAME>, CHOICE},
    {PASSWORD, u"TypePasswordBtn", ON_CHOICES, ActGetButton<TEXT_EDIT_PASSWORD>, CHOICE},
    {ADDRESS, u"TypeAddressBtn", ON_CHOICES, ActGetButton<TEXT_EDIT_ADDRESS>, CHOICE},
};

class CActEdit final : public CActPanel {
public:
    void OnFrameCreate() {
        m_pages.Set(HasStyle(UI_ACCOUNT_EDIT_STYLE_MAIL) ? PASSWORD_RESET : GetAccountsPage());
        UpdateControls();
        CtlTextSetCodedText(Child(TITLE), TextEncodeId(PAGE_LOOKS[m_pages.Get()].title));
        FrameSetForm(m_frame, PAGE_LOOKS[m_pages.Get()].form);
        FrameGamepadRegister(m_frame);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const uint32_t choice : {NAME, PASSWORD, ADDRESS})
            notify.On(choice, CTL_BTN_NOTIFY_CLICKED, [&] {
                m_pages.SetForwardOf(m_pages.Get(), WEBSITE);
                UpdateControls();
            });
        notify.On(NEXT, CTL_BTN_NOTIFY_CLICKED, [] { UiOpenUrlById(ACT_URL_ACCOUNT); });
        notify.On(EXPLANATION, CTL_TEXTML_NOTIFY_LINK, [] { UiOpenUrlById(ACT_URL_ACCOUNT); });
        notify.On(BACK, CTL_BTN_NOTIFY_CLICKED, [&] { ActCloseScreen(m_frame); });
    }

private:
    void UpdateControls() override { UiPageChildrenShow(m_frame, CHILDREN, m_pages); }

    UiInterfaceState m_pages{PAGES};
};

}  // namespace

constinit const TFrameProc<> ActEditProc = FrameProcOf<CActEdit>("ActEdit");
