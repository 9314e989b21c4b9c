// Which keys the gamepad's buttons press, and the modifiers that switch between the mappings.
#include "Engine/Frame/Input/IFrameGamepad.h"

namespace {

using ButtonMapping = std::array<FrameGamepadKeys, GAMEPAD_BUTTON_COUNT>;

struct Mapping {
    std::array<ButtonMapping, FRAME_GAMEPAD_MODIFIERS> base = {}, effective = {};
    std::array<std::array<uint32_t, GAMEPAD_AXIS_COUNT>, FRAME_GAMEPAD_MODIFIERS> axisActions = {};
    bool hasOverrides = false;
    std::array<uint32_t, FRAME_GAMEPAD_MODIFIERS> modifierKeys = {};
    TArray<uint32_t> modifiers;  // that are on; the last one counts
    bool isLatched = false;
} s_mapping;

uint32_t FindModifier(uint32_t key) {
    for (uint32_t modifier = 1; key && modifier < FRAME_GAMEPAD_MODIFIERS; ++modifier)
        if (s_mapping.modifierKeys[modifier] == key) return modifier;
    return FRAME_GAMEPAD_MODIFIER_NONE;
}

// Changes which are on, and tells everybody when another counts now.
template <class Function>
void ChangeModifiers(Function change) {
    const uint32_t before = IFrameGamepadGetModifier();
    change(s_mapping.modifiers);
    const uint32_t after = IFrameGamepadGetModifier();
    if (before == after) return;
    if (before) IFrameBroadcast(FRAME_MSG_GAMEPAD_MODIFIER, {before, false});
    if (after) IFrameBroadcast(FRAME_MSG_GAMEPAD_MODIFIER, {after, true});
}

void RemoveModifier(TArray<uint32_t>& modifiers, uint32_t modifier) {
    modifiers.RemoveIf([&](uint32_t other) { return other == modifier; });
}

}  // namespace

uint32_t IFrameGamepadGetModifier() {
    return s_mapping.modifiers.IsEmpty() ? FRAME_GAMEPAD_MODIFIER_NONE : s_mapping.modifiers.Top();
}

FrameGamepadKeys IFrameGamepadGetKeys(uint32_t button) {
    // A modifier's button stays one in every mapping.
    const uint32_t plain = s_mapping.effective[FRAME_GAMEPAD_MODIFIER_NONE][button].press;
    return FindModifier(plain) ? FrameGamepadKeys{plain}
                               : s_mapping.effective[IFrameGamepadGetModifier()][button];
}

uint32_t IFrameGamepadGetAxisAction(uint32_t axis) {
    return s_mapping.axisActions[IFrameGamepadGetModifier()][axis];
}

bool IFrameGamepadModifierDown(uint32_t key, uint32_t repeat) {
    const uint32_t modifier = FindModifier(key);
    if (!modifier || repeat) return modifier;
    const bool switchesOff = s_mapping.isLatched && IFrameGamepadGetModifier() == modifier;
    ChangeModifiers([&](TArray<uint32_t>& modifiers) {
        if (s_mapping.isLatched) modifiers.Clear();
        RemoveModifier(modifiers, modifier);
        if (!switchesOff) modifiers.Add(modifier);
    });
    return true;
}

bool IFrameGamepadModifierUp(uint32_t key) {
    const uint32_t modifier = FindModifier(key);
    if (modifier && !s_mapping.isLatched)
        ChangeModifiers([&](TArray<uint32_t>& modifiers) { RemoveModifier(modifiers, modifier); });
    return modifier;
}

void IFrameGamepadSetOverrides(std::span<const FrameGamepadOverride> overrides) {
    s_mapping.effective = s_mapping.base;
    for (const auto& [button, key, modifier] : overrides) s_mapping.effective[modifier][button] = {key};
    if (std::exchange(s_mapping.hasOverrides, !overrides.empty()) != !overrides.empty())
        IFrameBroadcast(FRAME_MSG_GAMEPAD_MAPPING);
}

void IFrameGamepadMappingReset() { s_mapping = {}; }

void FrameSetGamepadMapping(uint32_t modifier,
                            std::span<const FrameGamepadKeys, GAMEPAD_BUTTON_COUNT> buttons,
                            std::span<const uint32_t, GAMEPAD_AXIS_COUNT> axisActions) {
    ASSERT(modifier < FRAME_GAMEPAD_MODIFIERS);
    std::ranges::copy(buttons, s_mapping.base[modifier].begin());
    s_mapping.effective[modifier] = s_mapping.base[modifier];
    std::ranges::copy(axisActions, s_mapping.axisActions[modifier].begin());
}

TArray<FrameGamepadBinding> FrameFindGamepadBinding(uint32_t key) {
    TArray<FrameGamepadBinding> bindings;
    for (uint32_t modifier = 0; key && modifier < FRAME_GAMEPAD_MODIFIERS; ++modifier)
        for (uint32_t button = 0; button < GAMEPAD_BUTTON_COUNT; ++button) {
            const FrameGamepadKeys& keys = s_mapping.effective[modifier][button];
            if (keys.press == key) bindings.Add({modifier, button, FRAME_GAMEPAD_SLOT_PRESS});
            if (keys.tap == key) bindings.Add({modifier, button, FRAME_GAMEPAD_SLOT_TAP});
            if (keys.hold == key) bindings.Add({modifier, button, FRAME_GAMEPAD_SLOT_HOLD});
        }
    return bindings;
}

void FrameSetGamepadModifierKeys(std::span<const uint32_t, FRAME_GAMEPAD_MODIFIERS> keys) {
    if (IFrameGamepadIsEnabled()) std::ranges::copy(keys, s_mapping.modifierKeys.begin());
}

uint32_t FrameGetGamepadModifierKey(uint32_t modifier) {
    ASSERT(modifier > FRAME_GAMEPAD_MODIFIER_NONE && modifier < FRAME_GAMEPAD_MODIFIERS);
    return s_mapping.modifierKeys[modifier];
}

bool FrameIsGamepadModifierActive(uint32_t modifier) {
    return modifier == FRAME_GAMEPAD_MODIFIER_NONE || modifier == IFrameGamepadGetModifier();
}

void FrameSetGamepadModifierLatch(bool latch) {
    s_mapping.isLatched = latch;
    if (!latch) ChangeModifiers([](TArray<uint32_t>& modifiers) { modifiers.Clear(); });
}
