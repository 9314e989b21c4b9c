#include "Engine/Gr/Dx9/Dx9States.h"

#include <bit>

void CDx9States::Reset() {
    m_known = {};
    SetRender(D3D_RS_NORMALIZE_NORMALS, (m_device.GetAdapter().caps & GR_CAPS_HARDWARE_TRANSFORM) != 0);
    SetRender(D3D_RS_DITHER, !Dx9IsTrueColor(m_device.GetPresentation().format));
    SetRender(D3D_RS_LOCAL_VIEWER, false);
    SetRender(D3D_RS_STENCIL, m_device.HasStencil());
}

void CDx9States::SetTexture(uint32_t sampler, const std::shared_ptr<ID3dTexture>& texture) {
    Send(m_known.textures[sampler], texture.get(), [&] { return m_device->SetTexture(sampler, texture); });
}

void CDx9States::SetVertexShader(const std::shared_ptr<CD3dVertexShader>& shader) {
    Send(m_known.vertexShader, shader.get(), [&] { return m_device->SetVertexShader(shader); });
}

void CDx9States::SetPixelShader(const std::shared_ptr<CD3dPixelShader>& shader) {
    Send(m_known.pixelShader, shader.get(), [&] { return m_device->SetPixelShader(shader); });
}

bool CDx9States::SetGeometry(const std::shared_ptr<CD3dDeclaration>& declaration,
                             const std::shared_ptr<ID3dBuffer>& vertices, uint32_t stride,
                             const std::shared_ptr<ID3dBuffer>& indices) {
    return Send(m_known.declaration, declaration.get(),
                [&] { return m_device->SetDeclaration(declaration); }) &&
           Send(m_known.vertices, {vertices.get(), stride},
                [&] { return m_device->SetVertices(vertices, stride); }) &&
           Send(m_known.indices, indices.get(), [&] { return m_device->SetIndices(indices); });
}

void CDx9States::UnbindBuffers() {
    Send(m_known.vertices, {nullptr, 0}, [&] { return m_device->SetVertices(nullptr, 0); });
    Send(m_known.indices, nullptr, [&] { return m_device->SetIndices(nullptr); });
}

template <class Call>
void CDx9States::SendConstants(std::span<Register> known, uint32_t first, std::span<const Coord4f> values,
                               Call call) {
    if (first > known.size() || values.size() > known.size() - first) return;  // no shader can read them
    known = known.subspan(first, values.size());
    const auto getBits = [](const Coord4f& value) {
        return Register(std::bit_cast<Register::value_type>(value));
    };
    if (std::ranges::equal(known, values, {}, {}, getBits)) return;
    if (m_device.Note(call()))
        std::ranges::transform(values, known.begin(), getBits);
    else
        std::ranges::fill(known, std::nullopt);
}

void CDx9States::SetVertexConstants(uint32_t first, std::span<const Coord4f> values) {
    SendConstants(m_known.vertexConstants, first, values,
                  [&] { return m_device->SetVertexConstants(first, values); });
}

void CDx9States::SetPixelConstants(uint32_t first, std::span<const Coord4f> values) {
    SendConstants(m_known.pixelConstants, first, values,
                  [&] { return m_device->SetPixelConstants(first, values); });
}
