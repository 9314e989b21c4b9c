// Stored texts. A string file holds the records of consecutive text ids back to back, and nothing else. Each
// is a header and a body of characters, packed with as few bits as the text's alphabet needs; index 0 ends
// the text.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "Base/Rtl/Array.h"

struct TextRecordHeader {
    uint16_t bytes;     // of the whole record
    uint16_t baseChar;  // of the index TEXT_RECORD_BASE; 0 with 16 bits: the body is plain UTF-16
    uint8_t bits;       // of an index, 1 to 16
    uint8_t unused;
};
static_assert(sizeof(TextRecordHeader) == 6);

// The indices 1 to 31 stand for these, in every text.
constexpr std::u16string_view TEXT_RECORD_CHARS = u"0123456strnum()[]<>%#/:-'\" ,.!\n";
constexpr uint32_t TEXT_RECORD_BASE = 32;
static_assert(TEXT_RECORD_CHARS.size() + 1 == TEXT_RECORD_BASE);

// The record that the bytes begin with; empty when there is no sound one.
std::span<const std::byte> TextRecordFind(std::span<const std::byte> bytes);

class CTextRecordReader {
public:
    // `record` comes from TextRecordFind. A security value other than 0 deciphers the text. What shows
    // control characters is damaged or was read with the wrong key: it goes to the log, and the text is
    // empty.
    void Read(std::span<const std::byte> record, uint64_t security, std::u16string& text);

private:
    ByteArray m_plain;
};
