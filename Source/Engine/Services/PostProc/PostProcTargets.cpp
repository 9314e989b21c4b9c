#include "Engine/Services/PostProc/PostProcTargets.h"

#include "Engine/Gr/Device/GrDevice.h"

// Smaller surfaces by how often the sides are halved
static constexpr uint32_t SHIFTS[POST_SURFACES] = {0, 0, 1, 1, 2, 2, 0, 0, 0};

void CPostProcTargets::Create(uint32_t surfaces) {
    m_surfaces |= surfaces;
    m_hasFailed = false;
    m_dims = {};
}

void CPostProcTargets::Release() {
    BindBackBuffer();
    *this = {};
}

Coord2u CPostProcTargets::GetDims(EPostSurface surface) const {
    return {m_dims.x >> SHIFTS[surface], m_dims.y >> SHIFTS[surface]};
}

bool CPostProcTargets::Begin() {
    ASSERT(!m_boundTarget);
    if (m_hasFailed) return false;
    const Coord2u dims = {GrDeviceGetMetric(GR_METRIC_WIDTH), GrDeviceGetMetric(GR_METRIC_HEIGHT)};
    if (dims.x < 4 || dims.y < 4) return false;  // a quarter would be nothing
    const uint32_t resetCount = GrDeviceGetResetCount();
    const bool wasReset = std::exchange(m_resetCount, resetCount) != resetCount;
    if (wasReset) m_hasLastScene = false;
    if (dims == m_dims && (!wasReset || Verify())) return true;

    m_dims = dims;
    m_hasLastScene = false;
    for (uint32_t i = POST_SURFACE_HALF_A; i < POST_SURFACES; ++i) {
        if (!(m_surfaces >> i & 1)) continue;
        const auto surface = static_cast<EPostSurface>(i);
        const EGrFormat format = surface == POST_SURFACE_DEPTH ? GR_FORMAT_INTZ : GR_FORMAT_XRGB8888;
        if (m_textures[i])
            GrTextureResizeRenderTarget(m_textures[i], GetDims(surface), format);
        else
            m_textures[i] = GrTextureCreateRenderTarget(GetDims(surface), format);
    }
    if (Verify()) return true;
    Release();
    m_hasFailed = true;
    return false;
}

// Some fail only when they are drawn to.
bool CPostProcTargets::Verify() {
    bool isGood = true;
    for (const EPostSurface surface :
         {POST_SURFACE_SCENE, POST_SURFACE_FULL_B, POST_SURFACE_QUARTER_A, POST_SURFACE_QUARTER_B}) {
        if (!m_textures[surface]) continue;
        Bind(surface);
        isGood = isGood && GrDeviceEndSubFrame();
    }
    BindBackBuffer();
    return isGood;
}

void CPostProcTargets::Bind(EPostSurface target, EPostSurface depth) {
    const HGrTexture &texture = m_textures[target], &depthTexture = m_textures[depth];
    if (texture == m_boundTarget && depthTexture == m_boundDepth) return;
    GrDeviceEndSubFrame();
    GrDeviceSetRenderTarget(texture, !texture || depth != POST_SURFACE_BACK_BUFFER, depthTexture);
    m_boundTarget = texture;
    m_boundDepth = depthTexture;
}

void CPostProcTargets::BindBackBuffer() {
    if (m_boundTarget || m_boundDepth) Bind(POST_SURFACE_BACK_BUFFER);
}
