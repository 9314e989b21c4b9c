// Collects what a few draws need, and gives it to the interface at once. Doing both in turns for each draw is
// slower, because the code of one side throws that of the other out of the processor's cache.
#pragma once

#include <algorithm>
#include <array>

#include "Engine/Gr/Driver/DrvGeometry.h"
#include "Engine/Gr/Driver/DrvPipeline.h"

class CDrvDrawQueue {
public:
    CDrvDrawQueue(IDrvPipeline& pipeline, IDrvGeometry& geometry)
        : m_pipeline(pipeline), m_geometry(geometry) {}

    // Sets a constant of the current program. Constants and geometry must stay where they are until the next
    // Flush.
    void SetConstant(const DrvConstant& constant, std::span<const Coord4f> values) {
        if (m_stepCount == m_steps.size() || m_valueCount + values.size() > m_values.size()) Flush();
        std::ranges::copy(values, &m_values[m_valueCount]);
        m_steps[m_stepCount++] = {&constant, nullptr, static_cast<uint32_t>(values.size())};
        m_valueCount += values.size();
    }
    void Draw(const DrvGeometry& geometry, uint32_t instanceCount = 1) {
        if (m_stepCount == m_steps.size()) Flush();
        m_steps[m_stepCount++] = {nullptr, &geometry, instanceCount};
    }
    // Before any other state changes.
    void Flush();

private:
    struct Step {
        const DrvConstant* constant;  // or null
        const DrvGeometry* geometry;
        uint32_t count;  // of values, or instances
    };

    IDrvPipeline& m_pipeline;
    IDrvGeometry& m_geometry;
    size_t m_stepCount = 0, m_valueCount = 0;
    std::array<Step, 128> m_steps;
    std::array<Coord4f, 3 * SHADER_BONES_MAX + 512> m_values;
};
