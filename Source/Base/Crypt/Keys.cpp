#include "Base/Crypt/Keys.h"

#include <openssl/bn.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <charconv>
#include <memory>

#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Format.h"

namespace {

// A safe prime, so 1 and −1 are the only values of a small order. The generator is a square, and gives away
// no bit of an exponent.
constexpr char DH_PRIME[] =
    "FBBE9F7EE4AE6CFD93B029AC9BC431CE98108755E180389A52604FB87019B6A0"
    "65DE49E196104A4D5C34EC2CBB72D898447A02033F304789EC885A0F8293173B";
constexpr DhNumber DH_GENERATOR = {std::byte{4}};

// The library would tear itself down as the process ends, under the feet of a network thread that still runs.
const int s_libraryStays = OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);

using BigNumber = std::unique_ptr<BIGNUM, decltype(&BN_clear_free)>;

const uint8_t* Octets(std::span<const std::byte> bytes) {
    return reinterpret_cast<const uint8_t*>(bytes.data());
}
uint8_t* WritableOctets(std::span<std::byte> bytes) { return reinterpret_cast<uint8_t*>(bytes.data()); }

BigNumber ToBig(const DhNumber& number) {
    return {BN_lebin2bn(Octets(number), DH_BYTES, nullptr), BN_clear_free};
}

BigNumber GetPrime() {
    BIGNUM* prime = nullptr;
    BN_hex2bn(&prime, DH_PRIME);
    return {prime, BN_clear_free};
}

DhNumber Power(const DhNumber& base, const DhNumber& exponent) {
    const std::unique_ptr<BN_CTX, decltype(&BN_CTX_free)> context(BN_CTX_new(), BN_CTX_free);
    const BigNumber power(BN_new(), BN_clear_free);
    ASSERT(BN_mod_exp_mont_consttime(power.get(), ToBig(base).get(), ToBig(exponent).get(), GetPrime().get(),
                                     context.get(), nullptr));
    DhNumber result;
    BN_bn2lebinpad(power.get(), WritableOctets(result), DH_BYTES);
    return result;
}

}  // namespace

void CptRandom(std::span<std::byte> bytes) {
    ASSERT(RAND_bytes(WritableOctets(bytes), static_cast<int>(bytes.size())) == 1);
}

std::span<const std::byte> CptBytes(std::string_view text) { return std::as_bytes(std::span(text)); }

bool CptIsEqual(std::span<const std::byte> a, std::span<const std::byte> b) {
    return a.size() == b.size() && !CRYPTO_memcmp(a.data(), b.data(), a.size());
}

Sha256Hash CptHmac(std::span<const std::byte> key, std::span<const std::byte> data) {
    Sha256Hash hash;
    ASSERT(HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), Octets(data), data.size(),
                WritableOctets(hash), nullptr));
    return hash;
}

Sha256Hash CptPbkdf2(std::span<const std::byte> password, std::span<const std::byte> salt,
                     uint32_t iterations) {
    Sha256Hash hash;
    ASSERT(PKCS5_PBKDF2_HMAC(reinterpret_cast<const char*>(password.data()),
                             static_cast<int>(password.size()), Octets(salt), static_cast<int>(salt.size()),
                             static_cast<int>(iterations), EVP_sha256(), sizeof(hash), WritableOctets(hash)));
    return hash;
}

DhNumber CptDhGetPublic(const DhNumber& privateValue) { return Power(DH_GENERATOR, privateValue); }

std::optional<DhNumber> CptDhAgree(const DhNumber& privateValue, const DhNumber& otherPublic) {
    const BigNumber other = ToBig(otherPublic);
    const BigNumber minusOne = GetPrime();
    BN_sub_word(minusOne.get(), 1);
    if (BN_cmp(other.get(), BN_value_one()) <= 0 || BN_cmp(other.get(), minusOne.get()) >= 0) return {};
    return Power(otherPublic, privateValue);
}

std::string CptToHex(std::span<const std::byte> bytes) {
    std::string text;
    for (const std::byte byte : bytes) StrAppendf(text, "%02x", byte);
    return text;
}

std::string CptToBase64(std::span<const std::byte> bytes) {
    std::string text((bytes.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), Octets(bytes), static_cast<int>(bytes.size()));
    return text;
}

bool CptFromHex(std::string_view text, std::span<std::byte> bytes) {
    if (text.size() != 2 * bytes.size()) return false;
    for (size_t i = 0; i < bytes.size(); ++i) {
        const char* digits = &text[2 * i];
        if (std::from_chars(digits, digits + 2, WritableOctets(bytes)[i], 16).ptr != digits + 2) return false;
    }
    return true;
}
