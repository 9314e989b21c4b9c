// The words of coded strings, and reading them. Nothing outside this folder needs to know them.
//
//     string   = segment... , ended by the end of the words
//     segment  = CODED_LITERAL character... CODED_END
//              | [CODED_SEGMENT] text id, [security value], parameter...
//     parameter = CODED_PARAM + kind, then
//                 kinds 1-6    a number                   %num1% to %num6%
//                 kinds 7-9    character... CODED_END     %str1% to %str3%
//                 kinds 10-12  segment... CODED_END       %str1% to %str3%
//                 kinds 13-15  a number, which TextSubstitute turns into kinds 10-12
//
// The literals of kinds 7-9 are words: in them a backslash stands before each bracket and backslash, and a
// '<' begins no markup. Literal segments are wording, like the texts with an id.
//
// Numbers are digits of base CODED_DIGITS, the most significant first: each is a word of CODED_VALUE and
// more, and all but the last carry CODED_MORE. A security value is told from a parameter by its CODED_MORE.
#pragma once

#include "Engine/Text/CodedString.h"

enum ECodedWord : char16_t {
    CODED_END = 1,
    CODED_SEGMENT = 2,
    CODED_LITERAL = 3,
    CODED_CHAR_FIRST = 10,  // the smallest character of a literal
    CODED_PARAM = 0x100,
    CODED_VALUE = 0x100,
    CODED_MORE = 0x8000,
};
constexpr uint32_t CODED_DIGITS = 0x7F00;

constexpr uint32_t CODED_NUMBERS = 6;
constexpr uint32_t CODED_TEXTS = 3;

// The first kind of each form, and one behind the last.
constexpr uint32_t CODED_KIND_NUMBER = 1;
constexpr uint32_t CODED_KIND_LITERAL = 7;
constexpr uint32_t CODED_KIND_CODED = 10;
constexpr uint32_t CODED_KIND_RESOLVED = 13;
constexpr uint32_t CODED_KINDS = 16;

// How deep strings may lie in each other. What the client itself puts around a string from outside has room.
constexpr uint32_t CODED_DEPTH_OUTSIDE = 16;
constexpr uint32_t CODED_DEPTH_MAX = 32;

struct CodedSegment {
    bool isLiteral = false;
    std::u16string_view literal;
    TextId textId = 0;
    uint64_t security = 0;      // what the key of a protected text is made from
    std::u16string_view words;  // all of a literal segment, or what comes before the parameters
};

struct CodedParam {
    uint32_t kind = 0;
    uint32_t number = 0;
    std::u16string_view text;   // a literal's characters, or a nested string for a reader of its own
    std::u16string_view words;  // the whole parameter
};

//     CodedReader reader(words);
//     while (reader.NextSegment(segment))
//         while (reader.NextParam(param)) ...
//     if (reader.GetError()) ...
class CodedReader {
public:
    explicit CodedReader(std::u16string_view words, uint32_t depthLeft = CODED_DEPTH_MAX)
        : m_words(words), m_depthLeft(depthLeft) {}

    // The parameters of the segment before must have been read.
    bool NextSegment(CodedSegment& segment);
    bool NextParam(CodedParam& param);
    void SkipAll();

    // What is wrong, or null. Strings that were valid once have no errors.
    const char* GetError() const { return m_error; }
    size_t GetPosition() const { return m_at; }

private:
    bool Fail(const char* error) {
        m_error = error;
        return false;
    }
    bool IsAt(char16_t word) const { return m_at < m_words.size() && m_words[m_at] == word; }
    bool IsAtMore() const { return m_at < m_words.size() && (m_words[m_at] & CODED_MORE); }
    template <class Number>
    bool ReadNumber(Number& number);
    bool ReadLiteral(std::u16string_view& text);
    bool ReadNested(std::u16string_view& text);

    std::u16string_view m_words;
    size_t m_at = 0;
    uint32_t m_depthLeft;
    bool m_inCoded = false;
    const char* m_error = nullptr;
};

// Null when the words are a coded string, else what is wrong with them.
const char* CodedFindError(std::u16string_view words, uint32_t depthMax);

// For words that were written by the functions of CodedWriter.h or have been checked.
inline CodedView CodedTrust(std::u16string_view words) { return CodedView(words); }
