#include "Vq/Const/ConstKey.h"

#include "Base/Os/Window/Input.h"
#include "Engine/Text/Text.h"
#include "Vq/Const/ConstTextIds.h"
#include "Vq/Pref/PrefTable.h"

namespace {

constexpr uint32_t SKILLS_OF_HERO = 8;

// Keys and commands whose names contain a number.
constexpr struct {
    uint32_t first, count, firstNumber;
    bool isOfHeroes = false;  // the number is the hero's, and follows the skill's
} FAMILIES[] = {
    {KEY_F1, 16, 1},
    {KEY_PAD_0, 10, 0},
    {KEY_MOUSE_0, 5, 1},
    {CONST_KEY_WEAPON_SET1, 4, 1},
    {CONST_KEY_TARGET_MEMBER1, 8, 1},
    {CONST_KEY_SKILL1, 8, 1},
    {CONST_KEY_BAG1, 2, 1},
    {CONST_KEY_TARGET_MEMBER9, 4, 9},
    {CONST_KEY_HERO1_SKILL1, 3 * SKILLS_OF_HERO, 1, true},
    {CONST_KEY_HERO4_SKILL1, 4 * SKILLS_OF_HERO, 4, true},
};

CodedView EncodeWithNumbers(TextId text, uint32_t key) {
    for (const auto& [first, count, firstNumber, isOfHeroes] : FAMILIES) {
        const uint32_t index = key - first;
        if (index >= count) continue;
        if (isOfHeroes)
            return TextEncodeId(text, index % SKILLS_OF_HERO + 1, firstNumber + index / SKILLS_OF_HERO);
        return TextEncodeId(text, firstNumber + index);
    }
    return TextEncodeId(text);
}

}  // namespace

CodedView ConstKeyGetName(uint32_t key) {
    if (key >= KEYS) return EncodeWithNumbers(CONST_TEXTS_COMMAND[key - CONST_KEY_FIRST], key);
    // A key of the number pad isn't named by its character, which another key has too.
    const bool isOnPad = key >= KEY_PAD_ADD && key <= KEY_PAD_SUBTRACT;
    const auto typed = static_cast<char16_t>(isOnPad ? 0 : InputKeyToChar(key));
    if (typed > u' ' && typed != u'\x7F')
        return TextEncodeId(TEXT_ID_LITERAL, std::u16string_view(&typed, 1));
    return EncodeWithNumbers(CONST_TEXTS_KEY[key], key);
}

CodedView ConstKeyGetDescription(uint32_t key) {
    return EncodeWithNumbers(CONST_TEXTS_COMMAND_DESCRIPTION[key - CONST_KEY_FIRST], key);
}

std::span<const uint32_t, KEYS> ConstKeyGetDefaultTable() { return PREF_DEFAULT_KEYS; }
