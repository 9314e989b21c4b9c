#include "Vq/Ui/Game/Controls/GmCtlPictureTab.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Gr/Scene/GrModel.h"
#include "Vq/Ui/Controls/UiCtlTip.h"

namespace {

class CPictureTab final : public CFrameClass {
    static constexpr Coord2f SIZE = {43, GM_CTL_PICTURE_TAB_HEIGHT};
    static constexpr uint32_t FAINT = 0x50505050;  // a third of the picture's strength, in colour and alpha

public:
    void OnFrameCreate(const GmCtlPictureTab& tab) {
        m_tab = tab;
        FrameSetTip(m_frame, 0, UiTipTextProc(TextEncodeId(tab.tip)));
    }
    void OnFrameGetInsets(FrameInsets& insets) override {
        insets = {};
        Stop();
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = SIZE;
        Stop();
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_IMAGE)) return;
        const RectF& tab = update.frameRect;
        const Coord2f corner = {(tab.x0 + tab.x1 - SIZE.y) / 2, (tab.y0 + tab.y1 - SIZE.y) / 2};
        const HGrModel image =
            FrameAddImage(m_frame, {corner.x, corner.y, corner.x + SIZE.y, corner.y + SIZE.y}, m_tab.images,
                          m_tab.image, FRAME_CONTENT_IMAGE);
        if (image && !FrameIsEnabled(m_frame)) GrModelSetColor(image, FAINT);
    }

private:
    GmCtlPictureTab m_tab;
};

}  // namespace

constinit const TFrameProc<GmCtlPictureTab> GmCtlPictureTabProc = FrameProcOf<CPictureTab>("GmCtlPictureTab");
