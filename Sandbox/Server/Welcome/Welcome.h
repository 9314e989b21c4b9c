// What a newcomer finds in the sandbox: accounts that are ready to play, one for each way that a log-in can
// go, and a message of the day that tells of them. For the servers' thread.
//
//     TRY(servers->AddGameRules());
//     TRY(WelcomePrepare(*servers->auth, CSecret(WELCOME_PASSWORD)));
#pragma once

#include "Sandbox/Server/Auth/AuthServer.h"

// The accounts' password, unless the sandbox is given another.
constexpr std::u16string_view WELCOME_PASSWORD = u"sandbox";

// Makes the accounts that aren't there yet, and gives all of them the password. What has been done with the
// others stays.
Result<void> WelcomePrepare(CAuthServer& server, const CSecret& password);
