// How an edit box shows its text, and which character a point or a key means: in one line that scrolls
// sideways (EditViewLine.cpp), or in several beside a scroll bar (EditViewLines.cpp). For the edit box alone.
#pragma once

#include "Engine/Controls/Edit/CtlEdit.h"

// What is to be seen. It borrows from the box, for one call.
struct EditDisplay {
    std::u16string_view text;  // the hint, asterisks, or the text itself
    size_t caret = 0, selectionEnd = 0;
    bool showsCaret = false;
    bool isComposing = false;
    bool blinksSelection = false;
    bool showsImeMode = false;
    std::span<const uint32_t> marks = {};
    std::span<const ImeRun> runs = {};
};

class CEditView {
public:
    explicit CEditView(FrameId frame) : m_frame(frame) {}
    virtual ~CEditView() = default;

    virtual void Draw(const EditDisplay& display) = 0;
    // Where the caret is after scrolling, shown or not.
    virtual RectF LocateCaret(const EditDisplay& display) = 0;
    // Point and Move return the cursor's new place; nothing for a key that the view doesn't know.
    virtual size_t Point(const EditDisplay& display, Coord2f point) = 0;
    virtual std::optional<size_t> Move(const EditDisplay&, const FrameMsgKey&) { return {}; }

    // After an edit, or a move that wasn't the view's.
    virtual void FollowCaret() {}
    virtual void OnPostCreate() {}
    virtual void OnWheel(float /*amount*/) {}
    virtual void OnNotify(FrameNotifyMsg&) {}

protected:
    float GetWidth(std::u16string_view line) const;
    size_t CountFitting(std::u16string_view line, float width) const;
    size_t FindNearestEdge(std::u16string_view line, float x) const;
    float GetIndent(const EditDisplay& display) const;

    // The selection, marks and runs on the line that shows the characters from `first` to before `end`.
    void DrawRanges(const EditDisplay& display, size_t first, size_t end, const RectF& line,
                    const RectF& selectable) const;
    // Inside the box.
    RectF MakeCaret(float x, float bottom, float top, float halfWidth) const;
    void DrawCaret(const EditDisplay& display, const RectF& caret) const;
    // With its middle at that height.
    void DrawImeMode(const EditDisplay& display, float left, float middle) const;
    float GetImeModeSize() const;

    const FrameId m_frame;
};

std::unique_ptr<CEditView> EditViewCreateLine(FrameId frame);
std::unique_ptr<CEditView> EditViewCreateLines(FrameId frame);
