#include "Platform/Direct3d/Soft/SoftCrew.h"

#include "Base/Os/Thread.h"

uint64_t CSoftCrew::Add(Job&& job) {
    ASSERT(job.tasks);
    for (auto member = static_cast<uint32_t>(m_threads.Count()) + 1; member < m_members; ++member)
        m_threads.Add(
            ExeThreadCreate("Renderer", [this, member](std::stop_token stop) { Help(stop, member); }));
    const std::unique_lock lock(m_mutex);
    m_jobs.emplace_back(std::move(job));
    m_hasNews.notify_all();
    return ++m_added;
}

bool CSoftCrew::HasEnded(uint64_t job) {
    const std::unique_lock lock(m_mutex);
    return m_ended >= job;
}

void CSoftCrew::Wait(uint64_t job) {
    std::unique_lock lock(m_mutex);
    while (m_ended < job) {
        if (const std::optional<Step> step = TakeStep())
            Do(*step, 0, lock);
        else
            m_hasNews.wait(lock);
    }
}

void CSoftCrew::Help(std::stop_token stop, uint32_t member) {
    std::unique_lock lock(m_mutex);
    std::optional<Step> step;
    while (m_hasNews.wait(lock, stop, [&] { return (step = TakeStep()).has_value(); }))
        Do(*step, member, lock);
}

std::optional<CSoftCrew::Step> CSoftCrew::TakeStep() {
    if (m_jobs.empty()) return {};
    Begun& first = m_jobs.front();
    if (first.preparationsDone == first.job.preparations && first.tasksBegun < first.job.tasks)
        return Step{&first, false, first.tasksBegun++};
    for (Begun& each : m_jobs)
        if (each.preparationsBegun < each.job.preparations)
            return Step{&each, true, each.preparationsBegun++};
    return {};
}

void CSoftCrew::Do(const Step& step, uint32_t member, std::unique_lock<std::mutex>& lock) {
    Begun& begun = *step.job;
    lock.unlock();
    (step.isPreparation ? begun.job.prepare : begun.job.work)(step.index, member);
    lock.lock();
    if (step.isPreparation) {
        if (++begun.preparationsDone == begun.job.preparations) m_hasNews.notify_all();
        return;
    }
    if (++begun.tasksDone < begun.job.tasks) return;
    if (begun.job.end) {
        lock.unlock();
        begun.job.end();
        lock.lock();
    }
    m_jobs.pop_front();
    ++m_ended;
    m_hasNews.notify_all();
}
