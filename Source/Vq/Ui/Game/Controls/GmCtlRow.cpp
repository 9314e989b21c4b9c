#include "Vq/Ui/Game/Controls/GmCtlRow.h"

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Ui/Controls/UiArt.h"

namespace {

class CRow final : public CFrameClass {
public:
    void OnFrameCreate() {
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
    }

    void OnFrameMouseFocus(bool) override { Redraw(); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        FrameNotify(m_frame, CTL_ITEM_NOTIFY_WANTS_SELECTION);
        if (mouse.flags & FRAME_MOUSE_DOUBLE_CLICK) FrameNotify(m_frame, GM_CTL_ROW_NOTIFY_ACTIVATED);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            UiArtDrawHighlight(m_frame, update.clientRect, FRAME_CONTENT_BACKGROUND, m_isSelected,
                               FrameHasMouseFocus(m_frame));
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_ITEM_MSG_SELECT, [&] { SetSelected(true); });
        msg.On(CTL_ITEM_MSG_DESELECT, [&] { SetSelected(false); });
        msg.On(GM_CTL_ROW_MSG_SET_TITLE, [&](FrameId title) {
            m_title = title;
            TintTitle();
        });
    }

private:
    void SetSelected(bool isSelected) {
        if (std::exchange(m_isSelected, isSelected) == isSelected) return;
        TintTitle();
        Redraw();
    }
    void TintTitle() const {
        if (!FrameIsValid(m_title)) return;
        const uint32_t color = m_isSelected ? UI_COLOR_GOLD : UI_COLOR_TEXT;
        FrameHasClass(m_title, CtlTextMlProc) ? CtlTextMlSetColor(m_title, color)
                                              : CtlTextSetColor(m_title, color);
    }
    void Redraw() const { FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_BACKGROUND)); }

    bool m_isSelected = false;
    FrameId m_title;
};

}  // namespace

constinit const TFrameProc<> GmCtlRowProc = FrameProcOf<CRow>("GmCtlRow");
