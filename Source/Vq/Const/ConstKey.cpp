#include "Vq/Const/ConstKey.h"

#include "Base/Os/Window/Input.h"
#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Find.h"
#include "Engine/Text/Text.h"
#include "Vq/Const/ConstTextIds.h"

namespace {

// Keys whose names contain a number.
constexpr struct {
    uint32_t first, count, firstNumber;
} SERIES[] = {
    {KEY_F1, 16, 1},
    {KEY_PAD_0, 10, 0},
    {KEY_MOUSE_0, 5, 1},
};

const ConstCommand& GetCommand(uint32_t code) {
    const ConstCommand* command = FindBy(CONST_COMMANDS, &ConstCommand::code, code);
    ASSERT(command);
    return *command;
}

CodedView EncodeWithNumbers(TextId text, const ConstCommand& command) {
    const auto [number, outerNumber] = command.numbers;
    if (outerNumber) return TextEncodeId(text, number, outerNumber);
    return number ? TextEncodeId(text, number) : TextEncodeId(text);
}

}  // namespace

CodedView ConstKeyGetName(uint32_t key) {
    if (key >= KEYS) {
        const ConstCommand& command = GetCommand(key);
        return EncodeWithNumbers(command.name, command);
    }
    // A key of the number pad isn't named by its character, which another key has too.
    const bool isOnPad = key >= KEY_PAD_ADD && key <= KEY_PAD_SUBTRACT;
    const auto typed = static_cast<char16_t>(isOnPad ? 0 : InputKeyToChar(key));
    if (typed > u' ' && typed != u'\x7F')
        return TextEncodeId(TEXT_ID_LITERAL, std::u16string_view(&typed, 1));
    for (const auto& [first, count, firstNumber] : SERIES)
        if (key - first < count) return TextEncodeId(CONST_TEXTS_KEY[key], firstNumber + key - first);
    return TextEncodeId(CONST_TEXTS_KEY[key]);
}

CodedView ConstKeyGetDescription(uint32_t code) {
    const ConstCommand& command = GetCommand(code);
    return EncodeWithNumbers(command.description, command);
}
