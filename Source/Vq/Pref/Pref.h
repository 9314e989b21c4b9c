// Preferences: the player's choices for this computer, for the account and for the character. For the
// interactive thread. Values out of range are clamped.
//
//     if (PrefGetFlag(PREF_FLAG_VERTICAL_SYNC)) ...
//     PrefSetValue(PREF_VALUE_VOL_MASTER, 50);
#pragma once

#include <functional>
#include <string>

#include "Base/Rtl/Result.h"
#include "Vq/Pref/PrefTable.h"

bool PrefGetFlag(EPrefFlag pref);
void PrefSetFlag(EPrefFlag pref, bool value);

uint32_t PrefGetValue(EPrefValue pref);
void PrefSetValue(EPrefValue pref, uint32_t value);

int32_t PrefGetEnum(EPrefEnum pref);
void PrefSetEnum(EPrefEnum pref, int32_t value);

constexpr size_t PREF_STRING_LENGTH_MAX = 256;
// May contain any units but 0, even invalid UTF-16.
const std::u16string& PrefGetString(EPrefString pref);
void PrefSetString(EPrefString pref, std::u16string_view text);

enum EPrefWindowFlag : uint32_t {
    PREF_WINDOW_VISIBLE = 1,
    PREF_WINDOW_UNPLACED = 2,  // the layout decides the position
    // The edges of the parent from which the offsets count.
    PREF_WINDOW_LEFT = 4,
    PREF_WINDOW_TOP = 8,
    PREF_WINDOW_RIGHT = 0x10,
    PREF_WINDOW_BOTTOM = 0x20,
    PREF_WINDOW_PINNED = 0x40,
};
struct PrefWindow {
    uint32_t flags;  // EPrefWindowFlag
    std::array<float, 4> offsets;
};
// Whether flags and rounded offsets are the same.
bool PrefWindowEqual(const PrefWindow& a, const PrefWindow& b);
const PrefWindow& PrefGetWindow(EPrefWindow pref);
void PrefSetWindow(EPrefWindow pref, const PrefWindow& window);
bool PrefIsWindowDefault(EPrefWindow pref);
void PrefResetWindow(EPrefWindow pref);
bool PrefIsWindowVisible(EPrefWindow pref);
void PrefSetWindowVisible(EPrefWindow pref, bool visible);

const PrefKeys& PrefGetKeys();
void PrefSetKeys(const PrefKeys& keys);

// 0 to 3. Always 3 in territories that require it.
uint32_t PrefGetChatFilterLevel();
void PrefSetChatFilterLevel(uint32_t level);

// The effects that PostProcInit may use.
uint32_t PrefGetPostProcessFlags();
// Graphics settings for a device with this much video memory.
struct PrefDisplayDefaults {
    bool forcedFiltering;
    bool postProcess;
    bool advancedPostProcess;
    uint32_t reflections;
    uint32_t shadows;
    uint32_t terrain;
    uint32_t textureLod;
};
PrefDisplayDefaults PrefGetDisplayDefaults(uint32_t videoMemoryMiB);

// `observer` is called after each change, with the preference's number in its kind. The interface uses it to
// send broadcasts.
enum EPrefKind {
    PREF_KIND_FLAG,
    PREF_KIND_VALUE,
    PREF_KIND_ENUM,
    PREF_KIND_STRING,
    PREF_KIND_WINDOW,
    PREF_KIND_KEYS
};
void PrefSetObserver(std::function<void(EPrefKind kind, uint32_t pref)> observer);
