// Draws with OpenGL ES: builds programs and hands states, samplers and constants to the context. Made when
// the context is current, and gone before the context.
#pragma once

#include "Engine/Gr/Gles3/Gles3Programs.h"
#include "Engine/Gr/Gles3/Gles3State.h"

class CGles3Pipeline final : public IDrvPipeline {
public:
    CGles3Pipeline() = default;
    ~CGles3Pipeline();
    CGles3Pipeline(const CGles3Pipeline&) = delete;
    CGles3Pipeline& operator=(const CGles3Pipeline&) = delete;

    // For code of the device's side that changes states itself, or clears.
    CGles3State& GetState() { return m_state; }

    std::shared_ptr<CDrvProgram> CreateProgram(const DrvProgramSource& source) override;
    void SetProgram(CDrvProgram& program) override;
    void SetConstant(const DrvConstant& constant, std::span<const Coord4f> values) override;
    void SetPassStates(const DrvPassStates& states) override { m_state.SetPassStates(states); }
    void SetSamplers(std::span<const DrvTexture> textures) override;
    void SetDepthStates(const DrvDepthStates& states) override { m_state.SetDepthStates(states); }
    void SetColorWrites(uint32_t mask) override { m_state.SetColorWrites(mask); }

private:
    // A sampler for each way of sampling that passes ask for.
    struct Sampler {
        DrvSamplerStates states;
        GLuint name;
    };

    GLuint GetSampler(const DrvSamplerStates& states);

    CGles3State m_state;
    CGles3Programs m_programs;
    CGles3Program* m_program = nullptr;  // that is set
    TArray<Sampler> m_samplers;
    GLuint m_boundSamplers[SHADER_TEXTURES_MAX] = {};
};
