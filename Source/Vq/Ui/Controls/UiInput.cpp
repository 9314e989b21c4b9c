#include "Vq/Ui/Controls/UiInput.h"

#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Controls/IUiSkin.h"

namespace {

// The picture has the digits from 1 to 9, then 0, then F1 to F12.
std::optional<uint32_t> GetKeyImage(uint32_t key) {
    constexpr uint32_t digits = 10;
    if (key >= KEY_F1 && key <= KEY_F12) return digits + key - KEY_F1;
    for (const uint32_t zero : {KEY_0, KEY_PAD_0})
        if (key >= zero && key < zero + digits) return (key - zero + digits - 1) % digits;
    return {};
}

}  // namespace

uint32_t UiInputGetKey(uint32_t command) {
    const TArray<uint32_t> keys = FrameEnumKeyRemap(command);
    return keys.IsEmpty() ? 0 : keys[0];
}

CodedView UiInputGetKeyName(uint32_t command) {
    const uint32_t key = UiInputGetKey(command);
    return key ? ConstKeyGetName(key) : TextEncodeId(TEXT_ID_EMPTY);
}

CodedView UiInputGetKeyOrCommandName(uint32_t command) {
    const uint32_t key = UiInputGetKey(command);
    return ConstKeyGetName(key ? key : command);
}

uint32_t UiInputGetGamepadFamily() {
    const int32_t user = FrameGetGamepadUser();
    return user < 0 ? 0 : InputGetGamepadFamily(static_cast<uint32_t>(user));
}

std::optional<UiInputGlyph> UiInputGetCommandGlyph(uint32_t command) {
    if (FrameIsGamepadActive()) {
        const TArray<FrameGamepadBinding> bindings = FrameFindGamepadBinding(command);
        if (bindings.IsEmpty()) return {};
        UiInputGlyph glyph = UiInputGetGamepadButtonImage(bindings[0].button);
        glyph.binding = bindings[0];
        return glyph;
    }
    const uint32_t key = UiInputGetKey(command);
    const std::optional<uint32_t> image = GetKeyImage(key);
    if (!image) return {};
    return UiInputGlyph{UiArtGetImages<PICTURE_KEY_GLYPHS>(), *image, key};
}

// The picture names buttons by their positions, so it serves every family of gamepads.
UiInputGlyph UiInputGetGamepadButtonImage(uint32_t button) {
    ASSERT(button < GAMEPAD_BUTTON_COUNT);
    constexpr uint32_t last = PICTURE_GAMEPAD_GLYPHS.cells.x * PICTURE_GAMEPAD_GLYPHS.cells.y - 1;
    return {UiArtGetImages<PICTURE_GAMEPAD_GLYPHS>(), button == GAMEPAD_BUTTON_NONE ? last : button - 1};
}
