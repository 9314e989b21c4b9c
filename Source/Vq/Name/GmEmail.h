// The rules for e-mail addresses, which are the names of accounts. Stateless: any thread may call.
//
//     if (const auto fault = GmNameCheckEmail(typed, EMAIL_MODE_LOGIN)) ShowError(TextEncodeId(*fault));
#pragma once

#include <optional>

#include "Engine/Text/CodedString.h"

enum EEmailModeFlags : uint32_t {
    EMAIL_MODE_NEW = 0,             // an address that mail can be sent to
    EMAIL_MODE_SHORT_DOMAIN = 0x2,  // without a dot, as the suffixes of partners' accounts are
    EMAIL_MODE_ANY_SIGN = 0x4,      // everything that the standard allows before the @
    EMAIL_MODE_LOGIN = EMAIL_MODE_SHORT_DOMAIN | EMAIL_MODE_ANY_SIGN,
};

bool GmNameIsEmailChar(char16_t c, uint32_t mode);
// Returns the text that says what is wrong, or nothing for a valid address.
std::optional<TextId> GmNameCheckEmail(std::u16string_view address, uint32_t mode);
