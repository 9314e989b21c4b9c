#include "Platform/Direct3d/Soft/SoftProgram.h"

#include <cmath>

namespace {

using Lanes = const SimdFloats&;

constexpr float HUGE_NUMBER = 3.4e38f, TINY_NUMBER = 1e-37f;

SIMD_INLINE SimdFloats GetMagnitude(Lanes a) { return SimdMax(SoftAbs(a), SoftSplat(TINY_NUMBER)); }

SIMD_INLINE SimdFloats GetSines(Lanes a) {
    SimdFloats sines = {};
    for (uint32_t lane = 0; lane < SIMD_LANES; ++lane) sines[lane] = std::sin(a[lane]);
    return sines;
}

SIMD_INLINE void LookUp(const SoftStep& step, std::span<const Coord4f> table, CSoftRegisters& registers,
                        uint32_t groups) {
    const SoftStream addresses = registers.Read(step.operands[0]);
    for (uint32_t group = 0; group < groups; ++group) {
        const SoftWords indices = SoftWords(SimdToInts(addresses[group])) + step.detail;
        Float4 rows[SIMD_LANES];
#pragma GCC unroll 8
        for (uint32_t lane = 0; lane < SIMD_LANES; ++lane)
            rows[lane] = indices[lane] < table.size() ? Load4(&table[indices[lane]].x) : Float4{};
        Transpose4(rows[0], rows[1], rows[2], rows[3]);
        Transpose4(rows[4], rows[5], rows[6], rows[7]);
#pragma GCC unroll 4
        for (uint32_t i = 0; i < 4; ++i)
            registers.Get(step.results[i])[group] = SoftJoin(rows[i], rows[i + 4]);
    }
}

SIMD_INLINE void SampleFor(const SoftStep& step, const SoftSampler& sampler, CSoftRegisters& registers,
                           uint32_t groups) {
    SoftSampling sampling;
    for (uint32_t i = 0; i < 3; ++i) sampling.coords[i] = registers.Read(step.operands[i]);
    sampling.level = registers.Read(step.operands[3]);
    sampling.isLevelGiven = step.op == SOFT_OP_SAMPLE_LEVEL;
    sampling.needsOnlyAlpha = step.needsOnlyLast;
    for (uint32_t i = 0; i < 4; ++i) sampling.results[i] = registers.Get(step.results[i]);
    SoftSample(sampler, sampling, groups);
}

// Uniform operands are read only once.
template <bool VARIES_A, bool VARIES_B, bool VARIES_C, class Function>
SIMD_INLINE void RunStep(Function function, const SimdFloats* a, const SimdFloats* b, const SimdFloats* c,
                         SimdFloats* result, uint32_t groups) {
    const SimdFloats sameA = *a, sameB = *b, sameC = *c;
    for (uint32_t group = 0; group < groups; ++group)
        result[group] =
            function(VARIES_A ? a[group] : sameA, VARIES_B ? b[group] : sameB, VARIES_C ? c[group] : sameC);
}

SOFT_KERNEL void RunSteps(std::span<const SoftStep> steps, const SoftBindings& bindings,
                          CSoftRegisters& registers, uint32_t groups) {
    for (const SoftStep& step : steps) {
        const auto each = [&](auto function) {
            const SoftPlace(&places)[4] = step.operands;
            const SimdFloats *a = registers.Get(places[0]), *b = registers.Get(places[1]),
                             *c = registers.Get(places[2]);
            SimdFloats* result = registers.Get(step.results[0]);
            switch (places[0].isVarying | places[1].isVarying << 1 | places[2].isVarying << 2) {
                case 1: return RunStep<true, false, false>(function, a, b, c, result, groups);
                case 2: return RunStep<false, true, false>(function, a, b, c, result, groups);
                case 3: return RunStep<true, true, false>(function, a, b, c, result, groups);
                case 4: return RunStep<false, false, true>(function, a, b, c, result, groups);
                case 5: return RunStep<true, false, true>(function, a, b, c, result, groups);
                case 6: return RunStep<false, true, true>(function, a, b, c, result, groups);
                case 7: return RunStep<true, true, true>(function, a, b, c, result, groups);
                default: return RunStep<false, false, false>(function, a, b, c, result, groups);
            }
        };
        switch (step.op) {
            case SOFT_OP_ADD: each([](Lanes a, Lanes b, Lanes) { return a + b; }); break;
            case SOFT_OP_SUBTRACT: each([](Lanes a, Lanes b, Lanes) { return a - b; }); break;
            case SOFT_OP_MULTIPLY: each([](Lanes a, Lanes b, Lanes) { return a * b; }); break;
            case SOFT_OP_MULTIPLY_ADD: each([](Lanes a, Lanes b, Lanes c) { return a * b + c; }); break;
            case SOFT_OP_MIX: each([](Lanes a, Lanes b, Lanes c) { return a + (b - a) * c; }); break;
            case SOFT_OP_MIN: each([](Lanes a, Lanes b, Lanes) { return SimdMin(a, b); }); break;
            case SOFT_OP_MAX: each([](Lanes a, Lanes b, Lanes) { return SimdMax(a, b); }); break;
            case SOFT_OP_SATURATE: each([](Lanes a, Lanes, Lanes) { return SoftClamp(a, 0, 1); }); break;
            case SOFT_OP_ABS: each([](Lanes a, Lanes, Lanes) { return SoftAbs(a); }); break;
            case SOFT_OP_FLOOR: each([](Lanes a, Lanes, Lanes) { return SoftFloor(a); }); break;
            case SOFT_OP_RECIPROCAL:
                each([](Lanes a, Lanes, Lanes) { return SoftClamp(1 / a, -HUGE_NUMBER, HUGE_NUMBER); });
                break;
            case SOFT_OP_RECIPROCAL_ROOT:
                each([](Lanes a, Lanes, Lanes) { return 1 / SoftSqrt(GetMagnitude(a)); });
                break;
            case SOFT_OP_LOG2: each([](Lanes a, Lanes, Lanes) { return SoftLog2(GetMagnitude(a)); }); break;
            case SOFT_OP_EXP2: each([](Lanes a, Lanes, Lanes) { return SoftExp2(a); }); break;
            case SOFT_OP_SINE: each([](Lanes a, Lanes, Lanes) { return GetSines(a); }); break;
            case SOFT_OP_COMPARE:
                each([outcomes = step.detail](Lanes a, Lanes b, Lanes) {
                    return SimdToFloats(SoftCompare(outcomes, a, b) & 1);
                });
                break;
            case SOFT_OP_SELECT: each([](Lanes a, Lanes b, Lanes c) { return a != 0 ? b : c; }); break;
            case SOFT_OP_SLOPE_X: each([](Lanes a, Lanes, Lanes) { return SoftSlopeX(a); }); break;
            case SOFT_OP_SLOPE_Y: each([](Lanes a, Lanes, Lanes) { return SoftSlopeY(a); }); break;
            case SOFT_OP_LOOK_UP: LookUp(step, bindings.table, registers, groups); break;
            case SOFT_OP_SAMPLE:
            case SOFT_OP_SAMPLE_LEVEL:
                SampleFor(step, bindings.samplers[step.detail], registers, groups);
                break;
            default: break;
        }
    }
}

}  // namespace

void SoftLoadUniforms(const SoftProgram& program, const float* uniforms, CSoftRegisters& registers) {
    registers.Reserve(program.rows);
    const auto fill = [&](SoftPlace place, float value) {
        std::fill_n(reinterpret_cast<float*>(registers.Get(place)), SIMD_LANES, value);
    };
    for (const auto& [value, place] : program.literals) fill(place, value);
    for (const SoftProgram::Source& uniform : program.uniforms) fill(uniform.place, *uniforms++);
    RunSteps(program.uniformSteps, {}, registers, 1);
}

void SoftRun(std::span<const SoftStep> steps, const SoftBindings& bindings, CSoftRegisters& registers,
             uint32_t groups) {
    RunSteps(steps, bindings, registers, groups);
}
