// Threads that carry out jobs in order, and sleep when there are none. A job has two parts, each with many
// tasks. Its preparations can run while earlier jobs continue, so that no thread is idle at the end of a job.
// A thread that waits for a job helps. Only one thread adds jobs.
//
//     const uint64_t job = crew.Add({.preparations = parcels, .prepare = …, .tasks = tiles, .work = …});
//     crew.Wait(job);
#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>
#include <thread>

#include "Base/Rtl/Array.h"

class CSoftCrew {
public:
    using Work = std::function<void(uint32_t task, uint32_t member)>;
    struct Job {
        uint32_t preparations = 0;
        Work prepare = {};
        uint32_t tasks = 0;  // at least one
        Work work = {};      // runs when all preparations are done and all earlier jobs have ended
        std::function<void()> end = {};
    };

    // The caller is member 0. The other members' threads start with the first job.
    explicit CSoftCrew(uint32_t members) : m_members(members) {}

    uint64_t Add(Job&& job);  // returns the job's number
    bool HasEnded(uint64_t job);
    void Wait(uint64_t job);

private:
    struct Begun {
        Job job;
        uint32_t preparationsBegun = 0, preparationsDone = 0, tasksBegun = 0, tasksDone = 0;
    };
    struct Step {
        Begun* job;
        bool isPreparation;
        uint32_t index;
    };

    std::optional<Step> TakeStep();
    void Do(const Step& step, uint32_t member, std::unique_lock<std::mutex>& lock);
    void Help(std::stop_token stop, uint32_t member);

    const uint32_t m_members;
    std::mutex m_mutex;
    std::condition_variable_any m_hasNews;
    std::deque<Begun> m_jobs;
    uint64_t m_added = 0, m_ended = 0;
    TArray<std::jthread> m_threads;  // declared last, so that they end first
};
