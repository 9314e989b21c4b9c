// The pictures between the passes. They follow the size of the back buffer.
#pragma once

#include <array>

#include "Engine/Services/PostProc/PostProc.h"

class CPostProcTargets {
public:
    // Sets of surfaces have a bit for each.
    void Create(uint32_t surfaces);
    void Release();

    // Makes or resizes them where needed. False when there is no place for them; then it isn't tried again
    // until the next Create.
    bool Begin();
    // Whether the scene's surface holds the last frame.
    bool HasLastScene() const { return m_hasLastScene; }
    void EndFrame(bool hasScene) { m_hasLastScene = hasScene; }

    const HGrTexture& GetTexture(EPostSurface surface) const { return m_textures[surface]; }
    Coord2u GetDims(EPostSurface surface) const;

    // Draws go there from now on. Without a depth surface, textures have no depth.
    void Bind(EPostSurface target, EPostSurface depth = POST_SURFACE_BACK_BUFFER);
    void BindBackBuffer();

private:
    bool Verify();

    uint32_t m_surfaces = 0;
    bool m_hasFailed = false, m_hasLastScene = false;
    Coord2u m_dims{};
    uint32_t m_resetCount = 0;
    std::array<HGrTexture, POST_SURFACES> m_textures;
    HGrTexture m_boundTarget, m_boundDepth;
};
