#include "Sandbox/TextContent.h"

#include <bit>

#include "Base/File/File.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Str.h"
#include "Engine/Text/TextRecord.h"

namespace {

constexpr std::pair<std::string_view, ETextLanguage> s_languages[] = {
    {"en", TEXT_LANGUAGE_ENGLISH},
    {"ko", TEXT_LANGUAGE_KOREAN},
    {"fr", TEXT_LANGUAGE_FRENCH},
    {"de", TEXT_LANGUAGE_GERMAN},
    {"it", TEXT_LANGUAGE_ITALIAN},
    {"es", TEXT_LANGUAGE_SPANISH},
    {"tw", TEXT_LANGUAGE_CHINESE_TRADITIONAL},
    {"cn", TEXT_LANGUAGE_CHINESE_SIMPLIFIED},
    {"ja", TEXT_LANGUAGE_JAPANESE},
    {"pl", TEXT_LANGUAGE_POLISH},
    {"ru", TEXT_LANGUAGE_RUSSIAN},
};

std::u16string ReadText(std::string_view line) {
    std::u16string text = StrFromUtf8(line);
    for (const auto& [escape, c] : {std::pair(u"\\n", u"\n"), std::pair(u"\\s", u" ")})
        for (size_t at; (at = text.find(escape)) != text.npos;) text.replace(at, 2, c);
    return text;
}

}  // namespace

Result<CTextContent> CTextContent::Parse(std::string_view source) {
    CTextContent content;
    Languages* texts = nullptr;
    for (uint32_t number = 1; !source.empty(); ++number) {
        std::string_view line = source.substr(0, source.find('\n'));
        source.remove_prefix(std::min(source.size(), line.size() + 1));
        if (line.empty() || line[0] == '#') continue;
        if (const auto textId = StrToUnsigned(line)) {
            texts = &content.m_texts[*textId];
            continue;
        }
        const auto language = std::find_if(std::begin(s_languages), std::end(s_languages),
                                           [&](const auto& known) { return line.starts_with(known.first); });
        if (!texts || language == std::end(s_languages) || line.substr(2, 1) != ":")
            return Fail("line %u: expected a text id, or a language and its text", number);
        (*texts)[language->second] = ReadText(line.substr(std::min<size_t>(line.size(), 4)));
    }
    for (const auto& [textId, languages] : content.m_texts)
        if (!languages.contains(TEXT_LANGUAGE_ENGLISH)) return Fail("text %u has no English line", textId);
    return content;
}

Result<CTextContent> CTextContent::Load() {
    const auto bytes = TRY(FileRead(FilePath::FromDisk("Sandbox/TextContent.txt")));
    return Parse({reinterpret_cast<const char*>(bytes.data()), bytes.Count()});
}

ByteArray CTextContent::BuildFile(ETextLanguage language, uint32_t fileIndex) const {
    ByteArray file;
    const TextId firstId = fileIndex * TEXT_CONTENT_PER_FILE;
    const TextId endId = std::min(firstId + TEXT_CONTENT_PER_FILE, m_texts.rbegin()->first + 1);
    for (TextId textId = firstId; textId < endId; ++textId) {
        std::u16string text;
        if (const auto texts = m_texts.find(textId); texts != m_texts.end()) {
            const auto own = texts->second.find(language);
            text = own != texts->second.end() ? own->second : texts->second.at(TEXT_LANGUAGE_ENGLISH);
        } else if (textId < TEXT_ID_NONE) {
            text = StrPrintf(u"#%u", textId);
        }
        file.Append(TextContentBuildRecord(text));
    }
    return file;
}

ByteArray TextContentBuildRecord(std::u16string_view text) {
    ASSERT(text.size() < 0x7000);
    // The alphabet reaches from the smallest to the largest character that isn't in every text's.
    char16_t first = 0xFFFF, last = 0;
    for (const char16_t c : text) {
        if (TEXT_RECORD_CHARS.find(c) != TEXT_RECORD_CHARS.npos) continue;
        first = std::min(first, c);
        last = std::max(last, c);
    }
    const uint32_t largest = first <= last ? TEXT_RECORD_BASE + last - first : TEXT_RECORD_BASE - 1;
    TextRecordHeader header = {.bytes = 0, .baseChar = first, .bits = 0, .unused = 0};
    header.bits = static_cast<uint8_t>(std::bit_width(largest));
    ByteWriter writer;
    writer.Write(header);
    if (text.empty()) {
    } else if (header.bits >= 16) {
        header.baseChar = 0;
        header.bits = 16;
        writer.WriteBytes(std::as_bytes(std::span(text)));
    } else {
        uint64_t rack = 0;
        uint32_t held = 0;
        auto write = [&](uint32_t index) {
            rack |= uint64_t(index) << held;
            held += header.bits;
            for (; held >= 8; held -= 8, rack >>= 8) writer.Write(static_cast<uint8_t>(rack));
        };
        for (const char16_t c : text) {
            const size_t common = TEXT_RECORD_CHARS.find(c);
            write(common != TEXT_RECORD_CHARS.npos ? static_cast<uint32_t>(common + 1)
                                                   : TEXT_RECORD_BASE + c - first);
        }
        write(0);
        if (held) writer.Write(static_cast<uint8_t>(rack));
    }
    header.bytes = static_cast<uint16_t>(writer.Position());
    writer.Patch(0, header);
    return writer.Take();
}
