// The program-wide byte hash. Stored data and terrain are derived from its values, so its table never
// changes. For a key of several parts, continue from the hash of the part before.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <type_traits>

constexpr uint32_t HASH_SEED = 0x325D1EAE;

uint32_t HashBytes(std::span<const std::byte> bytes, uint32_t seed = HASH_SEED);

// The hash of a plain value's bytes. The type must have no padding.
template <class T>
uint32_t HashValue(const T& value, uint32_t seed = HASH_SEED) {
    static_assert(std::has_unique_object_representations_v<T>);
    return HashBytes(std::as_bytes(std::span(&value, 1)), seed);
}

uint32_t CrcCompute(uint32_t running, std::span<const std::byte> bytes);  // CRC-32; starts at 0
