#include "Platform/Direct3d/D3dFormat.h"
#include "Platform/Direct3d/D3dSoftDevice.h"

namespace {

constexpr uint32_t OPAQUE_ALPHA = 0xFF000000;

uint32_t GetCorners(ED3dPrimitive primitive) { return primitive == D3D_LINES ? 2 : 3; }

// Mixes each byte. `ofB` is the share of b, in 256ths.
uint32_t MixPixels(uint32_t a, uint32_t b, uint32_t ofB) {
    const auto mixTwo = [&](uint32_t shift) {
        return ((a >> shift & 0xFF00FF) * (256 - ofB) + (b >> shift & 0xFF00FF) * ofB + 0x800080) >> 8 &
               0xFF00FF;
    };
    return mixTwo(0) | mixTwo(8) << 8;
}

void StretchRow(const SoftPlane& source, const SoftPlane& dest, uint32_t y, bool isSmooth) {
    // Positions are in 256ths of the source's pixels.
    const auto find = [isSmooth](uint32_t place, uint32_t destSize, uint32_t sourceSize) {
        const auto middle = static_cast<uint32_t>((place * uint64_t{2} + 1) * sourceSize * 128 / destSize);
        return isSmooth ? std::clamp(middle, 128u, sourceSize * 256 - 128) - 128 : middle & ~0xFFu;
    };
    const uint32_t down = find(y, dest.size.y, source.size.y);
    const uint32_t *upper = source.GetRow(down >> 8), *lower = upper + source.pitch;
    const std::span<uint32_t> row(dest.GetRow(y), dest.size.x);
    if (source.size == dest.size) {
        std::copy_n(upper, row.size(), row.begin());
    } else {
        for (uint32_t x = 0; x < row.size(); ++x) {
            const uint32_t across = find(x, dest.size.x, source.size.x), left = across >> 8;
            row[x] = MixPixels(MixPixels(upper[left], upper[left + 1], across & 0xFF),
                               MixPixels(lower[left], lower[left + 1], across & 0xFF), down & 0xFF);
        }
    }
    if (source.kind != dest.kind)
        for (uint32_t& pixel : row) pixel |= OPAQUE_ALPHA;
}

}  // namespace

ED3dResult CD3dSoftDevice::StretchRect(ID3dSurface& source, ID3dSurface& dest, ED3dFilter filter) {
    D3D_TRY(m_machine.Enter({D3D_CALL_STRETCH_RECT, {filter}}));
    if (IsLost()) return D3D_DEVICE_LOST;
    const D3dSurfaceDesc &from = source.GetDesc(), &to = dest.GetDesc();
    const bool isFloat = from.format == D3D_FORMAT_R32F;
    if (&source == &dest || from.pool != D3D_POOL_DEFAULT || to.usage != D3D_USAGE_RENDER_TARGET ||
        !D3dFormatServes(from.format, D3D_USAGE_RENDER_TARGET) || isFloat != (to.format == D3D_FORMAT_R32F))
        return D3D_INVALID_CALL;
    if (!m_machine.draws) return D3D_OK;

    m_renderer.Finish();
    const SoftPlane sourcePlane = static_cast<CD3dSurface&>(source).GetTarget().plane;
    const SoftPlane destPlane = static_cast<CD3dSurface&>(dest).GetTarget().plane;
    m_renderer.ForRows(to.size.y, [&](uint32_t first, uint32_t end) {
        for (uint32_t y = first; y < end; ++y)
            StretchRow(sourcePlane, destPlane, y, filter >= D3D_FILTER_LINEAR && !isFloat);
    });
    destPlane.RepeatEdges();
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::GetRenderTargetData(ID3dSurface& target, ID3dSurface& dest) {
    D3D_TRY(m_machine.Enter({D3D_CALL_GET_RENDER_TARGET_DATA}));
    if (IsLost()) return D3D_DEVICE_LOST;
    const D3dSurfaceDesc &from = target.GetDesc(), &to = dest.GetDesc();
    if (from.usage != D3D_USAGE_RENDER_TARGET || from.multisample.type != D3D_MULTISAMPLE_NONE ||
        to.pool != D3D_POOL_SYSTEM || from.size != to.size || from.format != to.format)
        return D3D_INVALID_CALL;
    const SoftPlane plane = static_cast<CD3dSurface&>(target).GetTarget().plane;
    m_renderer.Finish();
    D3dFormatEncode(to.format, plane, static_cast<CD3dSurface&>(dest).GetBytes());
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::UpdateTexture(ID3dTexture& source, ID3dTexture& dest) {
    D3D_TRY(m_machine.Enter({D3D_CALL_UPDATE_TEXTURE}));
    if (IsLost()) return D3D_DEVICE_LOST;
    const D3dTextureDesc &from = source.GetDesc(), &to = dest.GetDesc();
    if (from.pool != D3D_POOL_SYSTEM || to.pool != D3D_POOL_DEFAULT || from.size != to.size ||
        from.format != to.format || from.levels != to.levels || from.isCube != to.isCube)
        return D3D_INVALID_CALL;
    static_cast<CD3dTexture&>(source).Upload(static_cast<CD3dTexture&>(dest).GetImage(), 0);
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::BeginScene() {
    D3D_TRY(m_machine.Enter({D3D_CALL_BEGIN_SCENE}));
    if (m_unshown && m_renderer.HasEnded(m_unshown->job)) ShowFrame();
    return std::exchange(m_isInScene, true) ? D3D_INVALID_CALL : D3D_OK;
}

ED3dResult CD3dSoftDevice::EndScene() {
    D3D_TRY(m_machine.Enter({D3D_CALL_END_SCENE}));
    m_renderer.Flush();
    return std::exchange(m_isInScene, false) ? D3D_OK : D3D_INVALID_CALL;
}

bool CD3dSoftDevice::DepthFits() const {
    if (!m_state.depth) return true;
    const Coord2u depth = m_state.depth->GetDesc().size, target = m_state.target->GetDesc().size;
    return depth.x >= target.x && depth.y >= target.y;
}

void CD3dSoftDevice::AimRenderer() {
    m_renderer.SetTargets(m_state.target->GetTarget(),
                          m_state.depth ? m_state.depth->GetTarget() : SoftTarget{});
}

ED3dResult CD3dSoftDevice::Clear(uint32_t flags, uint32_t color, float depth, uint32_t stencil) {
    D3D_TRY(m_machine.Enter({D3D_CALL_CLEAR, {flags, color}}));
    if (IsLost()) return D3D_OK;
    if (!DepthFits() || (flags & (D3D_CLEAR_DEPTH | D3D_CLEAR_STENCIL) && !m_state.depth) ||
        !(depth >= 0 && depth <= 1))
        return D3D_INVALID_CALL;
    if (!m_machine.draws) return D3D_OK;

    const ESoftTexel kind = D3dFormatGetTexel(m_state.target->GetDesc().format);
    if (kind == SOFT_TEXEL_OPAQUE) color |= OPAQUE_ALPHA;
    if (kind == SOFT_TEXEL_FLOAT) color = std::bit_cast<uint32_t>(D3dUnpackColor(color).x);
    SoftClear clear = {m_state.viewport, {}, {}, {}};
    if (flags & D3D_CLEAR_COLOR) clear.color = color;
    if (flags & D3D_CLEAR_DEPTH) clear.depth = depth;
    if (flags & D3D_CLEAR_STENCIL) clear.stencil = static_cast<uint8_t>(stencil);
    AimRenderer();
    m_renderer.Clear(clear);
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::Draw(ED3dPrimitive primitive, uint32_t firstVertex, uint32_t count) {
    D3D_TRY(m_machine.Enter({D3D_CALL_DRAW, {primitive, count, firstVertex, false}}));
    if (IsLost()) return D3D_OK;
    SoftDraw draw = {};
    draw.corners = GetCorners(primitive);
    if (count > UINT32_MAX / draw.corners) return D3D_INVALID_CALL;
    draw.primitives = count;
    draw.vertexCount = count * draw.corners;
    return Submit(std::move(draw), firstVertex);
}

ED3dResult CD3dSoftDevice::DrawIndexed(ED3dPrimitive primitive, uint32_t baseVertex, uint32_t vertexCount,
                                       uint32_t firstIndex, uint32_t count) {
    D3D_TRY(m_machine.Enter({D3D_CALL_DRAW, {primitive, count, baseVertex, true, firstIndex}}));
    if (IsLost()) return D3D_OK;
    SoftDraw draw = {};
    draw.corners = GetCorners(primitive);
    const CD3dBuffer* indices = m_state.indices.get();
    if (!indices || indices->IsLocked() ||
        (firstIndex + uint64_t{count} * draw.corners) * sizeof(uint16_t) > indices->GetDesc().bytes)
        return D3D_INVALID_CALL;
    draw.primitives = count;
    draw.vertexCount = vertexCount;
    draw.indices = indices->Share<uint16_t>(firstIndex * sizeof(uint16_t));
    return Submit(std::move(draw), baseVertex);
}

// One snapshot serves all draws to the same targets. Each new one would have to wait for the draws before it.
std::shared_ptr<const CSoftImage> CD3dSoftDevice::GetSnapshot(CD3dTexture& texture) {
    std::shared_ptr<const CSoftImage>& snapshot = m_snapshots[&texture];
    if (!snapshot) {
        const std::shared_ptr<CSoftImage> image = texture.GetImage();
        m_renderer.Finish();
        snapshot = std::make_shared<const CSoftImage>(*image);
    }
    return snapshot;
}

ED3dResult CD3dSoftDevice::BindTextures(SoftDraw& draw) {
    for (uint32_t used = draw.pixelProgram->samplers; used; used &= used - 1) {
        const auto i = static_cast<uint32_t>(std::countr_zero(used));
        CD3dTexture* texture = m_state.textures[i].get();
        if (!texture) continue;
        if (!texture->Use()) return D3D_OUT_OF_VIDEO_MEMORY;
        if (!m_machine.draws) continue;
        const auto isIn = [&](const std::shared_ptr<CD3dSurface>& surface) {
            return surface && &surface->GetTexture() == texture;
        };
        const bool isDrawnInto = isIn(m_state.target) || isIn(m_state.depth);
        draw.samplers[i] = m_state.GetSampler(i, GetAdapter().caps.maxAnisotropy);
        draw.samplers[i].image = isDrawnInto ? GetSnapshot(*texture) : texture->GetImage();
    }
    return D3D_OK;
}

ED3dResult CD3dSoftDevice::Submit(SoftDraw&& draw, uint32_t firstVertex) {
    const CD3dBuffer* vertices = m_state.vertices.get();
    if (!m_isInScene || !DepthFits() || !m_state.vertexShader || !m_state.declaration || !vertices ||
        vertices->IsLocked() || m_state.stride < m_state.declaration->GetVertexBytes() ||
        uint64_t{firstVertex} + draw.vertexCount > vertices->GetDesc().bytes / m_state.stride)
        return D3D_INVALID_CALL;

    CD3dPixelShader& pixelShader = m_state.pixelShader ? *m_state.pixelShader : m_stages;
    draw.pixelProgram = pixelShader.GetProgram(m_state.GetPixelOptions());
    if (!draw.pixelProgram) return D3D_INVALID_CALL;
    D3D_TRY(BindTextures(draw));
    if (!m_machine.draws || !draw.primitives || !m_state.viewport.Width() || !m_state.viewport.Height())
        return D3D_OK;

    draw.vertexProgram = m_state.vertexShader->GetProgram(draw.pixelProgram->varyings);
    draw.states = m_state.GetStates();
    draw.elements = {m_state.declaration, &m_state.declaration->GetElements()};
    draw.stride = m_state.stride;
    draw.vertices = vertices->Share<std::byte>(size_t{firstVertex} * draw.stride);
    m_state.FillPixelRegisters();
    AimRenderer();
    m_renderer.Draw(std::move(draw), m_state.vertexConstants, m_state.pixelConstants);
    return D3D_OK;
}
