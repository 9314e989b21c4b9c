// The screens between which the "Game" frame switches, with all messages between it and them. A screen
// includes this header and nothing of the root; Vq/Main/Screens.cpp gives it its row in the table:
//
//     .pregame = &UiPregameProc,
//     FrameNotify(m_frame, UI_PREGAME_NOTIFY_PLAY, {character.id, character.name, character.summary});
//
// The client runs with any row empty. The root polls the downloads and advances texts, sound, the network's
// queue and the models' clock (ModelUpdate), so no screen does. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Text/CodedString.h"
#include "Net/Auth/AuthNotices.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

// The pre-game screen: log-in and selection

// With an account name, even an empty one, the screen begins with the log-in. Without, the account is still
// logged in.
using UiPregameParams = std::optional<std::u16string>;

struct UiAutoLogin {
    std::u16string_view account, password, character;
};
inline constexpr TFrameMsg<> UI_PREGAME_MSG_CREATION_LEFT;
inline constexpr TFrameMsg<> UI_PREGAME_MSG_CREATION_START;
inline constexpr TFrameMsg<FrameNothing, EUiState> UI_PREGAME_MSG_GET_STATE;
inline constexpr TFrameMsg<UiAutoLogin> UI_PREGAME_MSG_AUTO_LOGIN;
inline constexpr TFrameMsg<NetLoginResult> UI_PREGAME_MSG_LOGGED_IN;
inline constexpr TFrameMsg<> UI_PREGAME_MSG_STORE_CLOSED;
inline constexpr TFrameMsg<bool> UI_PREGAME_MSG_SHOW_PAGE;  // false while another screen covers the page

// A character that the server has let the player choose (NET_EVENT_CHARACTER_PLAY).
struct UiPlay {
    NetGuid id = {};
    NetCharacterName name = {};
    NetCharacterSummary summary = {};
    std::optional<ENetFriendStatus> status = {};  // online, unless the player has chosen one
    uint32_t mission = MISSIONS;                  // MISSIONS for where he was last
    NetGuid key = {};                             // of a particular game
};
struct UiStoreParams {
    uint32_t opening = 0;
    uint32_t offerFlags = 0;
    bool showsPromotion = false;
};
inline constexpr TFrameNotify<> UI_PREGAME_NOTIFY_CREATE_ACCOUNT;
inline constexpr TFrameNotify<> UI_PREGAME_NOTIFY_EDIT_ACCOUNT;
inline constexpr TFrameNotify<> UI_PREGAME_NOTIFY_CREATE_ACCOUNT_AGAIN;
inline constexpr TFrameNotify<> UI_PREGAME_NOTIFY_EDIT_MAIL;
inline constexpr TFrameNotify<UiStoreParams> UI_PREGAME_NOTIFY_STORE;
inline constexpr TFrameNotify<NetLoginResult> UI_PREGAME_NOTIFY_LOGGED_IN;
inline constexpr TFrameNotify<UiPlay> UI_PREGAME_NOTIFY_PLAY;
inline constexpr TFrameNotify<std::u16string_view> UI_PREGAME_NOTIFY_ACCOUNT_NAME;
inline constexpr TFrameNotify<bool> UI_PREGAME_NOTIFY_CREATE_CHARACTER;  // whether for PvP

// The account's screens and the store. Each destroys itself when it is finished.

constexpr uint32_t UI_ACCOUNT_CREATE_STYLE_AGAIN = 0x8000;
constexpr uint32_t UI_ACCOUNT_EDIT_STYLE_MAIL = 0x2000;
inline constexpr TFrameNotify<> UI_SCREEN_NOTIFY_DONE;
inline constexpr TFrameNotify<> UI_ACCOUNT_EDIT_NOTIFY_WEBSITE;

// Character creation

struct UiCharCreateParams {
    bool isPvp = false;
    FrameId pregame;  // shows the character's model
};
inline constexpr TFrameNotify<> UI_CHAR_CREATE_NOTIFY_LOG_OUT;
inline constexpr TFrameNotify<> UI_CHAR_CREATE_NOTIFY_CANCELED;
inline constexpr TFrameNotify<UiPlay> UI_CHAR_CREATE_NOTIFY_CREATED;

// Two questions: whether to return to a lost game, and the password again

struct UiReconnectParams {
    bool isTimed = false;  // the player can agree only after some seconds
    CodedString text = {};
};
inline constexpr TFrameNotify<> UI_QUESTION_NOTIFY_ACCEPTED;
inline constexpr TFrameNotify<> UI_QUESTION_NOTIFY_DECLINED;

// The options window

constexpr uint32_t UI_OPTIONS_STYLE_PREGAME = 0x1000;
constexpr uint32_t UI_OPTIONS_STYLE_LAYOUT_PAGE = 0x2000;  // opens with this page

struct UiScreens {
    const TFrameProc<UiPregameParams>* pregame = nullptr;
    const TFrameProc<>* accountCreate = nullptr;
    const TFrameProc<>* accountEdit = nullptr;
    const TFrameProc<UiCharCreateParams>* charCreate = nullptr;
    const TFrameProc<UiStoreParams>* store = nullptr;
    bool isStoreOpen = false;  // false while no button leads to the store, so nothing else may either
    // The parameter is the map's connection flags.
    const TFrameProc<uint32_t>* gameView = nullptr;
    const TFrameProc<>* conciseTextOffer = nullptr;
    const TFrameProc<UiReconnectParams>* reconnect = nullptr;
    const TFrameProc<>* reauthenticate = nullptr;
    const TFrameProc<>* options = nullptr;  // the form "UiOptions" places it by the name "Options"
    // Files with the forms of all these screens, marked "start" in their tables.
    std::span<const FileId> formFiles = {};

    // Creates the state that the game's panels keep from map to map. Called when the interface starts, and
    // again for each character.
    std::shared_ptr<void> (*createGameContext)() = nullptr;
    // The skill icons. The "Game" frame holds them from map to map.
    std::shared_ptr<void> (*acquireSkillIcons)() = nullptr;
    void (*loadSkillIcons)(std::span<const FileId> files) = nullptr;
    void (*purgeSkillIcons)() = nullptr;
    // Called once at the start, with the preferences.
    void (*setCameraOptions)(uint32_t fovDegrees, float rotationSpeed) = nullptr;
    // Some preferences are stored in another form than the one shown. Both results stay 0 for all others.
    void (*mapLoginMethod)(uint32_t& first, uint32_t& second) = nullptr;
    void (*mapGamePref)(uint32_t pref, uint32_t& first, uint32_t& second) = nullptr;
};

// Call it before the interface starts.
void UiScreensSet(const UiScreens& screens);
const UiScreens& UiScreensGet();
