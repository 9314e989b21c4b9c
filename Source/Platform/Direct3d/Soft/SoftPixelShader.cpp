#include "Platform/Direct3d/Soft/SoftShaders.h"
#include "Platform/Direct3d/Soft/SoftTranslator.h"

namespace {

constexpr uint32_t ALPHA = 3;
enum ETextureLoad : uint32_t { LOAD_PROJECTED = 1, LOAD_BIASED };

struct Pixel {
    SoftVector color;
    SoftValue keep;
    std::optional<SoftValue> depth = {};
};

SoftVector Project(const SoftVector& place) {
    return SoftEach([&](uint32_t i) { return place[i] / place[3]; });
}

SoftVector Bump(SoftVector place, const SoftVector& shift, uint32_t stage) {
    const SoftVector matrix = place[0].builder->Uniforms(SOFT_REGISTER_BUMP + stage);
    for (uint32_t i = 0; i < 2; ++i) place[i] = place[i] + shift[0] * matrix[i] + shift[1] * matrix[2 + i];
    return place;
}

SoftVector Sample(const SoftPixelOptions& options, uint32_t sampler, const SoftVector& place,
                  SoftValue level = {}, ESoftOp op = SOFT_OP_SAMPLE) {
    if (const uint8_t twin = options.twins[sampler]) sampler = twin - 1u;
    const SoftValue third = options.cubes >> sampler & 1 ? place[2] : SoftValue{};
    return place[0].builder->ComputeFour(op, {place[0], place[1], third, level}, sampler);
}

class CPixelTranslator final : CSoftTranslator {
public:
    CPixelTranslator(CSoftBuilder& builder, std::span<const uint32_t> tokens, const SoftPixelOptions& options)
        : CSoftTranslator(builder, tokens, D3D_PIXEL_CONSTANTS),
          m_options(options),
          m_keep(builder.Literal(1)) {
        m_color = m_depth = builder.Literals({});
        m_inputs.fill(m_color);
        for (uint32_t i = 0; i < 2; ++i) m_inputs[i] = builder.Inputs(SOFT_VARYING_COLORS + 4 * i);
        for (uint32_t i = 0; i < D3D_STAGES; ++i) m_coords[i] = builder.Inputs(SOFT_VARYING_COORDS + 4 * i);
        m_position = {builder.Input(SOFT_INPUT_X), builder.Input(SOFT_INPUT_Y), m_color[0], m_color[0]};
        m_face = SoftRepeat(builder.Input(SOFT_INPUT_FACE));
    }

    Result<Pixel> Run() {
        TRY(Translate());
        // Before version 2.0, the colour is in the first temporary register.
        if (GetModel() < 0x200)
            m_color = *TRY(GetRegister(ShaderReadParameter(ShaderMakeParameter(SHADER_REGISTER_TEMP, 0))));
        return Pixel{GetModel() < 0x200 && m_options.hasFog ? SoftSaturate(m_color) : m_color, m_keep,
                     m_makesDepth ? std::optional(m_depth[0]) : std::nullopt};
    }

private:
    Result<void> Declare(uint32_t declaration, const ShaderParameter& parameter) override {
        if (parameter.type == SHADER_REGISTER_SAMPLER && (declaration >> 27 & 0xF) == SHADER_SAMPLER_VOLUME)
            return Fail("there are no volume textures");
        if (parameter.type != SHADER_REGISTER_INPUT || GetModel() < 0x300) return {};
        const std::optional<uint32_t> id = SoftFindVarying(SoftReadUsage(declaration));
        if (!id || parameter.index >= m_inputs.size())
            return Fail("there is no input like v%u", parameter.index);
        m_inputs[parameter.index] = m_builder.Inputs(*id);
        return {};
    }

    SoftVector* FindRegister(const ShaderParameter& parameter) override {
        const uint32_t index = parameter.index;
        switch (parameter.type) {
            case SHADER_REGISTER_INPUT: return index < m_inputs.size() ? &m_inputs[index] : nullptr;
            case SHADER_REGISTER_TEXTURE: return index < m_coords.size() ? &m_coords[index] : nullptr;
            case SHADER_REGISTER_PIXEL: return index ? nullptr : &m_color;
            case SHADER_REGISTER_DEPTH: m_makesDepth = true; return &m_depth;
            case SHADER_REGISTER_MISC: return index ? &m_face : &m_position;
            default: return nullptr;
        }
    }

    Result<SoftVector> ReadTexture(const ShaderInstruction& instruction) {
        const EShaderOp op = instruction.info->op;
        const auto parameters = instruction.parameters;
        // Before version 2.0, an instruction reads the sampler with the number of its destination register.
        const bool namesSampler = GetModel() >= 0x200 && op != SHADER_OP_TEXBEM;
        const uint32_t sampler = ShaderReadParameter(parameters[namesSampler ? 2 : 0]).index;
        if (sampler >= D3D_STAGES) return Fail("there is no sampler %u", sampler);

        if (op == SHADER_OP_TEXBEM)
            return Sample(m_options, sampler, Bump(m_coords[sampler], TRY(Read(parameters[1])), sampler));
        if (GetModel() < 0x104) {
            const SoftVector& place = m_coords[sampler];
            return Sample(m_options, sampler, m_options.projected >> sampler & 1 ? Project(place) : place);
        }
        const SoftVector place = TRY(Read(parameters[1]));
        if (op == SHADER_OP_TEXLDL) return Sample(m_options, sampler, place, place[3], SOFT_OP_SAMPLE_LEVEL);
        return Sample(m_options, sampler, instruction.control == LOAD_PROJECTED ? Project(place) : place,
                      instruction.control == LOAD_BIASED ? place[3] : SoftValue{});
    }

    Result<SoftVector> ReadCoords(const ShaderInstruction& instruction) {
        if (GetModel() >= 0x104) return Read(instruction.parameters[1]);
        SoftVector color = SoftSaturate(*TRY(GetRegister(ShaderReadParameter(instruction.parameters[0]))));
        color[ALPHA] = m_builder.Literal(1);
        return color;
    }

    Result<void> Kill(const ShaderInstruction& instruction) {
        const SoftVector& tested = *TRY(GetRegister(ShaderReadParameter(instruction.parameters[0])));
        const SoftValue least =
            SoftCompute(SOFT_OP_MIN, SoftCompute(SOFT_OP_MIN, tested[0], tested[1]), tested[2]);
        m_keep = m_keep * (1 - GetActive() * SoftTest(SOFT_LESS, least, m_builder.Literal(0)));
        return {};
    }

    Result<bool> TranslateOwn(const ShaderInstruction& instruction) override {
        switch (instruction.info->op) {
            case SHADER_OP_TEX:
            case SHADER_OP_TEXBEM:
            case SHADER_OP_TEXLDL:
                TRY(Write(instruction.parameters[0], TRY(ReadTexture(instruction))));
                return true;
            case SHADER_OP_TEXCOORD:
                TRY(Write(instruction.parameters[0], TRY(ReadCoords(instruction))));
                return true;
            case SHADER_OP_TEXKILL: TRY(Kill(instruction)); return true;
            default: return false;
        }
    }

    const SoftPixelOptions& m_options;
    std::array<SoftVector, 16> m_inputs;
    std::array<SoftVector, D3D_STAGES> m_coords;
    SoftVector m_color, m_depth, m_position, m_face;
    SoftValue m_keep;
    bool m_makesDepth = false;
};

// Values for the arguments of a stage, indexed by ED3dStageArg.
using StageSources = std::array<SoftVector, 4>;

SoftValue Combine(const SoftStage::Channel& channel, const StageSources& sources, uint32_t component) {
    const auto read = [&](uint8_t arg, uint32_t i) {
        const SoftValue value = sources[arg % sources.size()][i];
        return arg & D3D_ARG_COMPLEMENT ? 1 - value : value;
    };
    const SoftValue a = read(channel.args[0], component), b = read(channel.args[1], component);
    const SoftValue textureAlpha = sources[D3D_ARG_TEXTURE][ALPHA];
    switch (channel.op) {
        case D3D_OP_SELECT_1: return a;
        case D3D_OP_SELECT_2: return b;
        case D3D_OP_MODULATE: return a * b;
        case D3D_OP_MODULATE_2X: return a * b * 2;
        case D3D_OP_ADD: return a + b;
        case D3D_OP_ADD_SMOOTH: return a + b * (1 - a);
        case D3D_OP_BLEND_TEXTURE_ALPHA: return SoftCompute(SOFT_OP_MIX, b, a, textureAlpha);
        case D3D_OP_BLEND_TEXTURE_ALPHA_PREMULTIPLIED: return a + b * (1 - textureAlpha);
        case D3D_OP_BLEND_CURRENT_ALPHA:
            return SoftCompute(SOFT_OP_MIX, b, a, sources[D3D_ARG_CURRENT][ALPHA]);
        case D3D_OP_MODULATE_ALPHA_ADD_COLOR: return a + read(channel.args[0], ALPHA) * b;
        default: return sources[D3D_ARG_CURRENT][component];
    }
}

Pixel RunStages(CSoftBuilder& builder, const SoftPixelOptions& options) {
    const SoftVector diffuse = builder.Inputs(SOFT_VARYING_COLORS);
    StageSources sources = {diffuse, diffuse, diffuse, builder.Uniforms(SOFT_REGISTER_FACTOR)};
    for (uint32_t i = 0; i < D3D_STAGES && options.stages[i].color.op != D3D_OP_DISABLE; ++i) {
        const SoftStage& stage = options.stages[i];
        SoftVector place = builder.Inputs(SOFT_VARYING_COORDS + 4 * stage.coordSet);
        if (options.projected >> i & 1) place = Project(place);
        if (i && options.stages[i - 1].color.op == D3D_OP_BUMP && !(options.cubes >> i & 1))
            place = Bump(place, sources[D3D_ARG_TEXTURE], i - 1);
        sources[D3D_ARG_TEXTURE] = Sample(options, i, place);
        if (stage.color.op == D3D_OP_BUMP) continue;
        sources[D3D_ARG_CURRENT] = SoftSaturate(SoftEach([&](uint32_t component) {
            return Combine(component == ALPHA ? stage.alpha : stage.color, sources, component);
        }));
    }
    return {sources[D3D_ARG_CURRENT], builder.Literal(1)};
}

void TestAlpha(CSoftBuilder& builder, uint32_t outcomes, Pixel& pixel) {
    const SoftValue alpha = SoftCompute(SOFT_OP_SATURATE, pixel.color[ALPHA]);
    pixel.keep = pixel.keep * SoftTest(outcomes, SoftCompute(SOFT_OP_FLOOR, alpha * 255 + 0.5f),
                                       builder.Uniforms(SOFT_REGISTER_ALPHA_REFERENCE)[0]);
}

void AddFog(CSoftBuilder& builder, Pixel& pixel) {
    const SoftVector fog = builder.Uniforms(SOFT_REGISTER_FOG_COLOR);
    const SoftValue clearness = SoftCompute(SOFT_OP_SATURATE, builder.Input(SOFT_VARYING_FOG));
    for (uint32_t i = 0; i < ALPHA; ++i)
        pixel.color[i] = SoftCompute(SOFT_OP_MIX, fog[i], pixel.color[i], clearness);
}

}  // namespace

Result<SoftPixelProgram> SoftMakePixelProgram(std::span<const uint32_t> tokens,
                                              const SoftPixelOptions& options) {
    CSoftBuilder builder;
    Pixel pixel =
        tokens.empty() ? RunStages(builder, options) : TRY(CPixelTranslator(builder, tokens, options).Run());
    if (options.alphaOutcomes != SOFT_ANY_OUTCOME) TestAlpha(builder, options.alphaOutcomes, pixel);
    if (options.hasFog) AddFog(builder, pixel);

    TArray<SoftValue> outputs(pixel.color);
    outputs.Add(pixel.keep);
    outputs.Add(pixel.depth.value_or(pixel.keep));
    const bool dropsPixels = !pixel.keep.Is(1);
    SoftPixelProgram program = {
        builder.Finish(outputs, dropsPixels ? std::optional(pixel.keep) : std::nullopt), 0, dropsPixels,
        pixel.depth.has_value()};
    if (program.dropsPixels) program.keep = builder.Finish({&pixel.keep, 1});
    for (const SoftProgram::Source& input : program.inputs)
        if (input.id < SOFT_VARYINGS) program.varyings |= uint64_t{1} << input.id;
    return program;
}
