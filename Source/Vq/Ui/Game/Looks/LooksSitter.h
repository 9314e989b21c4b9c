// Takes pictures of characters who aren't in the map. One figure is dressed as each of them in turn, so that
// many pictures cost no more than their textures. To be used in FRAME_MSG_PREPARE, on the interactive thread.
//
//     if (m_sitter.Dress(look)) m_sitter.Take(texture, {{BLUE, GOLD}});
#pragma once

#include "Vq/Ui/Game/Doll/DollStudio.h"

bool LooksAreSame(const CpsSummary& a, const CpsSummary& b);

class CLooksSitter {
public:
    explicit CLooksSitter(EDollPreset framing) : m_framing(framing) {}

    // Returns false until he is painted, for some frames.
    bool Dress(const CpsSummary& look);
    // If not, the picture should be taken again, since a part of him is still on its way.
    bool IsComplete() const { return m_figure.IsComplete(); }
    // Draws the character as he is dressed now before backgrounds of these colours, side by side.
    void Take(const HGrTexture& target, std::span<const uint32_t> grounds);

private:
    EDollPreset m_framing;
    CpsSummary m_look;
    CDollFigure m_figure{DOLL_STYLE_TEXTURE_RES};
    CDollCamera m_camera;
    CDollBackdrop m_backdrop;
    CDollStudio m_studio;
};
