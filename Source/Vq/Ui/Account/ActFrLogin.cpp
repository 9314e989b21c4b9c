#include "Base/Os/Locale.h"
#include "Base/Rtl/Log.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Vq/Const/ConstEula.h"
#include "Vq/Mission/Cli/Feature.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Account/Account.h"
#include "Vq/Ui/Account/ActLoginDialogs.h"
#include "Vq/Ui/Account/ActMotd.h"
#include "Vq/Ui/Account/ActPanel.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlHideUi.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"

namespace {

bool UsesPlatform() {
    return FeatureEnabled(FEATURE_PLATFORM_NATIVE_LOGIN) && NetGameClientPlatformIsActive();
}

// The age rating that Korean law wants shown: the mark, the reasons for it, and a sentence.
class CRating final : public CActPanel {
    enum { TEXT };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        AddText(TEXT, TEXT_LOGIN_RATING,
                {.textStyle = TEXT_STYLE_HEADER1, .styles = CTLTEXT_STYLE_CENTER, .name = u"RatingKoreaTxt"});
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Place(Child(TEXT), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_FILL_X);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const auto [width, height] = update.size;
        if (update.HasLayer(FRAME_CONTENT_IMAGE))
            FrameAddArt(m_frame, {0, height - width / 2, width, height}, PICTURE_AGE_RATING,
                        FRAME_CONTENT_IMAGE);
    }
};
constinit const TFrameProc<> RatingProc = FrameProcOf<CRating>("ActRating");

class CActFrLogin final : public CActPanel {
    enum EChild : uint32_t {
        BOTTOM_BAR,
        HIDE_UI,
        RATING,
        MOTD = 4,
        OPTIONS,
        RESENT_BOX,
        CHANGED_BOX,
        // The dialogs. One is shown at a time; the log-in dialog stays, hidden, while another is open.
        DLG_EULA = 10,
        DLG_LOGIN,
        DLG_RENAME = 13,
        DLG_VALIDATION_ERROR,
        DLG_CHOOSE_ACCOUNT,
        DLG_SECOND_FACTOR,
        DLG_PLATFORM_ACCOUNT_LINK,
    };

public:
    void OnFrameCreate() {
        const FrameId hide = Create(HIDE_UI, UiCtlHideUiProc(), 0, u"HideUi");
        FrameAddClass(hide, UiCtlFadePanelProc());
        FrameAddClass(hide, UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK));
        CtlBtnSetChecked(hide, PrefGetFlag(PREF_FLAG_AUTO_HIDE_UI));
        AddButton(OPTIONS, TEXT_OPTIONS, {.name = u"OptionsBtn"});
        Create(BOTTOM_BAR, ActBottomBarProc(), 0, u"BottomBar");
        Create(MOTD, ActMotdProc(), 0, u"Motd");
        AddDialog(DLG_LOGIN, u"Login", UsesPlatform() ? ActDlgLoginPlatformNativeProc() : ActDlgLoginProc(),
                  TEXT_LOG_IN);
        UpdateRating();
        FrameRegisterMsg(m_frame, FRAME_MSG_NET, FRAME_MSG_LANGUAGE);
        FrameGamepadRegister(m_frame);
    }

    void OnFrameShow(bool show) override {
        if (show && FrameIsShown(Child(DLG_LOGIN))) ShowLogin();
    }
    void OnFrameLanguage(const FrameMsgLanguage&) override { FrameClearContent(m_frame); }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_IMAGE)) return;
        const auto isIn = [](ETextLanguage language) {
            return TextGetLanguage() == language || OsGetUserLanguage() == static_cast<int>(language);
        };
        // The margin is the empty part at the top of the picture.
        const auto [logo, margin] =
            isIn(TEXT_LANGUAGE_CHINESE_TRADITIONAL)  ? std::pair(PICTURE_LOGO_TRADITIONAL, 0.0f)
            : isIn(TEXT_LANGUAGE_CHINESE_SIMPLIFIED) ? std::pair(PICTURE_LOGO_SIMPLIFIED, 26.0f)
                                                     : std::pair(PICTURE_LOGO, 33.0f);
        constexpr float width = PICTURE_LOGO.dims.x, height = PICTURE_LOGO.dims.y;
        const float left = (update.size.x - width) / 2, top = update.size.y + margin;
        FrameAddArt(m_frame, {left, top - height, left + width, top}, logo, FRAME_CONTENT_IMAGE);
    }

    void OnFrameNet(const FrameMsgNet& net) override {
        net.On(NET_EVENT_TERRITORY, [&] { UpdateRating(); });
        net.On(NET_EVENT_CREDENTIAL_WRITE, [&](const NetResult& written) {
            if (written.result) {
                LogPrintf(LOG_PLAYER, "Failed to store credentials, resetting save password flag");
                PrefSetFlag(PREF_FLAG_SAVE_PASSWORD, false);
            }
            if (m_awaitsKeyring) AskForLicence();
        });
    }
    void OnFrameTimer(const FrameMsgTimer&) override {
        if (m_awaitsKeyring) AskForLicence();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(HIDE_UI, CTL_BTN_NOTIFY_CLICKED,
                  [&] { PrefSetFlag(PREF_FLAG_AUTO_HIDE_UI, CtlBtnIsChecked(Child(HIDE_UI))); });
        notify.On(OPTIONS, CTL_BTN_NOTIFY_CLICKED, [] { FrameBroadcastMsg(UI_MSG_TOGGLE_OPTIONS); });
        notify.On(DLG_LOGIN, ACT_LOGIN_NOTIFY_CREATE_ACCOUNT,
                  [&] { FrameNotify(m_frame, ACT_FR_LOGIN_NOTIFY_CREATE_ACCOUNT); });
        notify.On(DLG_LOGIN, ACT_LOGIN_NOTIFY_DONE, [&](const ActLogin& login) { OnLoggedIn(login); });
        OnPortalNotify(notify);
        OnMailNotify(notify);

        notify.On(DLG_EULA, ACT_EULA_NOTIFY_ACCEPTED, [&](uint32_t version) {
            NetGameClientAcceptLicence(static_cast<uint8_t>(version));
            OfferLink();
        });
        notify.On(DLG_PLATFORM_ACCOUNT_LINK, ACT_LINK_NOTIFY_DONE, [&] { Finish(); });
        for (const EChild dialog : {DLG_EULA, DLG_RENAME, DLG_VALIDATION_ERROR})
            notify.On(dialog, ACT_DIALOG_NOTIFY_CANCELED, [&] { LogOut(); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(ACT_FR_LOGIN_MSG_LOG_IN, [&](std::u16string_view password) {
            FrameSendMsg(Child(DLG_LOGIN), ACT_LOGIN_MSG_LOG_IN, password);
        });
    }

private:
    void OnPortalNotify(const FrameNotifyMsg& notify) {
        notify.On(DLG_LOGIN, ACT_LOGIN_NOTIFY_CHOOSE_ACCOUNT,
                  [&] { Open(DLG_CHOOSE_ACCOUNT, u"ChooseAccount", ActDlgChooseAccountProc()); });
        notify.On(DLG_LOGIN, ACT_LOGIN_NOTIFY_SECOND_FACTOR, [&](ENetSecondFactor kind) {
            Open(DLG_SECOND_FACTOR, u"SecondFactor", ActDlgSecondFactorProc(kind));
        });
        notify.On(DLG_CHOOSE_ACCOUNT, ACT_CHOOSE_NOTIFY_CHOSEN, [&](const std::u16string& name) {
            NetGameClientPortalResume(name);
            ShowLogin();
        });
        for (const EChild dialog : {DLG_CHOOSE_ACCOUNT, DLG_SECOND_FACTOR})
            notify.On(dialog, ACT_DIALOG_NOTIFY_CANCELED, [&] {
                NetGameClientCancel(NET_TRANSACTION_LOGIN);
                ShowLogin();
            });
    }

    void OnMailNotify(const FrameNotifyMsg& notify) {
        notify.On(DLG_VALIDATION_ERROR, ACT_VALIDATION_NOTIFY_CHANGE_ADDRESS,
                  [&] { Open(DLG_RENAME, u"Rename", ActCtlChangeEmailProc(), TEXT_CHANGE_EMAIL_TITLE); });
        notify.On(DLG_VALIDATION_ERROR, ACT_VALIDATION_NOTIFY_CONTINUE, [&] { AskForLicence(); });
        notify.On(DLG_VALIDATION_ERROR, ACT_VALIDATION_NOTIFY_RESENT, [&] {
            ShowLogin();
            UiMsgBoxCreate(m_frame, RESENT_BOX,
                           TextEncodeId(TEXT_MAIL_RESENT, ActGetShownName(m_login.result.accountName)));
        });
        notify.On(RESENT_BOX, UI_MSG_BOX_NOTIFY_CLOSED, [&] { AskForLicence(); });

        notify.On(DLG_RENAME, ACT_CHANGE_EMAIL_NOTIFY_CHANGED, [&](const NetChangeNameResult& change) {
            LogOut();
            FrameSendMsg(Child(DLG_LOGIN), ACT_LOGIN_MSG_CLEAR);
            UiMsgBoxCreate(
                m_frame, CHANGED_BOX,
                TextEncodeId(TEXT_CHANGE_EMAIL_DONE, change.oldName.View(), change.newName.View()));
        });
        notify.On(CHANGED_BOX, UI_MSG_BOX_NOTIFY_CLOSED, [&] { ShowLogin(); });
    }

    // The steps from the log-in to the character selection, in order

    void OnLoggedIn(const ActLogin& login) {
        m_login = login;
        CloseDialogs();
        if (login.mail == NET_MAIL_VALIDATION_REJECTED || login.mail == NET_MAIL_VALIDATION_RETURNED)
            Open(DLG_VALIDATION_ERROR, u"ValidationError", ActDlgValidationErrorProc(),
                 TEXT_MAIL_ERROR_TITLE);
        else
            UpdateKeyring();
    }

    void UpdateKeyring() {
        if (!NetGameClientPlatformAllowsCredentials()) return AskForLicence();
        if (!PrefGetFlag(PREF_FLAG_SAVE_PASSWORD)) {
            // Nothing depends on the answer, and waiting for a locked keyring could hold the player up.
            NetGameClientCredentialDelete();
            return AskForLicence();
        }
        const ActCredentials typed = FrameSendMsg(Child(DLG_LOGIN), ACT_LOGIN_MSG_GET_CREDENTIALS);
        if (typed.password.IsEmpty()) return AskForLicence();
        NetGameClientCredentialWrite(typed.account, typed.password.View());
        m_awaitsKeyring = true;
        FrameShow(Child(DLG_LOGIN), false);
        // A locked keyring may not answer.
        constexpr float patienceSeconds = 2;
        FrameRestartTimer(m_frame, 0, patienceSeconds);
    }

    void AskForLicence() {
        m_awaitsKeyring = false;
        const ENetTerritory territory = m_login.result.territory;
        const uint32_t version = ConstEulaGet(territory).version;
        if (!version || static_cast<uint8_t>(version) == m_login.result.acceptedLicence) return OfferLink();
        Open(DLG_EULA, u"Eula", ActDlgEulaProc(territory), TEXT_LOGIN_BEFORE_PLAYING);
    }

    void OfferLink() {
        if (m_login.isPlatformLinked || !UsesPlatform() || !NetGameClientPlatformHasAccountLink())
            return Finish();
        Open(DLG_PLATFORM_ACCOUNT_LINK, u"PlatformAccountLink", ActDlgPlatformAccountLinkProc(),
             TEXT_LOGIN_BEFORE_PLAYING);
    }

    void Finish() {
        CloseDialogs();
        FrameEnable(m_frame, false);
        FrameNotify(m_frame, ACT_FR_LOGIN_NOTIFY_LOGGED_IN, m_login.result);
    }

    void LogOut() {
        NetGameClientLogout();
        ShowLogin();
    }

    // Dialogs

    void AddDialog(EChild code, std::u16string_view name, const FrameRecipe& recipe, TextId title) const {
        const FrameId dialog = Create(code, recipe, FRAME_STYLE_PARENT_LAYOUT, name);
        FrameAddClass(dialog, UiCtlDlgProc().WithFlags(title == TEXT_ID_EMPTY ? 0 : UI_CTL_DLG_TITLE));
        FrameSetTitle(dialog, TextEncodeId(title));
        FrameSetLayer(dialog, 1);
        FrameSetForm(m_frame, u"ActFrLogin");
    }

    void Open(EChild code, std::u16string_view name, const FrameRecipe& recipe,
              TextId title = TEXT_ID_EMPTY) const {
        CloseDialogs();
        for (const EChild child : {DLG_LOGIN, MOTD}) FrameShow(Child(child), false);
        AddDialog(code, name, recipe, title);
    }

    void CloseDialogs() const {
        for (uint32_t code = DLG_EULA; code <= DLG_PLATFORM_ACCOUNT_LINK; ++code)
            if (code != DLG_LOGIN) FrameDestroy(Child(code));
    }

    void ShowLogin() const {
        CloseDialogs();
        for (const EChild child : {DLG_LOGIN, MOTD}) FrameShow(Child(child), true);
        FrameSendMsg(Child(DLG_LOGIN), ACT_LOGIN_MSG_RESUME);
    }

    void UpdateRating() const {
        const std::optional<ENetTerritory> server = NetGameClientGetLoginStatus();
        if ((server ? *server : OsGetUserTerritory()) != TERRITORY_KOREA) return FrameDestroy(Child(RATING));
        if (Child(RATING)) return;
        Create(RATING, RatingProc(), 0, u"RatingKorea");
        FrameSetForm(m_frame, u"ActFrLogin");
    }

    ActLogin m_login;
    bool m_awaitsKeyring = false;
};

}  // namespace

constinit const TFrameProc<> ActFrLoginProc = FrameProcOf<CActFrLogin>("ActFrLogin");
