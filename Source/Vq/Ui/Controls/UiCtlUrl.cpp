#include "Vq/Ui/Controls/UiCtlUrl.h"

#include "Base/Rtl/Str.h"
#include "Base/Services/Url.h"
#include "Engine/Controls/Basic/CtlTextBtn.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Ui/Controls/IUiSkin.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Link/UiLink.h"

namespace {

constexpr uint32_t URL_ID_WEBSITE = 4;

constexpr struct {
    uint32_t urlId;
    TextId text;
} s_urlInfo[UI_URLS] = {
    {26, TEXT_URL_CONDUCT},     {27, TEXT_URL_AGREEMENT},     {28, TEXT_URL_PRIVACY},
    {29, TEXT_URL_NAMING},      {30, TEXT_URL_LEGAL},         {31, TEXT_URL_CONDUCT},
    {32, TEXT_URL_AGREEMENT},   {33, TEXT_URL_DATA},          {34, TEXT_URL_NAMING},
    {35, TEXT_URL_LEGAL},       {36, TEXT_URL_LEGAL},         {URL_ID_WEBSITE, TEXT_URL_WEBSITE},
    {8, TEXT_URL_ACCOUNT},      {17, TEXT_URL_SUPPORT},       {40, TEXT_URL_OFFER_1},
    {41, TEXT_URL_OFFER_2},     {42, TEXT_URL_OFFER_3},       {43, TEXT_URL_OFFER_4},
    {44, TEXT_URL_OFFER_5},     {45, TEXT_URL_OFFER_6},       {46, TEXT_URL_OFFER_7},
    {47, TEXT_URL_OFFER_8},     {48, TEXT_URL_TERMS_OF_SALE}, {49, TEXT_URL_OFFER_TERMS},
    {50, TEXT_URL_OFFER_TERMS}, {51, TEXT_URL_TERMS_OF_SALE},
};

// Empty when the address isn't one of the web.
std::string_view DropScheme(std::string_view address) {
    for (const std::string_view scheme : {"http://", "https://"})
        if (address.starts_with(scheme)) return address.substr(scheme.size());
    return {};
}

std::string_view GetHost(std::string_view address) {
    const std::string_view rest = DropScheme(address);
    return rest.substr(0, rest.find_first_of("/?#"));
}

class CLinkButton final : public CFrameClass {
public:
    static FrameRecipe Base(const CodedString& caption) { return CtlTextBtnProc(caption); }

    void OnFrameCreate(const CodedString&) {
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
    }
};

class CUrlButton final : public CFrameClass {
public:
    static FrameRecipe Base(EUiUrl url) { return UiCtlLinkProc(CodedString(GetCaption(url))); }

    void OnFrameCreate(EUiUrl url) { m_url = url; }
    void OnFrameNotifySelf(FrameNotifyMsg& notify) override {
        notify.On(CTL_TEXTBTN_NOTIFY_CLICKED, [&] { UiOpenUrlById(s_urlInfo[m_url].urlId); });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_CTL_URL_MSG_SET_URL, [&](EUiUrl url) {
            CtlTextBtnSetCodedText(m_frame, GetCaption(url));
            m_url = url;
        });
    }

private:
    static CodedView GetCaption(EUiUrl url) {
        ASSERT(url < UI_URLS);
        return TextEncodeId(s_urlInfo[url].text);
    }

    EUiUrl m_url = UI_URL_WEBSITE;
};

class CWebLink final : public CUiSkin {
    enum { BUTTON };

public:
    void OnFrameCreate() {
        Create(BUTTON, UiCtlLinkProc(TextEncodeId(TEXT_ID_UNKNOWN)), FRAME_STYLE_MEASURED);
        FrameRegisterMsg(m_frame, FRAME_MSG_LANGUAGE);
        SetTip();
    }
    void OnFrameLanguage(const FrameMsgLanguage&) override { SetTip(); }

    void Arrange(CFrameMargins& margins) override {
        margins.Place(Child(BUTTON), FRAME_MARGINS_LEFT | FRAME_MARGINS_FILL_Y | FRAME_MARGINS_CONSUME_X);
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = FrameMeasure(Child(BUTTON), available);
        if (HasStyle(UI_CTL_WEB_LINK_STYLE_ROOMY)) desired.y += 8;
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(BUTTON, CTL_TEXTBTN_NOTIFY_CLICKED, [&] { UiOpenUrl(GetAddress()); });
        notify.On(BUTTON, CTL_TEXTBTN_NOTIFY_DECODED,
                  [&] { FrameNotify(m_frame, UI_CTL_WEB_LINK_NOTIFY_DECODED); });
    }

    void OnMessage(FrameMsg& msg) override {
        const auto onGameLink = [&](const TFrameMsg<uint32_t>& message, std::string_view kind) {
            msg.On(message, [&](uint32_t id) { SetGameLink(kind, id); });
        };
        onGameLink(UI_CTL_WEB_LINK_MSG_SET_QUEST, "Quest");
        onGameLink(UI_CTL_WEB_LINK_MSG_SET_SKILL, "Skill");
        onGameLink(UI_CTL_WEB_LINK_MSG_SET_PROFESSION, "Skills_for_profession");
        msg.On(UI_CTL_WEB_LINK_MSG_SET_URL, [&](uint32_t urlId) { Set(urlId, {}); });
        msg.On(UI_CTL_WEB_LINK_MSG_SET_GUILD,
               [&](std::u16string_view name) { Set(URL_ID_WIKI, "Guild:" + UrlEncode(StrToUtf8(name))); });
        msg.On(UI_CTL_WEB_LINK_MSG_SET_MISSION, [&](const UiCtlWebLinkMission& link) {
            const bool isCountry = ConstMissionGetClientData(link.missionId).type == MISSION_TYPE_COUNTRY;
            SetGameLink(link.isOutpost ? "Outpost" : isCountry ? "Explorable" : "Mission", link.missionId);
        });
        msg.On(UI_CTL_WEB_LINK_MSG_GET_TEXT,
               [&](std::u16string& text) { text = CtlTextBtnGetText(Child(BUTTON)); });
        msg.On(UI_CTL_WEB_LINK_MSG_HAS_PAGE, [](bool& hasPage) { hasPage = true; });
        msg.On(UI_CTL_WEB_LINK_MSG_SET_TEXT,
               [&](CodedView text) { CtlTextBtnSetCodedText(Child(BUTTON), text); });
    }

private:
    // Made anew for each use, since addresses follow the language.
    std::string GetAddress() const { return UrlGetPage(m_urlId, m_page); }

    void SetGameLink(std::string_view kind, uint32_t id) {
        Set(URL_ID_WIKI, StrPrintf("Game_link:%s_%u", kind, id));
    }
    void Set(uint32_t urlId, std::string page) {
        m_urlId = urlId;
        m_page = std::move(page);
        SetTip();
    }
    void SetTip() const {
        const std::string address = GetAddress();
        const std::u16string shown =
            StrFromUtf8(UiUrlIsWiki(address) ? GetHost(address) : DropScheme(address));
        FrameSetTip(Child(BUTTON), UI_TIP_STYLE_WIDE, UiTipTextProc(TextEncodeId(TEXT_ID_LITERAL, shown)));
    }

    uint32_t m_urlId = URL_ID_WEBSITE;
    std::string m_page;
};

}  // namespace

constinit const TFrameProc<CodedString> UiCtlLinkProc = FrameProcOf<CLinkButton>("UiCtlLink");
constinit const TFrameProc<EUiUrl> UiCtlUrlProc = FrameProcOf<CUrlButton>("UiCtlUrl");
constinit const TFrameProc<> UiCtlWebLinkProc = FrameProcOf<CWebLink>("UiCtlWebLink");
