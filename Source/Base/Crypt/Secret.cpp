#include "Base/Crypt/Secret.h"

// Both convert a character at a time: a whole text would grow on the heap and leave its beginnings there.

CSecret::CSecret(std::u16string_view text) {
    text = StrUntilZero(text).substr(0, SECRET_MAX_UNITS);
    text.copy(m_units, SECRET_MAX_UNITS);
    for (char* out = m_utf8; !text.empty();) {
        const bool isPair = text.size() > 1 && (text[0] & 0xfc00) == 0xd800 && (text[1] & 0xfc00) == 0xdc00;
        const size_t units = isPair ? 2 : 1;
        const std::string character = StrToUtf8(text.substr(0, units));
        out += character.copy(out, character.size());
        text.remove_prefix(units);
    }
}

CSecret::~CSecret() { MemWipe(std::as_writable_bytes(std::span(this, 1))); }

CSecret CSecret::FromUtf8(std::string_view text) {
    constexpr size_t longestCharacter = 4;
    CSecret wide;
    for (size_t length = 0; !text.empty() && length < SECRET_MAX_UNITS;) {
        size_t bytes = 1;
        while (bytes < std::min(text.size(), longestCharacter) && (text[bytes] & 0xc0) == 0x80) ++bytes;
        length += StrFromUtf8(text.substr(0, bytes)).copy(wide.m_units + length, SECRET_MAX_UNITS - length);
        text.remove_prefix(bytes);
    }
    return CSecret(wide.View());
}
