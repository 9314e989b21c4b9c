#include "Vq/Ui/Game/Attributes/AttribPages.h"

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlTip.h"

void CAttribRowPage::OnFrameCreate() {
    FrameAddClass(AddList(LIST, FRAME_STYLE_FILL_PARENT), UiCtlPanelProc());
    List();
}

void CAttribPageRow::Build() {
    FrameSetOpacity(Create(LINE, UiCtlSeparatorProc(), FRAME_STYLE_MEASURED), 0.5f);
    BuildRow();
}

void CAttribPageRow::Refresh() {
    ShowRecord();
    FrameInvalidateSize(m_frame);  // the first row has no line above it
}

void CAttribPageRow::Arrange(CFrameMargins& margins) {
    constexpr float gap = 6;
    const bool isFirst = CtlFrameListGetRelativeItem(FrameGetParent(m_frame), CTL_FRAMELIST_FIRST) == m_frame;
    if (!margins.IsMeasuring()) FrameShow(Child(LINE), !isFirst);
    if (!isFirst) {
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(LINE));
        margins.Shrink(gap, FRAME_MARGINS_TOP);
    }
    ArrangeRow(margins);
}
