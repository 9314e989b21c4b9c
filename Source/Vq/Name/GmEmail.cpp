#include "Vq/Name/GmEmail.h"

#include <algorithm>

#include "Base/Rtl/Str.h"
#include "Vq/Name/Assets.h"

namespace {

constexpr size_t ADDRESS_LENGTH_MAX = 63;  // the limit of the messages about accounts

bool Has(std::u16string_view text, auto part) { return text.find(part) != text.npos; }

bool IsLetterOrDigit(char16_t c) {
    return (StrCharToUpper(c) >= u'A' && StrCharToUpper(c) <= u'Z') || (c >= u'0' && c <= u'9');
}

bool HasDotsOnlyBetweenWords(std::u16string_view text) {
    return !text.empty() && !text.starts_with(u'.') && !text.ends_with(u'.') && !Has(text, u"..");
}

bool IsDomain(std::u16string_view domain, uint32_t mode) {
    const auto mayStand = [](char16_t c) { return IsLetterOrDigit(c) || c == u'-' || c == u'.'; };
    const bool hasOuterHyphen =
        domain.starts_with(u'-') || domain.ends_with(u'-') || Has(domain, u".-") || Has(domain, u"-.");
    return HasDotsOnlyBetweenWords(domain) && std::ranges::all_of(domain, mayStand) && !hasOuterHyphen &&
           (mode & EMAIL_MODE_SHORT_DOMAIN || Has(domain, u'.'));
}

}  // namespace

bool GmNameIsEmailChar(char16_t c, uint32_t mode) {
    return IsLetterOrDigit(c) || Has(u"@.-_+'", c) ||
           (mode & EMAIL_MODE_ANY_SIGN && Has(u"!#$%&*/=?^`{|}~", c));
}

std::optional<TextId> GmNameCheckEmail(std::u16string_view address, uint32_t mode) {
    if (address.empty()) return TEXT_EMAIL_EMPTY;
    if (address.size() > ADDRESS_LENGTH_MAX) return TEXT_EMAIL_TOO_LONG;
    if (!std::ranges::all_of(address, [mode](char16_t c) { return GmNameIsEmailChar(c, mode); }))
        return TEXT_EMAIL_CHARACTER;
    if (std::ranges::count(address, u'@') != 1) return TEXT_EMAIL_AT_SIGN;
    const size_t at = address.find(u'@');
    if (!HasDotsOnlyBetweenWords(address.substr(0, at))) return TEXT_EMAIL_LOCAL_PART;
    if (!IsDomain(address.substr(at + 1), mode)) return TEXT_EMAIL_DOMAIN;
    return {};
}
