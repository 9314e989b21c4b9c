// Gold: how much a character carries at most, and how much his account stores. Servers keep to it too.
#pragma once

#include <cstdint>

constexpr uint32_t GOLD_PER_PLATINUM = 1000;
constexpr uint32_t GOLD_CARRIED_MAX = 100'000, GOLD_STORAGE_MAX = 1'000'000;
