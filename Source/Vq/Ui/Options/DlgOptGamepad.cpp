// The gamepad's page. Speeds are compared in whole hundredths, as preferences store them.
#include "Base/Rtl/Str.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Common/UiGamepad.h"
#include "Vq/Ui/Options/Assets.h"
#include "Vq/Ui/Options/IOptions.h"
#include "Vq/Ui/Options/OptPage.h"

namespace {

enum EPreset : int32_t { PRESET_SLOW, PRESET_USUAL, PRESET_FAST, PRESET_CUSTOM };

int32_t GetPresetSpeed(int32_t preset) {
    return static_cast<int32_t>(
        UiFloatToPref(UiGetGamepadSettings().cursorSpeeds[static_cast<size_t>(preset)]));
}

CodedView FormatSpeed(int32_t speed) {
    const uint32_t hundredths = MathRoundToUnsigned(100 * UiPrefToFloat(static_cast<uint32_t>(speed)));
    return TextEncodeId(TEXT_OPT_SPEED_EXACT, hundredths / 100, StrPrintf(u"%02u", hundredths % 100));
}

class CGamepadPage final : public COptPage {
public:
    void OnFrameCreate() {
        if (!PrefGetValue(PREF_VALUE_GAMEPAD_CURSOR_SPEED)) SetSpeed(GetPresetSpeed(PRESET_USUAL));
        m_look = {.headingGap = 6, .gap = 6, .leastLabelWidth = 180, .hasGoldLabels = true};
        Build({
            OptHeading(TEXT_OPT_GAMEPAD_HEADING),
            OptList(u"DropModifiers", TEXT_OPT_MODIFIERS, PREF_FLAG_ENABLE_GAMEPAD,
                    {{TEXT_OPT_MODIFIERS_HELD, false}, {TEXT_OPT_MODIFIERS_TOGGLED, true}}),
            OptList(u"DropCursorSpeed", TEXT_OPT_CURSOR_SPEED,
                    {[this] { return GetPreset(); }, [this](int32_t preset) { ChoosePreset(preset); }},
                    {{TEXT_OPT_SPEED_SLOW, PRESET_SLOW},
                     {TEXT_OPT_SPEED_USUAL, PRESET_USUAL},
                     {TEXT_OPT_SPEED_FAST, PRESET_FAST},
                     {TEXT_OPT_SPEED_CUSTOM, PRESET_CUSTOM}}),
            // The cursor's speed changes only when the slider is released, since that cursor may be
            // dragging it.
            OptSlider(u"SliderCursorSpeed", {},
                      {[this] { return GetSpeed(); }, [this](int32_t speed) { SetSpeed(speed); }},
                      {GetPresetSpeed(PRESET_SLOW), GetPresetSpeed(PRESET_FAST)})
                .OnRelease([this](int32_t speed) {
                    m_heldSpeed = speed;
                    m_isCustom = false;
                })
                .Shows(FormatSpeed),
            OptSwitch(u"ChkDynamicTargeting", TEXT_OPT_DYNAMIC_TARGETING,
                      PREF_FLAG_GAMEPAD_DYNAMIC_TARGETING),
        });
    }

private:
    int32_t GetSpeed() const { return m_heldSpeed.value_or(static_cast<int32_t>(UiGamepadGetCursorSpeed())); }

    void ChoosePreset(int32_t preset) {
        if (preset == PRESET_CUSTOM)
            m_isCustom = true;
        else
            SetSpeed(GetPresetSpeed(preset));
    }
    void SetSpeed(int32_t speed) {
        m_heldSpeed.reset();
        m_isCustom = false;
        UiSettingSet(PREF_VALUE_GAMEPAD_CURSOR_SPEED, speed);
    }

    int32_t GetPreset() const {
        int32_t preset = m_isCustom ? PRESET_CUSTOM : PRESET_SLOW;
        while (preset != PRESET_CUSTOM && GetPresetSpeed(preset) != GetSpeed()) ++preset;
        return preset;
    }

    std::optional<int32_t> m_heldSpeed;
    bool m_isCustom = false;  // chosen, though the speed is still a preset's
};

}  // namespace

constinit const TFrameProc<> DlgOptGamepadProc = FrameProcOf<CGamepadPage>("DlgOptGamepad");
