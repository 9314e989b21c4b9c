#include "Base/Os/Window/KeyTable.h"

#include <SDL2/SDL_scancode.h>

#include <array>

#include "Base/Os/Window/Key.h"

namespace {

struct KeyRow {
    uint32_t key;
    SDL_Scancode scancode;
    uint8_t code;        // that Linux gives the key; X servers add 8
    char usChar = '\0';  // what it types on the US layout, letters in upper case
};

constexpr KeyRow s_keys[] = {
    {KEY_ALT, SDL_SCANCODE_LALT, 56},
    {KEY_CTRL, SDL_SCANCODE_LCTRL, 29},
    {KEY_SHIFT, SDL_SCANCODE_LSHIFT, 42},
    {KEY_APOSTROPHE, SDL_SCANCODE_APOSTROPHE, 40, '\''},
    {KEY_BACKSLASH, SDL_SCANCODE_BACKSLASH, 43, '\\'},
    {KEY_CAPS_LOCK, SDL_SCANCODE_CAPSLOCK, 58},
    {KEY_COMMA, SDL_SCANCODE_COMMA, 51, ','},
    {KEY_MINUS, SDL_SCANCODE_MINUS, 12, '-'},
    {KEY_EQUALS, SDL_SCANCODE_EQUALS, 13, '='},
    {KEY_ESCAPE, SDL_SCANCODE_ESCAPE, 1},
    {KEY_LEFT_BRACKET, SDL_SCANCODE_LEFTBRACKET, 26, '['},
    {KEY_NUM_LOCK, SDL_SCANCODE_NUMLOCKCLEAR, 69},
    {KEY_PERIOD, SDL_SCANCODE_PERIOD, 52, '.'},
    {KEY_RIGHT_BRACKET, SDL_SCANCODE_RIGHTBRACKET, 27, ']'},
    {KEY_SEMICOLON, SDL_SCANCODE_SEMICOLON, 39, ';'},
    {KEY_SLASH, SDL_SCANCODE_SLASH, 53, '/'},
    {KEY_PRINT_SCREEN, SDL_SCANCODE_PRINTSCREEN, 99},
    {KEY_GRAVE, SDL_SCANCODE_GRAVE, 41, '`'},
    {KEY_BACKSPACE, SDL_SCANCODE_BACKSPACE, 14},
    {KEY_DELETE, SDL_SCANCODE_DELETE, 111},
    {KEY_RETURN, SDL_SCANCODE_RETURN, 28},
    {KEY_SPACE, SDL_SCANCODE_SPACE, 57, ' '},
    {KEY_TAB, SDL_SCANCODE_TAB, 15},
    {KEY_END, SDL_SCANCODE_END, 107},
    {KEY_HOME, SDL_SCANCODE_HOME, 102},
    {KEY_INSERT, SDL_SCANCODE_INSERT, 110},
    {KEY_PAGE_DOWN, SDL_SCANCODE_PAGEDOWN, 109},
    {KEY_PAGE_UP, SDL_SCANCODE_PAGEUP, 104},
    {KEY_DOWN, SDL_SCANCODE_DOWN, 108},
    {KEY_LEFT, SDL_SCANCODE_LEFT, 105},
    {KEY_RIGHT, SDL_SCANCODE_RIGHT, 106},
    {KEY_UP, SDL_SCANCODE_UP, 103},
    {KEY_F1, SDL_SCANCODE_F1, 59},
    {KEY_F1 + 1, SDL_SCANCODE_F2, 60},
    {KEY_F1 + 2, SDL_SCANCODE_F3, 61},
    {KEY_F1 + 3, SDL_SCANCODE_F4, 62},
    {KEY_F1 + 4, SDL_SCANCODE_F5, 63},
    {KEY_F1 + 5, SDL_SCANCODE_F6, 64},
    {KEY_F1 + 6, SDL_SCANCODE_F7, 65},
    {KEY_F1 + 7, SDL_SCANCODE_F8, 66},
    {KEY_F1 + 8, SDL_SCANCODE_F9, 67},
    {KEY_F1 + 9, SDL_SCANCODE_F10, 68},
    {KEY_F1 + 10, SDL_SCANCODE_F11, 87},
    {KEY_F12, SDL_SCANCODE_F12, 88},
    {KEY_F13, SDL_SCANCODE_F13, 183},
    {KEY_F13 + 1, SDL_SCANCODE_F14, 184},
    {KEY_F13 + 2, SDL_SCANCODE_F15, 185},
    {KEY_F16, SDL_SCANCODE_F16, 186},
    {'0', SDL_SCANCODE_0, 11, '0'},
    {'1', SDL_SCANCODE_1, 2, '1'},
    {'2', SDL_SCANCODE_2, 3, '2'},
    {'3', SDL_SCANCODE_3, 4, '3'},
    {'4', SDL_SCANCODE_4, 5, '4'},
    {'5', SDL_SCANCODE_5, 6, '5'},
    {'6', SDL_SCANCODE_6, 7, '6'},
    {'7', SDL_SCANCODE_7, 8, '7'},
    {'8', SDL_SCANCODE_8, 9, '8'},
    {'9', SDL_SCANCODE_9, 10, '9'},
    {KEY_SCROLL_LOCK, SDL_SCANCODE_SCROLLLOCK, 70},
    {KEY_PAUSE, SDL_SCANCODE_PAUSE, 119},
    {'A', SDL_SCANCODE_A, 30, 'A'},
    {'B', SDL_SCANCODE_B, 48, 'B'},
    {'C', SDL_SCANCODE_C, 46, 'C'},
    {'D', SDL_SCANCODE_D, 32, 'D'},
    {'E', SDL_SCANCODE_E, 18, 'E'},
    {'F', SDL_SCANCODE_F, 33, 'F'},
    {'G', SDL_SCANCODE_G, 34, 'G'},
    {'H', SDL_SCANCODE_H, 35, 'H'},
    {'I', SDL_SCANCODE_I, 23, 'I'},
    {'J', SDL_SCANCODE_J, 36, 'J'},
    {'K', SDL_SCANCODE_K, 37, 'K'},
    {'L', SDL_SCANCODE_L, 38, 'L'},
    {'M', SDL_SCANCODE_M, 50, 'M'},
    {'N', SDL_SCANCODE_N, 49, 'N'},
    {'O', SDL_SCANCODE_O, 24, 'O'},
    {'P', SDL_SCANCODE_P, 25, 'P'},
    {'Q', SDL_SCANCODE_Q, 16, 'Q'},
    {'R', SDL_SCANCODE_R, 19, 'R'},
    {'S', SDL_SCANCODE_S, 31, 'S'},
    {'T', SDL_SCANCODE_T, 20, 'T'},
    {'U', SDL_SCANCODE_U, 22, 'U'},
    {'V', SDL_SCANCODE_V, 47, 'V'},
    {'W', SDL_SCANCODE_W, 17, 'W'},
    {'X', SDL_SCANCODE_X, 45, 'X'},
    {'Y', SDL_SCANCODE_Y, 21, 'Y'},
    {'Z', SDL_SCANCODE_Z, 44, 'Z'},
    {KEY_PAD_ADD, SDL_SCANCODE_KP_PLUS, 78},
    {KEY_PAD_DECIMAL, SDL_SCANCODE_KP_PERIOD, 83},
    {KEY_PAD_DIVIDE, SDL_SCANCODE_KP_DIVIDE, 98},
    {KEY_PAD_MULTIPLY, SDL_SCANCODE_KP_MULTIPLY, 55},
    {KEY_PAD_0, SDL_SCANCODE_KP_0, 82},
    {KEY_PAD_0 + 1, SDL_SCANCODE_KP_1, 79},
    {KEY_PAD_0 + 2, SDL_SCANCODE_KP_2, 80},
    {KEY_PAD_0 + 3, SDL_SCANCODE_KP_3, 81},
    {KEY_PAD_0 + 4, SDL_SCANCODE_KP_4, 75},
    {KEY_PAD_0 + 5, SDL_SCANCODE_KP_5, 76},
    {KEY_PAD_0 + 6, SDL_SCANCODE_KP_6, 77},
    {KEY_PAD_0 + 7, SDL_SCANCODE_KP_7, 71},
    {KEY_PAD_0 + 8, SDL_SCANCODE_KP_8, 72},
    {KEY_PAD_0 + 9, SDL_SCANCODE_KP_9, 73},
    {KEY_PAD_ENTER, SDL_SCANCODE_KP_ENTER, 96},
    {KEY_PAD_SUBTRACT, SDL_SCANCODE_KP_MINUS, 74},
    {KEY_EXTRA, SDL_SCANCODE_NONUSBACKSLASH, 86},
    {KEY_RIGHT_CTRL, SDL_SCANCODE_RCTRL, 97},
    {KEY_SYSTEM, SDL_SCANCODE_LGUI, 125},
    {KEY_MENU, SDL_SCANCODE_APPLICATION, 127},
    // Keys that do the same as one above, which comes first because it is the one to name and to send.
    {KEY_SHIFT, SDL_SCANCODE_RSHIFT, 54},
    {KEY_ALT, SDL_SCANCODE_RALT, 100},
    {KEY_SYSTEM, SDL_SCANCODE_RGUI, 126},
    {KEY_BACKSLASH, SDL_SCANCODE_NONUSHASH, 43},
};

constexpr auto s_keyOfScancode = [] {
    std::array<uint8_t, SDL_NUM_SCANCODES> keys{};
    keys.fill(KEY_NONE);
    for (const KeyRow& row : s_keys) keys[row.scancode] = static_cast<uint8_t>(row.key);
    return keys;
}();

constexpr auto s_rowOfKey = [] {
    std::array<KeyRow, KEYS> rows{};
    for (const KeyRow& row : s_keys)
        if (!rows[row.key].code) rows[row.key] = row;
    return rows;
}();

}  // namespace

uint32_t KeyFromScancode(uint32_t scancode) {
    return scancode < s_keyOfScancode.size() ? s_keyOfScancode[scancode] : uint32_t(KEY_NONE);
}

uint32_t KeyToScancode(uint32_t key) { return key < KEYS ? s_rowOfKey[key].scancode : SDL_SCANCODE_UNKNOWN; }

uint32_t KeyToX11(uint32_t key) { return key < KEYS && s_rowOfKey[key].code ? s_rowOfKey[key].code + 8u : 0; }

uint32_t KeyGetUsChar(uint32_t key) {
    return key < KEYS ? static_cast<unsigned char>(s_rowOfKey[key].usChar) : 0;
}
