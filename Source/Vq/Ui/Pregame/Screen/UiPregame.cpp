#include "Vq/Ui/Pregame/Screen/UiPregame.h"

#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/FrameForm.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Account/Account.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Pref/UiPref.h"
#include "Vq/Ui/Pregame/PlayMode/UiPlayMode.h"
#include "Vq/Ui/Pregame/Select/UiCharSelect.h"
#include "Vq/Ui/Pregame/Stage/PreStage.h"
#include "Vq/Ui/Widgets/UiStatus.h"

namespace {

class CUiPregame final : public CFrameClass {
    // In stacking order: each page covers the earlier ones.
    enum EChild : uint32_t { LOGIN, SELECTION, PLAY_MODE, STATUS };
    enum { TIMER_LOGIN };  // the stage has the others

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_RENDER_3D;
        return {};
    }

    void OnFrameCreate(const UiPregameParams& account) {
        FrameSetHideWithUi(m_frame, false);
        FrameRegisterMsg(m_frame, UI_MSG_TRAVEL_ABANDONED, UI_MSG_GAME_LEAVE, UI_MSG_PREF_VALUE_CHANGED);
        m_stage.Start();
        FrameSetLayer(Create(STATUS, DnStatProc(), 0, u"DnStat"), 1);
        FrameSetForm(m_frame, u"UiPregame");
        account ? CreateLogin() : EnterSelection();
    }

    // A covered page stays disabled.
    void OnFrameEnable(bool enable) override {
        if (const FrameId page = GetPage(); !enable || FrameIsShown(page)) FrameEnable(page, enable);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LOGIN, ACT_FR_LOGIN_NOTIFY_LOGGED_IN, [&](const NetLoginResult& login) {
            m_login = login;
            LeaveLogin();
        });
        notify.On(LOGIN, ACT_FR_LOGIN_NOTIFY_CREATE_ACCOUNT,
                  [&] { FrameNotify(m_frame, UI_PREGAME_NOTIFY_CREATE_ACCOUNT); });

        if (notify.childCode == SELECTION) m_stage.OnSelectionNotify(notify);
        notify.On(SELECTION, UI_CHAR_SELECT_NOTIFY_EDIT_ACCOUNT,
                  [&] { FrameNotify(m_frame, UI_PREGAME_NOTIFY_EDIT_ACCOUNT); });
        notify.On(SELECTION, UI_CHAR_SELECT_NOTIFY_CREATE, [&](uint32_t card) { PrepareCreation(card); });
        notify.On(SELECTION, UI_CHAR_SELECT_NOTIFY_PLAY,
                  [&](const UiPlay& play) { FrameNotify(m_frame, UI_PREGAME_NOTIFY_PLAY, play); });
        notify.On(SELECTION, UI_CHAR_SELECT_NOTIFY_STORE, [&](const UiStoreParams& params) {
            FrameNotify(m_frame, UI_PREGAME_NOTIFY_STORE, params);
        });
        notify.On(SELECTION, UI_CHAR_SELECT_NOTIFY_LOG_OUT, [&] {
            // Otherwise the platform would log the player in again at once.
            PrefSetValue(PREF_VALUE_LAST_LOGIN_METHOD, ACT_LOGIN_METHOD_NONE);
            PrefSetFlag(PREF_FLAG_PLATFORM_AUTO_LOGIN, false);
            ReturnToLogin();
        });

        notify.On(PLAY_MODE, UI_PLAY_MODE_NOTIFY_BACK, [&] { ReturnToSelection(); });
        notify.On(PLAY_MODE, UI_PLAY_MODE_NOTIFY_CHOSEN,
                  [&](bool isPvp) { FrameNotify(m_frame, UI_PREGAME_NOTIFY_CREATE_CHARACTER, isPvp); });
    }

    void OnMessage(FrameMsg& msg) override {
        m_stage.OnMessage(msg);
        msg.On(FRAME_MSG_TIMER, [&](const FrameMsgTimer& timer) {
            if (timer.code == TIMER_LOGIN) LeaveLogin();
        });
        OnCreationMessage(msg);
        msg.On(UI_PREGAME_MSG_GET_STATE, [&](EUiState& state) { state = GetState(); });
        msg.On(UI_PREGAME_MSG_AUTO_LOGIN, [&](const UiAutoLogin& login) {
            if (GetState() == UI_STATE_PREGAME_LOGIN)
                FrameSendMsg(Child(LOGIN), ACT_FR_LOGIN_MSG_LOG_IN, login.password);
        });
        msg.On(UI_PREGAME_MSG_LOGGED_IN, [&] { OnLoggedIn(); });
        msg.On(UI_PREGAME_MSG_SHOW_PAGE, [&](bool show) { ShowPage(show); });

        msg.On(UI_MSG_GAME_LEAVE, [&](const UiGameLeave& leave) {
            if (leave.isByPlayer) ReturnToLogin();
        });
        msg.On(UI_MSG_TRAVEL_ABANDONED, [] { FrameBroadcastMsg(UI_MSG_GAME_LEAVE); });
        msg.On(UI_MSG_PREF_VALUE_CHANGED, [&](const UiPrefValue& value) {
            if (value.pref == PREF_VALUE_PREGAME_SCENE && !Has(PLAY_MODE)) m_stage.ChooseScene();
        });
    }

private:
    void OnCreationMessage(FrameMsg& msg) {
        msg.On(UI_PREGAME_MSG_CREATION_START, [&] {
            if (!Has(PLAY_MODE)) return;
            Cover(PLAY_MODE, true);
            m_stage.BeginCreation(m_creationCard);
        });
        msg.On(UI_PREGAME_MSG_CREATION_LEFT, [&] {
            m_stage.EndCreation();
            if (!Has(PLAY_MODE)) return ReturnToSelection();
            m_stage.SetCameraMode(PRE_CAMERA_LOGIN);
            Cover(PLAY_MODE, false);
        });
        msg.On(UI_PREGAME_MSG_GET_HEIGHT, [&](float& height) { height = m_stage.GetCreationHeight(); });
        msg.On(UI_PREGAME_MSG_GET_SCREEN_RANGE,
               [&](Coord2f& range) { range = m_stage.GetCreationScreenRange(); });
        msg.On(UI_PREGAME_MSG_SET_APPEARANCE,
               [&](uint32_t appearance) { m_stage.SetCreationAppearance(appearance); });
        msg.On(UI_PREGAME_MSG_EQUIP,
               [&](const UiPregameEquip& item) { m_stage.SetCreationItem(item.itemId, item.slot); });
        msg.On(UI_PREGAME_MSG_FOCUS_CREATION,
               [&](bool isShown) { m_stage.SetFocus(isShown ? m_stage.GetCreationSlot() : std::nullopt); });
        msg.On(UI_PREGAME_MSG_GET_CREATION_SLOT,
               [&](std::optional<uint32_t>& slot) { slot = m_stage.GetCreationSlot(); });
        msg.On(UI_PREGAME_MSG_SET_CAMERA,
               [&](EUiPregameCamera mode) { m_stage.SetCameraMode(EPreCameraMode{mode}); });
    }

    bool Has(EChild code) const { return Child(code) && !FrameIsDestroying(Child(code)); }
    FrameId GetPage() const { return Child(Has(PLAY_MODE) ? PLAY_MODE : Has(SELECTION) ? SELECTION : LOGIN); }
    EUiState GetState() const {
        if (Has(PLAY_MODE)) return UI_STATE_PREGAME_CHAR_CREATE_PREPARE;
        if (Has(SELECTION)) return UI_STATE_PREGAME_CHAR_SELECT;
        return Has(LOGIN) ? UI_STATE_PREGAME_LOGIN : UI_STATE_PREGAME;
    }

    void Cover(EChild page, bool isCovered) const {
        FrameShow(Child(page), !isCovered);
        FrameEnable(Child(page), !isCovered);
    }

    void ShowPage(bool show) {
        if (FrameIsShown(GetPage()) == show) return;
        FrameShow(GetPage(), show);
        if (GetState() != UI_STATE_PREGAME_CHAR_SELECT) return;
        if (!show) m_coveredFocus = m_stage.GetFocus();
        m_stage.SetFocus(show ? m_coveredFocus : std::nullopt);
    }

    void CreateLogin() const { Create(LOGIN, ActFrLoginProc(), FRAME_STYLE_FILL_PARENT); }

    // As soon as the characters can be shown.
    void LeaveLogin() {
        constexpr float pollSeconds = 0.1f;
        if (CpsIsReady())
            FrameNotify(m_frame, UI_PREGAME_NOTIFY_LOGGED_IN, m_login);
        else
            FrameRestartTimer(m_frame, TIMER_LOGIN, pollSeconds);
    }

    void OnLoggedIn() {
        constexpr float fadeSeconds = 0.25f;
        CloseSelection();
        if (Has(LOGIN)) {
            FrameEnable(Child(LOGIN), false);
            FrameFadeOpacity(Child(LOGIN), 1, 0, fadeSeconds, FRAME_FADE_DESTROY);
        }
        EnterSelection();
    }

    // The camera comes first, since an account without characters goes straight to character creation.
    void EnterSelection() {
        FrameBroadcastMsg(UI_MSG_SELECTION_ENTERED);
        m_stage.SetCameraMode(PRE_CAMERA_SELECTION);
        Create(SELECTION, UiCharSelectProc(), FRAME_STYLE_FILL_PARENT);
    }

    void PrepareCreation(uint32_t card) {
        if (Has(PLAY_MODE)) return;
        m_creationCard = card;
        Cover(SELECTION, true);
        Create(PLAY_MODE, UiPlayModeProc(), FRAME_STYLE_FILL_PARENT);
        m_stage.SetCameraMode(PRE_CAMERA_LOGIN);
        m_stage.SetFocus({});
    }

    void ReturnToSelection() {
        FrameDestroy(Child(PLAY_MODE));
        if (Has(SELECTION)) {
            // The server may have created the character after the player had cancelled.
            NetGameClientCharacterListRefresh();
            m_stage.SetFocus(FrameSendMsg(Child(SELECTION), UI_CHAR_SELECT_MSG_GET_CARD));
            Cover(SELECTION, false);
            m_stage.SetCameraMode(PRE_CAMERA_SELECTION);
        }
        m_stage.ChooseScene();
    }

    void CloseSelection() {
        FrameDestroy(Child(PLAY_MODE));
        FrameDestroy(Child(SELECTION));
        m_coveredFocus.reset();
        m_stage.ClearSlots();
    }

    void ReturnToLogin() {
        CloseSelection();
        UiLogOut();
        FrameDestroy(Child(LOGIN));
        CreateLogin();
        m_stage.ChooseScene();
        m_stage.SetCameraMode(PRE_CAMERA_LOGIN);
        FrameBroadcastMsg(UI_MSG_LOGIN_ENTERED);
    }

    CPreStage m_stage{m_frame};
    NetLoginResult m_login = {};
    uint32_t m_creationCard = 0;             // while the play mode's page exists
    std::optional<uint32_t> m_coveredFocus;  // while another screen lies over the selection
};

}  // namespace

constinit const TFrameProc<UiPregameParams> UiPregameProc = FrameProcOf<CUiPregame>("UiPregame");
