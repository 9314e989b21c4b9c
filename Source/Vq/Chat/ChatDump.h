// Writes the chat to numbered files in the player's folder.
#pragma once

#include <string_view>

// Writes the text into the next file, and tells the player its path.
void ChatDumpWrite(std::u16string_view text);
