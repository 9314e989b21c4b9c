#include "Vq/Ui/Game/Templates/TemplatesWindow.h"

#include "Base/Rtl/Math.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesSummaryParts.h"

FrameId CTemplatesWindow::CreateButton(uint32_t code, TextId caption, uint32_t styles) const {
    return Create(code, UiCtlBtnProc(TextEncodeId(caption)).WithFlags(UI_CTL_BTN_MIN_WIDTH_100),
                  styles | UI_CTL_BTN_STYLE_FACE | TEMPLATES_STYLE_IN_LAYOUT);
}

FrameId CTemplatesWindow::CreateLabel(uint32_t code, TextId text) const {
    const FrameId label =
        Create(code, CtlTextProc(TextEncodeId(text)), CTLTEXT_STYLE_VCENTER | TEMPLATES_STYLE_IN_LAYOUT);
    CtlTextSetColor(label, UI_COLOR_GOLD);
    return label;
}

FrameId CTemplatesWindow::CreateNameBox(uint32_t code) const {
    constexpr size_t fieldSize = 260;
    const FrameId box = Create(code, UiCtlEditProc(), CTL_EDIT_STYLE_ENABLE_IME);
    CtlEditSetMaxLength(box, fieldSize);
    return box;
}

void CTemplatesWindow::EnableLoading(uint32_t buttonCode, AgentId target,
                                     const AccountTemplateData* build) const {
    const FrameId button = Child(buttonCode);
    const TemplatesVerdict verdict = build ? TemplatesCanLoad(target, *build) : TemplatesVerdict();
    FrameEnable(button, build && verdict);
    if (verdict) return FrameClearTip(button);
    FrameSetTip(button, 0, UiTipTextProc(TemplatesGetApplyErrorText(target, verdict)));
}

void CTemplatesWindow::PlaceField(CFrameMargins& margins, uint32_t edge, uint32_t labelCode, uint32_t boxCode,
                                  float labelWidth) const {
    const float height = FrameMeasure(Child(boxCode), {margins.GetRect().Width(), 0}).y;
    CFrameMargins row = margins;
    row.Place(Child(labelCode), edge | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X,
              {FrameAtLeast(labelWidth), FrameExactly(height)});
    row.Shrink(GAP, FRAME_MARGINS_LEFT);
    row.Place(Child(boxCode), edge | FRAME_MARGINS_FILL_X, {.height = FrameExactly(height)});
    margins.Shrink(height + GAP, edge);
}

float CTemplatesWindow::MeasureButtons(std::initializer_list<uint32_t> codes) const {
    float width = -GAP;
    for (const uint32_t code : codes) width += FrameMeasureUnbounded(Child(code)).x + GAP;
    return width;
}

void CTemplatesBrowser::CreateBrowser(const TemplatesListCreate& list, TextId closeCaption,
                                      TextId actionCaption) {
    CreateButton(CLOSE, closeCaption);
    CreateButton(ACTION, actionCaption, FRAME_STYLE_DISABLED);
    CreateButton(OPEN_FOLDER, TEXT_TEMPLATES_OPEN_FOLDER, FRAME_STYLE_HIDDEN);
    CreateButton(RELOAD, TEXT_TEMPLATES_RELOAD);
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
    const Coord2f least = {frame.x - client.x + MeasureButtons({CLOSE, ACTION, RELOAD}),
                           frame.y - margins.GetRect().Height() + leastHeight};
    FrameSetDefaultSize(m_frame, {MathRoundToUnsigned(least.x), MathRoundToUnsigned(least.y)});
}

void CTemplatesBrowser::ShowWarning(CodedView text) const {
    constexpr uint32_t red = 0xFFFC423B;
    const FrameId warning = Create(WARNING, CtlTextProc(text),
                                   CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER | FRAME_STYLE_FILL_PARENT);
    FrameAddClass(warning, UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK));
    FrameSetMouseFlags(warning, FRAME_MOUSE_FLAGS_DEFAULT, 0);
    FrameSetLayer(warning, 1);
    CtlTextSetColor(warning, red);
}
