// Takes pictures of people who are nowhere about. One sits for all of them, dressed as each in turn, so that
// there may be many: a picture that has been taken costs no more than any other. In FRAME_MSG_PREPARE, on the
// interactive thread.
//
//     if (m_sitter.Dress(look)) m_sitter.Take(texture, {{BLUE, GOLD}});
#pragma once

#include "Vq/Ui/Game/Doll/DollStudio.h"

bool LooksAreSame(const CpsSummary& a, const CpsSummary& b);

class CLooksSitter {
public:
    explicit CLooksSitter(EDollPreset framing) : m_framing(framing) {}

    // False for the frames that it takes until all of it is there. Without an appearance nobody sits there.
    bool Dress(const CpsSummary& look);
    // As he is dressed now, before grounds of these colours, one beside the other.
    void Take(const HGrTexture& target, std::span<const uint32_t> grounds);

private:
    EDollPreset m_framing;
    CpsSummary m_look;
    CDollFigure m_figure{DOLL_STYLE_TEXTURE_RES};
    CDollCamera m_camera;
    CDollBackdrop m_backdrop;
    CDollStudio m_studio;
};
