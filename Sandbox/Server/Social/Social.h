// Playing together: chat, parties, guilds, trade, and what an account has unlocked.
#pragma once

#include "Sandbox/Server/Auth/AuthServer.h"

// Adds all their modules of rules, after those of characters and items.
Result<void> SocialAddRules(CAuthServer& auth);
