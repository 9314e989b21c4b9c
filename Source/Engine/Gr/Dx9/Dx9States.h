// A cache of the device's states, bindings and constant registers, so that none is sent twice. Everything in
// this driver that changes one of these goes through here.
#pragma once

#include "Engine/Gr/Dx9/Dx9Device.h"

class CDx9States {
public:
    explicit CDx9States(CDx9Device& device) : m_device(device) {}

    // After a reset: assumes nothing, and sends what never changes.
    void Reset();

    void SetRender(ED3dRenderState state, uint32_t value) {
        Send(m_known.render[state], value, [&] { return m_device->SetRenderState(state, value); });
    }
    void SetSampler(uint32_t sampler, ED3dSamplerState state, uint32_t value) {
        Send(m_known.samplers[sampler][state], value,
             [&] { return m_device->SetSamplerState(sampler, state, value); });
    }
    void SetStage(uint32_t stage, ED3dStageState state, uint32_t value) {
        Send(m_known.stages[stage][state], value,
             [&] { return m_device->SetStageState(stage, state, value); });
    }

    void SetTexture(uint32_t sampler, const std::shared_ptr<ID3dTexture>& texture);
    void SetVertexShader(const std::shared_ptr<CD3dVertexShader>& shader);
    void SetPixelShader(const std::shared_ptr<CD3dPixelShader>& shader);
    // False when the device doesn't have all of them now.
    bool SetGeometry(const std::shared_ptr<CD3dDeclaration>& declaration,
                     const std::shared_ptr<ID3dBuffer>& vertices, uint32_t stride,
                     const std::shared_ptr<ID3dBuffer>& indices);
    void UnbindBuffers();

    void SetVertexConstants(uint32_t first, std::span<const Coord4f> values);
    void SetPixelConstants(uint32_t first, std::span<const Coord4f> values);

private:
    using Value = std::optional<uint32_t>;
    using Register = std::optional<std::array<uint32_t, 4>>;  // by its bits
    // The device keeps what is bound alive, so no other object can get its address.
    using Object = std::optional<const void*>;

    struct Known {
        Value render[D3D_RENDER_STATES];
        Value samplers[D3D_STAGES][D3D_SAMPLER_STATES];
        Value stages[D3D_STAGES][D3D_STAGE_STATES];
        Object textures[D3D_STAGES];
        Object vertexShader, pixelShader, declaration, indices;
        std::optional<std::pair<const void*, uint32_t>> vertices;  // with their stride
        Register vertexConstants[D3D_VERTEX_CONSTANTS];
        Register pixelConstants[D3D_PIXEL_CONSTANTS];
    };

    // Values come from material files, so the device may refuse one. Then it stays unknown.
    template <class T, class Call>
    bool Send(std::optional<T>& known, std::type_identity_t<T> value, Call call) {
        if (known != value) known = m_device.Note(call()) ? std::optional(value) : std::nullopt;
        return known.has_value();
    }
    template <class Call>
    void SendConstants(std::span<Register> known, uint32_t first, std::span<const Coord4f> values, Call call);

    CDx9Device& m_device;
    Known m_known;
};
