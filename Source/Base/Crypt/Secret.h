// A password or one-time code. It lies in the object itself, never on the heap, so that no copy outlives its
// owner: each is wiped when it goes.
//
//     const CSecret password(typed);
//     CptPbkdf2(CptBytes(password.Utf8()), salt, iterations);
#pragma once

#include "Base/Crypt/Crypt.h"
#include "Base/Rtl/Str.h"

constexpr size_t SECRET_MAX_UNITS = 100;

class CSecret {
public:
    CSecret() = default;
    // Both cut what is longer than SECRET_MAX_UNITS.
    explicit CSecret(std::u16string_view text);
    static CSecret FromUtf8(std::string_view text);
    CSecret(const CSecret&) = default;
    CSecret& operator=(const CSecret&) = default;
    ~CSecret();

    // A zero follows either view.
    std::u16string_view View() const { return m_units; }
    std::string_view Utf8() const { return m_utf8; }
    bool IsEmpty() const { return !m_units[0]; }

private:
    char16_t m_units[SECRET_MAX_UNITS + 1] = {};
    char m_utf8[3 * SECRET_MAX_UNITS + 1] = {};
};
