// A shader as the renderer runs it: a straight list of steps on single floats, each done for a whole batch of
// vertices or pixels before the next, so that finding out what a step is costs next to nothing.
//
//     SoftLoadUniforms(program, uniforms, registers);
//     registers.Get(program.inputs[0].place)[group] = …;
//     SoftRun(program, {samplers}, registers, groups);
#pragma once

#include "Platform/Direct3d/Soft/SoftSampler.h"

constexpr uint32_t SOFT_BATCH_GROUPS = 16;
constexpr uint32_t SOFT_BATCH_SIZE = SOFT_BATCH_GROUPS * SIMD_LANES;

// Of the operands a, b, c and d. None makes an infinity of a zero.
enum ESoftOp : uint8_t {
    SOFT_OP_ADD,
    SOFT_OP_SUBTRACT,
    SOFT_OP_MULTIPLY,
    SOFT_OP_MULTIPLY_ADD,
    SOFT_OP_MIX,  // from a to b by c
    SOFT_OP_MIN,
    SOFT_OP_MAX,
    SOFT_OP_SATURATE,
    SOFT_OP_ABS,
    SOFT_OP_FLOOR,
    SOFT_OP_RECIPROCAL,
    SOFT_OP_RECIPROCAL_ROOT,  // this and the logarithm ignore the sign
    SOFT_OP_LOG2,
    SOFT_OP_EXP2,
    SOFT_OP_SINE,
    SOFT_OP_COMPARE,  // 1 when a is to b as one of the ESoftOutcome in `detail`, else 0
    SOFT_OP_SELECT,   // b unless a is 0, else c
    SOFT_OP_SLOPE_X,
    SOFT_OP_SLOPE_Y,
    // These have four results.
    SOFT_OP_LOOK_UP,       // register a + `detail` of the table; zeros outside it
    SOFT_OP_SAMPLE,        // sampler `detail` at a, b and c, with the mipmap bias d
    SOFT_OP_SAMPLE_LEVEL,  // d is the level itself
    // Only while a program is built.
    SOFT_OP_LITERAL,
    SOFT_OP_UNIFORM,
    SOFT_OP_INPUT,
    SOFT_OP_FURTHER_RESULT,
};

// Where a value stands among the registers. One that is the same for all has a single group.
struct SoftPlace {
    uint32_t group : 31 = 0;
    uint32_t isVarying : 1 = 0;
};

struct SoftStep {
    ESoftOp op;
    bool needsOnlyLast;  // of four results
    uint32_t detail;
    SoftPlace operands[4], results[4];
};

struct SoftProgram {
    struct Source {
        uint32_t id;
        SoftPlace place;
        bool isOnlyPlace = false;  // where textures are read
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
    TArray<Source> uniforms;  // an id counts the floats of the device's constants
    TArray<Source> inputs;    // by rising ids
    TArray<SoftStep> uniformSteps, steps;
    // So many steps come first, which find the value that was asked for first. Of what there is then, the
    // rest needs these.
    uint32_t firstSteps = 0;
    TArray<SoftPlace> neededLater;
    TArray<SoftPlace> outputs;
    uint32_t rows = 0;      // of registers
    uint32_t samplers = 0;  // a bit for each that it reads
    bool looksUp = false;
    TArray<Definition> definitions;  // the shader's own constants, which belong into its table
};

// One thread's room for running programs.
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

// `uniforms` has a value for each of the program's. They last for any number of runs.
void SoftLoadUniforms(const SoftProgram& program, const float* uniforms, CSoftRegisters& registers);
// All of a program's steps, or the first and then the others.
void SoftRun(std::span<const SoftStep> steps, const SoftBindings& bindings, CSoftRegisters& registers,
             uint32_t groups);
