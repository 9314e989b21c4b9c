#include "Vq/Ui/Game/Panels/GmFeature.h"

#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Pref/UiPref.h"

static IGmView* s_view = nullptr;

IGmView::IGmView(FrameId itsFrame)
    : frame(itsFrame),
      isObserver(MissionCliIsObserver()),
      isGameMap(MissionCliIsInGameMap()),
      children(itsFrame) {
    s_view = this;
}

// The next view may exist before the last handler of this one has returned.
IGmView::~IGmView() {
    if (s_view == this) s_view = nullptr;
}

IGmView& GmViewGet() {
    ASSERT(s_view);
    return *s_view;
}

FrameId IGmView::Ask(GmChildCode code, CodedView question, uint32_t styles) {
    return children.Replace(code, UiQuestionProc(question), {DLG_MSG_STYLE_YES_NO | styles});
}

void GmViewApplyWindowPref(FrameId frame, bool keepsWidth, bool keepsHeight, EPrefWindow pref) {
    if (GmViewIsTouchLayout()) return;
    FrameSetPlacement(frame, UiPrefToPlacement(PrefGetWindow(pref)));
    if (!keepsWidth) FrameSetWidth(frame, 0);
    if (!keepsHeight) FrameSetHeight(frame, 0);
}
