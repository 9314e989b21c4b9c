// Collects a coded text that the server sends in pieces.
#pragma once

#include "Base/Rtl/Log.h"
#include "Engine/Text/Text.h"

class CCharTextPieces {
public:
    void Append(std::u16string_view piece) {
        m_isTooLong = m_isTooLong || m_words.size() + piece.size() > UNITS_MAX;
        if (!m_isTooLong) m_words += piece;
    }
    void Clear() { *this = {}; }

    // Returns the whole text, which may be empty, and starts the next one. Nothing for a malformed text,
    // which is logged.
    std::optional<CodedString> Take() {
        const CCharTextPieces whole = std::exchange(*this, {});
        if (whole.m_words.empty()) return CodedString();
        const Result<CodedView> text = TextValidateCoded(whole.m_words);
        if (text && !whole.m_isTooLong) return CodedString(TextFlatten(*text));
        LogPrintfThrottled(LOG_ERROR, "Invalid coded string received from server");
        return std::nullopt;
    }

private:
    static constexpr size_t UNITS_MAX = 0x4000;

    std::u16string m_words;
    bool m_isTooLong = false;
};
