// The words behind a slash that the client acts on itself. All others go to the server.
#pragma once

#include <string_view>

// Whether the line was one of them. The recipient is empty unless the player is whispering.
bool GmChatDoWord(std::u16string_view line, std::u16string_view recipient);
