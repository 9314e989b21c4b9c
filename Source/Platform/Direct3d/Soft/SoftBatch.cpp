#include "Platform/Direct3d/Soft/SoftBatch.h"

namespace {

struct Merging {
    // Copies, which the compiler knows that no pixel overwrites.
    SoftStates states;
    SoftPlane color, depth;
    bool dropsPixels, makesDepth, mergesDepth;
    std::span<const Coord2i> places;
    const SimdInts* depths;
};

// Changes `covered` to what is left of it.
SOFT_KERNEL void Merge(const Merging& merging, const SoftPixelProgram& program, CSoftRegisters& registers,
                       SimdInts* covered) {
    const SoftStates states = merging.states;
    const SoftPlane color = merging.color, depthPlane = merging.depth;
    const auto read = [&](uint32_t output) { return registers.Read(program.outputs.data()[output]); };
    SoftStream red = read(0), green = read(1), blue = read(2), alpha = read(3);
    const SoftStream keep = read(SOFT_OUTPUT_KEEP), ownDepth = read(SOFT_OUTPUT_DEPTH);
    for (uint32_t group = 0; group < merging.places.size(); ++group) {
        const Coord2i at = merging.places[group];
        SimdInts seen = covered[group];
        if (merging.dropsPixels) seen &= keep[group] != 0;
        if (merging.mergesDepth) {
            const SimdInts depth =
                merging.makesDepth ? SoftQuantizeDepth(depthPlane, ownDepth[group]) : merging.depths[group];
            seen = SoftMergeDepth(states, depthPlane, at, depth, seen);
        }
        SoftMergeColor(states, color, at, {{red.Next(), green.Next(), blue.Next(), alpha.Next()}}, seen);
        covered[group] = seen;
    }
}

}  // namespace

void CSoftBatch::Shade() {
    const SoftPixelProgram& program = *m_draw->pixelProgram;
    const uint32_t count = std::exchange(m_count, 0);
    if (!std::exchange(m_hasUniforms, true))
        SoftLoadUniforms(program, m_pass.uniforms.data() + m_draw->pixelUniforms, m_registers);
    SoftRun(program, {m_draw->samplers.data()}, m_registers, count);
    Merge({m_draw->states,
           m_pass.color.plane,
           m_pass.depth.plane,
           program.dropsPixels,
           program.makesDepth,
           m_mergesDepth,
           {m_places, count},
           m_depths},
          program, m_registers, m_covered);
    if (!m_clearsMarks) return;
    for (uint32_t group = 0; group < count; ++group) {
        const Coord2i at = m_places[group] - m_tileStart;
        m_marks[at.y / SOFT_GROUP_HEIGHT][at.x / SOFT_GROUP_WIDTH] &= ~m_covered[group];
    }
}
