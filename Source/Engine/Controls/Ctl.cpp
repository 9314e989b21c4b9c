#include "Engine/Controls/Ctl.h"

#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"

namespace {

// Looks for the next control that takes the focus. Children come before their parent.
class CNavigation {
public:
    CNavigation(FrameId start, bool isForward) : m_start(start), m_isForward(isForward) {}

    FrameId FindInside() const { return SearchChildren(m_start); }

    // Climbs out of plain containers, and goes round in a dialog.
    FrameId FindAfter() const {
        FrameId wrapped;
        for (FrameId current = m_start; const FrameId parent = FrameGetParent(current);) {
            current = GetNext(current);
            if (!current && !FrameHasClass(parent, CtlDefDlgProc)) {
                current = parent;
                continue;
            }
            if (!current) {
                if (std::exchange(wrapped, parent)) break;
                current = GetFirst(parent);
            }
            if (const FrameId found = Search(current)) return found;
        }
        return {};
    }

private:
    FrameId GetFirst(FrameId parent) const {
        return FrameGetRelative(parent, m_isForward ? FRAME_REL_FIRST_CHILD : FRAME_REL_LAST_CHILD);
    }
    FrameId GetNext(FrameId frame) const {
        return m_isForward ? CtlGetNextSibling(frame) : CtlGetPrevSibling(frame);
    }

    static bool TakesFocus(FrameId frame) {
        return FrameTestStyles(frame, CTL_STYLE_FOCUSABLE) && FrameHasClass(frame, CtlDefProc) &&
               FrameIsTreeEnabled(frame) && FrameIsVisible(frame);
    }

    FrameId SearchChildren(FrameId parent) const {
        for (FrameId child = GetFirst(parent); child; child = GetNext(child))
            if (const FrameId found = Search(child)) return found;
        return {};
    }
    // Coming back to the start ends the search.
    FrameId Search(FrameId frame) const {
        if (frame == m_start) return frame;
        if (const FrameId found = SearchChildren(frame)) return found;
        return TakesFocus(frame) ? frame : FrameId();
    }

    const FrameId m_start;
    const bool m_isForward;
};

bool IsInDialog(FrameId frame) {
    while ((frame = FrameGetParent(frame)))
        if (FrameHasClass(frame, CtlDefDlgProc)) return true;
    return false;
}

class CCtlDef final : public CFrameClass {
public:
    static FrameRecipe Base() { return FrameElementProc(); }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel&) override {
        if (draw.element == FRAME_ELEMENT_BACKGROUND) Stop();
    }
    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (key.key != KEY_TAB || key.modifiers & ~KEY_MODIFIER_SHIFT || !IsInDialog(m_frame)) return;
        const FrameId next = CNavigation(m_frame, !key.modifiers).FindAfter();
        if (next && next != m_frame) FrameSetFocus(next);
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT && HasStyle(CTL_STYLE_FOCUSABLE)) FrameSetFocus(m_frame);
    }
};

void EnableDescendants(FrameId parent, bool enable) {
    for (const FrameId child : CtlGetChildren(parent)) {
        if (FrameTestStyles(child, FRAME_STYLE_POPUP)) continue;
        FrameEnable(child, enable);
        EnableDescendants(child, enable);
    }
}

class CCtlDefDlg final : public CFrameClass {
public:
    void OnFrameMouseDown(const FrameMsgMouse&) override { TakeFocus(); }
    void OnFrameEnable(bool enable) override { EnableDescendants(m_frame, enable); }
    void OnFrameFocus(bool hasFocus) override {
        if (!hasFocus) return;
        FocusFirstControl();
        if (FrameHasFocus(m_frame)) FrameSetFocus({});
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_ACTIVATE, [&](bool isFront) {
            // A control that closes its list as it loses the focus brings the dialog to the front again.
            if (isFront && FrameIsFocusOffered()) TakeFocus();
        });
    }

private:
    void TakeFocus() const {
        if (!FrameContains(m_frame, FrameGetFocus())) FocusFirstControl();
    }
    void FocusFirstControl() const {
        if (const FrameId first = CNavigation(m_frame, true).FindInside()) FrameSetFocus(first);
    }
};

}  // namespace

constinit const TFrameProc<> CtlDefProc = FrameProcOf<CCtlDef>("CtlDef");
constinit const TFrameProc<> CtlDefDlgProc = FrameProcOf<CCtlDefDlg>("CtlDefDlg");

void CtlAddText(FrameId frame, const FrameTextRequest& request, uint32_t color) {
    FrameAddText(frame, request.text, request.rect,
                 {.layoutFlags = request.layoutFlags, .fontFlags = request.fontFlags, .color = color},
                 FRAME_CONTENT_TEXT, request.params, request.models);
}

void CtlInvalidate(FrameId frame, uint32_t layerMask) {
    FrameClearContentLayers(frame, layerMask);
    FrameInvalidateSize(frame);
}

TArray<FrameId> CtlGetChildren(FrameId parent) {
    TArray<FrameId> children;
    for (FrameId child = FrameGetRelative(parent, FRAME_REL_FIRST_CHILD); child;
         child = FrameGetRelative(parent, FRAME_REL_NEXT_SIBLING, child))
        children.Add(child);
    return children;
}

FrameId CtlGetNextSibling(FrameId frame) {
    return FrameGetRelative(FrameGetParent(frame), FRAME_REL_NEXT_SIBLING, frame);
}

FrameId CtlGetPrevSibling(FrameId frame) {
    return FrameGetRelative(FrameGetParent(frame), FRAME_REL_PREV_SIBLING, frame);
}
