#include "Vq/Pref/Pref.h"

#include <algorithm>
#include <cmath>

#include "Base/Os/Locale.h"
#include "Vq/Pref/PrefState.h"

PrefWindow PrefGetInitialWindow(uint32_t pref) {
    const bool isHud = pref < PREF_WINDOW_HUD_TERM;
    return {PREF_WINDOW_UNPLACED | (isHud ? PREF_WINDOW_VISIBLE : 0u), {}};
}

PrefState::PrefState() {
    for (uint32_t i = 0; i < PREF_FLAGS; ++i) flags[i] = PREF_FLAG_INFO[i].initial;
    for (uint32_t i = 0; i < PREF_VALUES; ++i) values[i] = PREF_VALUE_INFO[i].initial;
    for (uint32_t i = 0; i < PREF_ENUMS; ++i) enums[i] = PREF_ENUM_INFO[i].initial;
    for (uint32_t i = 0; i < PREF_WINDOWS; ++i) windows[i] = PrefGetInitialWindow(i);
    values[PREF_VALUE_LANGUAGE] = values[PREF_VALUE_LANGUAGE_AUDIO] =
        static_cast<uint32_t>(OsGetUserLanguage());
}

PrefModule& PrefGetModule() {
    static PrefModule s_module;
    return s_module;
}

namespace {

PrefState& State() { return PrefGetModule().state; }

template <class T, class U>
void Change(T&& place, const U& value, EPrefLocation location, EPrefKind kind, uint32_t pref) {
    if (place == value) return;
    place = value;
    PrefGetModule().changed.set(location);
    PrefGetModule().Tell(kind, pref);
}

}  // namespace

bool PrefGetFlag(EPrefFlag pref) {
    ASSERT(pref < PREF_FLAGS);
    return State().flags[pref];
}

void PrefSetFlag(EPrefFlag pref, bool value) {
    ASSERT(pref < PREF_FLAGS);
    Change(State().flags[pref], value, PREF_FLAG_INFO[pref].location, PREF_KIND_FLAG, pref);
}

uint32_t PrefGetValue(EPrefValue pref) {
    ASSERT(pref < PREF_VALUES);
    return State().values[pref];
}

void PrefSetValue(EPrefValue pref, uint32_t value) {
    ASSERT(pref < PREF_VALUES);
    const PrefValueInfo& info = PREF_VALUE_INFO[pref];
    Change(State().values[pref], std::clamp(value, info.lowest, info.highest), PREF_LOCATION_LOCAL,
           PREF_KIND_VALUE, pref);
}

int32_t PrefGetEnum(EPrefEnum pref) {
    ASSERT(pref < PREF_ENUMS);
    return State().enums[pref];
}

void PrefSetEnum(EPrefEnum pref, int32_t value) {
    ASSERT(pref < PREF_ENUMS);
    const PrefEnumInfo& info = PREF_ENUM_INFO[pref];
    Change(State().enums[pref], std::clamp(value, info.lowest, info.highest), PREF_LOCATION_LOCAL,
           PREF_KIND_ENUM, pref);
}

const std::u16string& PrefGetString(EPrefString pref) {
    ASSERT(pref < PREF_STRINGS);
    return State().strings[pref];
}

void PrefSetString(EPrefString pref, std::u16string_view text) {
    ASSERT(pref < PREF_STRINGS);
    text = text.substr(0, std::min(text.find(u'\0'), PREF_STRING_LENGTH_MAX));
    Change(State().strings[pref], text, PREF_LOCATION_LOCAL, PREF_KIND_STRING, pref);
}

bool PrefWindowEqual(const PrefWindow& a, const PrefWindow& b) {
    const auto isSame = [](float x, float y) { return std::round(x) == std::round(y); };
    return a.flags == b.flags && std::ranges::equal(a.offsets, b.offsets, isSame);
}

const PrefWindow& PrefGetWindow(EPrefWindow pref) {
    ASSERT(pref < PREF_WINDOWS);
    return State().windows[pref];
}

void PrefSetWindow(EPrefWindow pref, const PrefWindow& window) {
    ASSERT(pref < PREF_WINDOWS);
    PrefWindow& place = State().windows[pref];
    if (place.flags == window.flags && place.offsets == window.offsets) return;
    ASSERT(std::ranges::all_of(window.offsets, [](float offset) { return std::isfinite(offset); }));
    place = window;
    PrefGetModule().changed.set(PREF_LOCATION_LOCAL);
    PrefGetModule().Tell(PREF_KIND_WINDOW, pref);
}

bool PrefIsWindowDefault(EPrefWindow pref) {
    return PrefWindowEqual(PrefGetWindow(pref), PrefGetInitialWindow(pref));
}

void PrefResetWindow(EPrefWindow pref) { PrefSetWindow(pref, PrefGetInitialWindow(pref)); }

bool PrefIsWindowVisible(EPrefWindow pref) { return PrefGetWindow(pref).flags & PREF_WINDOW_VISIBLE; }

void PrefSetWindowVisible(EPrefWindow pref, bool visible) {
    PrefWindow window = PrefGetWindow(pref);
    window.flags = (window.flags & ~PREF_WINDOW_VISIBLE) | (visible ? PREF_WINDOW_VISIBLE : 0u);
    PrefSetWindow(pref, window);
}

const PrefKeys& PrefGetKeys() { return State().keys; }

void PrefSetKeys(const PrefKeys& keys) {
    ASSERT(std::ranges::all_of(keys, PrefCanKeyGive));
    Change(State().keys, keys, PREF_LOCATION_ACCT, PREF_KIND_KEYS, 0);
}

uint32_t PrefGetChatFilterLevel() {
    const uint32_t territory = PrefGetValue(PREF_VALUE_TERRITORY);
    return territory == 5 || territory == 6 ? 3 : State().chatFilterLevel;
}

void PrefSetChatFilterLevel(uint32_t level) {
    uint32_t& place = State().chatFilterLevel;
    if (place == level) return;
    place = std::min(level, 3u);
    PrefGetModule().changed.set(PREF_LOCATION_ACCT);
}

uint32_t PrefGetPostProcessFlags() {
    constexpr uint32_t basic = 0x1D, bloomHd = 0x02, fxaa = 0x20, ssao = 0x40;
    return basic | (PrefGetFlag(PREF_FLAG_POST_PROC_BLOOM_HD) ? bloomHd : 0) |
           (PrefGetFlag(PREF_FLAG_POST_PROC_FXAA) ? fxaa : 0) |
           (PrefGetFlag(PREF_FLAG_POST_PROC_SSAO) ? ssao : 0);
}

PrefDisplayDefaults PrefGetDisplayDefaults(uint32_t videoMemoryMiB) {
    if (videoMemoryMiB >= 1024) return {true, true, true, 3, 4, 3, 0};
    if (videoMemoryMiB >= 256) return {false, true, false, 2, 3, 3, 0};
    if (videoMemoryMiB >= 128) return {false, false, false, 1, 2, 2, 0};
    return {false, false, false, 0, 1, 1, 1};
}

void PrefSetObserver(std::function<void(EPrefKind kind, uint32_t pref)> observer) {
    PrefGetModule().observer = std::move(observer);
}
