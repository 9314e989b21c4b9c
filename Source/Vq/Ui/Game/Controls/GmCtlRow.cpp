#include "Vq/Ui/Game/Controls/GmCtlRow.h"

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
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
            m_titles.Add(title);
            Tint();
        });
        msg.On(GM_CTL_ROW_MSG_SET_GREY, [&](bool isGrey) {
            if (std::exchange(m_isGrey, isGrey) != isGrey) Tint();
        });
    }

private:
    void SetSelected(bool isSelected) {
        if (std::exchange(m_isSelected, isSelected) == isSelected) return;
        Tint();
        Redraw();
    }
    void Tint() const {
        const uint32_t color = m_isGrey       ? (m_isSelected ? UI_COLOR_TITLE_DISABLED : UI_COLOR_DISABLED)
                               : m_isSelected ? UI_COLOR_GOLD
                                              : UI_COLOR_TEXT;
        for (const FrameId title : m_titles)
            if (FrameIsValid(title))
                FrameHasClass(title, CtlTextMlProc) ? CtlTextMlSetColor(title, color)
                                                    : CtlTextSetColor(title, color);
    }
    void Redraw() const { FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_BACKGROUND)); }

    bool m_isSelected = false, m_isGrey = false;
    TArray<FrameId> m_titles;
};

}  // namespace

void GmCtlRowPlaceTip(FrameId row) {
    const RectF rect = FrameGetScreenRect(row);
    if (rect.x0 + rect.x1 > FrameGetScreenSize().x)
        FrameSetTipPlacement(row, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT, FRAME_TIP_TOP | FRAME_TIP_RIGHT);
    else
        FrameSetTipPlacement(row, FRAME_TIP_BOTTOM | FRAME_TIP_RIGHT, FRAME_TIP_TOP | FRAME_TIP_LEFT);
}

constinit const TFrameProc<> GmCtlRowProc = FrameProcOf<CRow>("GmCtlRow");
