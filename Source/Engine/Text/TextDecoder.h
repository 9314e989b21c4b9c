// Turns coded strings into words: waits for the texts that they name, puts parameters into their places from
// the inside out, and lets the grammar have the last word.
#pragma once

#include <memory>

#include "Engine/Text/CodedReader.h"
#include "Engine/Text/TextCache.h"
#include "Engine/Text/TextFixup.h"
#include "Engine/Text/TextRecord.h"

// For tests of layouts: every decoded text gets that much longer.
void TextSetStretch(uint32_t percent);

class CTextDecoder {
public:
    // The cache is borrowed.
    explicit CTextDecoder(CTextCache& cache) : m_cache(cache) {}
    ~CTextDecoder();

    void Start(CodedView coded, const TextCallback& callback, ETextLanguage language, ETextGender gender,
               ETextForm form);
    void Cancel(const TextCallback& callback);
    void Advance(uint32_t elapsedMs);
    void Hold(bool hold);

private:
    struct Places;

    TextDecode& Take(const TextCallback& callback);
    // Ends in the result function, or with the decode waiting for a text.
    void Continue(TextDecode& decode);
    TextString* FindMissing(ETextLanguage language, std::u16string_view coded);
    void Assemble(ETextLanguage language, std::u16string_view coded, uint32_t depth);
    void FillPlaces(std::u16string_view text, const Places& places, ETextLanguage language, uint32_t depth);
    void AppendNumber(uint32_t number);
    void AppendWording(std::u16string_view text);
    void AppendWords(std::u16string_view text);
    void DropOpenEscape(size_t pieceLength);
    bool Spend(size_t characters);

    CTextCache& m_cache;
    CTextRecordReader m_records;
    CTextFixup m_fixup;
    THashTable<TextDecode, &TextDecode::activeLink> m_active;
    TArray<std::unique_ptr<TextDecode>> m_free;
    bool m_isServing = false;
    bool m_isHolding = false;
    TextDecodeQueue m_held;

    std::u16string m_assembled;
    size_t m_workLeft = 0;
    std::array<std::u16string, CODED_DEPTH_MAX + 1> m_stored;  // the text in work at each depth
};
