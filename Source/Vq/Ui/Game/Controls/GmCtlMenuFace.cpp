#include "Vq/Ui/Game/Controls/GmCtlMenuFace.h"

#include "Vq/Ui/Controls/UiArt.h"

namespace {

class CMenuFace final : public CFrameClass {
public:
    static FrameRecipe Base(const GmCtlMenuFace& face) { return UiCtlToggleProc(face.value); }

    void OnFrameCreate(const GmCtlMenuFace& face) { m_look = face.look; }
    void OnFrameEnable(bool) override { FrameClearContent(m_frame); }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        Stop();
        desired = m_look.size;
    }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        const RectF rect = UiRectGrow(draw.rect, m_look.margin);
        const bool isEnabled = FrameIsEnabled(m_frame);
        const auto add = [&](GmPictureCells cells, uint32_t value, EGmPictureState state) {
            cells.first += value * m_look.signStep;
            model =
                GmPictureCellsDraw(m_frame, rect, cells, isEnabled ? state : GM_PICTURE_DISABLED, draw.layer);
        };
        switch (draw.element) {
            case UI_CTL_TOGGLE_ELEMENT_GROUND_ON: return add(m_look.ground, 0, GM_PICTURE_CHECKED);
            case UI_CTL_TOGGLE_ELEMENT_GROUND_OFF: return add(m_look.ground, 0, GM_PICTURE_AT_REST);
            case UI_CTL_TOGGLE_ELEMENT_SIGN_ON: return add(m_look.signs, draw.state, GM_PICTURE_CHECKED);
            case UI_CTL_TOGGLE_ELEMENT_SIGN_OFF: return add(m_look.signs, draw.state, GM_PICTURE_AT_REST);
            case UI_CTL_TOGGLE_ELEMENT_HOVER:
                if (!isEnabled) return;
                if (m_look.ground.hovered) return add(m_look.ground, 0, GM_PICTURE_HOVERED);
                model = GmPictureGlowDraw(m_frame, draw.rect, draw.layer);
        }
    }

private:
    GmCtlMenuLook m_look;
};

}  // namespace

constinit const TFrameProc<GmCtlMenuFace> GmCtlMenuFaceProc = FrameProcOf<CMenuFace>("GmCtlMenuFace");
