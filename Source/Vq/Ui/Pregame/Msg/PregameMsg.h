// Messages between character creation and the pre-game screen, whose scene shows the new character. The
// pre-game screen's messages for the "Game" frame are in UiScreens.h. On the interactive thread.
//
//     FrameSendMsg(params.pregame, UI_PREGAME_MSG_SET_APPEARANCE, appearance);
#pragma once

#include "Vq/Ui/Screen/UiScreens.h"

// The choice between a character for the whole game and one for PvP only

inline constexpr TFrameNotify<> UI_PLAY_MODE_NOTIFY_BACK;
inline constexpr TFrameNotify<bool> UI_PLAY_MODE_NOTIFY_CHOSEN;  // whether for PvP

// The new character's model, and the camera

struct UiPregameEquip {
    uint32_t itemId;
    uint32_t slot;
};
inline constexpr TFrameMsg<uint32_t> UI_PREGAME_MSG_SET_APPEARANCE;
inline constexpr TFrameMsg<UiPregameEquip> UI_PREGAME_MSG_EQUIP;
inline constexpr TFrameMsg<bool> UI_PREGAME_MSG_FOCUS_CREATION;  // whether the scene shows the model
inline constexpr TFrameMsg<FrameNothing, std::optional<uint32_t>> UI_PREGAME_MSG_GET_CREATION_SLOT;

enum EUiPregameCamera : uint32_t {
    UI_PREGAME_CAMERA_SCENE,  // the log-in and the play mode
    UI_PREGAME_CAMERA_BODY,
    UI_PREGAME_CAMERA_FACE,
    UI_PREGAME_CAMERA_SELECTION,
};
// 0 until the model is loaded.
inline constexpr TFrameMsg<FrameNothing, float> UI_PREGAME_MSG_GET_HEIGHT;
// The vertical screen positions of the head's top at the smallest and the largest body scale.
inline constexpr TFrameMsg<FrameNothing, Coord2f> UI_PREGAME_MSG_GET_SCREEN_RANGE;
inline constexpr TFrameMsg<EUiPregameCamera> UI_PREGAME_MSG_SET_CAMERA;
