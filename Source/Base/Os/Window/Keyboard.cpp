#include "Base/Os/Window/Keyboard.h"

#include <SDL2/SDL.h>

#include "Base/Os/Window/Desktop.h"
#include "Base/Os/Window/ImeText.h"
#include "Base/Os/Window/KeyTable.h"
#include "Base/Os/Window/SdlWindow.h"
#include "Base/Os/Window/X11.h"
#include "Base/Rtl/Str.h"

namespace {

// With Num Lock off, the numeric pad moves.
uint32_t GetPadMove(uint32_t key) {
    constexpr uint8_t DIGITS[] = {KEY_INSERT, KEY_END,   KEY_DOWN, KEY_PAGE_DOWN, KEY_LEFT,
                                  KEY_NONE,   KEY_RIGHT, KEY_HOME, KEY_UP,        KEY_PAGE_UP};
    if (key == KEY_PAD_DECIMAL) return KEY_DELETE;
    return key - KEY_PAD_0 < std::size(DIGITS) ? DIGITS[key - KEY_PAD_0] : key;
}

// Those that an input method turns into text, as an X server numbers them: all but the function and control
// keys.
bool TypesText(uint32_t x11Key) { return (x11Key >= 10 && x11Key <= 65) || x11Key == 94; }

// How many UTF-16 units so many characters take.
uint32_t CountUnits(std::u16string_view text, int characters) {
    size_t at = 0;
    for (; characters > 0 && at < text.size(); --characters) at += (text[at] & 0xFC00) == 0xD800 ? 2 : 1;
    return static_cast<uint32_t>(std::min(at, text.size()));
}

// The layout names letters in lower case, and keys show them in upper case.
uint32_t GetKeyCap(uint32_t character) {
    const auto isIn = [&](uint32_t first, uint32_t last) { return character >= first && character <= last; };
    const bool hasUpper =
        isIn('a', 'z') || (isIn(0xE0, 0xFE) && character != 0xF7) || isIn(0x3B1, 0x3C9) || isIn(0x430, 0x44F);
    return hasUpper ? character - 0x20 : character;
}

}  // namespace

CKeyboard::CKeyboard(CDesktop& desktop) : m_desktop(desktop) { m_pressedAs.fill(KEY_NONE); }

// SDL gives each key to the input method if text events are on, and drops the key's text if they are off. To
// type without the input method, they are off exactly while the key passes it.
void CKeyboard::OnSystem(const SDL_SysWMmsg& message) {
    if (const uint32_t x11Key = X11GetKey(message))
        SDL_EventState(SDL_TEXTINPUT, !m_imeEnabled && TypesText(x11Key) ? SDL_DISABLE : SDL_ENABLE);
}

void CKeyboard::OnKey(const SDL_KeyboardEvent& event) {
    SDL_EventState(SDL_TEXTINPUT, SDL_ENABLE);
    const uint32_t scancode = event.keysym.scancode;
    if (scancode >= SCANCODES) return;
    uint8_t& pressedAs = m_pressedAs[scancode];
    if (event.type == SDL_KEYUP) {
        Release(std::exchange(pressedAs, KEY_NONE));
        return;
    }
    m_lastScancode = scancode;
    m_lastRepeats = event.repeat;
    m_dropped.clear();
    if (!event.repeat) pressedAs = static_cast<uint8_t>(ChooseKey(scancode));
    Press(pressedAs, event.repeat);
}

uint32_t CKeyboard::ChooseKey(uint32_t scancode) const {
    if (scancode == SDL_SCANCODE_RALT && X11HasAltGr(m_desktop.GetSdlWindow())) return KEY_NONE;
    const uint32_t key = KeyFromScancode(scancode);
    return SDL_GetModState() & KMOD_NUM ? key : GetPadMove(key);
}

void CKeyboard::Press(uint32_t key, bool repeat) {
    if (key == KEY_NONE) return;
    if (!repeat && m_heldBy[key]++) return;
    const uint32_t modifiers = GetModifiers();
    CSdlWindow* window = m_desktop.GetWindow();
    // The window's own, which must not also be Enter for the button or the text that has the focus.
    const bool isForWindow = window && key == KEY_RETURN && modifiers == KEY_MODIFIER_ALT;
    if (!isForWindow) return InputPost(INPUT_KEY_DOWN, {key, repeat, modifiers});
    if (!repeat) window->AskForFullScreen();
}

void CKeyboard::Release(uint32_t key) {
    if (key == KEY_NONE || --m_heldBy[key]) return;
    InputPost(INPUT_KEY_UP, {key, 0, GetModifiers()});
}

void CKeyboard::OnText(const char* utf8) {
    const std::u16string text = StrFromUtf8(utf8);
    // Long text comes in parts.
    if (!m_dropped.empty() && m_dropped.starts_with(text)) return (void)m_dropped.erase(0, text.size());
    m_dropped.clear();
    // What is committed takes the composition's place. Some input methods say so only afterwards.
    OnEditing(nullptr, 0, 0);
    // A key's text follows its press at once; that of an input method comes when the method likes.
    const bool typed = SDL_GetKeyboardState(nullptr)[m_lastScancode];
    const uint32_t modifiers = GetModifiers();
    // Such keys command.
    if (typed && modifiers & (KEY_MODIFIER_ALT | KEY_MODIFIER_CTRL)) return;
    for (const char16_t character : text)
        InputPost(typed ? INPUT_CHAR : INPUT_IME_CHAR, {character, typed && m_lastRepeats, modifiers});
}

void CKeyboard::OnEditing(const char* utf8, int start, int length) {
    ImeComposition composition;
    composition.text = utf8 ? StrFromUtf8(utf8) : u"";
    if (composition.text.empty() && m_composition.empty()) return;
    m_composition = composition.text;
    m_dropped.clear();

    const auto size = static_cast<uint32_t>(composition.text.size());
    // Input methods that say nothing of a cursor mean the end.
    const uint32_t first = start < 0 ? size : CountUnits(composition.text, start);
    const uint32_t end = length <= 0 ? first : std::max(first, CountUnits(composition.text, start + length));
    composition.cursor = composition.anchor = first;
    composition.wholeSelected = size && !first && end == size;
    const ImeRun runs[] = {{0, first, IME_ATTRIBUTE_INPUT},
                           {first, end, IME_ATTRIBUTE_TARGET_CONVERTED},
                           {end, size, IME_ATTRIBUTE_INPUT}};
    for (const ImeRun& run : runs)
        if (run.first < run.end) composition.runs.Add(run);
    ImeTextPostComposition(std::move(composition));
}

uint32_t CKeyboard::GetModifiers() const {
    uint32_t modifiers = 0;
    if (m_heldBy[KEY_ALT]) modifiers |= KEY_MODIFIER_ALT;
    if (m_heldBy[KEY_CTRL] || m_heldBy[KEY_RIGHT_CTRL]) modifiers |= KEY_MODIFIER_CTRL;
    if (m_heldBy[KEY_SHIFT]) modifiers |= KEY_MODIFIER_SHIFT;
    return modifiers;
}

bool CKeyboard::IsToggled(uint32_t key) const {
    const SDL_Keymod state = SDL_GetModState();
    switch (key) {
        case KEY_CAPS_LOCK: return state & KMOD_CAPS;
        case KEY_NUM_LOCK: return state & KMOD_NUM;
        case KEY_SCROLL_LOCK: return state & KMOD_SCROLL;
        default: return false;
    }
}

uint32_t CKeyboard::KeyToChar(uint32_t key) const {
    const SDL_Keycode code = SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(KeyToScancode(key)));
    if (!(code & SDLK_SCANCODE_MASK)) return GetKeyCap(static_cast<uint32_t>(code));
    const uint32_t accent = KeyGetUsChar(key) ? X11GetAccent(m_desktop.GetSdlWindow(), KeyToX11(key)) : 0;
    return accent ? INPUT_DEAD_KEY | accent : 0;
}

bool CKeyboard::SendKey(uint32_t key) { return X11SendKey(m_desktop.GetSdlWindow(), KeyToX11(key)); }

void CKeyboard::SetImeEnabled(bool enabled) { m_imeEnabled = enabled; }

void CKeyboard::ClearComposition() {
    m_dropped = std::exchange(m_composition, {});
    // Only this makes SDL reset the input method. Starting again would open the keyboard on the screen, where
    // there is one.
    SDL_StopTextInput();
    if (!SDL_HasScreenKeyboardSupport()) SDL_StartTextInput();
    SDL_EventState(SDL_TEXTINPUT, SDL_ENABLE);
    SDL_EventState(SDL_TEXTEDITING, SDL_ENABLE);
}

void CKeyboard::SetTextRect(const RectI& rect) {
    const SDL_Rect sdlRect = {rect.x0, rect.y0, rect.Width(), rect.Height()};
    SDL_SetTextInputRect(&sdlRect);
}

bool CKeyboard::ShowOnScreen(const RectI& textRect) {
    if (!SDL_HasScreenKeyboardSupport()) return false;
    SetTextRect(textRect);
    SDL_StartTextInput();
    return true;
}

void CKeyboard::HideOnScreen() {
    if (SDL_HasScreenKeyboardSupport()) ClearComposition();
}
