#include "Vq/Ui/Game/Templates/TemplatesWindow.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesSummary.h"

FrameId CTemplatesWindow::CreateNameBox(uint32_t code) const {
    constexpr size_t fieldSize = 260;
    const FrameId box = Create(code, UiCtlEditProc(), CTL_EDIT_STYLE_ENABLE_IME);
    CtlEditSetMaxLength(box, fieldSize);
    return box;
}

float CTemplatesWindow::MeasureButtons(std::initializer_list<uint32_t> codes, float gap) const {
    float width = -gap;
    for (const uint32_t code : codes) width += FrameMeasureUnbounded(Child(code)).x + gap;
    return width;
}

void CTemplatesWindow::PlaceField(CFrameMargins& margins, uint32_t labelCode, uint32_t boxCode,
                                  float gap) const {
    const float height = FrameMeasure(Child(boxCode), {margins.GetRect().Width(), 0}).y;
    CFrameMargins row = margins;
    row.Place(Child(labelCode), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X,
              {.height = FrameExactly(height)});
    row.Shrink(gap, FRAME_MARGINS_LEFT);
    row.Place(Child(boxCode), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_FILL_X, {.height = FrameExactly(height)});
    margins.Shrink(height, FRAME_MARGINS_BOTTOM);
}

void CTemplatesBrowser::CreateBrowser(const TemplatesListCreate& list, TextId closeCaption,
                                      TextId actionCaption) {
    AddButton(CLOSE, closeCaption);
    AddButton(ACTION, actionCaption, FRAME_STYLE_DISABLED);
    AddButton(OPEN_FOLDER, TEXT_TEMPLATES_OPEN_FOLDER, FRAME_STYLE_HIDDEN);
    AddButton(RELOAD, TEXT_TEMPLATES_RELOAD);
    Create(LIST, TemplatesListProc(list));
}

void CTemplatesBrowser::OnFrameNotify(FrameNotifyMsg& notify) {
    notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { OnClose(); });
    notify.On(ACTION, CTL_BTN_NOTIFY_CLICKED, [&] { OnAction(); });
    notify.On(OPEN_FOLDER, CTL_BTN_NOTIFY_CLICKED,
              [&] { FrameSendMsg(Child(LIST), TEMPLATES_LIST_MSG_ENTER_FOLDER); });
    notify.On(RELOAD, CTL_BTN_NOTIFY_CLICKED, [&] { FrameSendMsg(Child(LIST), TEMPLATES_LIST_MSG_RELOAD); });
    notify.On(LIST, TEMPLATES_LIST_NOTIFY_DESELECTED, [&] { FollowSelection(); });
    notify.On(LIST, TEMPLATES_LIST_NOTIFY_SELECTED, [&] { FollowSelection(); });
}

void CTemplatesBrowser::FollowSelection() {
    const TemplatesSelection selection = GetSelection();
    FrameShow(Child(ACTION), selection.isTemplate);
    FrameShow(Child(OPEN_FOLDER), !selection.isTemplate);
    CtlBtnSetCodedText(Child(OPEN_FOLDER),
                       TextEncodeId(selection.id ? TEXT_TEMPLATES_OPEN_FOLDER : TEXT_BACK));
    FrameInvalidateLayout(m_frame);
    OnSelection();
}

void CTemplatesBrowser::PlaceList(CFrameMargins& margins) const {
    constexpr float leastHeight = 120;
    margins.Place(Child(LIST), FRAME_MARGINS_FILL);
    if (margins.IsMeasuring()) return;
    const Coord2f frame = FrameGetPosSize(m_frame).size, client = FrameGetClientSize(m_frame);
    const Coord2f least = {frame.x - client.x + MeasureButtons({CLOSE, ACTION, RELOAD}, GAP),
                           frame.y - margins.GetRect().Height() + leastHeight};
    FrameSetDefaultSize(m_frame, {MathRoundToUnsigned(least.x), MathRoundToUnsigned(least.y)});
}

void CTemplatesBrowser::ShowWarning(CodedView text) const {
    constexpr uint32_t styles = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER | FRAME_STYLE_FILL_PARENT;
    const FrameId warning = AddText(WARNING, text, {.color = UI_COLOR_ERROR, .styles = styles});
    FrameAddClass(warning, UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK));
    FrameSetMouseFlags(warning, FRAME_MOUSE_FLAGS_DEFAULT, 0);
    FrameSetLayer(warning, 1);
}
