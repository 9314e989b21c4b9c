// A shader as the renderer runs it: a list of steps on single floats, without branches. Each step runs for a
// whole batch of vertices or pixels, so that decoding the steps costs very little.
//
//     SoftLoadUniforms(program, uniforms, registers);
//     registers.Get(program.inputs[0].place)[group] = …;
//     SoftRun(program, {samplers}, registers, groups);
#pragma once

#include "Platform/Direct3d/Soft/SoftSampler.h"

constexpr uint32_t SOFT_BATCH_GROUPS = 16;
constexpr uint32_t SOFT_BATCH_SIZE = SOFT_BATCH_GROUPS * SIMD_LANES;

// Operations on the operands a, b, c and d. None turns a zero into infinity.
enum ESoftOp : uint8_t {
    SOFT_OP_ADD,
    SOFT_OP_SUBTRACT,
    SOFT_OP_MULTIPLY,
    SOFT_OP_MULTIPLY_ADD,
    SOFT_OP_MIX,  // interpolates from a to b by c
    SOFT_OP_MIN,
    SOFT_OP_MAX,
    SOFT_OP_SATURATE,
    SOFT_OP_ABS,
    SOFT_OP_FLOOR,
    SOFT_OP_RECIPROCAL,
    SOFT_OP_RECIPROCAL_ROOT,  // this and SOFT_OP_LOG2 ignore the sign
    SOFT_OP_LOG2,
    SOFT_OP_EXP2,
    SOFT_OP_SINE,
    SOFT_OP_COMPARE,  // 1 if comparing a with b gives one of the ESoftOutcome in `detail`, else 0
    SOFT_OP_SELECT,   // b if a isn't 0, else c
    SOFT_OP_SLOPE_X,
    SOFT_OP_SLOPE_Y,
    // Operations with four results:
    SOFT_OP_LOOK_UP,       // register a + `detail` of the table; zeros outside the table
    SOFT_OP_SAMPLE,        // sampler `detail` at (a, b, c), with the mipmap bias d
    SOFT_OP_SAMPLE_LEVEL,  // the same, but d is the mipmap level
    // Only used while a program is built:
    SOFT_OP_LITERAL,
    SOFT_OP_UNIFORM,
    SOFT_OP_INPUT,
    SOFT_OP_FURTHER_RESULT,
};

// The position of a value in the registers. A uniform value has only one group.
struct SoftPlace {
    uint32_t group : 31 = 0;
    uint32_t isVarying : 1 = 0;
};

struct SoftStep {
    ESoftOp op;
    bool needsOnlyLast;  // the last of four results
    uint32_t detail;
    SoftPlace operands[4], results[4];
};

struct SoftProgram {
    struct Source {
        uint32_t id;
        SoftPlace place;
        bool isOnlyPlace = false;  // only used as a texture coordinate
    };
    struct Literal {
        float value;
        SoftPlace place;
    };
    struct Definition {
        uint32_t index;
        Coord4f value;
    };

    TArray<Literal> literals;
    TArray<Source> uniforms;  // an id is an index into the floats of the device's constants
    TArray<Source> inputs;    // sorted by id
    TArray<SoftStep> uniformSteps, steps;
    // The number of steps that compute the value that was requested to come first, and the values of these
    // steps that the other steps need.
    uint32_t firstSteps = 0;
    TArray<SoftPlace> neededLater;
    TArray<SoftPlace> outputs;
    uint32_t rows = 0;      // number of register rows
    uint32_t samplers = 0;  // a bit for each sampler that it reads
    bool looksUp = false;
    TArray<Definition> definitions;  // the shader's own constants, which must be copied to its table
};

// The registers of one thread.
class CSoftRegisters {
public:
    void Reserve(uint32_t rows) {
        if (m_rows.Count() < rows) m_rows.SetCount(rows);
    }
    SimdFloats* Get(SoftPlace place) { return reinterpret_cast<SimdFloats*>(m_rows.data()) + place.group; }
    SoftStream Read(SoftPlace place) { return {Get(place), place.isVarying}; }

private:
    struct alignas(64) Row {
        SimdFloats groups[SOFT_BATCH_GROUPS];
    };
    TArray<Row> m_rows;
};

struct SoftBindings {
    const SoftSampler* samplers = nullptr;
    std::span<const Coord4f> table = {};
};

// `uniforms` has the values of the program's uniforms in order. They stay loaded for any number of runs.
void SoftLoadUniforms(const SoftProgram& program, const float* uniforms, CSoftRegisters& registers);
// Runs all steps of a program, or first the firstSteps and then the others.
void SoftRun(std::span<const SoftStep> steps, const SoftBindings& bindings, CSoftRegisters& registers,
             uint32_t groups);
