// A frame that shows whatever a test renders, over the whole screen.
#pragma once

#include "Engine/Frame/FrameClass.h"

using MapHostRender = std::function<void(float seconds)>;

class CMapHost final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_RENDER_3D | FRAME_STYLE_FILL_PARENT;
        return {};
    }
    void OnFrameCreate(const MapHostRender& render) { m_render = render; }
    void OnFrameRender3d(const FrameMsgRender3d& render) override { m_render(render.seconds); }

private:
    MapHostRender m_render;
};
inline constinit const TFrameProc<MapHostRender> MapHostProc = FrameProcOf<CMapHost>("MapHost");
