// The slash commands that the client handles itself. All others go to the server.
#pragma once

#include <string_view>

// Returns whether the line was such a command. The recipient is empty unless the player is whispering.
bool GmChatDoWord(std::u16string_view line, std::u16string_view recipient);
