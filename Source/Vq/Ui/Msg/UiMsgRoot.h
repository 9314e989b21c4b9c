// What the interface's root and its "Game" frame are asked, and what they tell everybody.
//
//     if (UiGetState() == UI_STATE_GAME) FrameBroadcastMsg(UI_MSG_GAME_LEAVE, UI_LEAVE_TO_SELECTION);
#pragma once

#include <string_view>

#include "Engine/Frame/Msg/FrameMsg.h"
#include "Net/Auth/NetTypes.h"
#include "Vq/Const/ConstMission.h"

// Which screen the player is on.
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
inline constexpr TFrameMsg<FrameNothing, EUiState> UI_MSG_QUERY_STATE{UI_MSG_FIRST + 0x175};
inline EUiState UiGetState() {
    EUiState state = UI_STATE_NONE;
    FrameBroadcastMsg(UI_MSG_QUERY_STATE, {}, state);
    return state;
}

// Coming and going

struct UiLoginState {
    bool isPlaying = false;  // a character
    bool isObserving = false;
};
inline constexpr TFrameMsg<UiLoginState> UI_MSG_LOGIN_STATE{UI_MSG_FIRST + 0x50};

// Closes the game connection. The record says where the player goes then.
struct UiGameLeave {
    bool isByPlayer = false;  // otherwise the screen that made the connection decides
    bool keepsLogin = false;
};
constexpr UiGameLeave UI_LEAVE_TO_SELECTION = {true, true}, UI_LEAVE_TO_LOGIN = {true, false};
inline constexpr TFrameMsg<UiGameLeave> UI_MSG_GAME_LEAVE{UI_MSG_FIRST + 0x9D};
// Closes it without saying where.
inline constexpr TFrameMsg<> UI_MSG_DISCONNECT{UI_MSG_FIRST + 0x8F};

// From the pre-game screen.
inline constexpr TFrameMsg<> UI_MSG_SELECTION_ENTERED{UI_MSG_FIRST + 0x147};
inline constexpr TFrameMsg<> UI_MSG_LOGIN_ENTERED{UI_MSG_FIRST + 0x148};

// Asked when a game has been left. Character creation answers the first when the player has cancelled it, and
// the second while it leaves its game in order to play the new character.
inline constexpr TFrameMsg<FrameNothing, bool> UI_MSG_QUERY_CREATION_CANCELED{UI_MSG_FIRST + 0x16C};
inline constexpr TFrameMsg<FrameNothing, bool> UI_MSG_QUERY_STAY{UI_MSG_FIRST + 0x16D};

// Travel. The "Game" frame makes the request, alone or for the party.

// One copy of a map.
struct UiDistrict {
    uint32_t mission = MISSIONS;
    int32_t territory = TERRITORIES;
    uint32_t language = 0;
    uint32_t number = 0;  // 0 for any

    bool operator==(const UiDistrict&) const = default;
};
inline constexpr TFrameMsg<> UI_MSG_PLAY_DEFAULT{UI_MSG_FIRST + 0x174};  // sent to the frame, not broadcast
inline constexpr TFrameMsg<> UI_MSG_TRAVEL_ABANDONED{UI_MSG_FIRST + 0x176};
inline constexpr TFrameMsg<> UI_MSG_TRAVEL_TO_TOURNAMENT{UI_MSG_FIRST + 0x17B};
inline constexpr TFrameMsg<NetGuid> UI_MSG_TRAVEL_BY_KEY{UI_MSG_FIRST + 0x17C};
inline constexpr TFrameMsg<> UI_MSG_OBSERVE_RETURN{UI_MSG_FIRST + 0x17D};  // to the player's own map
inline constexpr TFrameMsg<> UI_MSG_TRAVEL_DEFAULT{UI_MSG_FIRST + 0x17E};
inline constexpr TFrameMsg<UiDistrict> UI_MSG_DISTRICT_TRAVEL{UI_MSG_FIRST + 0x17F};

struct UiDistrictCounts {
    uint32_t mission;
    int32_t territory;
    bool hasFailed = false;
};
inline constexpr TFrameMsg<UiDistrictCounts> UI_MSG_DISTRICT_COUNTS{UI_MSG_FIRST + 0x173};

// The root's windows

inline constexpr TFrameMsg<> UI_MSG_SHOW_GAME_MENU{UI_MSG_FIRST + 0x171};
inline constexpr TFrameMsg<> UI_MSG_TOGGLE_OPTIONS{UI_MSG_FIRST + 0x172};

// Web addresses, in UTF-8: see Vq/Ui/Link/UiLink.h.
inline constexpr TFrameMsg<std::string_view> UI_MSG_OPEN_URL{UI_MSG_FIRST + 0x180};
inline constexpr TFrameMsg<std::string_view> UI_MSG_URL_DECLINED{UI_MSG_FIRST + 0x181};
inline constexpr TFrameMsg<std::string_view> UI_MSG_URL_OPENED{UI_MSG_FIRST + 0x182};

// Asks the player whether to leave for the store; false forgets his answer. The selection asks for that with
// the second.
inline constexpr TFrameMsg<bool> UI_MSG_PROMOTION_ACCEPTED{UI_MSG_FIRST + 0x183};
inline constexpr TFrameMsg<FrameNothing, bool> UI_MSG_QUERY_STORE_WANTED{UI_MSG_FIRST + 0x185};

// A frame queue has shown one of its children, or hidden one.
inline constexpr TFrameMsg<bool> UI_MSG_QUEUED_FRAME_SHOWN{UI_MSG_FIRST + 0x9C};
