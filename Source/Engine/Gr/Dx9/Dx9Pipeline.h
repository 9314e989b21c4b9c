// Draws with Direct3D: makes shaders, and turns passes into render, sampler and texture-stage states. What
// another interface writes into its pixel programs (alpha test, fog, projection, bias) is a state here.
#pragma once

#include <map>
#include <vector>

#include "Engine/Gr/Dx9/Dx9States.h"

class CDx9Pipeline final : public IDrvPipeline {
public:
    CDx9Pipeline(CDx9Device& device, CDx9States& states) : m_device(device), m_states(states) {}

    std::shared_ptr<CDrvProgram> CreateProgram(const DrvProgramSource& source) override;
    void SetProgram(CDrvProgram& program) override;
    void SetConstant(const DrvConstant& constant, std::span<const Coord4f> values) override;
    void SetPassStates(const DrvPassStates& states) override;
    void SetSamplers(std::span<const DrvTexture> textures) override;
    void SetDepthStates(const DrvDepthStates& states) override;
    void SetColorWrites(uint32_t mask) override { m_states.SetRender(D3D_RS_COLOR_WRITES, mask); }
    void SetAntialias(bool isOn) override;
    void SetAmbientColor(uint32_t color) override { m_states.SetRender(D3D_RS_AMBIENT, color); }

private:
    // Shaders by their byte code, so that materials share them. They live as long as a program needs them.
    template <class Shader>
    using TShaders = std::map<std::vector<uint32_t>, std::weak_ptr<Shader>>;

    std::shared_ptr<CD3dVertexShader> GetVertexShader(std::span<const uint32_t> tokens);
    std::shared_ptr<CD3dPixelShader> GetPixelShader(std::span<const uint32_t> tokens);
    void SetStages(std::span<const ShaderStage> stages);
    void SetBumps(std::span<const Coord4f> matrices);

    CDx9Device& m_device;
    CDx9States& m_states;
    TShaders<CD3dVertexShader> m_vertexShaders;
    TShaders<CD3dPixelShader> m_pixelShaders;
};
