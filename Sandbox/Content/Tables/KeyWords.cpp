#include "Base/Os/Window/Key.h"
#include "Sandbox/Content/Tables/Words.h"

namespace {

constexpr struct {
    uint32_t key;
    Wording name;
    uint32_t count = 1;
} KEY_NAMES[] = {
    {KEY_ALT, {u"Alt"}},
    {KEY_CTRL, {u"Ctrl", u"Strg"}},
    {KEY_SHIFT, {u"Shift", u"Umschalt"}},
    {KEY_APOSTROPHE, {u"Apostrophe", u"Apostroph"}},
    {KEY_BACKSLASH, {u"Backslash"}},
    {KEY_CAPS_LOCK, {u"Caps Lock", u"Feststelltaste"}},
    {KEY_COMMA, {u"Comma", u"Komma"}},
    {KEY_MINUS, {u"Minus"}},
    {KEY_EQUALS, {u"Equals", u"Gleich"}},
    {KEY_ESCAPE, {u"Esc"}},
    {KEY_LEFT_BRACKET, {u"Left Bracket", u"Linke Klammer"}},
    {KEY_NUM_LOCK, {u"Num Lock"}},
    {KEY_PERIOD, {u"Full Stop", u"Punkt"}},
    {KEY_RIGHT_BRACKET, {u"Right Bracket", u"Rechte Klammer"}},
    {KEY_SEMICOLON, {u"Semicolon", u"Semikolon"}},
    {KEY_SLASH, {u"Slash", u"Schrägstrich"}},
    {KEY_PRINT_SCREEN, {u"Print Screen", u"Druck"}},
    {KEY_GRAVE, {u"Grave", u"Gravis"}},
    {KEY_BACKSPACE, {u"Backspace", u"Rücktaste"}},
    {KEY_DELETE, {u"Delete", u"Entf"}},
    {KEY_RETURN, {u"Enter", u"Eingabe"}},
    {KEY_SPACE, {u"Space", u"Leertaste"}},
    {KEY_TAB, {u"Tab"}},
    {KEY_END, {u"End", u"Ende"}},
    {KEY_HOME, {u"Home", u"Pos1"}},
    {KEY_INSERT, {u"Insert", u"Einfg"}},
    {KEY_PAGE_DOWN, {u"Page Down", u"Bild ab"}},
    {KEY_PAGE_UP, {u"Page Up", u"Bild auf"}},
    {KEY_DOWN, {u"Down Arrow", u"Pfeil ab"}},
    {KEY_LEFT, {u"Left Arrow", u"Pfeil links"}},
    {KEY_RIGHT, {u"Right Arrow", u"Pfeil rechts"}},
    {KEY_UP, {u"Up Arrow", u"Pfeil auf"}},
    {KEY_F1, {u"F%num1%"}, 16},
    {KEY_SCROLL_LOCK, {u"Scroll Lock", u"Rollen"}},
    {KEY_PAUSE, {u"Pause"}},
    {KEY_PAD_ADD, {u"Num +"}},
    {KEY_PAD_DECIMAL, {u"Num ."}},
    {KEY_PAD_DIVIDE, {u"Num /"}},
    {KEY_PAD_MULTIPLY, {u"Num *"}},
    {KEY_PAD_0, {u"Num %num1%"}, 10},
    {KEY_PAD_ENTER, {u"Num Enter", u"Num Eingabe"}},
    {KEY_PAD_SUBTRACT, {u"Num -"}},
    {KEY_MOUSE_0, {u"Mouse %num1%", u"Maus %num1%"}, 5},
    {KEY_EXTRA, {u"Extra Key", u"Zusatztaste"}},
    {KEY_RIGHT_CTRL, {u"Right Ctrl", u"Strg rechts"}},
    {KEY_SYSTEM, {u"Super"}},
    {KEY_MENU, {u"Menu", u"Menü"}},
};

Wording GetKeyName(uint32_t key) {
    for (const auto& [first, name, count] : KEY_NAMES)
        if (key - first < count) return name;
    return {u"None", u"Keine"};
}

}  // namespace

void WordKeys(CCatalog& catalog) {
    for (uint32_t key = 0; key < KEYS; ++key) {
        const bool isCharacter = (key >= KEY_0 && key <= KEY_9) || (key >= KEY_A && key <= KEY_Z);
        const auto character = static_cast<char16_t>(key);
        catalog.AddText(CONST_TEXTS_KEY[key], isCharacter ? Wording{{&character, 1}} : GetKeyName(key));
    }
}
