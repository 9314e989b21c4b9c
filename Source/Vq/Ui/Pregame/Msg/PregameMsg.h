// What the pre-game screen exchanges with its pages, with the view that is its base class, and with character
// creation. What it exchanges with the "Game" frame is in UiScreens.h. On the interactive thread.
//
//     FrameNotify(m_frame, UI_SELECT_NOTIFY_CARD_ADDED, {&character, model});             the selection
//     FrameSendMsg(params.pregame, UI_PREGAME_MSG_SET_APPEARANCE, appearance);            creation
#pragma once

#include "Vq/Ui/Screen/UiScreens.h"

class UiChModel;

// The log-in screen

inline constexpr TFrameMsg<std::u16string_view> UI_LOGIN_MSG_LOG_IN{84};  // with that password
inline constexpr TFrameNotify<NetLoginResult> UI_LOGIN_NOTIFY_LOGGED_IN{7};
inline constexpr TFrameNotify<> UI_LOGIN_NOTIFY_CREATE_ACCOUNT{8};

// The selection. The screen keeps a slot for each of its cards, and builds and dresses the models.

struct UiSelectCard {
    const NetCharacterInfo* character = nullptr;  // none for an empty card
    std::shared_ptr<UiChModel> model = {};
};
struct UiSelectRename {
    std::u16string_view oldName, newName;
};
inline constexpr TFrameMsg<FrameNothing, uint32_t> UI_SELECT_MSG_GET_CARD{84};  // the selected one's index
inline constexpr TFrameNotify<> UI_SELECT_NOTIFY_EDIT_ACCOUNT{7};
inline constexpr TFrameNotify<UiSelectCard> UI_SELECT_NOTIFY_CARD_ADDED{8};
inline constexpr TFrameNotify<uint32_t> UI_SELECT_NOTIFY_CREATE{9};  // a character, for that card
inline constexpr TFrameNotify<> UI_SELECT_NOTIFY_CARDS_CLEARED{10};
inline constexpr TFrameNotify<std::u16string_view> UI_SELECT_NOTIFY_DELETED{11};
inline constexpr TFrameNotify<> UI_SELECT_NOTIFY_LOG_OUT{12};
inline constexpr TFrameNotify<UiStoreParams> UI_SELECT_NOTIFY_STORE{13};
inline constexpr TFrameNotify<UiSelectRename> UI_SELECT_NOTIFY_RENAMED{14};
inline constexpr TFrameNotify<UiPlay> UI_SELECT_NOTIFY_PLAY{15};
inline constexpr TFrameNotify<std::u16string_view> UI_SELECT_NOTIFY_SELECTED{16};  // empty for nobody

// The choice between a character for the whole game and one for PvP

inline constexpr TFrameNotify<> UI_PLAY_MODE_NOTIFY_BACK{7};
inline constexpr TFrameNotify<bool> UI_PLAY_MODE_NOTIFY_CHOSEN{8};  // whether for PvP

// Character creation, about the model that it works on

struct UiPregameEquip {
    uint32_t itemId;
    uint32_t slot;
};
inline constexpr TFrameMsg<uint32_t> UI_PREGAME_MSG_SET_APPEARANCE{88};
inline constexpr TFrameMsg<UiPregameEquip> UI_PREGAME_MSG_EQUIP{89};
inline constexpr TFrameMsg<bool> UI_PREGAME_MSG_FOCUS_CREATION{90};  // whether the scene shows the model
inline constexpr TFrameMsg<FrameNothing, std::optional<uint32_t>> UI_PREGAME_MSG_GET_CREATION_SLOT{91};

// The view: scene, camera and mouse. Creation sends the first three too.

enum EUiPregameCamera : uint32_t {
    UI_PREGAME_CAMERA_SCENE,  // the log-in and the play mode
    UI_PREGAME_CAMERA_BODY,
    UI_PREGAME_CAMERA_FACE,
    UI_PREGAME_CAMERA_SELECTION,
};
// Of the subject; 0 while it isn't loaded.
inline constexpr TFrameMsg<FrameNothing, float> UI_PREGAME_MSG_GET_HEIGHT{86};
// Where its top is on the screen at the least and the greatest body scale, ascending.
inline constexpr TFrameMsg<FrameNothing, Coord2f> UI_PREGAME_MSG_GET_SCREEN_RANGE{87};
inline constexpr TFrameMsg<EUiPregameCamera> UI_PREGAME_MSG_SET_CAMERA{95};

struct UiPregameSubject {
    std::shared_ptr<UiChModel> model = {};  // what the camera frames
    bool isShown = false;                   // in the scene
};
// Stands it on the scene's spot, idle. The view animates and lights it for as long as another holds it.
inline constexpr TFrameMsg<std::shared_ptr<UiChModel>> UI_PREGAME_VIEW_MSG_ADD_MODEL{100};
inline constexpr TFrameMsg<UiPregameSubject> UI_PREGAME_VIEW_MSG_SET_SUBJECT{101};
inline constexpr TFrameMsg<> UI_PREGAME_VIEW_MSG_REFRAME{102};
// Takes the scene of PREF_VALUE_PREGAME_SCENE, as it does when it is created. True when that has changed the
// models' texture detail, so that they must be made anew.
inline constexpr TFrameMsg<FrameNothing, bool> UI_PREGAME_VIEW_MSG_CHOOSE_SCENE{103};
