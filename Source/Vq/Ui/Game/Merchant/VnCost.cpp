#include "Vq/Ui/Game/Merchant/VnCost.h"

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmPictureCells.h"
#include "Vq/Ui/Game/Merchant/Assets.h"

namespace {

class CCost final : public CUiPanel {
    enum { COUNT };
    static constexpr float ICON = 16;

public:
    void OnFrameCreate() {
        AddText(COUNT, TEXT_ID_EMPTY, {.styles = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_RIGHT});
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_HOVER, FRAME_MOUSE_FLAG_LEFT);  // hovering opens the tip
    }

    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(ICON + 2, FRAME_MARGINS_RIGHT);
        margins.Place(Child(COUNT), FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_IMAGE)) return;
        const RectF& client = update.clientRect;
        const float bottom = std::round((client.y0 + client.y1 - ICON) / 2);
        GmPictureCellsDraw(m_frame, {client.x1 - ICON, bottom, client.x1, bottom + ICON},
                           {.sheet = m_sheet, .first = m_cell}, GM_PICTURE_AT_REST, FRAME_CONTENT_IMAGE);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(VN_COST_MSG_SET, [&](const VnCost& cost) {
            if (m_sheet.fileId != cost.sheet.fileId || m_cell != cost.cell) FrameClearContent(m_frame);
            m_sheet = cost.sheet;
            m_cell = cost.cell;
            CtlTextSetCodedText(Child(COUNT), TextEncodeId(TEXT_ID_NUMBER, cost.needed));
            CtlTextSetColor(Child(COUNT), cost.needed <= cost.held ? cost.color : cost.colorOfLack);
            const CodedView all = TextEncodeId(TEXT_VN_COUNTED, cost.needed, cost.name);
            FrameSetTip(m_frame, UI_TIP_STYLE_NARROW,
                        UiTipTextProc(cost.needed <= cost.held
                                          ? TextEncodeId(TEXT_VN_HAS, all)
                                          : TextEncodeId(TEXT_VN_LACKS, cost.needed - cost.held, all)));
        });
    }

private:
    PictureAsset m_sheet = {};
    uint32_t m_cell = 0;
};

}  // namespace

constinit const TFrameProc<> VnCostProc = FrameProcOf<CCost>("VnCost");
