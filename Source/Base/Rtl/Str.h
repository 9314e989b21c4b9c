// Text. Inside the program it is UTF-16; paths, the log and everything toward the system are UTF-8. Strings
// own (std::u16string, std::string), views borrow, and every function here takes views. Formatting is in
// Format.h.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

// The text behind what a zero-terminated or fixed-size record field holds.
inline std::u16string_view StrUntilZero(std::u16string_view text) { return text.substr(0, text.find(u'\0')); }
inline std::string_view StrUntilZero(std::string_view text) { return text.substr(0, text.find('\0')); }

// Conversions never fail: what has no counterpart becomes U+FFFD.
std::string StrToUtf8(std::u16string_view text);
std::u16string StrFromUtf8(std::string_view text);
// A text file's contents: UTF-16 when its byte-order mark says so, else UTF-8.
std::u16string StrFromFile(std::span<const std::byte> bytes);

// ASCII letters only, as keys, names of sections and tags want it.
template <class Char>
constexpr Char StrCharToUpper(Char c) {
    return c >= Char('a') && c <= Char('z') ? static_cast<Char>(c - 0x20) : c;
}
constexpr char StrCharToLower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 0x20) : c; }
// Also the Latin-1 letters U+00C0–U+00D6 and U+00D9–U+00DD.
constexpr char16_t StrCharToLower(char16_t c) {
    const bool upper = (c >= u'A' && c <= u'Z') || (c >= 0xC0 && c <= 0xD6) || (c >= 0xD9 && c <= 0xDD);
    return upper ? static_cast<char16_t>(c + 0x20) : c;
}
// Changes A–Z only.
std::string StrLower(std::string text);
std::u16string StrLower(std::u16string text);
// Whether names may hold the character: letters of every script that the game's languages use.
bool StrCharIsLetter(char16_t c);

// −1, 0 or 1, by unsigned code units. The I forms ignore the case of A–Z.
int StrCmp(std::u16string_view a, std::u16string_view b);
int StrCmp(std::string_view a, std::string_view b);
int StrCmpI(std::u16string_view a, std::u16string_view b);
int StrCmpI(std::string_view a, std::string_view b);
// Position of the first occurrence without regard to the case of A–Z, or npos.
size_t StrFindI(std::u16string_view text, std::u16string_view part);

// The text between the blanks at its ends.
std::u16string_view StrTrim(std::u16string_view text, std::u16string_view blanks = u" \t\r\n");
std::string_view StrTrim(std::string_view text, std::string_view blanks = " \t\r\n");

// Makes one line of what others have written, in place, and returns its new length. What would begin another
// line becomes a blank; other control characters go, and so do the marks that turn the direction of writing.
size_t StrFlatten(std::span<char16_t> text);

// Hashes end at a zero. Other data is derived from their values, so they never change.
uint32_t StrHash(std::u16string_view text);
uint32_t StrHash(std::string_view text);
uint32_t StrHashI(std::u16string_view text);

// The number at the start of the text, which is moved behind it; none when there are no digits or it does
// not fit. Base 0 reads the prefix: 0x is hexadecimal, another leading 0 octal.
std::optional<uint32_t> StrToUnsigned(std::u16string_view& text, int base = 10);
std::optional<uint32_t> StrToUnsigned(std::string_view& text, int base = 10);

// Takes the next token and moves the text behind it; none at the end. Leading separators are skipped, and
// a token in double quotes may hold them.
std::optional<std::u16string> StrTokenize(std::u16string_view& text, std::u16string_view separators);
