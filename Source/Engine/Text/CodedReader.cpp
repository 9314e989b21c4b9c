#include "Engine/Text/CodedReader.h"

template <class Number>
bool CodedReader::ReadNumber(Number& number) {
    number = 0;
    for (;;) {
        if (m_at == m_words.size()) return Fail("a number is cut short");
        const char16_t word = m_words[m_at];
        if ((word & ~CODED_MORE) < CODED_VALUE) return Fail("a number is expected");
        ++m_at;
        number += (word & ~CODED_MORE) - CODED_VALUE;
        if (!(word & CODED_MORE)) return true;
        number *= CODED_DIGITS;
    }
}

bool CodedReader::ReadLiteral(std::u16string_view& text) {
    const size_t start = m_at;
    while (m_at < m_words.size() && m_words[m_at] >= CODED_CHAR_FIRST) ++m_at;
    if (!IsAt(CODED_END)) return Fail("a literal has no end");
    text = m_words.substr(start, m_at++ - start);
    return true;
}

bool CodedReader::ReadNested(std::u16string_view& text) {
    if (!m_depthLeft) return Fail("strings lie too deep in each other");
    CodedReader inner(m_words.substr(m_at), m_depthLeft - 1);
    inner.SkipAll();
    if (inner.m_error) return Fail(inner.m_error);
    text = m_words.substr(m_at, inner.m_at);
    m_at += inner.m_at;
    if (!IsAt(CODED_END)) return Fail("a nested string has no end");
    ++m_at;
    return true;
}

bool CodedReader::NextSegment(CodedSegment& segment) {
    segment = {};
    m_inCoded = false;
    if (m_error || m_at == m_words.size() || IsAt(CODED_END)) return false;
    const size_t start = m_at;
    if (IsAt(CODED_LITERAL)) {
        ++m_at;
        segment.isLiteral = true;
        if (!ReadLiteral(segment.literal)) return false;
    } else {
        if (IsAt(CODED_SEGMENT)) ++m_at;
        if (!ReadNumber(segment.textId)) return false;
        if (IsAtMore() && !ReadNumber(segment.security)) return false;
        m_inCoded = true;
    }
    segment.words = m_words.substr(start, m_at - start);
    return true;
}

bool CodedReader::NextParam(CodedParam& param) {
    param = {};
    if (m_error || !m_inCoded || m_at == m_words.size()) return false;
    const size_t start = m_at;
    const char16_t word = m_words[m_at];
    if (word == CODED_END || word == CODED_SEGMENT || word == CODED_LITERAL) return false;
    if (word <= CODED_PARAM || word >= CODED_PARAM + CODED_KINDS) return Fail("a parameter is expected");
    ++m_at;
    param.kind = word - CODED_PARAM;
    const bool isText = param.kind >= CODED_KIND_LITERAL && param.kind < CODED_KIND_RESOLVED;
    const bool isRead = !isText                          ? ReadNumber(param.number)
                        : param.kind >= CODED_KIND_CODED ? ReadNested(param.text)
                                                         : ReadLiteral(param.text);
    param.words = m_words.substr(start, m_at - start);
    return isRead;
}

void CodedReader::SkipAll() {
    CodedSegment segment;
    CodedParam param;
    while (NextSegment(segment))
        while (NextParam(param)) continue;
}

const char* CodedFindError(std::u16string_view words, uint32_t depthMax) {
    // Joining relies on this: whatever comes first is recognised by its value word.
    if (words.empty() || (words[0] & ~CODED_MORE) < CODED_VALUE) return "it doesn't begin with a text id";
    CodedReader reader(words, depthMax);
    reader.SkipAll();
    if (reader.GetError()) return reader.GetError();
    return reader.GetPosition() == words.size() ? nullptr : "something follows its end";
}
