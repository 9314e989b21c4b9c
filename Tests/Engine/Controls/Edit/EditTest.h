// What the tests of the edit box share.
#pragma once

#include "Base/Os/Window/Clipboard.h"
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Event/EventInput.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/Engine/Controls/Host.h"

constexpr uint32_t CTRL = KEY_MODIFIER_CTRL, SHIFT = KEY_MODIFIER_SHIFT;

class EditTest : public HostTest {
protected:
    UiTarget AddFocused(uint32_t styles = 0, std::optional<RectF> rect = {}) {
        const UiTarget edit = Add(CtlEditProc(), styles, rect);
        FrameSetFocus(edit);
        ui.Step();
        return edit;
    }
    RectF ForLines(float count) const { return {10, 10, 210, 18 + count * (FrameGetFontHeight(host) + 2)}; }
    std::u16string GetSelected() {
        OsClipboardSetText({});
        ui.Key('C', CTRL);
        return OsClipboardGetText(999);
    }
};
