#include "Platform/Direct3d/Soft/SoftCrew.h"

#include "Base/Os/Thread.h"

void CSoftCrew::Run(uint32_t tasks, const Work& work) {
    if (!tasks) return;
    const uint32_t helpers = std::min(tasks, m_members) - 1;
    for (auto member = static_cast<uint32_t>(m_threads.Count()) + 1; member <= helpers; ++member)
        m_threads.Add(
            ExeThreadCreate("Renderer", [this, member](std::stop_token stop) { Help(stop, member); }));

    std::unique_lock lock(m_mutex);
    m_work = &work, m_tasks = tasks, m_nextTask = 0;
    lock.unlock();
    if (helpers) m_hasWork.notify_all();
    TakeTasks(work, 0);

    lock.lock();
    m_isIdle.wait(lock, [this] { return !m_busy; });
    m_work = nullptr;
}

void CSoftCrew::Help(std::stop_token stop, uint32_t member) {
    std::unique_lock lock(m_mutex);
    while (m_hasWork.wait(lock, stop, [this] { return m_work && m_nextTask < m_tasks; })) {
        const Work& work = *m_work;
        ++m_busy;
        lock.unlock();
        TakeTasks(work, member);
        lock.lock();
        if (!--m_busy) m_isIdle.notify_one();
    }
}

void CSoftCrew::TakeTasks(const Work& work, uint32_t member) {
    for (uint32_t task; (task = m_nextTask++) < m_tasks;) work(task, member);
}
