#include "Engine/Map/Base/MsProgress.h"

MsProgress::MsProgress(MsProgressCallback callback) : m_callback(std::move(callback)), m_tasks({{0, 1}}) {}

void MsProgress::PushTask(float cost) {
    ASSERT(cost <= 1.0f);
    const Task outer = m_tasks.Top();
    // Shares may add up to a little more than the whole.
    m_tasks.Add({m_value, std::min(m_value + (outer.end - outer.start) * cost, outer.end)});
}

void MsProgress::PopTask() {
    ASSERT(m_tasks.Count() > 1);
    m_value = m_tasks.Pop().end;
    Report();
}

Result<void> MsProgress::RunSteps(std::initializer_list<MsStep> steps) {
    const size_t depth = m_tasks.Count();
    for (const MsStep& step : steps) {
        PushTask(step.share);
        if (Result<void> result = step.run(); !result) {
            m_tasks.SetCount(depth);
            return result;
        }
        PopTask();
    }
    return {};
}

void MsProgress::Report() const {
    if (m_callback) m_callback(m_value);
}
