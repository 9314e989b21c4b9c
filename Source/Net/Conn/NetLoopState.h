// State shared by a loop and its sockets. Only for this folder's sources, since it includes Asio.
#pragma once

#include <asio/io_context.hpp>
#include <list>
#include <set>
#include <thread>

class NetSocket;

struct NetLoopState {
    // Declared before `io`, whose handlers keep sockets alive.
    std::set<NetSocket*> sockets;
    std::set<uint16_t> listeningPorts;

    asio::io_context io{1};
    std::list<std::jthread> jobs;
    std::jthread thread;

    // Whether bytes or connections between the loop's own sockets are still on the way.
    bool IsAnythingUnderWay() const;
    bool IsAnythingUnsent() const;
    void AbortSockets();
};
