// What a loop and its sockets share. Only this folder's sources include it, since it brings Asio along.
#pragma once

#include <asio/io_context.hpp>
#include <list>
#include <set>
#include <thread>

class NetSocket;

struct NetLoopState {
    // These outlive the context, whose handlers keep sockets alive.
    std::set<NetSocket*> sockets;
    std::set<uint16_t> listeningPorts;

    asio::io_context io{1};
    std::list<std::jthread> jobs;
    std::jthread thread;

    // Whether the system has yet to bring something that the loop's own sockets caused.
    bool IsAnythingUnderWay() const;
    bool IsAnythingUnsent() const;
    void AbortSockets();
};
