#include "Engine/Text/CodedWriter.h"

#include <algorithm>

#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"

void CodedWriteNumber(std::u16string& words, uint32_t number) {
    constexpr uint32_t square = CODED_DIGITS * CODED_DIGITS;
    auto write = [&](uint32_t digit, uint32_t more) {
        words += static_cast<char16_t>(digit + CODED_VALUE + more);
    };
    if (number >= square) write(number / square, CODED_MORE);
    if (number >= CODED_DIGITS) write(number / CODED_DIGITS % CODED_DIGITS, CODED_MORE);
    write(number % CODED_DIGITS, 0);
}

void CodedWriteLiteral(std::u16string& words, std::u16string_view text) {
    if (!TextCheckPrintable(text)) text = {};
    for (const char16_t c : text) {
        if (c == u'[' || c == u']' || c == u'\\') words += u'\\';
        words += c;
    }
    words += CODED_END;
}

void CodedWriteParams(std::u16string& words, std::span<const TextParam> params) {
    uint32_t nextNumber = 0, nextText = 0;
    for (const TextParam& param : params) {
        const bool isNumber = param.GetKind() == TextParam::NUMBER;
        uint32_t& next = isNumber ? nextNumber : nextText;
        if (param.GetPlace()) next = param.GetPlace() - 1;
        ASSERT(next < (isNumber ? CODED_NUMBERS : CODED_TEXTS));
        const char16_t place = static_cast<char16_t>(CODED_PARAM + next++);
        switch (param.GetKind()) {
            case TextParam::NUMBER:
                words += place + CODED_KIND_NUMBER;
                CodedWriteNumber(words, param.GetNumber());
                break;
            case TextParam::LITERAL:
                words += place + CODED_KIND_LITERAL;
                CodedWriteLiteral(words, param.GetText());
                break;
            case TextParam::MARKUP:
                words += place + CODED_KIND_CODED;
                words += CODED_LITERAL;
                CodedWriteLiteral(words, param.GetText());
                words += CODED_END;
                break;
            case TextParam::CODED:
                words += place + CODED_KIND_CODED;
                words += param.GetText();
                words += CODED_END;
                break;
        }
    }
}

bool TextCheckPrintable(std::u16string_view text) {
    if (std::none_of(text.begin(), text.end(), [](char16_t c) { return c < u' ' && c != u'\n'; }))
        return true;
    // Whoever sent it could fill the disk: with its length, or by being shown in every frame.
    text = text.substr(0, 256);
    if (!LogThrottle(__FILE__, __LINE__, StrToUtf8(text))) return false;
    LogPrintf(LOG_ERROR, "Invalid string:");
    for (; !text.empty(); text.remove_prefix(std::min<size_t>(text.size(), 8))) {
        std::string line;
        for (const char16_t word : text.substr(0, 8)) StrAppendf(line, "%04x ", word);
        LogWrite(LOG_ERROR, line);
    }
    return false;
}
