#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"

#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"

namespace {

class CPictureBtn final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        // The picture tells whether the button is checked, so no mark stands beside it.
        if (styles & (CTL_BTN_STYLE_CHECK | CTL_BTN_STYLE_RADIO)) styles |= CTL_BTN_STYLE_PUSH_LIKE;
        return UiCtlBtnProc();
    }

    void OnFrameCreate(const GmCtlPictureBtn& look) { m_look = look; }

    void OnFrameGetInsets(FrameInsets&) override { Stop(); }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        Stop();
        const Coord2u cell = m_look.cells.sheet.cellDims;
        desired = m_look.size != Coord2f{} ? m_look.size
                                           : Coord2f{static_cast<float>(cell.x), static_cast<float>(cell.y)};
    }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        if (draw.element != FRAME_ELEMENT_BACKGROUND) return;
        const EGmPictureState state = GetState();
        model = GmPictureCellsDraw(m_frame, UiRectGrow(draw.rect, m_look.margin), m_look.cells, state,
                                   draw.layer);
        if (IsHovered() && !m_look.cells.hovered) GmPictureGlowDraw(m_frame, draw.rect, draw.layer + 1);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_CTL_PICTURE_BTN_MSG_SET_CELLS, [&](const GmPictureCells& cells) {
            m_look.cells = cells;
            FrameClearContent(m_frame);
        });
    }

private:
    bool IsHovered() const {
        return FrameIsEnabled(m_frame) && (FrameHasMouseFocus(m_frame) || FrameHasFocus(m_frame));
    }
    EGmPictureState GetState() const {
        return CtlBtnIsChecked(m_frame)
                   ? (CtlBtnIsPushed(m_frame) ? GM_PICTURE_CHECKED_PUSHED : GM_PICTURE_CHECKED)
               : !FrameIsEnabled(m_frame) ? GM_PICTURE_DISABLED
               : CtlBtnIsPushed(m_frame)  ? GM_PICTURE_PUSHED
               : IsHovered()              ? GM_PICTURE_HOVERED
                                          : GM_PICTURE_AT_REST;
    }

    GmCtlPictureBtn m_look;
};

}  // namespace

constinit const TFrameProc<GmCtlPictureBtn> GmCtlPictureBtnProc = FrameProcOf<CPictureBtn>("GmCtlPictureBtn");
