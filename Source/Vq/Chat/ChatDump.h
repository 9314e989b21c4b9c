// The numbered files that the chat is written to, in the player's folder.
#pragma once

#include <string_view>

// Writes the text into the next one, and tells the player where that is.
void ChatDumpWrite(std::u16string_view text);
