// The part of the network client that runs on the network's thread: its two connections and the log-in.
// NetGameClient.h is for the interactive thread.
#pragma once

#include "Vq/Net/Cli/GameLink.h"
#include "Vq/Net/Cli/Login.h"

class CNetClient {
public:
    CNetClient(CNetLoop& loop, const NetServers& servers, NetPoster poster = {});
    // Tells both servers that the client leaves.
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
