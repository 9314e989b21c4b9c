#include "Sandbox/Content/Text/TextContent.h"

#include <bit>

#include "Base/Rtl/ByteCursor.h"
#include "Engine/Text/TextRecord.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Vq/Const/ConstText.h"

namespace {

constexpr const char* LANGUAGE_CODES[TEXT_LANGUAGES] = {"en", "ko", "fr", "de", "it", "es", "tw", "cn", "ja",
                                                        "pl", "ru", "",   "",   "",   "",   "",   "",   "rs"};

ByteArray MakeStringFile(const CCatalog& catalog, ETextLanguage language, TextId firstId) {
    ByteArray file;
    for (TextId textId = firstId; textId < firstId + CONST_TEXTS_PER_FILE; ++textId) {
        const std::u16string unworded = textId < TEXT_ID_NONE ? StrPrintf(u"#%u", textId) : u"";
        // If the language has no wording, the English one is used.
        const auto english = catalog.FindText(textId, TEXT_LANGUAGE_ENGLISH);
        file.Append(
            TextContentBuildRecord(catalog.FindText(textId, language).value_or(english.value_or(unworded))));
    }
    return file;
}

}  // namespace

// This must be the last area, so that all texts have been added.
void TextListFiles(CCatalog& catalog) {
    for (uint32_t index = 0; index < CONST_TEXT_FILES; ++index) {
        const TextId firstId = index * CONST_TEXTS_PER_FILE;
        const uint32_t recipe = catalog.HashTexts(firstId, firstId + CONST_TEXTS_PER_FILE);
        for (uint32_t i = 0; i < TEXT_LANGUAGES; ++i) {
            const auto language = static_cast<ETextLanguage>(i);
            if (!ConstTextHasFiles(language)) continue;
            // Otherwise windows would have to download their texts when they first open, and then change
            // their size.
            const bool hasWords = language == TEXT_LANGUAGE_ENGLISH || language == TEXT_LANGUAGE_GERMAN;
            catalog.Add(
                ConstTextGetFileId(language, index), StrPrintf("Text/%s%u", LANGUAGE_CODES[i], index),
                [=, &catalog] { return MakeStringFile(catalog, language, firstId); },
                hasWords ? uint32_t{CATALOG_FOR_PREGAME} : 0, recipe);
        }
    }
}

ByteArray TextContentBuildRecord(std::u16string_view text) {
    ASSERT(text.size() < 0x7000);
    // The alphabet covers all characters that aren't in the common one.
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
