#include "Engine/Event/EventSecrets.h"

namespace {

bool IsShortcut(uint32_t modifiers) { return modifiers & (KEY_MODIFIER_CTRL | KEY_MODIFIER_ALT); }

// The keys that move the caret or the focus tell nothing of a text. All others may.
bool IsTypingKey(const InputKey& key) {
    switch (key.key) {
        case KEY_ALT:
        case KEY_CTRL:
        case KEY_ESCAPE:
        case KEY_BACKSPACE:
        case KEY_DELETE:
        case KEY_RETURN:
        case KEY_PAD_ENTER:
        case KEY_TAB: return false;
        default: return !(key.key >= KEY_END && key.key <= KEY_F16) && !IsShortcut(key.modifiers);
    }
}

bool IsTyping(const InputEvent& event) {
    if (const auto* character = std::get_if<InputChar>(&event.record)) return character->character >= ' ';
    if (const InputKey* key = event.Get(INPUT_KEY_DOWN)) return IsTypingKey(*key);
    return std::holds_alternative<ImeComposition>(event.record) ||
           std::holds_alternative<ImeCandidates>(event.record) ||
           std::holds_alternative<ImeReading>(event.record);
}

// The space bar presses the button that has the focus.
bool IsSpace(const InputEvent& event) {
    const auto* character = std::get_if<InputChar>(&event.record);
    const auto* key = std::get_if<InputKey>(&event.record);
    return (character && character->character == ' ') || (key && key->key == KEY_SPACE);
}

bool MayMoveFocus(const InputEvent& event) {
    const bool isMere =
        event.Get(INPUT_MOUSE_MOVE) || event.Get(INPUT_MOUSE_DELTA) || event.Get(INPUT_KEY_UP);
    return !isMere && (!IsTyping(event) || IsSpace(event));
}

void Blot(std::u16string& text) { std::ranges::fill(text, EVENT_STAND_IN); }

}  // namespace

void CEventSecrets::HoldBackTyping(TArray<InputEvent>& input) {
    m_waiting.Append(input);
    const auto mover = std::ranges::find_if(m_waiting, MayMoveFocus);
    const auto end = std::find_if(mover + (mover != m_waiting.end()), m_waiting.end(), IsTyping);
    input.Assign({m_waiting.begin(), end});
    m_waiting.RemoveAt(0, input.Count());
}

// False for a key that is left out: when Shift was down tells which letters are capitals.
bool CEventSecrets::DisguiseKey(InputKey& key, bool isDown, bool isSecret) {
    if (key.key >= KEYS) return true;
    if (isDown ? !isSecret || !IsTypingKey(key) : !m_hiddenKeys[key.key]) return true;
    m_hiddenKeys[key.key] = isDown;
    if (key.key == KEY_SHIFT || key.key == KEY_CAPS_LOCK) return false;
    key = {EVENT_STAND_IN, key.repeat, 0};
    return true;
}

TArray<InputEvent> CEventSecrets::Disguise(std::span<const InputEvent> input, EEventTyping typing) {
    TArray<InputEvent> disguised;
    for (InputEvent event : input) {
        const bool isSecret =
            typing == EVENT_TYPING_MASKED || (typing == EVENT_TYPING_UNUSED && !IsSpace(event));
        if (auto* key = std::get_if<InputKey>(&event.record)) {
            if (!DisguiseKey(*key, event.id == INPUT_KEY_DOWN.id, isSecret)) continue;
        } else if (isSecret && IsTyping(event)) {
            if (auto* character = std::get_if<InputChar>(&event.record))
                *character = {EVENT_STAND_IN, character->repeat, 0};
            if (auto* composition = std::get_if<ImeComposition>(&event.record)) Blot(composition->text);
            if (auto* candidates = std::get_if<ImeCandidates>(&event.record))
                std::ranges::for_each(candidates->strings, Blot);
            if (auto* reading = std::get_if<ImeReading>(&event.record))
                std::ranges::for_each(reading->strings, Blot);
        }
        disguised.Add(std::move(event));
    }
    return disguised;
}
