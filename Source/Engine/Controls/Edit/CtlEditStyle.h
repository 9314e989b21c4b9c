// The styles of an edit box (CtlEdit.h). Most say which characters it takes.
#pragma once

#include <cstdint>

// With either or both of these, it takes nothing else.
constexpr uint32_t CTL_EDIT_STYLE_ALPHA = 0x2000;
constexpr uint32_t CTL_EDIT_STYLE_NUMERIC = 0x80'0000;
constexpr uint32_t CTL_EDIT_STYLE_MULTIWORD = 0x10'0000;  // but for single blanks after words
constexpr uint32_t CTL_EDIT_STYLE_NO_NEWLINE = 0x20'0000;
constexpr uint32_t CTL_EDIT_STYLE_NO_WHITESPACE = 0x40'0000;
// The case that typed letters get. Only A to Z become lower case.
constexpr uint32_t CTL_EDIT_STYLE_LOWERCASE = 0x4000;
constexpr uint32_t CTL_EDIT_STYLE_UPPERCASE = 0x8000;
constexpr uint32_t CTL_EDIT_STYLE_CAPITALIZE = CTL_EDIT_STYLE_LOWERCASE | CTL_EDIT_STYLE_UPPERCASE;

constexpr uint32_t CTL_EDIT_STYLE_NO_PASTE = 0x1'0000;
constexpr uint32_t CTL_EDIT_STYLE_ENABLE_IME = 0x2'0000;  // not for a password
constexpr uint32_t CTL_EDIT_STYLE_NO_SCROLLBAR = 0x4'0000;
constexpr uint32_t CTL_EDIT_STYLE_MULTILINE = 0x8'0000;
constexpr uint32_t CTL_EDIT_STYLE_PASSWORD = 0x100'0000;
constexpr uint32_t CTL_EDIT_STYLE_KEEP_SELECTION = 0x200'0000;  // when the focus comes or goes
constexpr uint32_t CTL_EDIT_STYLE_SECRET = 0x800'0000;          // shown, but in no recording, as a password
