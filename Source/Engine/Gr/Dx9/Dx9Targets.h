// Where drawing goes, the back buffer or a texture, and how pixels get out of there.
#pragma once

#include "Engine/Gr/Dx9/Dx9Textures.h"

class CDx9Targets {
public:
    CDx9Targets(CDx9Device& device, CDx9Textures& textures) : m_device(device), m_textures(textures) {}

    // Before a reset, and after it, when the back buffer is the target.
    void Release() { m_surfaces = {}; }
    void Restore();

    // As in IDrvGpu.
    EDdiResult SetTarget(const DdiCmdSetTarget& target, Coord2u& dims);
    void SetViewport(const TRect<uint32_t>& rect);
    void Clear(const DdiCmdClear& clear);
    EDdiResult CopyBackBuffer(uint32_t textureId);
    EDdiResult ReadBack(const ImgView& dest);

private:
    using Surface = std::shared_ptr<ID3dSurface>;

    EDdiResult GetSurface(uint32_t textureId, Surface& surface);
    Surface GetDepth(Coord2u dims);
    EDdiResult Switch(const Surface& color, const Surface& depth);
    Surface Resolve(const Surface& source);
    EDdiResult GetFailure(EDdiResult otherwise) const;

    CDx9Device& m_device;
    CDx9Textures& m_textures;
    struct {
        Surface backBuffer, backDepth;
        Surface largeDepth;    // for textures that the back buffer's doesn't fit
        Surface color, depth;  // the current ones
        Surface readBack;      // in system memory
    } m_surfaces;
    TRect<uint32_t> m_viewport{};
};
