#include "Engine/Text/TextContext.h"

std::u16string_view CTextBuffers::Keep(std::u16string_view words) {
    if (words.size() > BLOCK_WORDS) {
        m_large.Add(std::make_unique_for_overwrite<char16_t[]>(words.size()));
        std::copy(words.begin(), words.end(), m_large.Top().get());
        return {m_large.Top().get(), words.size()};
    }
    if (m_used + words.size() > BLOCK_WORDS) {
        ++m_block;
        m_used = 0;
    }
    if (m_block == m_blocks.Count()) m_blocks.Add(std::make_unique_for_overwrite<char16_t[]>(BLOCK_WORDS));
    char16_t* place = m_blocks[m_block].get() + m_used;
    std::copy(words.begin(), words.end(), place);
    m_used += words.size();
    return {place, words.size()};
}

void CTextBuffers::Trim() {
    m_large.Clear();
    if (m_blocks.Count() > SPARE_BLOCKS) m_blocks.RemoveAt(SPARE_BLOCKS, m_blocks.Count() - SPARE_BLOCKS);
    m_block = m_used = 0;
}
