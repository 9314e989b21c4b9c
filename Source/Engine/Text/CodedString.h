// Coded strings: how every text travels between modules, in records and over the network. One names a text by
// its id and carries the text's parameters; only decoding (Text.h) turns it into words of the player's
// language.
//
//     CodedString m_title;            owns: for members and records
//     CodedView TextEncodeId(...)     borrows: for arguments and results, gone after the frame
//
// A coded string is always empty or valid: words from outside become one through TextValidateCoded alone.
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

using TextId = uint32_t;
constexpr TextId TEXT_ID_EMPTY = 1;       // shows nothing
constexpr TextId TEXT_ID_LINE_BREAK = 2;  // begins a new line
constexpr TextId TEXT_ID_UNKNOWN = 3;     // stands where a name or text is missing
constexpr TextId TEXT_ID_NUMBER = 4;      // shows its first number
constexpr TextId TEXT_ID_LITERAL = 8;     // shows its first text parameter as it is
constexpr TextId TEXT_ID_SEPARATOR = 9;   // between the entries of a list
constexpr TextId TEXT_ID_OF_WOMAN = 10;   // joined to a text: it speaks of a woman,
constexpr TextId TEXT_ID_OF_MAN = 11;     // or of a man, whatever the player's character is
constexpr TextId TEXT_ID_NONE = 100'298;  // in records that hold an id: there is no text

class CodedView {
public:
    CodedView() = default;

    bool IsEmpty() const { return m_words.empty(); }
    // Without the terminating zero that files and packets put behind them.
    std::u16string_view GetWords() const { return m_words; }
    bool operator==(const CodedView&) const = default;

private:
    friend class CodedString;
    friend CodedView CodedTrust(std::u16string_view words);
    explicit CodedView(std::u16string_view valid) : m_words(valid) {}

    std::u16string_view m_words;
};

class CodedString {
public:
    CodedString() = default;
    explicit CodedString(CodedView coded) : m_words(coded.m_words) {}
    CodedString& operator=(CodedView coded) {
        m_words.assign(coded.m_words);
        return *this;
    }
    operator CodedView() const { return CodedView(m_words); }

    bool IsEmpty() const { return m_words.empty(); }
    std::u16string_view GetWords() const { return m_words; }
    bool operator==(const CodedString&) const = default;

private:
    friend void TextAppendCoded(CodedString& to, CodedView coded);

    std::u16string m_words;
};

// What a text's placeholders show. Numbers fill %num1% to %num6%, and texts, plain or coded, %str1% to
// %str3%, each in the order in which they are given. TextAt names a place where that order has a gap.
//
// A plain text is words, whoever wrote them: where markup is shown (Engine/Controls/Markup), a '<' in it is a
// '<'. Tags belong in the wording of a text with an id, or come as TextMarkup.
class TextParam {
public:
    enum EKind : uint8_t { NUMBER, LITERAL, MARKUP, CODED };

    // What lies outside 32 bits shows as the nearest number inside.
    template <std::integral T>
    TextParam(T number) : m_kind(NUMBER), m_number(static_cast<uint32_t>(number)) {
        if (!std::in_range<uint32_t>(number)) m_number = number < 0 ? 0 : UINT32_MAX;
    }
    TextParam(std::u16string_view literal) : m_kind(LITERAL), m_text(literal) {}
    TextParam(const std::u16string& literal) : TextParam(std::u16string_view(literal)) {}
    TextParam(const char16_t* literal) : TextParam(std::u16string_view(literal)) {}
    TextParam(CodedView coded) : m_kind(CODED), m_text(coded.GetWords()) {}
    TextParam(const CodedString& coded) : TextParam(CodedView(coded)) {}

    EKind GetKind() const { return m_kind; }
    uint32_t GetPlace() const { return m_place; }  // 0: the next one
    uint32_t GetNumber() const { return m_number; }
    std::u16string_view GetText() const { return m_text; }

private:
    friend TextParam TextAt(uint32_t place, TextParam param);
    friend TextParam TextMarkup(std::u16string_view markup);

    EKind m_kind;
    uint8_t m_place = 0;
    uint32_t m_number = 0;
    std::u16string_view m_text;
};

inline TextParam TextAt(uint32_t place, TextParam param) {
    param.m_place = static_cast<uint8_t>(place);
    return param;
}

// Markup that the game or its operator has written. Never words of a player, unless they have been decoded as
// markup.
inline TextParam TextMarkup(std::u16string_view markup) {
    TextParam param = markup;
    param.m_kind = TextParam::MARKUP;
    return param;
}

// A text's id that knows how many numbers and texts its wording shows, so that encoding it with other
// parameters doesn't compile. The build makes these from the tables of assets (Base/File/Asset.h).
template <uint32_t NUMBERS, uint32_t TEXTS>
struct TTextId {
    TextId id;

    constexpr operator TextId() const requires(NUMBERS + TEXTS == 0) { return id; }
};

// Parameters that TextAt has placed leave gaps on purpose, and pass.
template <uint32_t NUMBERS, uint32_t TEXTS, class... Params>
concept TextParamsFit = (std::same_as<Params, TextParam> || ...) ||
                        (sizeof...(Params) == NUMBERS + TEXTS &&
                         (0u + ... + std::integral<Params>) == NUMBERS);
