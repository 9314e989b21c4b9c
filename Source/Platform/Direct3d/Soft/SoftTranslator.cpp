#include "Platform/Direct3d/Soft/SoftTranslator.h"

#include <cmath>
#include <numbers>

namespace {

constexpr size_t WORK_MAX = 0x10000;  // for instructions and for values, with all loops unrolled
constexpr uint32_t ROUNDS_MAX = 255;

enum EModifier : uint32_t {
    PLAIN,
    NEGATED,
    BIASED,
    BIASED_NEGATED,
    SIGNED,
    SIGNED_NEGATED,
    COMPLEMENT,
    DOUBLED,
    DOUBLED_NEGATED,
    OVER_Z,
    OVER_W,
    ABSOLUTE,
    ABSOLUTE_NEGATED,
    MODIFIERS,
};

SoftValue Modify(uint32_t modifier, const SoftVector& vector, uint32_t component) {
    const SoftValue value = vector[component];
    switch (modifier) {
        case NEGATED: return -value;
        case BIASED: return value + -0.5f;
        case BIASED_NEGATED: return 0.5f - value;
        case SIGNED: return value * 2 + -1.f;
        case SIGNED_NEGATED: return value * -2 + 1.f;
        case COMPLEMENT: return 1 - value;
        case DOUBLED: return value * 2;
        case DOUBLED_NEGATED: return value * -2;
        case OVER_Z: return value / vector[2];
        case OVER_W: return value / vector[3];
        case ABSOLUTE: return SoftCompute(SOFT_OP_ABS, value);
        case ABSOLUTE_NEGATED: return -SoftCompute(SOFT_OP_ABS, value);
        default: return value;
    }
}

SoftValue Dot(const SoftVector& a, const SoftVector& b, uint32_t components) {
    SoftValue sum = a[0] * b[0];
    for (uint32_t i = 1; i < components; ++i) sum = sum + a[i] * b[i];
    return sum;
}

}  // namespace

std::optional<uint32_t> SoftFindVarying(SoftUsage declared) {
    const auto among = [&](uint32_t first, uint32_t end) {
        const uint32_t id = first + 4 * declared.index;
        return id < end ? std::optional(id) : std::nullopt;
    };
    // Normals and other directions use the last coordinate sets.
    switch (declared.usage) {
        case SHADER_USAGE_COLOR: return among(SOFT_VARYING_COLORS, SOFT_VARYING_COORDS);
        case SHADER_USAGE_TEXCOORD: return among(SOFT_VARYING_COORDS, SOFT_VARYING_FOG);
        case SHADER_USAGE_NORMAL: return SOFT_VARYING_FOG - 4;
        case SHADER_USAGE_TANGENT: return SOFT_VARYING_FOG - 8;
        case SHADER_USAGE_BINORMAL: return SOFT_VARYING_FOG - 12;
        default: return {};
    }
}

Result<void> CSoftTranslator::Translate() {
    m_temporaries.fill(m_builder.Literals({}));
    m_active = m_builder.Literal(1);
    size_t work = 0;
    while (const std::optional<ShaderInstruction> instruction = m_reader.Next()) {
        if (++work > WORK_MAX || m_builder.GetSize() > WORK_MAX) return Fail("it runs too long");
        const EShaderOp op = instruction->info->op;
        if (op == SHADER_OP_NOP || op == SHADER_OP_PHASE) continue;
        if (op == SHADER_OP_DCL)
            TRY(Declare(instruction->parameters[0], ShaderReadParameter(instruction->parameters[1])));
        else if (ShaderIsDefinition(op))
            TRY(Define(*instruction));
        else if (!TRY(TranslateFlow(*instruction)) && !TRY(TranslateOwn(*instruction)))
            TRY(Write(instruction->parameters[0], TRY(Calculate(*instruction))));
    }
    if (!m_reader.GetError().empty()) return Failure{m_reader.GetError()};
    if (!m_blocks.IsEmpty()) return Fail("a block has no end");
    return {};
}

Result<void> CSoftTranslator::Define(const ShaderInstruction& instruction) {
    const EShaderOp op = instruction.info->op;
    const uint32_t index = ShaderReadParameter(instruction.parameters[0]).index;
    if (index >= (op == SHADER_OP_DEF ? m_constants : m_integers.size()))
        return Fail("there is no register %u for %s", index, instruction.info->name);
    if (op != SHADER_OP_DEF) {
        (op == SHADER_OP_DEFI ? m_integers : m_truths)[index] = instruction.parameters[1];
        return {};
    }
    m_definitions.RemoveIf([&](const SoftProgram::Definition& before) { return before.index == index; });
    SoftProgram::Definition& definition = m_definitions.Emplace(index, Coord4f{});
    std::memcpy(&definition.value, &instruction.parameters[1], sizeof(Coord4f));
    return {};
}

Result<SoftValue> CSoftTranslator::ReadCondition(const ShaderInstruction& instruction) {
    if (instruction.info->op == SHADER_OP_IF) {
        const ShaderParameter truth = ShaderReadParameter(instruction.parameters[0]);
        const bool isSet = truth.index < m_truths.size() && m_truths[truth.index];
        return m_builder.Literal(isSet != (truth.modifier == SHADER_MODIFIER_NOT));
    }
    if (!instruction.control || instruction.control >= SOFT_ANY_OUTCOME)
        return Fail("there is no comparison %u", instruction.control);
    // The control's bits are greater, equal and less. ESoftOutcome has the reverse order, so the operands are
    // swapped.
    const SoftValue first = TRY(Read(instruction.parameters[0]))[0];
    return SoftTest(instruction.control, TRY(Read(instruction.parameters[1]))[0], first);
}

void CSoftTranslator::Open(EShaderOp op, SoftValue condition, uint32_t rounds) {
    m_blocks.Add({op, m_active, condition, m_reader, rounds});
    m_active = m_active * condition;
}

Result<bool> CSoftTranslator::TranslateFlow(const ShaderInstruction& instruction) {
    const EShaderOp op = instruction.info->op;
    if (op == SHADER_OP_IF || op == SHADER_OP_IFC) {
        Open(SHADER_OP_IF, TRY(ReadCondition(instruction)), 1);
        return true;
    }
    if (op == SHADER_OP_REP) {
        const uint32_t index = ShaderReadParameter(instruction.parameters[0]).index;
        const uint32_t rounds = index < m_integers.size() ? std::min(m_integers[index], ROUNDS_MAX) : 0;
        Open(op, m_builder.Literal(rounds > 0), std::max(rounds, 1u));
        return true;
    }
    if (op != SHADER_OP_ELSE && op != SHADER_OP_ENDIF && op != SHADER_OP_ENDREP) return false;

    if (m_blocks.IsEmpty() || m_blocks.Top().op != (op == SHADER_OP_ENDREP ? SHADER_OP_REP : SHADER_OP_IF))
        return Fail("%s ends a block that hasn't begun", instruction.info->name);
    Block& block = m_blocks.Top();
    if (op == SHADER_OP_ELSE)
        m_active = block.outside * (1 - block.condition);
    else if (--block.rounds)
        m_reader = block.start;
    else
        m_active = m_blocks.Pop().outside;
    return true;
}

Result<SoftVector*> CSoftTranslator::GetRegister(const ShaderParameter& parameter) {
    if (parameter.type == SHADER_REGISTER_TEMP && parameter.index < m_temporaries.size())
        return &m_temporaries[parameter.index];
    if (SoftVector* found = parameter.isRelative ? nullptr : FindRegister(parameter)) return found;
    return Fail("there is no register %u of kind %u", parameter.index, parameter.type);
}

Result<SoftVector> CSoftTranslator::ReadConstant(const ShaderParameter& parameter) {
    if (parameter.index >= m_constants) return Fail("there is no constant register %u", parameter.index);
    if (parameter.isRelative) {
        if (m_reader.IsPixel()) return Fail("pixel shaders have no address register");
        const SoftVector& address =
            *FindRegister(ShaderReadParameter(ShaderMakeParameter(SHADER_REGISTER_TEXTURE, 0)));
        return m_builder.ComputeFour(SOFT_OP_LOOK_UP, {address[parameter.addressComponent]}, parameter.index);
    }
    const auto defined = std::ranges::find(m_definitions, parameter.index, &SoftProgram::Definition::index);
    return defined != m_definitions.end() ? m_builder.Literals(defined->value)
                                          : m_builder.Uniforms(parameter.index);
}

Result<SoftVector> CSoftTranslator::Read(uint32_t token, uint32_t registerOffset) {
    ShaderParameter parameter = ShaderReadParameter(token);
    parameter.index += registerOffset;
    if (parameter.modifier >= MODIFIERS) return Fail("there is no source modifier %u", parameter.modifier);
    const SoftVector whole = parameter.type == SHADER_REGISTER_CONSTANT ? TRY(ReadConstant(parameter))
                                                                        : *TRY(GetRegister(parameter));
    const SoftVector swizzled = SoftEach([&](uint32_t i) { return whole[parameter.swizzle >> 2 * i & 3]; });
    return SoftEach([&](uint32_t i) { return Modify(parameter.modifier, swizzled, i); });
}

Result<void> CSoftTranslator::Write(uint32_t token, const SoftVector& value) {
    const ShaderParameter parameter = ShaderReadParameter(token);
    SoftVector& dest = *TRY(GetRegister(parameter));
    SoftVector result = SoftEach([&](uint32_t i) { return value[i] * std::ldexp(1.f, parameter.shift); });
    if (parameter.isSaturated) result = SoftSaturate(result);
    for (uint32_t i = 0; i < 4; ++i)
        if (parameter.mask >> i & 1) dest[i] = SoftCompute(SOFT_OP_SELECT, m_active, result[i], dest[i]);
    return {};
}

Result<SoftVector> CSoftTranslator::MultiplyMatrix(const ShaderInstruction& instruction, uint32_t columns,
                                                   uint32_t rows) {
    const SoftVector vector = TRY(Read(instruction.parameters[1]));
    SoftVector result = m_builder.Literals({});
    for (uint32_t row = 0; row < rows; ++row)
        result[row] = Dot(vector, TRY(Read(instruction.parameters[2], row)), columns);
    return result;
}

Result<SoftVector> CSoftTranslator::Calculate(const ShaderInstruction& instruction) {
    SoftVector sources[3];
    for (uint32_t i = 0; i < 3 && i + 1 < instruction.info->parameters; ++i)
        sources[i] = TRY(Read(instruction.parameters[i + 1]));
    const SoftVector &a = sources[0], &b = sources[1], &c = sources[2];
    const SoftValue zero = m_builder.Literal(0);
    const auto each = [&](ESoftOp op) {
        return SoftEach([&](uint32_t i) { return SoftCompute(op, a[i], b[i]); });
    };
    const auto ofFirst = [&](ESoftOp op) { return SoftRepeat(SoftCompute(op, a[0])); };
    const auto choose = [&](uint32_t outcomes, SoftValue tested, float bound, uint32_t i) {
        return SoftCompute(SOFT_OP_SELECT, SoftTest(outcomes, tested, m_builder.Literal(bound)), b[i], c[i]);
    };
    switch (instruction.info->op) {
        case SHADER_OP_MOV: return a;
        case SHADER_OP_MOVA:
            return SoftEach([&](uint32_t i) { return SoftCompute(SOFT_OP_FLOOR, a[i] + 0.5f); });
        case SHADER_OP_ADD: return each(SOFT_OP_ADD);
        case SHADER_OP_SUB: return each(SOFT_OP_SUBTRACT);
        case SHADER_OP_MUL: return each(SOFT_OP_MULTIPLY);
        case SHADER_OP_MIN: return each(SOFT_OP_MIN);
        case SHADER_OP_MAX: return each(SOFT_OP_MAX);
        case SHADER_OP_ABS: return each(SOFT_OP_ABS);
        case SHADER_OP_DSX: return each(SOFT_OP_SLOPE_X);
        case SHADER_OP_DSY: return each(SOFT_OP_SLOPE_Y);
        case SHADER_OP_MAD: return SoftEach([&](uint32_t i) { return c[i] + a[i] * b[i]; });
        case SHADER_OP_LRP:
            return SoftEach([&](uint32_t i) { return SoftCompute(SOFT_OP_MIX, c[i], b[i], a[i]); });
        case SHADER_OP_FRC:
            return SoftEach([&](uint32_t i) { return a[i] - SoftCompute(SOFT_OP_FLOOR, a[i]); });
        case SHADER_OP_SLT: return SoftEach([&](uint32_t i) { return SoftTest(SOFT_LESS, a[i], b[i]); });
        case SHADER_OP_SGE:
            return SoftEach([&](uint32_t i) { return SoftTest(SOFT_GREATER | SOFT_EQUAL, a[i], b[i]); });
        case SHADER_OP_SGN:
            return SoftEach([&](uint32_t i) {
                return SoftTest(SOFT_GREATER, a[i], zero) - SoftTest(SOFT_LESS, a[i], zero);
            });
        case SHADER_OP_CMP:
            return SoftEach([&](uint32_t i) { return choose(SOFT_GREATER | SOFT_EQUAL, a[i], 0, i); });
        case SHADER_OP_CND:
            return SoftEach(
                [&](uint32_t i) { return choose(SOFT_GREATER, a[GetModel() < 0x104 ? 3 : i], 0.5f, i); });
        case SHADER_OP_RCP: return ofFirst(SOFT_OP_RECIPROCAL);
        case SHADER_OP_RSQ: return ofFirst(SOFT_OP_RECIPROCAL_ROOT);
        case SHADER_OP_EXP:
        case SHADER_OP_EXPP: return ofFirst(SOFT_OP_EXP2);
        case SHADER_OP_LOG:
        case SHADER_OP_LOGP: return ofFirst(SOFT_OP_LOG2);
        case SHADER_OP_POW:
            return SoftRepeat(SoftCompute(SOFT_OP_EXP2, SoftCompute(SOFT_OP_LOG2, a[0]) * b[0]));
        case SHADER_OP_DP2ADD: return SoftRepeat(Dot(a, b, 2) + c[0]);
        case SHADER_OP_DP3: return SoftRepeat(Dot(a, b, 3));
        case SHADER_OP_DP4: return SoftRepeat(Dot(a, b, 4));
        case SHADER_OP_M4X4: return MultiplyMatrix(instruction, 4, 4);
        case SHADER_OP_M4X3: return MultiplyMatrix(instruction, 4, 3);
        case SHADER_OP_M3X4: return MultiplyMatrix(instruction, 3, 4);
        case SHADER_OP_M3X3: return MultiplyMatrix(instruction, 3, 3);
        case SHADER_OP_M3X2: return MultiplyMatrix(instruction, 3, 2);
        case SHADER_OP_CRS:
            return SoftVector{a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0],
                              zero};
        case SHADER_OP_NRM:
            return SoftEach(
                [&](uint32_t i) { return a[i] * SoftCompute(SOFT_OP_RECIPROCAL_ROOT, Dot(a, a, 3)); });
        case SHADER_OP_SINCOS:
            return SoftVector{SoftCompute(SOFT_OP_SINE, a[0] + std::numbers::pi_v<float> / 2),
                              SoftCompute(SOFT_OP_SINE, a[0]), zero, zero};
        default: return Fail("this kind of shader has no %s", instruction.info->name);
    }
}
