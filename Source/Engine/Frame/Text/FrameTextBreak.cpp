#include "Engine/Frame/Text/FrameTextBreak.h"

#include <algorithm>

namespace {

// Closing brackets, punctuation, and the small kana and marks that belong to the syllable before.
constexpr char16_t NEVER_FIRST[] = {
    0x0021, 0x0022, 0x0025, 0x0027, 0x0029, 0x002C, 0x002E, 0x003A, 0x003B, 0x003F, 0x005D, 0x007D,
    0x00B0, 0x00B7, 0x2013, 0x2014, 0x2019, 0x201D, 0x2022, 0x2025, 0x2026, 0x2027, 0x2032, 0x2033,
    0x3001, 0x3002, 0x3009, 0x300B, 0x300D, 0x300F, 0x3011, 0x3015, 0x301E, 0x3041, 0x3043, 0x3045,
    0x3047, 0x3049, 0x3063, 0x3083, 0x3085, 0x3087, 0x308E, 0x30A1, 0x30A3, 0x30A5, 0x30A7, 0x30A9,
    0x30C3, 0x30E3, 0x30E5, 0x30E7, 0x30EE, 0x30FB, 0x30FC, 0xFF01, 0xFF05, 0xFF09, 0xFF0C, 0xFF0E,
    0xFF1A, 0xFF1B, 0xFF1F, 0xFF3D, 0xFF5D, 0xFF61, 0xFF64, 0xFF70, 0xFF9E, 0xFF9F, 0xFFE0,
};
// Opening brackets and currency signs.
constexpr char16_t NEVER_LAST[] = {
    0x0028, 0x005B, 0x005C, 0x007B, 0x00A5, 0x2018, 0x2019, 0x201C, 0x2035, 0x3008, 0x300A, 0x300C,
    0x300E, 0x3010, 0x3014, 0x301D, 0xFF04, 0xFF08, 0xFF3B, 0xFF5B, 0xFFE1, 0xFFE5, 0xFFE6,
};
static_assert(std::ranges::is_sorted(NEVER_FIRST) && std::ranges::is_sorted(NEVER_LAST));

bool IsBlank(char16_t ch) { return ch <= u' '; }

bool IsEastAsian(char16_t ch) {
    return (ch >= 0x3000 && ch <= 0x9FAF) || (ch >= 0xAC00 && ch <= 0xD7A3) ||
           (ch >= 0xF900 && ch <= 0xFAFF) || (ch >= 0xFF00 && ch <= 0xFFDC);
}

bool MayBreakBetween(char16_t before, char16_t after) {
    if (!IsBlank(after) && !IsEastAsian(after) && !IsEastAsian(before)) return false;
    return !std::ranges::binary_search(NEVER_FIRST, after) && !std::ranges::binary_search(NEVER_LAST, before);
}

bool SplitsSurrogates(std::u16string_view text, size_t at) {
    return at && at < text.size() && (text[at - 1] & 0xFC00) == 0xD800 && (text[at] & 0xFC00) == 0xDC00;
}

// The least that a line can show.
size_t GetFirstCharacterLength(const FrameFont& font, std::u16string_view text) {
    const bool isMarked = font.flags & GR_FONT_FLAG_ACCEL && text.size() > 1 && text[0] == u'_';
    const size_t length = isMarked ? 2 : 1;
    return length + SplitsSurrogates(text, length);
}

// A line of a text of which `fit` was measured.
struct LineCutter {
    const FrameFont& font;
    std::u16string_view text;
    GrFontExtent fit;

    FrameLineFit Take(size_t drawn, size_t consumed) const {
        if (drawn == fit.characters) return {drawn, consumed, fit.width};
        return {drawn, consumed,
                GrFontMeasureText(font.handle, text.substr(0, drawn), font.height, font.flags).width};
    }
    FrameLineFit TakeWhatFits() const {
        const size_t count = fit.characters - SplitsSurrogates(text, fit.characters);
        return Take(count, count);
    }
    FrameLineFit BreakBefore(size_t at) const {
        size_t drawn = at;
        while (drawn && IsBlank(text[drawn - 1])) --drawn;
        return Take(drawn, at + IsBlank(text[at]));
    }
};

}  // namespace

FrameLineFit IFrameTextFitSingleLine(const FrameFont& font, std::u16string_view text, float width) {
    return LineCutter{font, text, GrFontMeasureText(font.handle, text, font.height, font.flags, width)}
        .TakeWhatFits();
}

FrameLineFit IFrameTextFitWrappedLine(const FrameFont& font, std::u16string_view text, float width,
                                      float indent) {
    const std::u16string_view paragraph = text.substr(0, text.find(u'\n'));
    const LineCutter line = {
        font, text, GrFontMeasureText(font.handle, paragraph, font.height, font.flags, width - indent)};
    if (line.fit.characters == text.size()) return line.TakeWhatFits();
    if (line.fit.characters == paragraph.size()) return line.BreakBefore(paragraph.size());

    for (size_t at = line.fit.characters; at; --at)
        if (MayBreakBetween(text[at - 1], text[at])) return line.BreakBefore(at);
    if (IsBlank(text[0])) return line.BreakBefore(0);

    // The next line is longer, so the word may find room there.
    if (indent > 0) return {0, 0, 0};
    if (const FrameLineFit part = line.TakeWhatFits(); part.consumed) return part;
    const size_t length = GetFirstCharacterLength(font, paragraph);
    // A line feed behind it has no line of its own to end.
    return line.Take(length, length + (length == paragraph.size() && length < text.size()));
}
