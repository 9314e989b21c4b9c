// Names of keys, and the glyphs of keys and gamepad buttons that controls show beside what these do. The
// glyphs' image lists last until the frame engine stops. On the interactive thread.
//
//     if (const auto glyph = UiInputGetCommandGlyph(CONST_KEY_SKILL1))
//         FrameAddImage(m_frame, corner, glyph->list, glyph->image, FRAME_CONTENT_TOP);
#pragma once

#include "Engine/Frame/Art/FrameImageList.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Text/CodedString.h"

// The first key that the player has bound to the command; 0 without one.
uint32_t UiInputGetKey(uint32_t command);
// The name of the command's key. Without a key the first returns an empty text, the second the command's
// name.
CodedView UiInputGetKeyName(uint32_t command);
CodedView UiInputGetKeyOrCommandName(uint32_t command);

// The family of the active gamepad; 0 without one.
uint32_t UiInputGetGamepadFamily();

struct UiInputGlyph {
    HFrameImageList list;
    uint32_t image = 0;
    // What the image shows: either a key or a gamepad binding.
    std::optional<uint32_t> key = {};
    std::optional<FrameGamepadBinding> binding = {};
};
// The gamepad's button while a gamepad is active, otherwise the key. Only digits and function keys have a
// glyph.
std::optional<UiInputGlyph> UiInputGetCommandGlyph(uint32_t command);
UiInputGlyph UiInputGetGamepadButtonImage(uint32_t button);
