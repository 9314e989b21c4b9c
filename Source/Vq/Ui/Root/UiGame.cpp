#include "Base/Services/Settings.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Map/Map.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Lang/Lang.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/PrefStore.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Common/UiChSummary.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Common/UiContext.h"
#include "Vq/Ui/Common/UiLanguage.h"
#include "Vq/Ui/Dialog/Assets.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Link/UiLink.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"
#include "Vq/Ui/Msg/UiMsgParty.h"
#include "Vq/Ui/Root/Assets.h"
#include "Vq/Ui/Root/IUiGame.h"
#include "Vq/Ui/Widgets/UiStatus.h"

static constexpr uint32_t URL_ID_REGIONAL_SIGN_UP = 26, URL_ID_ACCOUNT_WEBSITE = 48;

constinit const TFrameProc<> UiGameProc = FrameProcOf<CUiGame>("UiGame");

void CUiGame::OnFrameCreate() {
    ASSERT(!MapIsCreated());
    FrameIgnoreMouse(m_frame);
    FrameSetHideWithUi(m_frame, false);
    FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE, UI_MSG_QUERY_STATE, UI_MSG_GAME_LEAVE,
                     UI_MSG_TRAVEL_TO_TOURNAMENT, UI_MSG_TRAVEL_BY_KEY, UI_MSG_OBSERVE_RETURN,
                     UI_MSG_TRAVEL_DEFAULT, UI_MSG_DISTRICT_TRAVEL);
    FrameRegisterMsg(m_frame, UI_MSG_MISSION_GAME_CONNECTING, UI_MSG_MISSION_GAME_RESULT,
                     UI_MSG_MISSION_MAP_READY, UI_MSG_MISSION_MAP_FILE, UI_MSG_MISSION_SKILL_FILES,
                     UI_MSG_AGENT_INIT_REPORTING, UI_MSG_CAMERA_WATCH_MARKER, UI_MSG_CINEMATIC_START,
                     UI_MSG_MISSION_LOCATION, UI_MSG_DISCONNECT, UI_MSG_MISSION_GAME_CLOSED,
                     UI_MSG_MISSION_MESSAGE, UI_MSG_PARTY_QUESTION);
    FriendInit();
    MissionCliOnGameEvent();
    MissionCliSetAccountEmail(ParamGetString(PARAM_STRING_EMAIL));
    if (UiScreensGet().acquireSkillIcons) m_skillIcons = UiScreensGet().acquireSkillIcons();
    ShowLogin();

    // The command line's log-in is used only at the start, so that a player who logs out stays logged out.
    const UiAutoLogin login = {ParamGetString(PARAM_STRING_EMAIL), ParamGetString(PARAM_STRING_PASSWORD),
                               ParamGetString(PARAM_STRING_CHARACTER)};
    if (!login.account.empty() && !login.password.empty() && !login.character.empty())
        Tell(PREGAME, UI_PREGAME_MSG_AUTO_LOGIN, login);
}

void CUiGame::OnFrameDestroy() {
    CleanUpGame();
    MissionCliResetGame();
    FriendShutdown();
}

void CUiGame::OnFrameUpdate(const FrameMsgUpdate& update) {
    if (m_downloadMode && ++m_updatesSinceSwitch == 2) {
        DownloadSetMode(*m_downloadMode);
        if (*m_downloadMode == DOWNLOAD_MODE_PREGAME) DownloadPromotePending();
        m_downloadMode.reset();
    }
    if (Has(LOADING)) WatchLoading(update.seconds);
    if (HasWayOn()) return;
    MissionCliLeaveGame();
    UiContextGet().GetAccount() == NetGuid{} ? LogOut() : ShowSelection();
}

// The frame engine doesn't clear the screen, and only the game view always covers it.
void CUiGame::OnFrameUpdateContent(const FrameMsgUpdateContent& update) {
    if (update.HasLayer(FRAME_CONTENT_BACKGROUND) && !(Has(GAME_VIEW) && UiScreensGet().gameView))
        FrameAddColor(m_frame, update.frameRect, 0xFF000000, FRAME_CONTENT_BACKGROUND);
}

void CUiGame::OnFrameNotify(FrameNotifyMsg& notify) {
    if (notify.childCode == PREGAME) return OnPregameNotify(notify);
    for (const EChild screen : {ACCOUNT_CREATE, ACCOUNT_EDIT})
        notify.On(screen, UI_SCREEN_NOTIFY_DONE, [&] { Tell(PREGAME, UI_PREGAME_MSG_SHOW_PAGE, true); });
    notify.On(ACCOUNT_EDIT, UI_ACCOUNT_EDIT_NOTIFY_WEBSITE, [] { UiOpenUrlById(URL_ID_ACCOUNT_WEBSITE); });
    notify.On(STORE, UI_SCREEN_NOTIFY_DONE, [&] {
        if (Has(PREGAME)) FrameEnableRender3d(Child(PREGAME), true);
        Tell(PREGAME, UI_PREGAME_MSG_SHOW_PAGE, true);
        Tell(PREGAME, UI_PREGAME_MSG_STORE_CLOSED);
    });

    notify.On(CHAR_CREATE, UI_CHAR_CREATE_NOTIFY_LOG_OUT, [&] { LogOut(); });
    notify.On(CHAR_CREATE, UI_CHAR_CREATE_NOTIFY_CANCELED, [&] {
        m_intent.createsCharacter = false;
        FrameBroadcastMsg(UI_MSG_GAME_LEAVE);
    });
    notify.On(CHAR_CREATE, UI_CHAR_CREATE_NOTIFY_CREATED, [&](const UiPlay& play) { Play(play); });

    notify.On(GAME_VIEW, FRAME_NOTIFY_CREATED, [&] { FrameClearContent(m_frame); });
    notify.On(GAME_VIEW, FRAME_NOTIFY_DESTROYED, [&] { FrameClearContent(m_frame); });
    OnDialogNotify(notify);
}

void CUiGame::OnPregameNotify(FrameNotifyMsg& notify) {
    const UiScreens& screens = UiScreensGet();
    const auto editAccount = [&](uint32_t styles) {
        CoverPregame(ACCOUNT_EDIT, IUiGameGetRecipe(screens.accountEdit), styles);
    };
    notify.On(UI_PREGAME_NOTIFY_CREATE_ACCOUNT, [&] { CreateAccount(0); });
    notify.On(UI_PREGAME_NOTIFY_CREATE_ACCOUNT_AGAIN, [&] { CreateAccount(UI_ACCOUNT_CREATE_STYLE_AGAIN); });
    notify.On(UI_PREGAME_NOTIFY_EDIT_ACCOUNT, [&] { editAccount(0); });
    notify.On(UI_PREGAME_NOTIFY_EDIT_MAIL, [&] { editAccount(UI_ACCOUNT_EDIT_STYLE_MAIL); });
    notify.On(UI_PREGAME_NOTIFY_STORE, [&](const UiStoreParams& params) {
        if (!screens.store) return;
        DownloadCancelAll();
        SetDownloadModeSoon(DOWNLOAD_MODE_CHARACTER_CREATION);
        FrameEnableRender3d(Child(PREGAME), false);
        CoverPregame(STORE, (*screens.store)(params), FRAME_STYLE_RENDER_3D);
    });
    notify.On(UI_PREGAME_NOTIFY_LOGGED_IN, [&](const NetLoginResult& login) { OnLoggedIn(login); });
    notify.On(UI_PREGAME_NOTIFY_PLAY, [&](const UiPlay& play) { Play(play); });
    notify.On(UI_PREGAME_NOTIFY_ACCOUNT_NAME, MissionCliSetAccountEmail);
    notify.On(UI_PREGAME_NOTIFY_CREATE_CHARACTER, [&](bool isPvp) {
        m_intent = {.createsCharacter = true, .isPvp = isPvp};
        ShowWait(WAIT_FOR_CREATION);
        MissionCliRequestGameDefault(isPvp);
    });
}

void CUiGame::OnDialogNotify(FrameNotifyMsg& notify) {
    for (const EChild wait : {WAIT_FOR_CREATION, WAIT_FOR_GAME}) {
        notify.On(wait, FRAME_NOTIFY_DESTROYED, [&] { EnableScreens(true); });
        notify.On(wait, DLG_MSG_NOTIFY_CANCEL, [&] {
            MissionCliCancelTransfers();
            if (wait == WAIT_FOR_CREATION) MissionCliLeaveGame();  // the server may have answered already
            FrameDestroy(notify.frame);
            if (wait == WAIT_FOR_GAME) FrameBroadcastMsg(UI_MSG_TRAVEL_ABANDONED);
        });
    }

    notify.On(RECONNECT, UI_QUESTION_NOTIFY_ACCEPTED, [&] { Reconnect(); });
    notify.On(RECONNECT, UI_QUESTION_NOTIFY_DECLINED, [&] {
        MissionCliClearReconnect();
        LogOut();
    });
    notify.On(RECONNECT_AT_LOGIN, UI_QUESTION_NOTIFY_ACCEPTED, [&] {
        if (const auto character = NetGameClientFindCharacter())
            SetCharacter({character->id, character->name, character->summary});
        Reconnect();
    });
    notify.On(RECONNECT_AT_LOGIN, UI_QUESTION_NOTIFY_DECLINED, [&] {
        FrameDestroy(notify.frame);
        MissionCliClearReconnect();
    });

    notify.On(PARTY_QUESTION, DLG_MSG_NOTIFY_YES, [&] { Travel(m_destination, false); });
    notify.On(PARTY_QUESTION, DLG_MSG_NOTIFY_NO, [] { FrameBroadcastMsg(UI_MSG_TRAVEL_ABANDONED); });
    notify.On(REQUEST_ERROR, UI_MSG_BOX_NOTIFY_CLOSED, [&] {
        FrameBroadcastMsg(UI_MSG_TRAVEL_ABANDONED);
        LogOut();
    });
    notify.On(REQUEST_ERROR, UI_MSG_BOX_NOTIFY_RETRY, [&] {
        ShowWait(m_intent.createsCharacter ? WAIT_FOR_CREATION : WAIT_FOR_GAME);
        MissionCliRetryRequest();
    });
}

void CUiGame::OnMessage(FrameMsg& msg) {
    msg.On(UI_MSG_QUERY_STATE, [&](EUiState& state) { state = GetState(); });
    msg.On(UI_MSG_GAME_LEAVE, [&](const UiGameLeave& leave) {
        if (!leave.isByPlayer) return;
        m_intent.isLeaving = true;
        m_intent.logsOut = !leave.keepsLogin;
    });
    OnTravelMessage(msg);
    OnServerMessage(msg);
}

void CUiGame::OnTravelMessage(FrameMsg& msg) {
    msg.On(UI_MSG_PLAY_DEFAULT, [&] {
        MissionCliSetAccountEmail(ParamGetString(PARAM_STRING_EMAIL));
        if (const auto character = NetGameClientFindCharacter())
            Play({character->id, character->name, character->summary});
    });
    msg.On(UI_MSG_TRAVEL_TO_TOURNAMENT, [&] { Travel({.mission = MISSION_OF_TOURNAMENTS}, true); });
    msg.On(UI_MSG_TRAVEL_BY_KEY, [&](const NetGuid& key) { Travel({.key = key}, true); });
    msg.On(UI_MSG_TRAVEL_DEFAULT, [&] { Travel({}, true); });
    msg.On(UI_MSG_DISTRICT_TRAVEL,
           [&](const UiDistrict& district) { Travel(UiGameGetDestination(district), true); });
    msg.On(UI_MSG_OBSERVE_RETURN, [&] {
        if (const uint32_t mission = MissionCliGetPlayerMissionId(); mission != MISSIONS)
            Travel({.mission = mission}, false);
    });
}

FrameId CUiGame::CreateScreen(EChild code, const FrameRecipe& recipe, uint32_t styles) {
    FrameDestroy(Child(code));
    return Create(code, recipe, styles);
}

void CUiGame::CoverPregame(EChild code, const FrameRecipe& recipe, uint32_t styles) {
    if (!recipe) return;
    Tell(PREGAME, UI_PREGAME_MSG_SHOW_PAGE, false);
    FrameSetLayer(CreateScreen(code, recipe, FRAME_STYLE_FILL_PARENT | styles), 1);
}

void CUiGame::ShowPregame(const UiPregameParams& params) {
    m_intent = {};
    SetDownloadModeSoon(DOWNLOAD_MODE_PREGAME);
    FrameDestroyChildren(m_frame);
    // The pre-game scene needs modules that a map would occupy.
    if (MapIsCreated()) CleanUpGame();
    DnStatEnable(true);
    CreateScreen(PREGAME, IUiGameGetRecipe(UiScreensGet().pregame, params));
}

void CUiGame::ShowLogin() {
    ShowPregame(std::u16string(MissionCliGetAccountEmail()));
    FrameBroadcastMsg(UI_MSG_LOGIN_ENTERED);
}

void CUiGame::ShowSelection() {
    FriendSetMyStatus(FRIEND_STATUS_OFFLINE);
    FrameBroadcastMsg(UI_MSG_LOGIN_STATE);
    ShowPregame(std::nullopt);
}

void CUiGame::LogOut() {
    FrameDestroyChildren(m_frame);
    CleanUpGame();
    FriendSetMyStatus(FRIEND_STATUS_OFFLINE);
    UiLogOut();
    FrameBroadcastMsg(UI_MSG_LOGIN_STATE);
    ShowLogin();
}

void CUiGame::ShowWait(EChild code) {
    CreateScreen(code, DlgNetCancelProc(), 0);
    EnableScreens(false);
}

void CUiGame::EnableScreens(bool enable) const {
    for (const EChild screen : {CHAR_CREATE, PREGAME, GAME_VIEW})
        if (Has(screen)) FrameEnable(Child(screen), enable);
}

void CUiGame::SetDownloadModeSoon(EDownloadMode mode) {
    m_downloadMode = mode;
    m_updatesSinceSwitch = 0;
}

EUiState CUiGame::GetState() const {
    if (Has(CHAR_CREATE)) return UI_STATE_CHAR_CREATE;
    if (Has(STORE)) return UI_STATE_STORE;
    if (Has(GAME_VIEW)) return m_intent.isLeaving ? UI_STATE_GAME_LEAVING : UI_STATE_GAME;
    if (Has(LOADING)) return UI_STATE_LOADING;
    if (Has(ACCOUNT_EDIT)) return UI_STATE_ACCOUNT_EDIT;
    if (!Has(PREGAME)) return UI_STATE_NONE;
    EUiState state = UI_STATE_PREGAME;
    FrameSendMsg(Child(PREGAME), UI_PREGAME_MSG_GET_STATE, {}, state);
    return state;
}

// Whether the player can act, or something is coming that will let him.
bool CUiGame::HasWayOn() const {
    for (const EChild child : {PREGAME, GAME_VIEW, RECONNECT, WAIT_FOR_GAME, REQUEST_ERROR})
        if (Has(child)) return true;
    return MissionCliIsMapPending() || (Has(LOADING) && MissionCliIsConnected());
}

void CUiGame::OnLoggedIn(const NetLoginResult& login) {
    UiContextGet().SetAccount(login.accountId);
    PrefResetServerData(PREF_LOCATION_ACCT);
    PrefResetServerData(PREF_LOCATION_CHAR);
    GuildCliReset();
    MissionCliSetAccountEmail(login.accountName);
    if (const auto stored = NetGameClientGetAuthData(); !stored.empty())
        PrefSetServerData(PREF_LOCATION_ACCT, stored);
    Tell(PREGAME, UI_PREGAME_MSG_LOGGED_IN, login);

    const ENetTerritory territory = login.territory;
    if (territory != InGetTerritory())
        if (const Result<void> stored = InSetTerritory(territory); !stored)
            LogPrintf(LOG_ERROR, "The territory can't be remembered: %s", stored.Error());
    PrefSetValue(PREF_VALUE_TERRITORY, static_cast<uint32_t>(territory));

    const uint32_t language = UiLanguageGetPreferred(LANGUAGE_USE_TEXT);
    if (const EUiLanguageRefusal refusal = UiLanguageCheck(language, LANGUAGE_USE_TEXT)) {
        UiLanguageResetToDefault();
        if (refusal == UI_LANGUAGE_NOT_IN_TERRITORY)
            // Beside the root, where no other box or screen removes it unread.
            UiMsgBoxCreate({}, 1,
                           TextEncodeId(TEXT_LANGUAGE_REFUSED, TextEncodeId(LangGetNameText(language))));
    }
    AskToReconnect(RECONNECT_AT_LOGIN, TEXT_RECONNECT_AT_LOGIN, login.characterId);
    if (PrefGetFlag(PREF_FLAG_OFFER_CONCISE_TEXT) && UiScreensGet().conciseTextOffer)
        CreateScreen(CONCISE_TEXT_OFFER, (*UiScreensGet().conciseTextOffer)(), 0);
}

void CUiGame::CreateAccount(uint32_t styles) {
    const bool isByWebsite = !styles && UiIsRegionalTerritory(InGetTerritory()) &&
                             UiLanguageGetEffective(LANGUAGE_USE_TEXT) == TEXT_LANGUAGE_CHINESE_SIMPLIFIED;
    if (isByWebsite) return UiOpenUrlById(URL_ID_REGIONAL_SIGN_UP);
    CoverPregame(ACCOUNT_CREATE, IUiGameGetRecipe(UiScreensGet().accountCreate), styles);
}

void CUiGame::SetCharacter(const UiPlay& play) {
    UiContextGet().SetCharacter(play.id);
    MissionCliSetCharacterId(play.id);
    MissionCliSetCharacterName(play.name);
    m_summary = UiChSummaryRead(play.summary).value_or(UiChSummaryMakeNew());
    FrameBroadcastMsg(UI_MSG_LOGIN_STATE, {.isPlaying = true});
    FriendSetMyStatus(static_cast<EFriendStatus>(play.status.value_or(NET_FRIEND_ONLINE)));
}

void CUiGame::Play(const UiPlay& play) {
    m_intent = {};
    SetCharacter(play);
    Travel(UiGameGetDestination(play, UiChSummaryRead(play.summary)), false);
}

void CUiGame::Travel(const UiDestination& destination, bool asksParty) {
    if (Has(PREGAME)) FrameFreeModelCache();
    m_destination = destination;
    if (!Has(PREGAME) && UiGameTravelWithParty(destination, asksParty)) return;
    ShowWait(WAIT_FOR_GAME);
    UiGameRequest(destination);
}

bool CUiGame::AskToReconnect(EChild code, TextId text, const NetGuid& character) {
    const auto* question = UiScreensGet().reconnect;
    if (!question || !MissionCliIsReconnectTarget(character)) return false;
    // RECONNECT follows a failure, after which another try needs some seconds.
    CreateScreen(code, (*question)({code == RECONNECT, CodedString(TextEncodeId(text))}), FRAME_STYLE_POPUP);
    return true;
}

void CUiGame::Reconnect() {
    FrameDestroy(Child(RECONNECT));
    FrameDestroy(Child(RECONNECT_AT_LOGIN));
    if (MissionCliReconnect()) return;
    LogOut();
    UiMsgBoxCreate(m_frame, ERROR_BOX, TextEncodeId(TEXT_ERROR_RECONNECT_FAILED));
}
