// Tables with the name, the range and the initial value of each preference.
#pragma once

#include <array>
#include <span>

#include "Base/Os/Window/Key.h"
#include "Vq/Pref/PrefIds.h"

enum EPrefLocation : uint8_t {
    PREF_LOCATION_LOCAL,  // this computer's profile
    PREF_LOCATION_CHAR,   // on the server, with the character
    PREF_LOCATION_ACCT,   // on the server, with the account
    PREF_LOCATIONS,
};

struct PrefFlagInfo {
    const char16_t* name = nullptr;  // in the profile; null if the server keeps the flag
    EPrefLocation location = PREF_LOCATION_ACCT;
    bool initial = false;
};
extern const std::array<PrefFlagInfo, PREF_FLAGS> PREF_FLAG_INFO;

// The profile's numbers may differ from the program's. An unknown number stands for the first row.
struct PrefMapping {
    uint32_t value, stored;
};
struct PrefValueInfo {
    const char16_t* name;
    uint32_t initial, lowest, highest;
    std::span<const PrefMapping> mapping = {};
};
extern const std::array<PrefValueInfo, PREF_VALUES> PREF_VALUE_INFO;

struct PrefEnumInfo {
    const char16_t* name;
    int32_t initial, lowest, highest;
};
extern const std::array<PrefEnumInfo, PREF_ENUMS> PREF_ENUM_INFO;

extern const std::array<const char16_t*, PREF_STRINGS> PREF_STRING_NAMES;

// For each key: the command it gives, or else a key (itself, another one, or KEY_NONE).
using PrefKeys = std::array<uint32_t, KEYS>;
extern const PrefKeys PREF_DEFAULT_KEYS;
bool PrefCanKeyGive(uint32_t code);
