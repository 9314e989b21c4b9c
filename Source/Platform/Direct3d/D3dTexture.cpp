#include "Platform/Direct3d/D3dTexture.h"

#include "Base/Rtl/Math.h"
#include "Platform/Direct3d/D3dFormat.h"
#include "Platform/Direct3d/Soft/SoftRenderer.h"

namespace {

TRect<uint32_t> GetWhole(Coord2u size) { return {0, 0, size.x, size.y}; }

}  // namespace

ED3dResult CD3dSurface::Lock(D3dLockedRect& locked, uint32_t flags) {
    D3dMemory& memory = m_texture.GetMemory();
    D3D_TRY(memory.machine.Enter({D3D_CALL_LOCK_SURFACE, {m_desc.size.x, m_desc.size.y, flags}}));
    if (m_lockFlags || (m_desc.pool == D3D_POOL_DEFAULT && !m_isLockable)) return D3D_INVALID_CALL;
    m_texture.FinishDecoding();
    if (m_desc.pool == D3D_POOL_DEFAULT) {
        const SoftPlane plane = GetTarget().plane;
        if (memory.renderer) memory.renderer->Finish();
        D3dFormatEncode(m_desc.format, plane, GetBytes());
    }
    // Pending draws may still have to decode the old contents, so they keep the old bytes.
    if (m_texture.IsDecodedInParts() && !(flags & D3D_LOCK_READ_ONLY))
        m_bytes = std::make_shared<ByteArray>(*ShareBytes());
    m_lockFlags = flags;
    locked = {GetBytes(), D3dFormatGetPitch(m_desc.format, m_desc.size.x)};
    return D3D_OK;
}

ED3dResult CD3dSurface::Unlock() {
    if (!m_lockFlags) return D3D_INVALID_CALL;
    const uint32_t flags = *m_lockFlags;
    m_lockFlags.reset();
    if (flags & (D3D_LOCK_READ_ONLY | D3D_LOCK_NO_DIRTY)) return D3D_OK;
    if (m_desc.pool != D3D_POOL_DEFAULT) return m_texture.AddDirtyRect(GetWhole(m_texture.GetDesc().size));
    Decode(GetWhole(m_desc.size), GetTarget().plane);
    return D3D_OK;
}

SoftTarget CD3dSurface::GetTarget() {
    const std::shared_ptr<CSoftImage>& image = m_texture.GetImage();
    return {image, image->GetPlane(m_level, m_face)};
}

const std::shared_ptr<ByteArray>& CD3dSurface::ShareBytes() {
    if (!m_bytes) {
        m_bytes = std::make_shared<ByteArray>();
        m_bytes->SetCount(D3dFormatGetBytes(m_desc.format, m_desc.size));
    }
    return m_bytes;
}

void CD3dSurface::Decode(const TRect<uint32_t>& rect, const SoftPlane& plane) {
    const auto [width, height] = m_desc.size;
    const uint32_t roundUp = (1u << m_level) - 1;
    D3dFormatDecode(
        m_desc.format, GetBytes(),
        {std::min(rect.x0 >> m_level, width - 1), std::min(rect.y0 >> m_level, height - 1),
         std::min((rect.x1 + roundUp) >> m_level, width), std::min((rect.y1 + roundUp) >> m_level, height)},
        plane);
    plane.RepeatEdges();
}

TD3dMade<CD3dTexture> CD3dTexture::Create(std::shared_ptr<D3dMemory> memory, const D3dTextureDesc& desc,
                                          D3dMultisample multisample) {
    auto texture = std::make_shared<CD3dTexture>(memory, desc, multisample);
    if (desc.pool != D3D_POOL_DEFAULT) return texture;
    texture->m_claim = CD3dClaim::Take(memory, desc.pool, texture->GetVideoBytes());
    if (!texture->m_claim) return D3D_OUT_OF_VIDEO_MEMORY;
    return texture;
}

CD3dTexture::CD3dTexture(std::shared_ptr<D3dMemory> memory, const D3dTextureDesc& desc,
                         D3dMultisample multisample)
    : m_memory(std::move(memory)), m_desc(desc), m_dirty(GetWhole(desc.size)) {
    for (uint32_t face = 0; face < GetFaces(); ++face)
        for (uint32_t level = 0; level < desc.levels; ++level)
            m_surfaces.Emplace(*this, level, face,
                               D3dSurfaceDesc{SoftGetLevelSize(desc.size, level), desc.format, desc.usage,
                                              desc.pool, multisample});
}

uint64_t CD3dTexture::GetVideoBytes() const {
    uint64_t bytes = 0;
    for (uint32_t level = m_detail; level < m_desc.levels; ++level)
        bytes += D3dFormatGetBytes(m_desc.format, SoftGetLevelSize(m_desc.size, level));
    return bytes * GetFaces();
}

std::shared_ptr<ID3dSurface> CD3dTexture::GetSurface(uint32_t level, uint32_t face) {
    if (level >= m_desc.levels || face >= GetFaces()) return nullptr;
    return {shared_from_this(), &m_surfaces[face * m_desc.levels + level]};
}

ED3dResult CD3dTexture::AddDirtyRect(const TRect<uint32_t>& rect) {
    if (rect.x0 >= rect.x1 || rect.y0 >= rect.y1 || rect.x1 > m_desc.size.x || rect.y1 > m_desc.size.y)
        return D3D_INVALID_CALL;
    m_dirty = MathRectUnion(m_dirty.value_or(rect), rect);
    return D3D_OK;
}

void CD3dTexture::SetDetail(uint32_t skippedLevels) {
    if (m_memory->machine.Enter({D3D_CALL_SET_DETAIL, {m_desc.size.x, m_desc.size.y, skippedLevels}})) return;
    skippedLevels = std::min(skippedLevels, m_desc.levels - 1);
    if (m_desc.pool != D3D_POOL_MANAGED || skippedLevels == m_detail) return;
    Evict();
    m_detail = skippedLevels;
}

bool CD3dTexture::Use() {
    m_lastUse = ++m_memory->clock;
    m_lastUseMs = m_memory->frameMs;
    if (m_desc.pool != D3D_POOL_MANAGED || m_claim) return IsInVideoMemory();
    TArray<CD3dTexture*>& others = m_memory->managed;
    while (!(m_claim = CD3dClaim::Take(m_memory, m_desc.pool, GetVideoBytes()))) {
        if (others.IsEmpty()) return false;
        std::ranges::min(others, {}, [](const CD3dTexture* other) {
            return std::pair(other->m_priority, other->m_lastUse);
        })->Evict();
    }
    others.Add(this);
    return true;
}

void CD3dTexture::Evict() {
    if (m_desc.pool != D3D_POOL_MANAGED || !m_claim) return;
    m_memory->managed.RemoveIf([this](const CD3dTexture* texture) { return texture == this; });
    m_claim.reset();
    DropImage();
}

void CD3dTexture::DropImage() {
    m_image.reset();
    m_dirty = GetWhole(m_desc.size);
}

void CD3dTexture::DropIdleImage() {
    constexpr uint32_t IDLE_MS = 20'000;
    if (m_image && m_memory->frameMs - m_lastUseMs > IDLE_MS) DropImage();
}

std::shared_ptr<CSoftImage>& CD3dTexture::GetImage() {
    if (m_dirty && IsDecodedInParts()) DropImage();
    const bool isNew = !m_image, isManaged = m_desc.pool == D3D_POOL_MANAGED;
    if (isNew && isManaged && IsLarge()) {
        DecodeInParts();
    } else if (isNew) {
        m_image =
            std::make_shared<CSoftImage>(SoftGetLevelSize(m_desc.size, m_detail), m_desc.levels - m_detail,
                                         m_desc.isCube, D3dFormatGetTexel(m_desc.format));
        if (!isManaged) FillWithZeros();
    }
    if (!isManaged || !m_dirty) return m_image;
    if (isNew && m_memory->renderer) {
        DecodeAll();
    } else {
        Upload(m_image, m_detail);
        m_image->FindSolidColor();
    }
    return m_image;
}

// Most of the time is spent on allocating the memory, so all cores do it.
void CD3dTexture::FillWithZeros() {
    constexpr uint32_t PARTS = 32;
    const auto fill = [image = m_image](uint32_t part) { image->FillWithZeros(part, PARTS); };
    if (m_memory->renderer)
        m_decoding = m_memory->renderer->AddBefore(PARTS, fill, [] {});
    else
        for (uint32_t part = 0; part < PARTS; ++part) fill(part);
}

TArray<std::shared_ptr<const ByteArray>> CD3dTexture::SharePictures() {
    TArray<std::shared_ptr<const ByteArray>> pictures;
    for (CD3dSurface& surface : m_surfaces)
        if (surface.GetLevel() >= m_detail) pictures.Add(surface.ShareBytes());
    return pictures;
}

// Decodes the texture in the background: a new map shows hundreds of new textures at once.
void CD3dTexture::DecodeAll() {
    const uint32_t levels = m_image->GetLevels();
    const TArray<std::shared_ptr<const ByteArray>> pictures = SharePictures();
    const auto decode = [levels, pictures, format = m_desc.format, image = m_image](uint32_t part) {
        const SoftPlane plane = image->GetPlane(part % levels, part / levels);
        D3dFormatDecode(format, pictures[part]->data(), GetWhole(plane.size), plane);
        plane.RepeatEdges();
    };
    m_decoding = m_memory->renderer->AddBefore(static_cast<uint32_t>(pictures.Count()), decode,
                                               [image = m_image] { image->FindSolidColor(); });
    m_dirty.reset();
}

void CD3dTexture::DecodeInParts() {
    const auto decode = [pictures = SharePictures(), format = m_desc.format](
                            uint32_t level, uint32_t first, uint32_t end, const SoftPlane& plane) {
        D3dFormatDecode(format, pictures[level]->data(), {0, first, plane.size.x, end}, plane);
    };
    m_image = std::make_shared<CSoftImage>(SoftGetLevelSize(m_desc.size, m_detail), m_desc.levels - m_detail,
                                           D3dFormatGetTexel(m_desc.format), decode);
    m_dirty.reset();
}

void CD3dTexture::FinishDecoding() {
    if (m_decoding && m_memory->renderer) m_memory->renderer->Wait(*m_decoding);
    m_decoding.reset();
}

void CD3dTexture::Upload(std::shared_ptr<CSoftImage>& image, uint32_t firstLevel) {
    if (!m_dirty) return;
    FinishDecoding();
    if (image.use_count() > 1) image = std::make_shared<CSoftImage>(*image);
    for (uint32_t face = 0; face < GetFaces(); ++face)
        for (uint32_t level = firstLevel; level < m_desc.levels; ++level)
            m_surfaces[face * m_desc.levels + level].Decode(*m_dirty,
                                                            image->GetPlane(level - firstLevel, face));
    m_dirty.reset();
}
