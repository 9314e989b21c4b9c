// The areas of the authentication server's requests, each in its file.
#pragma once

#include "Sandbox/Server/Auth/AuthServer.h"

void AuthServeAccounts(CAuthServer& server);
void AuthServeCharacters(CAuthServer& server);  // and their way into a game
void AuthServeShop(CAuthServer& server);

Result<void> AuthServeFriends(CAuthServer& server);
Result<void> AuthSendFriends(CAuthServer& server, CAuthPeer& peer);
// Whether anything of the one account's player comes to the other's, who may ignore him.
bool AuthMayReach(CAuthServer& server, const NetGuid& from, const NetGuid& to);
// Tells those who call him a friend.
void AuthSetStatus(CAuthServer& server, CAuthPeer& peer, ENetFriendStatus status);
