// The loop that runs sockets (on Asio) and their timers. What is made for a loop is used and destroyed on its
// thread, before the loop goes, and needs no locks; other threads come in through Post and Call.
//
//     CNetLoop loop(NET_LOOP_THREAD);
//     loop.Call([&] { client = std::make_unique<Client>(loop); });
//
// A test has client and servers on one loop that it steps itself. Its clock stands still in between, and
// since the loop knows what is on the way from one of its sockets to another, no test waits or races:
//
//     CNetLoop loop(NET_LOOP_STEPPED);
//     client.Ask();
//     loop.Settle();                  // asked and answered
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
    // Gives closed streams a moment to send their last bytes.
    ~CNetLoop();
    CNetLoop(const CNetLoop&) = delete;
    CNetLoop& operator=(const CNetLoop&) = delete;

    // Any thread. Functions run in the order in which they were posted.
    void Post(std::function<void()> function);
    // Any thread but the loop's own, unless it is stepped. Returns when the function has run.
    void Call(const std::function<void()>& function);
    // For what blocks, such as HTTPS. The job has a thread to itself, and then `done` runs on the loop. The
    // loop's end waits for jobs, so whoever starts a long one must be able to end it.
    void RunAside(std::function<void()> job, std::function<void()> done);

    // Since the loop was made.
    uint64_t GetMs() const;

    // A stepped loop does all that can be done without time passing.
    void Settle();
    // It lets time pass, and settles at each timer on the way.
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

// Stops when it goes.
class CNetTimer {
public:
    explicit CNetTimer(CNetLoop& loop) : m_loop(loop) {}
    ~CNetTimer() { Stop(); }
    CNetTimer(const CNetTimer&) = delete;
    CNetTimer& operator=(const CNetTimer&) = delete;

    // Calls the function once, in place of whatever was due before. It may start or destroy the timer.
    void Start(uint64_t ms, std::function<void()> function);
    void Stop();
    bool IsRunning() const { return m_function != nullptr; }

private:
    friend class CNetLoop;

    CNetLoop& m_loop;
    CNetLoop::Timers::iterator m_place;
    std::function<void()> m_function;
};

// The pause before the next try after so many failures in a row: from a quarter of a second up to half a
// minute.
uint32_t NetGetRetryPauseMs(uint32_t failures);
