#include "Vq/Ui/Game/Controls/GmListEmpty.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Text/Text.h"

void GmListShowEmpty(FrameId view, TextId words) {
    constexpr uint32_t CODE = 0x100;  // above the child codes of the view's own parts
    const FrameId shown = FrameGetChild(view, CODE);
    const bool isEmpty = CtlGetChildren(CtlViewGetPage(view)).IsEmpty();
    if (isEmpty && !shown)
        FrameIgnoreMouse(
            FrameCreate(view, FRAME_STYLE_FILL_PARENT, CODE, CtlTextMlProc(TextEncodeId(words))));
    else if (!isEmpty && shown)
        FrameDestroy(shown);
}
