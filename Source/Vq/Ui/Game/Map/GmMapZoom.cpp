#include "Vq/Ui/Game/Map/GmMapZoom.h"

#include "Engine/Frame/Draw/FrameContent.h"

void CGmMapZoom::Begin(bool isIn) {
    m_isIn = isIn;
    m_progress = 0;
    m_locations.Fade(1, 0, isIn ? 0.16f : 0.08f);
    if (!isIn) FrameFadeOpacity(m_arrow, 1, 0, 0.08f);
}

bool CGmMapZoom::Update(float seconds) {
    constexpr float ZOOM_SECONDS = 0.4f;
    const float before = std::exchange(m_progress, std::min(1.0f, m_progress + seconds / ZOOM_SECONDS));
    const auto passes = [&](float cue) { return before < cue && m_progress >= cue; };
    if (m_isIn) {
        if (passes(0.4f)) m_locations.SetLooks(false, false);
        if (passes(0.8f)) {
            m_locations.Fade(0, 1, 0.08f);
            FrameFadeOpacity(m_arrow, 0, 1, 0.08f);
        }
    } else {
        if (passes(0.2f)) m_locations.SetLooks(true, false);
        if (passes(0.6f)) m_locations.Fade(0, 1, 0.16f);
    }
    const float way = m_isIn ? m_progress : 1 - m_progress;
    m_view.SetOpenness(way * way * (3 - 2 * way));
    return m_progress == 1;
}
