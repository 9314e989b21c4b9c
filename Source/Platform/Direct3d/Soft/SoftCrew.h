// Threads that help the caller through a list of tasks, and sleep in between. The caller works too, and waits
// only for tasks that were begun, so a busy machine that is slow to wake the others costs little.
#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

#include "Base/Rtl/Array.h"

class CSoftCrew {
public:
    using Work = std::function<void(uint32_t task, uint32_t member)>;

    // The caller is member 0. The others start with the first work that needs them.
    explicit CSoftCrew(uint32_t members) : m_members(members) {}

    uint32_t GetMembers() const { return m_members; }
    // Returns when all are done.
    void Run(uint32_t tasks, const Work& work);

private:
    void Help(std::stop_token stop, uint32_t member);
    void TakeTasks(const Work& work, uint32_t member);

    const uint32_t m_members;
    std::mutex m_mutex;
    std::condition_variable_any m_hasWork;
    std::condition_variable m_isIdle;
    const Work* m_work = nullptr;
    uint32_t m_tasks = 0;
    uint32_t m_busy = 0;
    std::atomic<uint32_t> m_nextTask = 0;
    TArray<std::jthread> m_threads;  // last, so that they end first
};
