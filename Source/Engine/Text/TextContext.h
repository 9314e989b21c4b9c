// What the text functions keep for each context.
#pragma once

#include "Engine/Text/TextCache.h"
#include "Engine/Text/TextDecoder.h"

// Room for the coded strings of a frame, which nobody has to free.
class CTextBuffers {
public:
    // Copies the words, which stay until the next Trim.
    std::u16string_view Keep(std::u16string_view words);
    void Trim();
    size_t GetBlockCount() const { return m_blocks.Count(); }

private:
    static constexpr size_t BLOCK_WORDS = 2048;
    static constexpr size_t SPARE_BLOCKS = 16;

    TArray<std::unique_ptr<char16_t[]>> m_blocks;
    TArray<std::unique_ptr<char16_t[]>> m_large;  // one for each string that fits into no block
    size_t m_block = 0;
    size_t m_used = 0;
};

struct CTextContext {
    CTextBuffers buffers;
    std::u16string scratch;
    CTextCache cache;
    CTextDecoder decoder{cache};

    ETextLanguage language = TEXT_LANGUAGE_ENGLISH;
    ETextGender gender = TEXT_GENDER_MASCULINE;
    uint32_t textCount = 0;
    std::span<const uint32_t> protectedIds;

    bool IsProtected(TextId textId) const {
        return textId < textCount && textId / 32 < protectedIds.size() &&
               (protectedIds[textId / 32] >> (textId % 32) & 1);
    }
};
