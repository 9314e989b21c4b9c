#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"
#include "Base/Services/Settings.h"
#include "Engine/Controls/Basic/CtlTextBtn.h"
#include "Engine/Sound/Snd.h"
#include "Vq/Diag/Diag.h"
#include "Vq/Ui/Account/ActLoginBase.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlUrl.h"
#include "Vq/Ui/Link/UiLink.h"

namespace {

std::string GetReportPath() { return PathCombine(InGetUserDataPath(), DiagGetLogFileName()); }

class CActDlgLogin final : public CActLoginDialog {
    enum {
        FIELDS = 1,
        LOG_IN,
        CREATE,
        TERRITORY,
        TERRITORY_LABEL,
        FORGOT,
        SUPPORT = 8,
        DIAGNOSE,
        DIAGNOSIS = FIRST_OWN,
        DIAGNOSIS_BOX
    };

public:
    void OnFrameCreate() {
        Create(FIELDS, ActCtlLoginProc(ActGetRememberedName()), 0, u"Login");
        FrameSetTextStyle(
            AddButton(LOG_IN, TEXT_LOG_IN, {.styles = CTL_BTN_STYLE_DEFAULT, .name = u"BtnLogin"}),
            TEXT_STYLE_EMPHASIS);
        AddLink(CREATE, TEXT_LOGIN_CREATE_ACCOUNT, u"BtnCreate");
        AddLink(FORGOT, TEXT_LOGIN_FORGOT, u"BtnForgot");
        Create(SUPPORT, UiCtlUrlProc(UI_URL_SUPPORT), FRAME_STYLE_PARENT_LAYOUT, u"UrlSupport");
        AddLink(DIAGNOSE, TEXT_LOGIN_DIAGNOSE, u"BtnNetDiag");

        TArray<CodedString> networks;
        for (const TextId name :
             {TEXT_LOGIN_NETWORK_WORLD, TEXT_LOGIN_NETWORK_CHINA, TEXT_LOGIN_NETWORK_CHINA_2})
            networks.Emplace(TextEncodeId(name));
        Create(TERRITORY, UiCtlDropListProc(networks), 0, u"DrpTerritory");
        AddLabel(TERRITORY_LABEL, TEXT_LOGIN_NETWORK, u"TxtTerritory");
        UpdateTerritories(TextGetLanguage());
        UpdateControls();
        FrameRegisterMsg(m_frame, FRAME_MSG_LANGUAGE);
    }

    void OnFrameLanguage(const FrameMsgLanguage& change) override {
        if (!change.isTemporary) UpdateTerritories(change.language);
    }

    void OnFrameShow(bool show) override {
        if (!show && !IsLoggingIn()) FrameSendMsg(Child(FIELDS), ACT_CTL_LOGIN_MSG_CLEAR_PASSWORD);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        HearLogin(notify);
        const auto logIn = [&] { LogIn(ActCtlLoginGetCredentials(Child(FIELDS))); };
        notify.On(FIELDS, ACT_CTL_LOGIN_NOTIFY_CHANGED, [&] { UpdateControls(); });
        notify.On(FIELDS, ACT_CTL_LOGIN_NOTIFY_SUBMIT, logIn);
        notify.On(LOG_IN, CTL_BTN_NOTIFY_CLICKED, logIn);
        notify.On(TERRITORY, CTL_DROPLIST_NOTIFY_SELECTED, [&] { PassTerritoryOn(); });
        notify.On(CREATE, CTL_TEXTBTN_NOTIFY_CLICKED,
                  [&] { FrameNotify(m_frame, ACT_LOGIN_NOTIFY_CREATE_ACCOUNT); });
        notify.On(FORGOT, CTL_TEXTBTN_NOTIFY_CLICKED, [] { UiOpenUrlById(ACT_URL_NEW_PASSWORD); });
        notify.On(DIAGNOSE, CTL_TEXTBTN_NOTIFY_CLICKED, [&] { Diagnose(); });
        notify.On(DIAGNOSIS, UI_REQUEST_NOTIFY_SUCCEEDED<DiagOutcome>,
                  [&](const DiagOutcome& outcome) { ShowDiagnosis(outcome); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(ACT_LOGIN_MSG_LOG_IN, [&](std::u16string_view password) {
            LogIn({ActCtlLoginGetCredentials(Child(FIELDS)).account, CSecret(password)});
        });
        msg.On(ACT_LOGIN_MSG_CLEAR, [&] { FrameSendMsg(Child(FIELDS), ACT_CTL_LOGIN_MSG_CLEAR); });
        msg.On(ACT_LOGIN_MSG_GET_CREDENTIALS,
               [&](ActCredentials& credentials) { credentials = ActCtlLoginGetCredentials(Child(FIELDS)); });
        msg.On(ACT_LOGIN_MSG_RESUME, [&] {
            if (IsLoggingIn()) return;
            FrameEnable(m_frame, true);
            FrameSendMsg(Child(FIELDS), ACT_CTL_LOGIN_MSG_FOCUS);
        });
    }

private:
    void UpdateControls() override { Enable(LOG_IN, Child(FIELDS) && ActCtlLoginIsReady(Child(FIELDS))); }
    void OnLoggedIn(const NetLoginResult& result) override { Finish(result, false); }
    void OnGaveUp(uint32_t) override { ActCtlLoginAskAgain(Child(FIELDS)); }

    void Diagnose() const {
        constexpr uint32_t fadeMs = 100;
        SndStopAll(fadeMs);
        const auto onNet = [](FrameId request, const FrameMsgNet& net) {
            net.On(DIAG_EVENT_DONE, [&](const DiagOutcome& outcome) { UiRequestSucceed(request, outcome); });
        };
        UiRequestStart(m_frame, DIAGNOSIS, {.send = [] { DiagStart(GetReportPath()); }, .onNet = onNet});
    }
    void ShowDiagnosis(const DiagOutcome& outcome) const {
        if (!outcome.hasLog) {
            UiMsgBoxCreate(m_frame, DIAGNOSIS_BOX, TextEncodeId(TEXT_LOGIN_NOT_DIAGNOSED));
            return;
        }
        UiMsgBoxCreate(m_frame, DIAGNOSIS_BOX,
                       TextEncodeId(TEXT_LOGIN_DIAGNOSED, outcome.reachedCount, outcome.serverCount,
                                    StrFromUtf8(GetReportPath())));
    }

    void UpdateTerritories(uint32_t language) const {
        const bool isChinese = language == TEXT_LANGUAGE_CHINESE_SIMPLIFIED;
        const std::optional<ENetTerritory> server = NetGameClientGetLoginStatus();
        CtlDropListSelect(Child(TERRITORY),
                          isChinese || server == TERRITORY_CHINESE_SIMPLIFIED ? LOGIN_TERRITORY_CHINA
                          : server == TERRITORY_CHINESE_SECOND_NETWORK        ? LOGIN_TERRITORY_CHINA_SECOND
                                                                              : LOGIN_TERRITORY_WORLD);
        PassTerritoryOn();
        const bool isOffered = isChinese || UiIsRegionalTerritory(InGetTerritory());
        for (const uint32_t code : {TERRITORY, TERRITORY_LABEL}) FrameShow(Child(code), isOffered);
        FrameSetForm(m_frame, isOffered ? u"ActDlgLogin-Territory" : u"ActDlgLogin");
    }

    void PassTerritoryOn() const {
        FrameSendMsg(Child(FIELDS), ACT_CTL_LOGIN_MSG_SET_TERRITORY,
                     EActLoginTerritory(CtlDropListGetSelection(Child(TERRITORY)).value_or(0)));
    }
};

}  // namespace

constinit const TFrameProc<> ActDlgLoginProc = FrameProcOf<CActDlgLogin>("ActDlgLogin");
