// Hashes, the stream cipher of connections and protected texts, and forgetting secrets.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>

using Sha1Hash = std::array<std::byte, 20>;
using Sha256Hash = std::array<std::byte, 32>;
Sha1Hash CptSha1(std::span<const std::byte> bytes);
Sha256Hash CptSha256(std::span<const std::byte> bytes);

// The cipher key that stands for some bytes: their SHA-1. Protected texts in data files were enciphered with
// it, so another derivation would make all of them unreadable.
inline Sha1Hash CptKeyDerive(std::span<const std::byte> bytes) { return CptSha1(bytes); }

// An RC4 key with the state of its stream: enciphering and deciphering are the same, and the second call goes
// on where the first one ended. Old peers and data speak it; nothing new should.
class CCryptKey {
public:
    explicit CCryptKey(std::span<const std::byte> key);  // 1 to 256 bytes
    ~CCryptKey();

    void Crypt(std::span<std::byte> data);

private:
    std::array<uint8_t, 256> m_state;
    uint8_t m_i = 0;
    uint8_t m_j = 0;
};

// Overwrites memory that held a secret, in a way that the compiler can't leave out.
void MemWipe(std::span<std::byte> memory);
// Wipes and empties the text. Moving or copying a text leaves traces that this can't reach.
template <class Char>
void MemWipe(std::basic_string<Char>& text) {
    text.resize(text.capacity());
    MemWipe(std::as_writable_bytes(std::span(text)));
    text.clear();
}
