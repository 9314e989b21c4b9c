// Making and agreeing on keys: random bytes, HMAC, PBKDF2 and the Diffie–Hellman exchange of message
// connections. Any thread may call.
//
//     const DhNumber mine = CptRandom<DH_BYTES>();
//     Send(CptDhGetPublic(mine));
//     const std::optional<DhNumber> shared = CptDhAgree(mine, theirPublic);
#pragma once

#include <optional>
#include <string_view>

#include "Base/Crypt/Crypt.h"

// From the system: nobody can guess them, and no test or recording can repeat them.
void CptRandom(std::span<std::byte> bytes);
template <size_t COUNT>
std::array<std::byte, COUNT> CptRandom() {
    std::array<std::byte, COUNT> bytes;
    CptRandom(bytes);
    return bytes;
}

// Takes the same time wherever they differ.
bool CptIsEqual(std::span<const std::byte> a, std::span<const std::byte> b);

std::span<const std::byte> CptBytes(std::string_view text);

// Both with SHA-256.
Sha256Hash CptHmac(std::span<const std::byte> key, std::span<const std::byte> data);
Sha256Hash CptPbkdf2(std::span<const std::byte> password, std::span<const std::byte> salt,
                     uint32_t iterations);

// Numbers of 512 bits, little-endian. That is far too few against a determined listener.
constexpr size_t DH_BYTES = 64;
using DhNumber = std::array<std::byte, DH_BYTES>;
DhNumber CptDhGetPublic(const DhNumber& privateValue);
// Nothing for a public value that would make the result foreseeable.
std::optional<DhNumber> CptDhAgree(const DhNumber& privateValue, const DhNumber& otherPublic);

// Keys in settings, addresses and documents.
std::string CptToHex(std::span<const std::byte> bytes);
std::string CptToBase64(std::span<const std::byte> bytes);
// False unless the text gives exactly so many bytes.
bool CptFromHex(std::string_view text, std::span<std::byte> bytes);
