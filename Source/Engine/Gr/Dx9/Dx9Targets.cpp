#include "Engine/Gr/Dx9/Dx9Targets.h"

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Driver/DrvGpu.h"
#include "Engine/Gr/Img/ImgBlt.h"

namespace {

Coord2u GetSize(const std::shared_ptr<ID3dSurface>& surface) {
    return surface ? surface->GetDesc().size : Coord2u{};
}

bool Covers(const std::shared_ptr<ID3dSurface>& surface, Coord2u dims) {
    return GetSize(surface).x >= dims.x && GetSize(surface).y >= dims.y;
}

bool IsMultisampled(const ID3dSurface& surface) {
    return surface.GetDesc().multisample.type != D3D_MULTISAMPLE_NONE;
}

}  // namespace

void CDx9Targets::Restore() {
    m_surfaces.color = m_surfaces.backBuffer = m_device->GetBackBuffer();
    m_surfaces.depth = m_surfaces.backDepth = m_device->GetDepthSurface();
    m_viewport = {0, 0, GetSize(m_surfaces.color).x, GetSize(m_surfaces.color).y};
}

// Why the last call has failed.
EDdiResult CDx9Targets::GetFailure(EDdiResult otherwise) const {
    if (m_device.IsLost()) return DDI_RESULT_DEVICE_LOST;
    return m_device.HasDriverError() ? DDI_RESULT_DRIVER_ERROR : otherwise;
}

EDdiResult CDx9Targets::GetSurface(uint32_t textureId, Surface& surface) {
    const Dx9Texture& texture = m_textures.Get(textureId);
    if (!texture.IsRenderTarget() || texture.info.type != DDI_TEXTURE_2D) return DDI_RESULT_FAILED;
    if (!texture.object) return GetFailure(DDI_RESULT_OUT_OF_MEMORY);
    surface = texture.object->GetSurface(0);
    return DDI_RESULT_OK;
}

// Textures share the back buffer's depth where it covers them.
CDx9Targets::Surface CDx9Targets::GetDepth(Coord2u dims) {
    if (Covers(m_surfaces.backDepth, dims) && !IsMultisampled(*m_surfaces.backDepth))
        return m_surfaces.backDepth;
    Surface& large = m_surfaces.largeDepth;
    if (Covers(large, dims)) return large;
    const Coord2u size = {std::max(dims.x, GetSize(large).x), std::max(dims.y, GetSize(large).y)};
    large.reset();
    m_device->EvictManagedResources();
    return large = m_device.Take(m_device->CreateSurface(
               {size, m_device.GetPresentation().depthFormat, D3D_USAGE_DEPTH_STENCIL}));
}

EDdiResult CDx9Targets::SetTarget(const DdiCmdSetTarget& target, Coord2u& dims) {
    Surface color = m_surfaces.backBuffer, depth;
    if (target.textureId != DDI_INVALID_ID)
        if (const EDdiResult result = GetSurface(target.textureId, color)) return result;

    if (target.depthTextureId != DDI_INVALID_ID) {
        if (const EDdiResult result = GetSurface(target.depthTextureId, depth)) return result;
        if (!Covers(depth, GetSize(color)) || IsMultisampled(*color)) return DDI_RESULT_FAILED;
    } else if (color == m_surfaces.backBuffer) {
        depth = m_surfaces.backDepth;
    } else if (target.useDepth || m_device.GetAdapter().Has(COMPAT_KEEP_DEPTH)) {
        depth = GetDepth(GetSize(color));
        if (!depth) return GetFailure(DDI_RESULT_OUT_OF_MEMORY);
    }

    const EDdiResult result = Switch(color, depth);
    if (result == DDI_RESULT_OK) dims = GetSize(color);
    return result;
}

EDdiResult CDx9Targets::Switch(const Surface& color, const Surface& depth) {
    if (!m_device.Note(m_device->SetRenderTarget(color))) return GetFailure(DDI_RESULT_FAILED);
    if (!m_device.Note(m_device->SetDepthSurface(depth))) {
        m_device.Note(m_device->SetRenderTarget(m_surfaces.color));
        SetViewport(m_viewport);
        return GetFailure(DDI_RESULT_FAILED);
    }
    m_surfaces.color = color;
    m_surfaces.depth = depth;
    return DDI_RESULT_OK;
}

void CDx9Targets::SetViewport(const TRect<uint32_t>& rect) {
    m_viewport = rect;
    m_device.Note(m_device->SetViewport(rect));
}

void CDx9Targets::Clear(const DdiCmdClear& clear) {
    const bool isColorDue =
        m_surfaces.color == m_surfaces.backBuffer && m_device.GetAdapter().Has(COMPAT_ALWAYS_CLEAR_COLOR);
    const bool hasStencil = m_surfaces.depth && m_surfaces.depth->GetDesc().format != D3D_FORMAT_D16;
    const uint32_t flags = (clear.flags & GR_CLEAR_COLOR || isColorDue ? D3D_CLEAR_COLOR : 0u) |
                           (clear.flags & GR_CLEAR_DEPTH && m_surfaces.depth ? D3D_CLEAR_DEPTH : 0u) |
                           (clear.flags & GR_CLEAR_STENCIL && hasStencil ? D3D_CLEAR_STENCIL : 0u);
    if (flags && m_device.BeginScene()) m_device.Note(m_device->Clear(flags, clear.color, 1, 0));
}

EDdiResult CDx9Targets::CopyBackBuffer(uint32_t textureId) {
    m_device.EndScene();
    Surface dest;
    if (const EDdiResult result = GetSurface(textureId, dest)) return result;
    ID3dSurface& source = *m_surfaces.backBuffer;
    if (GetSize(dest) != source.GetDesc().size) return DDI_RESULT_FAILED;
    if (m_device.Note(m_device->StretchRect(source, *dest, D3D_FILTER_NONE))) return DDI_RESULT_OK;
    if (!m_device.IsLost())
        LogPrintf(LOG_ERROR, "Failed to copy %u to %u.", source.GetDesc().format, dest->GetDesc().format);
    return GetFailure(DDI_RESULT_FAILED);
}

// With one sample for each pixel. When that fails, the source as it is.
CDx9Targets::Surface CDx9Targets::Resolve(const Surface& source) {
    if (!IsMultisampled(*source)) return source;
    const D3dSurfaceDesc desc = {source->GetDesc().size, source->GetDesc().format, D3D_USAGE_RENDER_TARGET};
    const TD3dMade<ID3dSurface> made = m_device.MakeRoomFor([&] { return m_device->CreateSurface(desc); });
    if (!made.object) {
        LogPrintf(LOG_ERROR,
                  "Unable to create temp resolving surface for anti-aliased back buffer. (%u, %u) %u 0x%08x",
                  desc.size.x, desc.size.y, desc.format, made.result);
        return source;
    }
    const ED3dResult result = m_device->StretchRect(*source, *made.object, D3D_FILTER_POINT);
    if (m_device.Note(result)) return made.object;
    LogPrintf(LOG_ERROR, "StretchRect to resolve surface failed. (%u, %u) %u 0x%08x", desc.size.x,
              desc.size.y, desc.format, result);
    return source;
}

EDdiResult CDx9Targets::ReadBack(const ImgView& dest) {
    m_device.EndScene();
    const D3dSurfaceDesc desc = {GetSize(m_surfaces.color), m_surfaces.color->GetDesc().format,
                                 D3D_USAGE_PLAIN, D3D_POOL_SYSTEM};
    const EGrFormat format = Dx9FormatFromD3d(desc.format);
    if (!ImgBltIsPossible(dest.format, format)) return DDI_RESULT_FAILED;
    Surface& copy = m_surfaces.readBack;
    if (GetSize(copy) != desc.size || copy->GetDesc().format != desc.format)
        copy = m_device.Take(m_device->CreateSurface(desc));
    if (!copy) return GetFailure(DDI_RESULT_OUT_OF_MEMORY);

    D3dLockedRect locked;
    if (!m_device.Note(m_device->GetRenderTargetData(*Resolve(m_surfaces.color), *copy)) ||
        !m_device.Note(copy->Lock(locked, D3D_LOCK_READ_ONLY)))
        return GetFailure(DDI_RESULT_FAILED);
    DrvCopyPicture(dest, ImgConstView(format, desc.size, locked.bits, locked.pitch));
    m_device.Check(copy->Unlock());
    return DDI_RESULT_OK;
}
