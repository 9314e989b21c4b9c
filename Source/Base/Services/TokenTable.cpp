#include "Base/Services/TokenTable.h"

#include "Base/Rtl/Str.h"

std::optional<int> TokenTableFind(std::span<const TokenRow> table, std::u16string_view keyword) {
    for (const TokenRow& row : table)
        if (StrCmpI(row.keyword, keyword) == 0) return row.value;
    return {};
}

std::optional<int> TokenTableMatch(std::span<const TokenRow> table, std::u16string_view& text) {
    const TokenRow* best = nullptr;
    for (const TokenRow& row : table)
        if ((!best || row.keyword.size() > best->keyword.size()) &&
            StrCmpI(row.keyword, text.substr(0, row.keyword.size())) == 0)
            best = &row;
    if (!best) return {};
    text.remove_prefix(best->keyword.size());
    return best->value;
}
