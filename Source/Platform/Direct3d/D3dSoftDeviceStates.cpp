#include "Platform/Direct3d/D3dSoftDevice.h"

namespace {

Coord2u GetSize(const ID3dSurface* surface) { return surface ? surface->GetDesc().size : Coord2u{}; }
uint32_t GetBufferBytes(const ID3dBuffer* buffer) { return buffer ? buffer->GetDesc().bytes : 0; }

ED3dResult SetConstants(std::span<Coord4f> registers, uint32_t first, std::span<const Coord4f> values) {
    if (first > registers.size() || values.size() > registers.size() - first) return D3D_INVALID_CALL;
    std::ranges::copy(values, registers.begin() + first);
    return D3D_OK;
}

}  // namespace

ED3dResult CD3dSoftDevice::SetRenderTarget(std::shared_ptr<ID3dSurface> target) {
    const auto [width, height] = GetSize(target.get());
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_RENDER_TARGET, {width, height}}));
    if (!target || target->GetDesc().usage != D3D_USAGE_RENDER_TARGET) return D3D_INVALID_CALL;
    m_snapshots.clear();
    m_state.target = std::static_pointer_cast<CD3dSurface>(std::move(target));
    m_state.viewport = {0, 0, static_cast<int32_t>(width), static_cast<int32_t>(height)};
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::SetDepthSurface(std::shared_ptr<ID3dSurface> depth) {
    const auto [width, height] = GetSize(depth.get());
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_DEPTH_SURFACE, {width, height}}));
    if (depth && depth->GetDesc().usage != D3D_USAGE_DEPTH_STENCIL) return D3D_INVALID_CALL;
    m_snapshots.clear();
    m_state.depth = std::static_pointer_cast<CD3dSurface>(std::move(depth));
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::SetViewport(const TRect<uint32_t>& rect) {
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_VIEWPORT, {rect.x0, rect.y0, rect.Width(), rect.Height()}}));
    const Coord2u size = GetSize(m_state.target.get());
    if (rect.x0 > rect.x1 || rect.y0 > rect.y1 || rect.x1 > size.x || rect.y1 > size.y)
        return D3D_INVALID_CALL;
    m_state.viewport = std::bit_cast<RectI>(rect);
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::SetRenderState(ED3dRenderState state, uint32_t value) {
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_RENDER_STATE, {state, value}}));
    if (state >= D3D_RENDER_STATES) return D3D_INVALID_CALL;
    m_state.render[state] = value;
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::SetSamplerState(uint32_t sampler, ED3dSamplerState state, uint32_t value) {
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_SAMPLER_STATE, {sampler, state, value}}));
    if (sampler >= D3D_STAGES || state >= D3D_SAMPLER_STATES) return D3D_INVALID_CALL;
    m_state.samplers[sampler][state] = value;
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::SetStageState(uint32_t stage, ED3dStageState state, uint32_t value) {
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_STAGE_STATE, {stage, state, value}}));
    if (stage >= D3D_STAGES || state >= D3D_STAGE_STATES) return D3D_INVALID_CALL;
    m_state.stages[stage][state] = value;
    return D3D_OK;
}

uint32_t CD3dSoftDevice::GetRenderState(ED3dRenderState state) const { return m_state.render.at(state); }

ED3dResult CD3dSoftDevice::SetTexture(uint32_t sampler, std::shared_ptr<ID3dTexture> texture) {
    const D3dTextureDesc desc = texture ? texture->GetDesc() : D3dTextureDesc{};
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_TEXTURE, {sampler, desc.size.x, desc.size.y, desc.format}}));
    if (sampler >= D3D_STAGES || desc.pool == D3D_POOL_SYSTEM) return D3D_INVALID_CALL;
    m_state.textures[sampler] = std::static_pointer_cast<CD3dTexture>(std::move(texture));
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::SetVertices(std::shared_ptr<ID3dBuffer> buffer, uint32_t stride) {
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_VERTICES, {GetBufferBytes(buffer.get()), stride}}));
    if (buffer && buffer->GetDesc().kind != D3D_BUFFER_VERTICES) return D3D_INVALID_CALL;
    m_state.vertices = std::static_pointer_cast<CD3dBuffer>(std::move(buffer));
    m_state.stride = stride;
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::SetIndices(std::shared_ptr<ID3dBuffer> buffer) {
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_INDICES, {GetBufferBytes(buffer.get())}}));
    if (buffer && buffer->GetDesc().kind != D3D_BUFFER_INDICES) return D3D_INVALID_CALL;
    m_state.indices = std::static_pointer_cast<CD3dBuffer>(std::move(buffer));
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::SetDeclaration(std::shared_ptr<CD3dDeclaration> declaration) {
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_DECLARATION}));
    m_state.declaration = std::move(declaration);
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::SetVertexShader(std::shared_ptr<CD3dVertexShader> shader) {
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_VERTEX_SHADER, {shader ? shader->GetVersion() : 0}}));
    m_state.vertexShader = std::move(shader);
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::SetPixelShader(std::shared_ptr<CD3dPixelShader> shader) {
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_PIXEL_SHADER, {shader ? shader->GetVersion() : 0}}));
    m_state.pixelShader = std::move(shader);
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::SetVertexConstants(uint32_t first, std::span<const Coord4f> values) {
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_VERTEX_CONSTANTS, {first, static_cast<uint32_t>(values.size())}}));
    return SetConstants(m_state.vertexConstants, first, values);
}

ED3dResult CD3dSoftDevice::SetPixelConstants(uint32_t first, std::span<const Coord4f> values) {
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_PIXEL_CONSTANTS, {first, static_cast<uint32_t>(values.size())}}));
    return SetConstants(std::span(m_state.pixelConstants).first(D3D_PIXEL_CONSTANTS), first, values);
}
