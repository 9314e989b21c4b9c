#include "Platform/Direct3d/D3dShaders.h"

#include "Platform/ByteCode/ShaderReader.h"

namespace {

Result<void> CheckVersion(std::span<const uint32_t> tokens, bool isPixel, uint32_t highest) {
    const CShaderReader reader(tokens);
    if (tokens.empty() || reader.IsPixel() != isPixel) return Fail("it isn't of this kind");
    if (reader.GetModel() > highest) return Fail("the adapter has no version %x", reader.GetModel());
    return {};
}

}  // namespace

CD3dDeclaration::CD3dDeclaration(std::span<const D3dVertexElement> elements) : m_elements(elements) {
    constexpr uint32_t BYTES[] = {8, 12, 16, 4, 4};  // indexed by ED3dElementType
    for (const D3dVertexElement& element : elements)
        m_vertexBytes = std::max(m_vertexBytes, element.offset + BYTES[element.type]);
}

Result<std::shared_ptr<CD3dVertexShader>> CD3dVertexShader::Create(std::span<const uint32_t> tokens,
                                                                   const D3dCaps& caps) {
    TRY(CheckVersion(tokens, false, caps.vertexShaderVersion));
    TRY(SoftMakeVertexProgram(tokens, std::min(caps.maxVertexConstants, D3D_VERTEX_CONSTANTS), 0));
    auto shader = std::make_shared<CD3dVertexShader>();
    shader->m_tokens.Assign(tokens);
    return shader;
}

const std::shared_ptr<const SoftProgram>& CD3dVertexShader::GetProgram(uint64_t varyings) {
    std::shared_ptr<const SoftProgram>& program = m_programs[varyings];
    if (!program)
        program =
            std::make_shared<SoftProgram>(*SoftMakeVertexProgram(m_tokens, D3D_VERTEX_CONSTANTS, varyings));
    return program;
}

Result<std::shared_ptr<CD3dPixelShader>> CD3dPixelShader::Create(std::span<const uint32_t> tokens,
                                                                 const D3dCaps& caps) {
    TRY(CheckVersion(tokens, true, caps.pixelShaderVersion));
    const SoftPixelProgram program = TRY(SoftMakePixelProgram(tokens, {}));
    auto shader = std::make_shared<CD3dPixelShader>();
    shader->m_tokens.Assign(tokens);
    shader->m_samplers = program.samplers;
    return shader;
}

const std::shared_ptr<const SoftPixelProgram>& CD3dPixelShader::GetProgram(const SoftPixelOptions& options) {
    const auto [entry, isNew] = m_programs.try_emplace(options);
    if (!isNew) return entry->second;
    if (auto made = SoftMakePixelProgram(m_tokens, options))
        entry->second = std::make_shared<SoftPixelProgram>(std::move(*made));
    return entry->second;
}
