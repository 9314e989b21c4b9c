#include "Base/Crypt/Crypt.h"

#include <gtest/gtest.h>

#include <string_view>

#include "Base/Rtl/Format.h"

namespace {

std::span<const std::byte> Bytes(std::string_view text) { return std::as_bytes(std::span(text)); }

std::string Hex(std::span<const std::byte> bytes) {
    std::string text;
    for (const std::byte byte : bytes) StrAppendf(text, "%02x", byte);
    return text;
}

}  // namespace

TEST(Crypt, HashesGiveThePublishedValues) {
    EXPECT_EQ(Hex(CptSha1(Bytes("abc"))), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(Hex(CptSha256(Bytes("abc"))),
              "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(Hex(CptKeyDerive({})), "da39a3ee5e6b4b0d3255bfef95601890afd80709");
}

TEST(Crypt, Rc4GivesThePublishedStreams) {
    const struct {
        std::string_view key, text, cipher;
    } cases[] = {
        {"Key", "Plaintext", "bbf316e8d940af0ad3"},
        {"Secret", "Attack at dawn", "45a01f645fc35b383552544b9bf5"},
    };
    for (const auto& c : cases) {
        std::string text(c.text);
        CCryptKey key(Bytes(c.key));
        const auto data = std::as_writable_bytes(std::span(text));
        key.Crypt(data.first(3));
        key.Crypt(data.subspan(3));  // goes on where the first call ended
        EXPECT_EQ(Hex(data), c.cipher);
    }
}

TEST(Crypt, WipesWholeTexts) {
    std::u16string password = u"a password that is too long to lie inside the string";
    password.resize(password.size() - 10);
    const char16_t* memory = password.data();
    const size_t capacity = password.capacity();
    MemWipe(password);
    EXPECT_TRUE(password.empty());
    EXPECT_EQ(std::u16string(memory, capacity), std::u16string(capacity, u'\0'));
}
