// Declarations and shaders. A shader caches a program for each set of options with which it was used.
#pragma once

#include <map>

#include "Platform/Direct3d/D3dResources.h"
#include "Platform/Direct3d/Soft/SoftShaders.h"

class CD3dDeclaration {
public:
    explicit CD3dDeclaration(std::span<const D3dVertexElement> elements);

    const TArray<D3dVertexElement>& GetElements() const { return m_elements; }
    uint32_t GetVertexBytes() const { return m_vertexBytes; }

private:
    TArray<D3dVertexElement> m_elements;
    uint32_t m_vertexBytes = 0;
};

class CD3dVertexShader {
public:
    static Result<std::shared_ptr<CD3dVertexShader>> Create(std::span<const uint32_t> tokens,
                                                            const D3dCaps& caps);

    uint32_t GetVersion() const { return m_tokens[0] & 0xFFFF; }
    const std::shared_ptr<const SoftProgram>& GetProgram(uint64_t varyings);

private:
    TArray<uint32_t> m_tokens;
    std::map<uint64_t, std::shared_ptr<const SoftProgram>> m_programs;
};

// A default-constructed shader stands for the texture stages.
class CD3dPixelShader {
public:
    static Result<std::shared_ptr<CD3dPixelShader>> Create(std::span<const uint32_t> tokens,
                                                           const D3dCaps& caps);

    uint32_t GetVersion() const { return m_tokens[0] & 0xFFFF; }
    uint32_t GetSamplers() const { return m_samplers; }  // a bit for each sampler that the shader may read
    // Null if the options make the program too long.
    const std::shared_ptr<const SoftPixelProgram>& GetProgram(const SoftPixelOptions& options);

private:
    TArray<uint32_t> m_tokens;
    uint32_t m_samplers = ~0u;
    std::map<SoftPixelOptions, std::shared_ptr<const SoftPixelProgram>> m_programs;
};
