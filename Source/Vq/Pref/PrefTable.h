// What there is to know of each preference, as constant tables.
#pragma once

#include <array>
#include <span>

#include "Base/Os/Window/Key.h"
#include "Vq/Pref/PrefIds.h"

enum EPrefLocation : uint8_t {
    PREF_LOCATION_LOCAL,  // this computer's profile
    PREF_LOCATION_CHAR,   // the server's, with the character
    PREF_LOCATION_ACCT,   // the server's, with the account
    PREF_LOCATIONS,
};

struct PrefFlagInfo {
    const char16_t* name = nullptr;  // in the profile; null for what the server keeps
    EPrefLocation location = PREF_LOCATION_ACCT;
    bool initial = false;
};
extern const std::array<PrefFlagInfo, PREF_FLAGS> PREF_FLAG_INFO;

// The profile may hold other numbers than the program uses. Of a number that has no row, the first counts.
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

// For each key the command that it gives, else a key: itself, another, or KEY_NONE.
using PrefKeys = std::array<uint32_t, KEYS>;
constexpr uint32_t PREF_KEY_CODES = 298;  // keys below 128, then commands
extern const PrefKeys PREF_DEFAULT_KEYS;
