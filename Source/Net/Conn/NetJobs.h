// Jobs next to a loop, for an owner that may be destroyed while they run. The destructor waits for running
// jobs, and then no function is called any more. So if this is the owner's last member, jobs can use the
// other members.
//
//     m_jobs.Run([path] { return FileRead(path); }, [this](Result<ByteArray> bytes) { Send(bytes); });
#pragma once

#include <optional>
#include <shared_mutex>

#include "Net/Conn/NetLoop.h"

class CNetJobs {
public:
    explicit CNetJobs(CNetLoop& loop) : m_loop(loop) {}
    ~CNetJobs() {
        const std::lock_guard lock(m_shared->running);
        m_shared->hasEnded = true;
    }
    CNetJobs(const CNetJobs&) = delete;
    CNetJobs& operator=(const CNetJobs&) = delete;

    // Runs `job` on a thread of its own, and then `done` on the loop, with the job's result.
    template <class Job, class Done>
    void Run(Job job, Done done) {
        const auto result = std::make_shared<std::optional<decltype(job())>>();
        ++m_count;
        m_loop.RunAside(
            [shared = m_shared, result, job = std::move(job)]() mutable {
                const std::shared_lock lock(shared->running);
                if (!shared->hasEnded) result->emplace(job());
            },
            [this, shared = m_shared, result, done = std::move(done)]() mutable {
                if (shared->hasEnded) return;
                --m_count;
                done(std::move(**result));
            });
    }
    // The number of jobs whose `done` hasn't been called yet.
    size_t GetCount() const { return m_count; }

private:
    struct Shared {
        std::shared_mutex running;
        bool hasEnded = false;
    };

    CNetLoop& m_loop;
    const std::shared_ptr<Shared> m_shared = std::make_shared<Shared>();
    size_t m_count = 0;
};
