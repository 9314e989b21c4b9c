// The authentication server's share of the chat: whispers, which reach a player wherever he is, even between
// two maps, and the words that clients are to filter.
#pragma once

#include "Sandbox/Server/Auth/AuthServer.h"

Result<void> WhispersServe(CAuthServer& server);

// The chat filter's section of the announcements' file, for whoever adds to that.
std::string_view WhispersGetWordList();
