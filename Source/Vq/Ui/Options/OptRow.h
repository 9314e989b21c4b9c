// A row describes a setting: its text, its control, and where its value is stored. A page is a table of rows
// (OptPage.h).
//
//     OptSwitch(u"ChkVsync", TEXT_OPT_VSYNC, PREF_FLAG_VERTICAL_SYNC),
//     OptSlider(u"Music", TEXT_OPT_MUSIC, PREF_VALUE_VOL_MUSIC, {0, 100}).Stacked(),
#pragma once

#include "Engine/Controls/Value/CtlSlider.h"
#include "Engine/Text/Text.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/PrefTable.h"
#include "Vq/Ui/Settings/UiSettings.h"

struct OptText {
    OptText() = default;
    OptText(CodedView text) : coded(text) {}
    OptText(TextId text) : coded(TextEncodeId(text)) {}
    OptText(TTextId<0, 0> text) : coded(TextEncodeId(text)) {}

    bool operator==(const OptText&) const = default;

    CodedString coded;
};

// Where a setting's value is: in a preference, which UiSettings.h applies, or behind two functions.
struct OptValue {
    OptValue() = default;
    OptValue(std::function<int32_t()> getter, std::function<void(int32_t)> setter)
        : get(std::move(getter)), set(std::move(setter)) {}
    OptValue(std::convertible_to<UiSetting> auto setting)
        : get([=] { return UiSettingGet(setting); }),
          set([=](int32_t value) { UiSettingSet(setting, value); }) {}

    std::function<int32_t()> get;
    std::function<void(int32_t)> set;
};

struct OptChoice {
    OptText text;
    int32_t value;

    bool operator==(const OptChoice&) const = default;
};
using OptChoices = std::vector<OptChoice>;

enum EOptControl : uint8_t {
    OPT_HEADING,
    OPT_NOTE,
    OPT_SWITCH,
    OPT_LIST,
    OPT_SLIDER,
    OPT_BUTTON,
    OPT_FRAME,
};

struct OptRow {
    // Leaves the row out unless the condition holds.
    OptRow OnlyIf(bool condition) && { return With(isPresent, condition); }
    OptRow EnabledWhile(std::function<bool()> condition) && { return With(isEnabled, std::move(condition)); }
    // Puts the label above the list or slider instead of before it.
    OptRow Stacked() && { return With(isStacked, true); }
    // Puts the row beside the next: two stacked rows, or two notes.
    OptRow BesideNext() && { return With(isBesideNext, true); }
    // For a button or a frame that doesn't take the page's width.
    OptRow Centered() && { return With(isCentered, true); }
    // Texts above the two ends of a stacked slider.
    OptRow Ends(OptText low, OptText high) && { return With(ends, {std::move(low), std::move(high)}); }
    // Formats the slider's value for the text behind it.
    OptRow Shows(std::function<CodedView(int32_t)> words) && { return With(format, std::move(words)); }
    // The slider sets its value only when the player releases it. Until then it calls the function.
    OptRow OnRelease(std::function<void(int32_t)> whileHeld = [](int32_t) {}) && {
        return With(preview, std::move(whileHeld));
    }

    EOptControl control;
    std::u16string_view name = {};  // the control's frame
    OptText text = {};
    OptValue value = {};
    std::function<OptChoices()> getChoices = nullptr;
    CtlSliderRange range = {};
    std::function<void()> press = nullptr;
    FrameRecipe recipe = {};

    bool isPresent = true, isStacked = false, isBesideNext = false, isCentered = false;
    std::function<bool()> isEnabled = nullptr;
    std::pair<OptText, OptText> ends = {};
    std::function<CodedView(int32_t)> format = nullptr;
    std::function<void(int32_t)> preview = nullptr;

private:
    template <class Member>
    OptRow With(Member& member, std::type_identity_t<Member> newValue) {
        member = std::move(newValue);
        return std::move(*this);
    }
};

inline OptRow OptHeading(OptText text) { return {OPT_HEADING, u"TxtHeader", std::move(text)}; }

// A line of text that may change.
inline OptRow OptNote(std::u16string_view name, std::function<CodedView()> getText) {
    return {.control = OPT_NOTE, .name = name, .format = [=](int32_t) { return getText(); }};
}

inline OptRow OptSwitch(std::u16string_view name, OptText text, OptValue value) {
    return {OPT_SWITCH, name, std::move(text), std::move(value)};
}
// A flag that the server keeps for the account can be changed only after the log-in, which would overwrite
// it.
inline OptRow OptSwitch(std::u16string_view name, OptText text, EPrefFlag flag) {
    OptRow row = OptSwitch(name, std::move(text), OptValue(flag));
    if (PREF_FLAG_INFO[flag].location != PREF_LOCATION_LOCAL) row.isEnabled = NetGameClientIsLoggedIn;
    return row;
}
// A switch that is ticked while the flag is clear.
inline OptRow OptInvertedSwitch(std::u16string_view name, OptText text, EPrefFlag flag) {
    OptRow row = OptSwitch(name, std::move(text), flag);
    row.value = {[=] { return !UiSettingGet(flag); }, [=](int32_t isOn) { UiSettingSet(flag, !isOn); }};
    return row;
}

// A value that isn't among the choices is shown as the nearest.
inline OptRow OptList(std::u16string_view name, OptText text, OptValue value,
                      std::function<OptChoices()> getChoices) {
    return {OPT_LIST, name, std::move(text), std::move(value), std::move(getChoices)};
}
inline OptRow OptList(std::u16string_view name, OptText text, OptValue value, const OptChoices& choices) {
    return OptList(name, std::move(text), std::move(value), [=] { return choices; });
}

inline OptRow OptSlider(std::u16string_view name, OptText text, OptValue value, CtlSliderRange range) {
    return {OPT_SLIDER, name, std::move(text), std::move(value), nullptr, range};
}

inline OptRow OptButton(std::u16string_view name, OptText text, std::function<void()> press) {
    return {.control = OPT_BUTTON, .name = name, .text = std::move(text), .press = std::move(press)};
}

inline OptRow OptFrame(std::u16string_view name, FrameRecipe recipe) {
    return {.control = OPT_FRAME, .name = name, .recipe = std::move(recipe)};
}
