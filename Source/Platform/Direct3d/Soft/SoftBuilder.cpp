#include "Platform/Direct3d/Soft/SoftBuilder.h"

namespace {

bool HasFourResults(ESoftOp op) {
    return op == SOFT_OP_LOOK_UP || op == SOFT_OP_SAMPLE || op == SOFT_OP_SAMPLE_LEVEL;
}

}  // namespace

SoftValue CSoftBuilder::Add(const Node& node) {
    const auto [known, isNew] = m_known.try_emplace(node, m_nodes.Count());
    if (isNew) m_nodes.Add(node);
    return {this, known->second};
}

SoftValue CSoftBuilder::Literal(float value) {
    return Add({SOFT_OP_LITERAL, std::bit_cast<uint32_t>(value)});
}
SoftValue CSoftBuilder::Uniform(uint32_t id) { return Add({SOFT_OP_UNIFORM, id}); }
SoftValue CSoftBuilder::Input(uint32_t id) { return Add({SOFT_OP_INPUT, id}); }

SoftVector CSoftBuilder::Literals(const Coord4f& values) {
    return {Literal(values.x), Literal(values.y), Literal(values.z), Literal(values.w)};
}
SoftVector CSoftBuilder::Uniforms(uint32_t index) {
    return SoftEach([&](uint32_t i) { return Uniform(index * 4 + i); });
}
SoftVector CSoftBuilder::Inputs(uint32_t firstId) {
    return SoftEach([&](uint32_t i) { return Input(firstId + i); });
}

bool CSoftBuilder::IsLiteral(SoftValue value, float literal) const {
    const Node& node = m_nodes[value.node];
    return node.op == SOFT_OP_LITERAL && std::bit_cast<float>(node.detail) == literal;
}

std::optional<SoftValue> CSoftBuilder::Simplify(ESoftOp op, SoftValue a, SoftValue b, SoftValue c) {
    switch (op) {
        case SOFT_OP_ADD:
            if (a.Is(0) || b.Is(0)) return a.Is(0) ? b : a;
            // SOFT_OP_MULTIPLY_ADD rounds after each operation, so the result stays the same.
            for (const auto& [product, other] : {std::pair(b, a), std::pair(a, b)})
                if (const Node node = m_nodes[product.node]; node.op == SOFT_OP_MULTIPLY)
                    return Add({SOFT_OP_MULTIPLY_ADD, 0, {node.operands[0], node.operands[1], other.node}});
            break;
        case SOFT_OP_SUBTRACT:
            if (b.Is(0)) return a;
            if (a.Is(1) && b.Is(1)) return Literal(0);
            break;
        case SOFT_OP_MULTIPLY:
            if (a.Is(1) || b.Is(0)) return b;
            if (b.Is(1) || a.Is(0)) return a;
            break;
        case SOFT_OP_SATURATE:
            if (a.Is(0) || a.Is(1) || m_nodes[a.node].op == SOFT_OP_SATURATE) return a;
            break;
        case SOFT_OP_SELECT:
            if (a.Is(0) || a.Is(1)) return a.Is(1) ? b : c;
            break;
        default: break;
    }
    return {};
}

SoftValue CSoftBuilder::Compute(ESoftOp op, SoftValue a, SoftValue b, SoftValue c, uint32_t detail) {
    if (const std::optional<SoftValue> simpler = Simplify(op, a, b, c)) return *simpler;
    return Add({op, detail, {a.node, b.node, c.node}});
}

SoftVector CSoftBuilder::ComputeFour(ESoftOp op, const SoftVector& operands, uint32_t detail) {
    const SoftValue first =
        Add({op, detail, {operands[0].node, operands[1].node, operands[2].node, operands[3].node}});
    // Added at once, so that the other results directly follow the first.
    return SoftEach([&](uint32_t i) { return i ? Add({SOFT_OP_FURTHER_RESULT, i, {first.node}}) : first; });
}

// Assigns a register to each value that is needed. A row is reused after its value's last use, which keeps a
// batch in the processor's first-level cache.
class CSoftBuilder::CLayout {
public:
    CLayout(const TArray<Node>& nodes, std::span<const SoftValue> outputs, std::optional<SoftValue> first)
        : m_nodes(nodes) {
        m_values.SetCount(nodes.Count());
        if (first) FindFirst(first->node);
        for (const SoftValue& output : outputs) {
            m_values[output.node].lastUse = TO_THE_END;
            m_values[output.node].isRead = true;
            m_values[output.node].isOnlyPlace = false;
        }
        FindUses();
        PlaceUniforms();
        PlaceInputs();
        if (first) {
            PlaceSteps(true);
            m_program.firstSteps = static_cast<uint32_t>(m_program.steps.Count());
            for (const Value& value : m_values)
                if (value.hasRow) m_program.neededLater.Add(value.place);
        }
        PlaceSteps(false);
        for (const SoftValue& output : outputs) m_program.outputs.Add(m_values[output.node].place);
    }
    SoftProgram Take() { return std::move(m_program); }

private:
    static constexpr uint32_t UNUSED = 0, TO_THE_END = ~0u;
    struct Value {
        uint32_t lastUse = UNUSED;  // as returned by GetTime
        SoftPlace place;
        bool isRead = false;      // not only used by a further result
        bool isOnlyPlace = true;  // only used as a texture coordinate
        bool isFirst = false;
        bool hasRow = false;
    };

    void FindFirst(uint32_t first) {
        m_values[first].isFirst = true;
        for (uint32_t i = first + 1; i--;)
            if (m_values[i].isFirst)
                for (const uint32_t operand : m_nodes[i].operands) m_values[operand].isFirst = true;
        for (uint32_t i = 0; i < m_nodes.Count(); ++i)
            if (m_nodes[i].op == SOFT_OP_FURTHER_RESULT)
                m_values[i].isFirst = m_values[m_nodes[i].operands[0]].isFirst;
    }

    // The time at which a node is computed.
    uint32_t GetTime(uint32_t node) const {
        return node + (m_values[node].isFirst ? 0 : static_cast<uint32_t>(m_nodes.Count()));
    }

    void FindUses() {
        for (auto i = static_cast<uint32_t>(m_nodes.Count()); i--;) {
            if (m_values[i].lastUse == UNUSED) continue;
            for (const uint32_t operand : m_nodes[i].operands) {
                m_values[operand].lastUse = std::max(m_values[operand].lastUse, GetTime(i));
                m_values[operand].isRead |= m_nodes[i].op != SOFT_OP_FURTHER_RESULT;
                m_values[operand].isOnlyPlace &= m_nodes[i].op == SOFT_OP_SAMPLE;
            }
        }
    }

    bool IsVarying(const Node& node) const {
        return node.op == SOFT_OP_INPUT || HasFourResults(node.op) ||
               std::ranges::any_of(node.operands, [&](uint32_t i) { return m_values[i].place.isVarying; });
    }

    SoftStep MakeStep(uint32_t index) const {
        const Node& node = m_nodes[index];
        SoftStep step = {node.op, HasFourResults(node.op), node.detail, {}, {}};
        for (uint32_t i = 0; i < 4; ++i) step.operands[i] = m_values[node.operands[i]].place;
        for (uint32_t i = 0; i < (HasFourResults(node.op) ? 4 : 1); ++i) {
            step.results[i] = m_values[index + i].place;
            if (i < 3 && m_values[index + i].isRead) step.needsOnlyLast = false;
        }
        return step;
    }

    void PlaceUniforms() {
        uint32_t count = 0;
        for (uint32_t i = 0; i < m_nodes.Count(); ++i) {
            const Node& node = m_nodes[i];
            SoftPlace& place = m_values[i].place;
            place.isVarying = IsVarying(node);
            if (place.isVarying || m_values[i].lastUse == UNUSED) continue;
            place.group = count++;
            if (node.op == SOFT_OP_LITERAL)
                m_program.literals.Add({std::bit_cast<float>(node.detail), place});
            else if (node.op == SOFT_OP_UNIFORM)
                m_program.uniforms.Add({node.detail, place});
            else
                m_program.uniformSteps.Add(MakeStep(i));
        }
        m_program.rows = count / SOFT_BATCH_GROUPS + 1;
    }

    void PlaceInputs() {
        for (uint32_t i = 0; i < m_nodes.Count(); ++i) {
            if (m_nodes[i].op != SOFT_OP_INPUT || m_values[i].lastUse == UNUSED) continue;
            TakeRow(i);
            m_program.inputs.Add({m_nodes[i].detail, m_values[i].place, m_values[i].isOnlyPlace});
        }
        std::ranges::sort(m_program.inputs, {}, &SoftProgram::Source::id);
    }

    void PlaceSteps(bool isFirst) {
        for (uint32_t i = 0; i < m_nodes.Count(); ++i) {
            const Node& node = m_nodes[i];
            if (!m_values[i].place.isVarying || m_values[i].lastUse == UNUSED || node.op == SOFT_OP_INPUT ||
                m_values[i].isFirst != isFirst)
                continue;
            for (const uint32_t operand : node.operands)
                if (m_values[operand].lastUse == GetTime(i)) FreeRow(operand);
            if (node.op == SOFT_OP_FURTHER_RESULT) continue;

            const uint32_t results = HasFourResults(node.op) ? 4 : 1;
            for (uint32_t result = i; result < i + results; ++result) TakeRow(result);
            m_program.steps.Add(MakeStep(i));
            for (uint32_t result = i; result < i + results; ++result)
                if (m_values[result].lastUse == UNUSED) FreeRow(result);

            if (node.op == SOFT_OP_LOOK_UP)
                m_program.looksUp = true;
            else if (results > 1)
                m_program.samplers |= 1u << node.detail;
        }
    }

    void TakeRow(uint32_t node) {
        m_values[node].hasRow = true;
        m_values[node].place.group = m_free.IsEmpty() ? m_program.rows++ * SOFT_BATCH_GROUPS : m_free.Pop();
    }
    void FreeRow(uint32_t node) {
        if (m_values[node].place.isVarying) m_free.Add(m_values[node].place.group);
        m_values[node].hasRow = false;
        m_values[node].lastUse = TO_THE_END;  // frees the row only once if a step reads it twice
    }

    const TArray<Node>& m_nodes;
    TArray<Value> m_values;
    TArray<uint32_t> m_free;
    SoftProgram m_program;
};

SoftProgram CSoftBuilder::Finish(std::span<const SoftValue> outputs, std::optional<SoftValue> first) const {
    return CLayout(m_nodes, outputs, first).Take();
}
