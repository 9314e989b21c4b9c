// The names of keys, and the small pictures of keys and gamepad buttons, that controls show beside what they
// do. The pictures' lists last until the frame engine stops. On the interactive thread.
//
//     if (const auto glyph = UiInputGetCommandGlyph(CONST_KEY_SKILL1))
//         FrameAddImage(m_frame, corner, glyph->list, glyph->image, FRAME_CONTENT_TOP);
#pragma once

#include "Engine/Frame/Art/FrameImageList.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Text/CodedString.h"

// The key that the gamepad's bindings give to its cancel button.
constexpr uint32_t UI_KEY_GAMEPAD_CANCEL = 302;

// The first key that the player has given to a command; 0 without one.
uint32_t UiInputGetKey(uint32_t command);
// Its name. Without a key the first is empty, and the second that of the command.
CodedView UiInputGetKeyName(uint32_t command);
CodedView UiInputGetKeyOrCommandName(uint32_t command);

// Of the active gamepad; 0 without one.
uint32_t UiInputGetGamepadFamily();

struct UiInputGlyph {
    HFrameImageList list;
    uint32_t image = 0;
    // One of these says what it shows.
    std::optional<uint32_t> key = {};
    std::optional<FrameGamepadBinding> binding = {};
};
// The gamepad's button while one is active, else the key. Only digits and function keys have a glyph.
std::optional<UiInputGlyph> UiInputGetCommandGlyph(uint32_t command);
UiInputGlyph UiInputGetGamepadButtonImage(uint32_t button);
