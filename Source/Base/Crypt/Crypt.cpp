#include "Base/Crypt/Crypt.h"

#include <openssl/crypto.h>
#include <openssl/sha.h>

#include <numeric>
#include <utility>

#include "Base/Rtl/Assert.h"

namespace {

const uint8_t* HashedOctets(std::span<const std::byte> bytes) {
    return reinterpret_cast<const uint8_t*>(bytes.data());
}

}  // namespace

Sha1Hash CptSha1(std::span<const std::byte> bytes) {
    Sha1Hash hash;
    SHA1(HashedOctets(bytes), bytes.size(), reinterpret_cast<uint8_t*>(hash.data()));
    return hash;
}

Sha256Hash CptSha256(std::span<const std::byte> bytes) {
    Sha256Hash hash;
    SHA256(HashedOctets(bytes), bytes.size(), reinterpret_cast<uint8_t*>(hash.data()));
    return hash;
}

CCryptKey::CCryptKey(std::span<const std::byte> key) {
    ASSERT(!key.empty() && key.size() <= m_state.size());
    std::iota(m_state.begin(), m_state.end(), uint8_t(0));
    uint8_t j = 0;
    for (size_t i = 0; i < m_state.size(); ++i) {
        j = static_cast<uint8_t>(j + m_state[i] + std::to_integer<uint8_t>(key[i % key.size()]));
        std::swap(m_state[i], m_state[j]);
    }
}

CCryptKey::~CCryptKey() { MemWipe(std::as_writable_bytes(std::span(m_state))); }

void CCryptKey::Crypt(std::span<std::byte> data) {
    uint8_t i = m_i, j = m_j;
    for (std::byte& byte : data) {
        const uint8_t a = m_state[++i];
        j = static_cast<uint8_t>(j + a);
        const uint8_t b = m_state[j];
        m_state[i] = b;
        m_state[j] = a;
        byte ^= std::byte(m_state[static_cast<uint8_t>(a + b)]);
    }
    m_i = i;
    m_j = j;
}

void MemWipe(std::span<std::byte> memory) { OPENSSL_cleanse(memory.data(), memory.size()); }
