// Jobs beside a loop, for an owner that may go while they run. Its end waits for those that have started, and
// after it nothing is called any more; so as the owner's last member it lets jobs use the others.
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

    // The job runs on a thread of its own, and then `done` on the loop, with what the job returned.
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
    // Those whose `done` is still to come.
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
