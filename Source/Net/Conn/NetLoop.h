// The loop for sockets (using Asio) and their timers. Objects that belong to a loop are used and destroyed on
// its thread, before the loop is destroyed, and need no locks. Other threads use Post and Call.
//
//     CNetLoop loop(NET_LOOP_THREAD);
//     loop.Call([&] { client = std::make_unique<Client>(loop); });
//
// A test can run clients and servers on one loop, and step it. The clock stands still between steps. The loop
// knows which bytes are on the way between its own sockets, so tests have no pauses and no races:
//
//     CNetLoop loop(NET_LOOP_STEPPED);
//     client.Ask();
//     loop.Settle();                  // the request has been answered
//     loop.Advance(30'000);           // half a minute later
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>

enum ENetLoopMode { NET_LOOP_THREAD, NET_LOOP_STEPPED };

class CNetTimer;
struct NetLoopState;

class CNetLoop {
public:
    explicit CNetLoop(ENetLoopMode mode, const char* threadName = "Net");
    // Gives closed streams some time to send their last bytes.
    ~CNetLoop();
    CNetLoop(const CNetLoop&) = delete;
    CNetLoop& operator=(const CNetLoop&) = delete;

    // Any thread may call. Functions run in the order of the calls.
    void Post(std::function<void()> function);
    // Runs the function on the loop's thread, and waits for it. Must not be called on that thread, unless the
    // loop is stepped.
    void Call(const std::function<void()>& function);
    // For blocking work, such as HTTPS. The job gets a thread of its own, and then `done` runs on the loop.
    // The loop's destructor waits for jobs, so the caller must be able to end a long one.
    void RunAside(std::function<void()> job, std::function<void()> done);

    // Milliseconds since the loop was created.
    uint64_t GetMs() const;

    // For a stepped loop: does everything that can be done without time passing.
    void Settle();
    // For a stepped loop: advances the clock, and settles at each timer on the way.
    void Advance(uint32_t ms);

    // For NetStream.cpp.
    NetLoopState& GetState() { return *m_state; }

private:
    friend class CNetTimer;
    using Timers = std::multimap<uint64_t, CNetTimer*>;

    void Run();
    bool RunDueTimers();

    Timers m_timers;
    uint64_t m_steppedMs = 0;
    const ENetLoopMode m_mode;
    const uint64_t m_startNs;
    const std::unique_ptr<NetLoopState> m_state;
};

// A timer of the loop. Destroying it stops it.
class CNetTimer {
public:
    explicit CNetTimer(CNetLoop& loop) : m_loop(loop) {}
    ~CNetTimer() { Stop(); }
    CNetTimer(const CNetTimer&) = delete;
    CNetTimer& operator=(const CNetTimer&) = delete;

    // Calls the function once after `ms`, instead of any function set before. The function may start or
    // destroy the timer.
    void Start(uint64_t ms, std::function<void()> function);
    void Stop();
    bool IsRunning() const { return m_function != nullptr; }

private:
    friend class CNetLoop;

    CNetLoop& m_loop;
    CNetLoop::Timers::iterator m_place;
    std::function<void()> m_function;
};

// The pause before the next try, given the number of failures in a row: from a quarter of a second up to half
// a minute.
uint32_t NetGetRetryPauseMs(uint32_t failures);
