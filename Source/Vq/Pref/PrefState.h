// The values of the preferences, for this folder alone.
#pragma once

#include <bitset>

#include "Vq/Pref/PrefStore.h"

struct PrefState {
    PrefState();

    std::bitset<PREF_FLAGS> flags;
    std::array<uint32_t, PREF_VALUES> values;
    std::array<int32_t, PREF_ENUMS> enums;
    std::array<std::u16string, PREF_STRINGS> strings;
    std::array<PrefWindow, PREF_WINDOWS> windows;
    PrefKeys keys = PREF_DEFAULT_KEYS;
    uint32_t chatFilterLevel = 1;
};

struct PrefModule {
    PrefState state;
    std::bitset<PREF_LOCATIONS> changed;  // since the last flush
    std::function<void(EPrefKind, uint32_t)> observer;
    std::array<std::function<void(std::span<const std::byte>)>, PREF_LOCATIONS> senders;

    void Tell(EPrefKind kind, uint32_t pref) const {
        if (observer) observer(kind, pref);
    }
};
PrefModule& PrefGetModule();

PrefWindow PrefGetInitialWindow(uint32_t pref);
