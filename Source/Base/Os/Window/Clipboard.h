// The desktop's clipboard. First thread only, and only while a window exists.
#pragma once

#include <string>
#include <string_view>

// At most so many characters, never half of one; empty when there is no text.
std::u16string ClipboardGetText(size_t maxChars);
void ClipboardSetText(std::u16string_view text);
