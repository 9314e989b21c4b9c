#include "Net/Conn/NetLoop.h"

#include <asio/executor_work_guard.hpp>
#include <asio/post.hpp>
#include <future>

#include "Base/Os/Thread.h"
#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Time.h"
#include "Net/Conn/NetLoopState.h"

namespace {

using std::chrono::milliseconds;

constexpr uint64_t NS_PER_MS = 1'000'000;
constexpr uint64_t FAREWELL_MS = 200;
// After so long, a stepped loop is waiting for something that will never come.
constexpr uint64_t SETTLE_LIMIT_MS = 60'000;

uint64_t MsSince(uint64_t startNs) { return (TimeGetRealNs() - startNs) / NS_PER_MS; }

}  // namespace

CNetLoop::CNetLoop(ENetLoopMode mode, const char* threadName)
    : m_mode(mode), m_startNs(TimeGetRealNs()), m_state(std::make_unique<NetLoopState>()) {
    // Without this, Asio would stop for good as soon as it has no work.
    m_state->io.get_executor().on_work_started();
    if (mode == NET_LOOP_THREAD)
        m_state->thread = ExeThreadCreate(threadName, [this](std::stop_token) { Run(); });
}

CNetLoop::~CNetLoop() {
    if (m_mode == NET_LOOP_THREAD) {
        Post([this] { m_state->io.stop(); });
        m_state->thread.join();
        m_state->io.restart();
    }
    const uint64_t startNs = TimeGetRealNs();
    while (m_state->IsAnythingUnsent() && MsSince(startNs) < FAREWELL_MS)
        m_state->io.run_one_for(milliseconds(1));
    m_state->jobs.clear();
    m_state->AbortSockets();
}

void CNetLoop::Post(std::function<void()> function) { asio::post(m_state->io, std::move(function)); }

void CNetLoop::Call(const std::function<void()>& function) {
    if (m_mode == NET_LOOP_STEPPED) {
        // Functions posted before run first, as they would on a thread.
        if (!m_state->io.get_executor().running_in_this_thread()) m_state->io.poll();
        return function();
    }
    ASSERT(std::this_thread::get_id() != m_state->thread.get_id());
    const auto done = std::make_shared<std::promise<void>>();
    const std::future<void> future = done->get_future();
    Post([&function, done] {
        function();
        done->set_value();
    });
    future.wait();
}

void CNetLoop::RunAside(std::function<void()> job, std::function<void()> done) {
    const auto place = m_state->jobs.emplace(m_state->jobs.end());
    auto finish = [this, place, done = std::move(done)] {
        m_state->jobs.erase(place);
        done();
    };
    *place = ExeThreadCreate(
        "NetJob", [this, job = std::move(job), finish = std::move(finish)](std::stop_token) mutable {
            job();
            Post(std::move(finish));
        });
}

uint64_t CNetLoop::GetMs() const { return m_mode == NET_LOOP_STEPPED ? m_steppedMs : MsSince(m_startNs); }

void CNetLoop::Run() {
    asio::io_context& io = m_state->io;
    while (!io.stopped()) {
        RunDueTimers();
        const uint64_t nowMs = GetMs();
        if (m_timers.empty())
            io.run_one();
        else if (const uint64_t dueMs = m_timers.begin()->first; dueMs > nowMs)
            io.run_one_for(milliseconds(dueMs - nowMs));
        else
            io.poll_one();
    }
}

// Runs at most as many timers as there are now, so that a timer that restarts itself can't block the sockets.
bool CNetLoop::RunDueTimers() {
    const uint64_t nowMs = GetMs();
    const auto isDue = [&] { return !m_timers.empty() && m_timers.begin()->first <= nowMs; };
    if (!isDue()) return false;
    for (size_t left = m_timers.size(); left && isDue(); --left) {
        CNetTimer& timer = *m_timers.begin()->second;
        m_timers.erase(m_timers.begin());
        std::exchange(timer.m_function, nullptr)();
    }
    return true;
}

void CNetLoop::Settle() {
    ASSERT(m_mode == NET_LOOP_STEPPED);
    for (uint64_t progressNs = TimeGetRealNs();;) {
        if (m_state->io.poll() || RunDueTimers()) {
            progressNs = TimeGetRealNs();
            continue;
        }
        if (m_state->jobs.empty() && !m_state->IsAnythingUnderWay()) return;
        if (!m_state->io.run_one_for(milliseconds(100))) ASSERT(MsSince(progressNs) < SETTLE_LIMIT_MS);
    }
}

void CNetLoop::Advance(uint32_t ms) {
    const uint64_t endMs = m_steppedMs + ms;
    for (Settle(); !m_timers.empty() && m_timers.begin()->first <= endMs; Settle())
        m_steppedMs = m_timers.begin()->first;
    m_steppedMs = endMs;
}

void CNetTimer::Start(uint64_t ms, std::function<void()> function) {
    ASSERT(function);
    Stop();
    m_function = std::move(function);
    m_place = m_loop.m_timers.emplace(m_loop.GetMs() + ms, this);
}

void CNetTimer::Stop() {
    if (!IsRunning()) return;
    m_loop.m_timers.erase(m_place);
    // Destroying the function may also destroy this timer.
    const auto function = std::exchange(m_function, nullptr);
}

uint32_t NetGetRetryPauseMs(uint32_t failures) {
    constexpr uint32_t firstMs = 250, longestMs = 30'000, doublings = 7;
    return std::min(firstMs << std::min(std::max(failures, 1u) - 1, doublings), longestMs);
}
