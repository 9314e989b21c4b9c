// The authentication server's share of the chat: whispers, which reach a player wherever he is, even between
// two maps, and the words that clients are to filter.
#pragma once

#include "Sandbox/Server/Auth/AuthServer.h"

Result<void> WhispersServe(CAuthServer& server);
