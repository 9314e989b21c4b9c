#include "Vq/Ui/Game/Controls/GmCtlSelection.h"

#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Ui/Controls/UiArt.h"

namespace {

class CSelection final : public CFrameClass {
public:
    void OnFrameCreate() { FrameIgnoreMouse(m_frame); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_CTL_SELECTION_MSG_SET_HOVER, [&](bool isOn) { Set(m_isHovered, isOn); });
        msg.On(GM_CTL_SELECTION_MSG_SET_SELECTED, [&](bool isOn) { Set(m_isSelected, isOn); });
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            UiArtDrawHighlight(m_frame, update.frameRect, FRAME_CONTENT_BACKGROUND, m_isSelected,
                               m_isHovered);
    }

private:
    void Set(bool& state, bool isOn) {
        if (std::exchange(state, isOn) != isOn) FrameClearContent(m_frame);
    }

    bool m_isHovered = false, m_isSelected = false;
};

}  // namespace

constinit const TFrameProc<> GmCtlSelectionProc = FrameProcOf<CSelection>("GmCtlSelection");
