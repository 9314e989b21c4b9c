#include "Base/Os/Worker.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "Base/Os/Thread.h"
#include "Base/Rtl/Fifo.h"
#include "Base/Rtl/Log.h"

namespace {

constexpr unsigned WORKERS_MAX = 32;

struct Workers {
    std::mutex mutex;
    std::condition_variable_any posted;
    std::condition_variable finished;
    TFifo<std::function<void()>> jobs;
    size_t busyCount = 0;
    TArray<std::jthread> threads;

    void Run(const std::stop_token& stop) {
        std::unique_lock lock(mutex);
        while (posted.wait(lock, stop, [&] { return !jobs.IsEmpty(); })) {
            ++busyCount;
            {
                const std::function<void()> job = jobs.Pop();
                lock.unlock();
                job();
            }  // the job's own data goes before it counts as finished
            lock.lock();
            if (!--busyCount && jobs.IsEmpty()) finished.notify_all();
        }
    }
};

// Never destroyed: a job that hangs at the end of the program may still look at it.
Workers& Pool() {
    static Workers* const s_workers = new Workers;
    return *s_workers;
}

}  // namespace

void WorkerPost(std::function<void()> job) {
    Workers& pool = Pool();
    std::lock_guard lock(pool.mutex);
    pool.jobs.Push(std::move(job));
    if (pool.threads.IsEmpty()) {
        // Twice the processors, since many jobs wait for the disk.
        const unsigned count = std::clamp(std::thread::hardware_concurrency() * 2, 2u, WORKERS_MAX);
        for (unsigned i = 0; i < count; ++i)
            pool.threads.Add(
                ExeThreadCreate("Worker", [&pool](const std::stop_token& stop) { pool.Run(stop); }));
    }
    pool.posted.notify_one();
}

bool WorkerStop(std::chrono::milliseconds timeout) {
    Workers& pool = Pool();
    TArray<std::jthread> threads;
    {
        std::unique_lock lock(pool.mutex);
        if (!pool.finished.wait_for(lock, timeout, [&] { return !pool.busyCount && pool.jobs.IsEmpty(); })) {
            const size_t busyCount = pool.busyCount, waitingCount = pool.jobs.Count();
            lock.unlock();
            LogPrintf(LOG_FATAL, "Deadlock on shutdown: %u jobs don't end, %u wait", busyCount, waitingCount);
            return false;
        }
        threads = std::exchange(pool.threads, {});
    }
    // Destroying them joins them. A job that is posted meanwhile starts new workers.
    return true;
}
