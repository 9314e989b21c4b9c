#include "Engine/Controls/CtlInput.h"

#include <algorithm>

#include "Base/Rtl/Str.h"

namespace {

constexpr float NOTCHES_MAX = 1'000'000;

bool IsLatin(uint32_t letter) { return letter >= 'A' && letter <= 'Z'; }

// For the alphabets that keyboards type without a dead key.
char16_t ToCapital(char16_t c) {
    constexpr char16_t caseDistance = 0x20;
    const bool isSmall = (c >= u'à' && c <= u'þ') || (c >= u'α' && c <= u'ω') || (c >= u'а' && c <= u'я');
    return c == u'ё' ? u'Ё' : isSmall ? static_cast<char16_t>(c - caseDistance) : StrCharToUpper(c);
}

bool HasLatinLetters() {
    for (uint32_t key = KEY_A; key <= KEY_Z; ++key)
        if (IsLatin(CtlKeyToLetter(key))) return true;
    return false;
}

}  // namespace

int32_t CtlWheelAccum::Add(float amount) {
    if (!std::isfinite(amount)) return 0;
    if (amount * m_remainder < 0) m_remainder = 0;
    const float sum = m_remainder + amount;
    m_remainder = std::fmod(sum, static_cast<float>(INPUT_WHEEL_NOTCH));
    return static_cast<int32_t>(std::clamp(sum / INPUT_WHEEL_NOTCH, -NOTCHES_MAX, NOTCHES_MAX));
}

char16_t CtlKeyToLetter(uint32_t key) {
    // Some keyboards type digits only with Shift, but all have them in the same places.
    if (key >= KEY_0 && key <= KEY_9) return static_cast<char16_t>(key);
    const uint32_t typed = key < KEYS ? InputKeyToChar(key) : 0;
    const auto letter = static_cast<char16_t>(typed);
    return typed == letter && StrCharIsLetter(letter) ? ToCapital(letter) : 0;
}

char16_t CtlKeyToShortcut(uint32_t key) {
    return IsLatin(key) && !HasLatinLetters() ? static_cast<char16_t>(key) : CtlKeyToLetter(key);
}

std::optional<uint32_t> CtlLetterToKey(char16_t letter) {
    if (!letter) return {};
    letter = ToCapital(letter);
    for (uint32_t key = 0; key < KEYS; ++key)
        if (CtlKeyToLetter(key) == letter) return key;
    if (IsLatin(letter) && !HasLatinLetters()) return letter;
    return {};
}
