// Keywords and what they stand for, as a constant table:
//
//     constexpr TokenRow s_alignments[] = {{u"left", ALIGN_LEFT}, {u"right", ALIGN_RIGHT}};
//     if (const auto alignment = TokenTableFind(s_alignments, word)) ...
//
// The case of A–Z doesn't matter.
#pragma once

#include <optional>
#include <span>
#include <string_view>

struct TokenRow {
    std::u16string_view keyword;
    int value;
};

std::optional<int> TokenTableFind(std::span<const TokenRow> table, std::u16string_view keyword);
// The longest keyword with which the text starts; the text is moved behind it.
std::optional<int> TokenTableMatch(std::span<const TokenRow> table, std::u16string_view& text);
