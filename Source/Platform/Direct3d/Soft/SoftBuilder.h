// Builds a shader program from expressions. Common subexpressions are computed once, unused values are
// removed, and values that are the same for all vertices or pixels are computed once per draw.
//
//     CSoftBuilder builder;
//     const SoftValue dimmed = builder.Input(0) * builder.Uniform(4) + 0.25f;
//     const SoftProgram program = builder.Finish({&dimmed, 1});
#pragma once

#include <map>

#include "Platform/Direct3d/Soft/SoftProgram.h"

class CSoftBuilder;

// A float that a program computes. Belongs to its builder.
struct SoftValue {
    CSoftBuilder* builder = nullptr;
    uint32_t node = 0;

    bool Is(float literal) const;
};
using SoftVector = std::array<SoftValue, 4>;

class CSoftBuilder {
public:
    CSoftBuilder() { Literal(0); }
    CSoftBuilder(const CSoftBuilder&) = delete;

    SoftValue Literal(float value);
    SoftValue Uniform(uint32_t id);
    SoftValue Input(uint32_t id);
    SoftVector Literals(const Coord4f& values);
    SoftVector Uniforms(uint32_t index);  // a register with four floats
    SoftVector Inputs(uint32_t firstId);

    SoftValue Compute(ESoftOp op, SoftValue a, SoftValue b = {}, SoftValue c = {}, uint32_t detail = 0);
    SoftVector ComputeFour(ESoftOp op, const SoftVector& operands, uint32_t detail);

    bool IsLiteral(SoftValue value, float literal) const;
    size_t GetSize() const { return m_nodes.Count(); }
    // The steps for `first` come before all others; see SoftProgram::firstSteps.
    SoftProgram Finish(std::span<const SoftValue> outputs, std::optional<SoftValue> first = {}) const;

private:
    // Missing operands are node 0.
    struct Node {
        ESoftOp op;
        uint32_t detail = 0;
        std::array<uint32_t, 4> operands = {};

        auto operator<=>(const Node&) const = default;
    };
    class CLayout;

    SoftValue Add(const Node& node);
    std::optional<SoftValue> Simplify(ESoftOp op, SoftValue a, SoftValue b, SoftValue c);

    TArray<Node> m_nodes;  // each after its operands
    std::map<Node, uint32_t> m_known;
};

inline bool SoftValue::Is(float literal) const { return builder->IsLiteral(*this, literal); }

inline SoftValue SoftCompute(ESoftOp op, SoftValue a, SoftValue b = {}, SoftValue c = {}) {
    return a.builder->Compute(op, a, b, c);
}
// `outcomes` is a set of ESoftOutcome.
inline SoftValue SoftTest(uint32_t outcomes, SoftValue a, SoftValue b) {
    return a.builder->Compute(SOFT_OP_COMPARE, a, b, {}, outcomes);
}
inline SoftValue operator+(SoftValue a, SoftValue b) { return SoftCompute(SOFT_OP_ADD, a, b); }
inline SoftValue operator-(SoftValue a, SoftValue b) { return SoftCompute(SOFT_OP_SUBTRACT, a, b); }
inline SoftValue operator*(SoftValue a, SoftValue b) { return SoftCompute(SOFT_OP_MULTIPLY, a, b); }
inline SoftValue operator/(SoftValue a, SoftValue b) { return a * SoftCompute(SOFT_OP_RECIPROCAL, b); }
inline SoftValue operator+(SoftValue a, float b) { return a + a.builder->Literal(b); }
inline SoftValue operator*(SoftValue a, float b) { return a * a.builder->Literal(b); }
inline SoftValue operator-(float a, SoftValue b) { return b.builder->Literal(a) - b; }
inline SoftValue operator-(SoftValue a) { return a * -1.f; }

// The vector of function(0) to function(3).
template <class Function>
SoftVector SoftEach(Function function) {
    return {function(0), function(1), function(2), function(3)};
}
inline SoftVector SoftRepeat(SoftValue value) { return {value, value, value, value}; }
inline SoftVector SoftSaturate(const SoftVector& v) {
    return SoftEach([&](uint32_t i) { return SoftCompute(SOFT_OP_SATURATE, v[i]); });
}
