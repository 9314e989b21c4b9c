// The most gold that a character can carry, and that his account can store. Servers use the same limits.
#pragma once

#include <cstdint>

constexpr uint32_t GOLD_PER_PLATINUM = 1000;
constexpr uint32_t GOLD_CARRIED_MAX = 100'000, GOLD_STORAGE_MAX = 1'000'000;
