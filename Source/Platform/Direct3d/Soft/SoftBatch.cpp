#include "Platform/Direct3d/Soft/SoftBatch.h"

namespace {

struct Merging {
    // Copies, so that the compiler knows that writing pixels doesn't change them.
    SoftStates states;
    SoftPlane color, depth;
    bool makesDepth, mergesDepth;
    bool isEven;  // all pixels have the first group's colour
    std::span<const Coord2i> places;
    const SimdInts* depths;
};

// Removes pixels from `covered` that fail the depth or stencil test.
SOFT_KERNEL void Merge(const Merging& merging, const SoftPixelProgram& program, CSoftRegisters& registers,
                       SimdInts* covered) {
    const SoftStates states = merging.states;
    const SoftPlane color = merging.color, depthPlane = merging.depth;
    const auto read = [&](uint32_t output) {
        const SoftStream stream = registers.Read(program.outputs.data()[output]);
        return SoftStream{stream.values, merging.isEven ? 0 : stream.step};
    };
    SoftStream red = read(0), green = read(1), blue = read(2), alpha = read(3);
    const SoftStream ownDepth = read(SOFT_OUTPUT_DEPTH);
    for (uint32_t group = 0; group < merging.places.size(); ++group) {
        const Coord2i at = merging.places[group];
        SimdInts seen = covered[group];
        if (merging.mergesDepth) {
            const SimdInts depth =
                merging.makesDepth ? SoftQuantizeDepth(depthPlane, ownDepth[group]) : merging.depths[group];
            seen = SoftMergeDepth(states, depthPlane, at, depth, seen);
        }
        SoftMergeColor(states, color, at, {{red.Next(), green.Next(), blue.Next(), alpha.Next()}}, seen);
        covered[group] = seen;
    }
}

SOFT_KERNEL void MergeKept(const SoftStates& drawStates, const SoftPlane& drawDepth, bool mergesDepth,
                           std::span<const Coord2i> places, const SimdInts* depths, SoftStream keep,
                           SimdInts* covered) {
    const SoftStates states = drawStates;
    const SoftPlane plane = drawDepth;
    for (uint32_t group = 0; group < places.size(); ++group) {
        const SimdInts seen = covered[group] & (keep.Next() != 0);
        covered[group] =
            mergesDepth ? SoftMergeDepth(states, plane, places[group], depths[group], seen) : seen;
    }
}

// Removes dropped pixels from `covered`, and then empty groups, also from the registers. `from` gets the old
// positions of the remaining groups.
SOFT_KERNEL uint32_t Compact(const SoftPixelProgram& program, CSoftRegisters& registers, uint32_t count,
                             SimdInts* covered, uint32_t* from) {
    const SoftStream keep = registers.Read(program.outputs.data()[SOFT_OUTPUT_KEEP]);
    uint32_t left = 0;
    for (uint32_t group = 0; group < count; ++group) {
        covered[left] = covered[group] & (keep[group] != 0);
        from[left] = group;
        left += SoftAny(covered[left]);
    }
    if (left == count) return count;
    for (const SoftPlace place : program.neededLater) {
        SimdFloats* values = registers.Get(place);
        for (uint32_t group = 0; group < left; ++group) values[group] = values[from[group]];
    }
    return left;
}

}  // namespace

bool CSoftBatch::ReadsOnlySolids(const SoftDraw& draw) {
    for (uint32_t used = draw.pixelProgram->samplers; used; used &= used - 1)
        if (!SoftIsSolid(draw.samplers[static_cast<uint32_t>(std::countr_zero(used))])) return false;
    return true;
}

uint32_t CSoftBatch::DropPixels(uint32_t count) {
    uint32_t from[SOFT_BATCH_GROUPS];
    const uint32_t left = Compact(*m_draw->pixelProgram, m_registers, count, m_covered, from);
    for (uint32_t group = 0; group < left; ++group) {
        m_places[group] = m_places[from[group]];
        m_depths[group] = m_depths[from[group]];
        m_newMarks[group] = m_newMarks[from[group]];
    }
    return left;
}

void CSoftBatch::Shade() {
    const SoftPixelProgram& program = *m_draw->pixelProgram;
    const bool onlyMarks = m_kind == SOFT_BATCH_MARKS;
    uint32_t count = std::exchange(m_count, 0);
    if (!std::exchange(m_hasUniforms, true)) {
        const uint32_t uniforms = onlyMarks ? m_draw->keepUniforms : m_draw->pixelUniforms;
        SoftLoadUniforms(*m_program, m_pass.uniforms.data() + uniforms, m_registers);
    }
    // Many pixels of grass and leaves are transparent. They are dropped before the rest of the program runs.
    const SoftBindings bindings = {m_draw->samplers.data()};
    std::span<const SoftStep> steps = m_program->steps;
    if (!onlyMarks && program.dropsPixels) {
        SoftRun(steps.first(program.firstSteps), bindings, m_registers, count);
        count = DropPixels(count);
        if (!count) return;
        steps = steps.subspan(program.firstSteps);
    }
    if (m_isEven)
        for (uint32_t i = 0; i < m_varyings; ++i) m_rows[i][0] = SoftSplat(m_gradients[i].first);
    SoftRun(steps, bindings, m_registers, m_isEven ? 1 : count);
    if (onlyMarks)
        MergeKept(m_draw->states, m_pass.depth.plane, m_mergesDepth, {m_places, count}, m_depths,
                  m_registers.Read(m_program->outputs[0]), m_covered);
    else
        Merge({m_draw->states,
               m_pass.color.plane,
               m_pass.depth.plane,
               program.makesDepth,
               m_mergesDepth,
               m_isEven,
               {m_places, count},
               m_depths},
              program, m_registers, m_covered);
    if (m_kind == SOFT_BATCH_COLORS) return;
    for (uint32_t group = 0; group < count; ++group) {
        const Coord2i at = m_places[group] - m_tileStart;
        SimdInts& marks = m_marks[at.y / SOFT_GROUP_HEIGHT][at.x / SOFT_GROUP_WIDTH];
        marks = (marks & ~m_covered[group]) | (m_newMarks[group] & m_covered[group]);
    }
}
