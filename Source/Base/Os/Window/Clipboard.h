// The desktop's clipboard. First thread only; without a window, and in a playback, it is the
// program's own.
#pragma once

#include <string>
#include <string_view>

// At most so many characters, never half of one; empty when there is no text.
std::u16string OsClipboardGetText(size_t maxChars);
void OsClipboardSetText(std::u16string_view text);
