#include "Engine/Text/TextRecord.h"

#include "Base/Crypt/Crypt.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Str.h"
#include "Engine/Text/CodedWriter.h"

namespace {

void Unpack(std::span<const std::byte> body, const TextRecordHeader& header, std::u16string& text) {
    const size_t count = body.size() * 8 / header.bits + 1;
    const uint32_t mask = (1u << header.bits) - 1;
    uint32_t rack = 0, held = 0;
    size_t at = 0;
    for (size_t i = 0; i < count; ++i) {
        for (; held <= 24; held += 8) rack |= (at < body.size() ? uint32_t(body[at++]) : 0) << held;
        const uint32_t index = rack & mask;
        if (!index) return;
        rack >>= header.bits;
        held -= header.bits;
        text += index < TEXT_RECORD_BASE ? TEXT_RECORD_CHARS[index - 1]
                                         : static_cast<char16_t>(header.baseChar + index - TEXT_RECORD_BASE);
    }
}

}  // namespace

std::span<const std::byte> TextRecordFind(std::span<const std::byte> bytes) {
    const auto header = ByteCursor(bytes).Read<TextRecordHeader>();
    if (!header || header->bytes < sizeof(*header) || header->bytes > bytes.size()) return {};
    if (header->bits < 1 || header->bits > 16) return {};
    return bytes.first(header->bytes);
}

void CTextRecordReader::Read(std::span<const std::byte> record, uint64_t security, std::u16string& text) {
    text.clear();
    ByteCursor cursor(record);
    const auto header = cursor.Read<TextRecordHeader>();
    ASSERT(header);
    std::span<const std::byte> body = record.subspan(sizeof(*header));
    if (security) {
        m_plain.Clear();
        m_plain.Append(body);
        CCryptKey(CptKeyDerive(std::as_bytes(std::span(&security, 1)))).Crypt(m_plain);
        body = m_plain;
    }
    if (!header->baseChar && header->bits == 16 && body.size() % 2 == 0) {
        text.resize(body.size() / 2);
        std::memcpy(text.data(), body.data(), body.size());
        text.resize(StrUntilZero(text).size());
    } else {
        Unpack(body, *header, text);
    }
    if (!TextCheckPrintable(text)) text.clear();
}
