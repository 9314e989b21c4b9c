#include "Engine/Gr/Dx9/Dx9Format.h"

namespace {

constexpr struct Pair {
    EGrFormat format;
    ED3dFormat d3d;
} FORMATS[] = {
    {GR_FORMAT_ARGB8888, D3D_FORMAT_A8R8G8B8},
    {GR_FORMAT_XRGB8888, D3D_FORMAT_X8R8G8B8},
    {GR_FORMAT_ARGB4444, D3D_FORMAT_A4R4G4B4},
    {GR_FORMAT_ARGB1555, D3D_FORMAT_A1R5G5B5},
    {GR_FORMAT_RGB888, D3D_FORMAT_R8G8B8},
    {GR_FORMAT_RGB565, D3D_FORMAT_R5G6B5},
    {GR_FORMAT_RGB555, D3D_FORMAT_X1R5G5B5},
    {GR_FORMAT_R32F, D3D_FORMAT_R32F},
    {GR_FORMAT_AL88, D3D_FORMAT_A8L8},
    {GR_FORMAT_AL44, D3D_FORMAT_A4L4},
    {GR_FORMAT_L8, D3D_FORMAT_L8},
    {GR_FORMAT_A8, D3D_FORMAT_A8},
    {GR_FORMAT_VU88, D3D_FORMAT_V8U8},
    {GR_FORMAT_DXT1, D3D_FORMAT_DXT1},
    {GR_FORMAT_DXT2, D3D_FORMAT_DXT2},
    {GR_FORMAT_DXT3, D3D_FORMAT_DXT3},
    {GR_FORMAT_DXT4, D3D_FORMAT_DXT4},
    {GR_FORMAT_DXT5, D3D_FORMAT_DXT5},
    // Materials take these apart themselves.
    {GR_FORMAT_DXTL, D3D_FORMAT_DXT5},
    {GR_FORMAT_DXTN, D3D_FORMAT_DXT5},
    {GR_FORMAT_INTZ, D3D_FORMAT_INTZ},
};

}  // namespace

ED3dFormat Dx9FormatToD3d(EGrFormat format) {
    const Pair* found = std::ranges::find(FORMATS, format, &Pair::format);
    return found != std::end(FORMATS) ? found->d3d : D3D_FORMAT_NONE;
}

EGrFormat Dx9FormatFromD3d(ED3dFormat format) {
    const Pair* found = std::ranges::find(FORMATS, format, &Pair::d3d);
    return found != std::end(FORMATS) ? found->format : GR_FORMATS;
}

bool Dx9IsTrueColor(ED3dFormat format) {
    return format == D3D_FORMAT_R8G8B8 || format == D3D_FORMAT_A8R8G8B8 || format == D3D_FORMAT_X8R8G8B8;
}

uint64_t Dx9GetSurfaceBytes(Coord2u size, ED3dFormat format) {
    const EGrFormat known = Dx9FormatFromD3d(format);
    if (known == GR_FORMATS || known == GR_FORMAT_INTZ) return 0;
    return uint64_t{size.x} * size.y * ImgFmtGetBits(known) / 8;
}

CDx9Formats::CDx9Formats(const CDirect3d& d3d, const Dx9Adapter& adapter, ED3dFormat display,
                         ED3dFormat depth)
    : m_avoidsDxt1Alpha(adapter.Has(COMPAT_NO_DXT1_ALPHA)),
      m_avoids16BitTargets(adapter.Has(COMPAT_TARGETS_AS_DISPLAY) && Dx9IsTrueColor(display)) {
    const auto takes = [&](ED3dUsage usage, ED3dFormat format) {
        return d3d.CheckTextureFormat(adapter.ordinal, usage, format) == D3D_OK;
    };
    for (const auto [format, d3dFormat] : FORMATS) {
        if (Dx9IsTrueColor(d3dFormat) && adapter.Has(COMPAT_NO_TRUE_COLOR_TEXTURES)) continue;
        m_textures[format] = takes(D3D_USAGE_PLAIN, d3dFormat);
        if (adapter.Has(COMPAT_NO_RENDER_TARGETS)) continue;
        if (format == GR_FORMAT_INTZ) {
            m_targets[format] = takes(D3D_USAGE_DEPTH_STENCIL, d3dFormat);
            if (m_targets[format]) m_caps |= GR_CAPS_DEPTH_TEXTURES;
        } else if (takes(D3D_USAGE_RENDER_TARGET, d3dFormat) &&
                   d3d.CheckDepthMatch(adapter.ordinal, d3dFormat, depth) == D3D_OK) {
            m_targets[format] = true;
            m_caps |= GR_CAPS_RENDER_TARGETS;
            if (ImgFmtClassify(format) & IMG_FMT_ALPHA) m_caps |= GR_CAPS_RENDER_TARGET_ALPHA;
        }
    }
}

std::optional<EGrFormat> CDx9Formats::Choose(const DdiTextureInfo& info) const {
    const bool isTarget = info.flags & DDI_TEXTURE_RENDER_TARGET;
    for (const EGrFormat format : DdiFormatGetCandidates(info.format)) {
        if (format == GR_FORMAT_DXT1 && info.flags & GR_TEXTURE_AVOID_DXT1 && m_avoidsDxt1Alpha) continue;
        if (isTarget && ImgFmtGetBits(format) == 16 && m_avoids16BitTargets) continue;
        if ((isTarget ? m_targets : m_textures)[format]) return format;
    }
    return {};
}
