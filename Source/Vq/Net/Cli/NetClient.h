// The network client's half on the network's thread: its two connections and the log-in. NetGameClient.h is
// the other half. A simulated player has one of these with a poster of his own.
#pragma once

#include "Vq/Net/Cli/GameLink.h"
#include "Vq/Net/Cli/Login.h"

class CNetClient {
public:
    CNetClient(CNetLoop& loop, const NetServers& servers, NetPoster poster = {});
    // Says goodbye to both servers.
    ~CNetClient();

    void Cancel(ENetTransaction kind);
    void Logout();

    const NetPoster post;
    CAuthLink auth;
    CLogin login;
    CGameLink game;

private:
    template <class Notice>
    void Forward(const Notice& notice);
    template <class Message>
    void ForwardEncoded(const Message& message);
    void OnFriend(const AuthMsgFriend& listed);
};
