// Which pixel formats a Direct3D device takes, and which of them stands in for one that it doesn't.
#pragma once

#include <bitset>

#include "Engine/Gr/Ddi/DdiTexture.h"
#include "Engine/Gr/Dx9/Dx9Adapter.h"

// D3D_FORMAT_NONE and GR_FORMATS when the other side has no such format.
ED3dFormat Dx9FormatToD3d(EGrFormat format);
EGrFormat Dx9FormatFromD3d(ED3dFormat format);
bool Dx9IsTrueColor(ED3dFormat format);
// 0 for depth formats.
uint64_t Dx9GetSurfaceBytes(Coord2u size, ED3dFormat format);

class CDx9Formats {
public:
    // None.
    CDx9Formats() = default;
    CDx9Formats(const CDirect3d& d3d, const Dx9Adapter& adapter, ED3dFormat display, ED3dFormat depth);

    // The best one to keep the texture in. Nothing when the device takes none of its candidates.
    std::optional<EGrFormat> Choose(const DdiTextureInfo& info) const;
    uint32_t GetCaps() const { return m_caps; }  // EGrCaps about render targets
    uint32_t GetTextureMask() const { return static_cast<uint32_t>(m_textures.to_ulong()); }
    uint32_t GetTargetMask() const { return static_cast<uint32_t>(m_targets.to_ulong()); }

private:
    std::bitset<GR_FORMATS> m_textures, m_targets;
    uint32_t m_caps = 0;
    bool m_avoidsDxt1Alpha = false;
    bool m_avoids16BitTargets = false;
};
