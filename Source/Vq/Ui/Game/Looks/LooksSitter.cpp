#include "Vq/Ui/Game/Looks/LooksSitter.h"

#include "Engine/Gr/Device/GrOffscreen.h"
#include "Engine/Gr/Scene/GrTransform.h"

bool LooksAreSame(const CpsSummary& a, const CpsSummary& b) {
    return a.appearance == b.appearance && std::ranges::equal(a.pieces, b.pieces);
}

bool CLooksSitter::Dress(const CpsSummary& look) {
    if (!LooksAreSame(look, m_look)) {
        if (!m_look.pieces.IsEmpty()) m_figure.SetComposite({});
        m_figure.SetAppearance(look.appearance);
        for (const CpsSummary::Piece& piece : look.pieces)
            m_figure.SetCompositeItem({piece.compositeId, piece.material, piece.dye});
        m_look = look;
    }
    return m_figure.IsDressed();
}

void CLooksSitter::Take(const HGrTexture& target, std::span<const uint32_t> grounds) {
    m_camera.SetFraming(m_figure, {m_framing, true});
    const CGrOffscreenScope offscreen(target);
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH);
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, m_camera.GetFovRadians(), CDollStudio::FAR_DISTANCE, 1,
                           GR_PERSPECTIVE_DIAGONAL);
    const float width = 1 / static_cast<float>(grounds.size());
    for (float left = 0; const uint32_t color : grounds) {
        GrDeviceSetViewport({left, 0, left + width, 1});
        m_backdrop.SetColor({color, true});
        m_backdrop.Render(0);
        m_studio.Render(m_figure, m_camera, 0);
        GrDeviceEndSubFrame();  // The models can't be changed for the next background before they are drawn.
        left += width;
    }
}
