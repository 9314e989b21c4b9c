#include "Engine/Gr/Driver/DrvDrawQueue.h"

#include "Engine/Gr/Ddi/DdiPerf.h"

void CDrvDrawQueue::Flush() {
    const Coord4f* values = m_values.data();
    uint32_t drawCalls = 0;
    for (const Step& step : std::span(m_steps).first(m_stepCount)) {
        if (step.constant) {
            m_pipeline.SetConstant(*step.constant, {values, step.count});
            values += step.count;
        } else {
            m_geometry.Draw(*step.geometry, step.count);
            ++drawCalls;
        }
    }
    m_stepCount = m_valueCount = 0;
    GrPerfCounterAdd(GR_COUNTER_DRAW_CALLS, drawCalls);
}
