// Messages to and from the interface's root frame and its "Game" frame.
//
//     if (UiGetState() == UI_STATE_GAME) FrameBroadcastMsg(UI_MSG_GAME_LEAVE, UI_LEAVE_TO_SELECTION);
#pragma once

#include <string_view>

#include "Engine/Frame/Msg/FrameMsg.h"
#include "Engine/Text/CodedString.h"
#include "Net/Auth/NetTypes.h"
#include "Vq/Const/ConstMission.h"

// The screen that the player is on.
enum EUiState : uint32_t {
    UI_STATE_ACCOUNT_EDIT,
    UI_STATE_PREGAME_LOGIN,
    UI_STATE_PREGAME_CHAR_SELECT,
    UI_STATE_PREGAME_CHAR_CREATE_PREPARE,  // the choice that comes before making a character
    UI_STATE_CHAR_CREATE,
    UI_STATE_PREGAME,  // between the pre-game screen's pages
    UI_STATE_STORE,
    UI_STATE_LOADING,
    UI_STATE_GAME,
    UI_STATE_GAME_LEAVING,
    UI_STATE_NONE,
};
inline constexpr TFrameMsg<FrameNothing, EUiState> UI_MSG_QUERY_STATE;
inline EUiState UiGetState() {
    EUiState state = UI_STATE_NONE;
    FrameBroadcastMsg(UI_MSG_QUERY_STATE, {}, state);
    return state;
}

// Logging in and leaving

struct UiLoginState {
    bool isPlaying = false;  // a character
    bool isObserving = false;
};
inline constexpr TFrameMsg<UiLoginState> UI_MSG_LOGIN_STATE;

// Closes the game connection, and says where the player goes.
struct UiGameLeave {
    bool isByPlayer = false;  // otherwise the screen that made the connection decides where to go
    bool keepsLogin = false;
};
constexpr UiGameLeave UI_LEAVE_TO_SELECTION = {true, true}, UI_LEAVE_TO_LOGIN = {true, false};
inline constexpr TFrameMsg<UiGameLeave> UI_MSG_GAME_LEAVE;
// Closes the game connection without saying where the player goes.
inline constexpr TFrameMsg<> UI_MSG_DISCONNECT;

// Broadcast by the pre-game screen.
inline constexpr TFrameMsg<> UI_MSG_SELECTION_ENTERED;
inline constexpr TFrameMsg<> UI_MSG_LOGIN_ENTERED;

// Asked when a game has been left. Character creation answers UI_MSG_QUERY_CREATION_CANCELED after the player
// has cancelled it, and UI_MSG_QUERY_STAY while it leaves its own game to play the new character.
inline constexpr TFrameMsg<FrameNothing, bool> UI_MSG_QUERY_CREATION_CANCELED;
inline constexpr TFrameMsg<FrameNothing, bool> UI_MSG_QUERY_STAY;

// Travel. The "Game" frame sends the request, for the player alone or for his party.

// One instance of a map.
struct UiDistrict {
    uint32_t mission = MISSIONS;
    int32_t territory = TERRITORIES;
    uint32_t language = 0;
    uint32_t number = 0;  // 0 for any

    bool operator==(const UiDistrict&) const = default;
};
// Sent to the "Game" frame, not broadcast.
inline constexpr TFrameMsg<> UI_MSG_PLAY_DEFAULT;
inline constexpr TFrameMsg<> UI_MSG_TRAVEL_ABANDONED;
inline constexpr TFrameMsg<> UI_MSG_TRAVEL_TO_TOURNAMENT;
inline constexpr TFrameMsg<NetGuid> UI_MSG_TRAVEL_BY_KEY;
inline constexpr TFrameMsg<> UI_MSG_OBSERVE_RETURN;  // to the player's own map
inline constexpr TFrameMsg<> UI_MSG_TRAVEL_DEFAULT;
inline constexpr TFrameMsg<UiDistrict> UI_MSG_DISTRICT_TRAVEL;

struct UiDistrictCounts {
    uint32_t mission;
    int32_t territory;
    bool hasFailed = false;
};
inline constexpr TFrameMsg<UiDistrictCounts> UI_MSG_DISTRICT_COUNTS;

// The root's windows

inline constexpr TFrameMsg<> UI_MSG_SHOW_GAME_MENU;
inline constexpr TFrameMsg<> UI_MSG_TOGGLE_OPTIONS;

// Web addresses in UTF-8: see Vq/Ui/Link/UiLink.h.
inline constexpr TFrameMsg<std::string_view> UI_MSG_OPEN_URL;
inline constexpr TFrameMsg<std::string_view> UI_MSG_URL_DECLINED;
inline constexpr TFrameMsg<std::string_view> UI_MSG_URL_OPENED;

// True asks the player whether to leave for the store. Both forget his last answer, which
// UI_MSG_QUERY_STORE_WANTED tells.
inline constexpr TFrameMsg<bool> UI_MSG_PROMOTION_ACCEPTED;
inline constexpr TFrameMsg<FrameNothing, bool> UI_MSG_QUERY_STORE_WANTED;

// A frame queue has shown or hidden one of its children.
inline constexpr TFrameMsg<bool> UI_MSG_QUEUED_FRAME_SHOWN;
