#include "Engine/Controls/Edit/EditView.h"

#include "Engine/Controls/Edit/EditText.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

constexpr float ENDLESS_WIDTH = 1e7f;
constexpr float IME_INDENT_FONT_HEIGHTS = 1.2f;
constexpr float IME_MODE_PIXELS = 16;

float CEditView::GetWidth(std::u16string_view line) const {
    return FrameMeasureText(m_frame, line, {0, 0, ENDLESS_WIDTH, 0}, {FRAME_TEXT_SINGLE_LINE}).x;
}

size_t CEditView::CountFitting(std::u16string_view line, float width) const {
    size_t count = 0;
    if (width > 0)
        FrameLayoutText(m_frame, line, {0, 0, width, 0}, {FRAME_TEXT_SINGLE_LINE}, {.chars = &count});
    return count;
}

size_t CEditView::FindNearestEdge(std::u16string_view line, float x) const {
    const size_t left = CountFitting(line, x), right = EditGetNext(line, left);
    return x - GetWidth(line.substr(0, left)) < GetWidth(line.substr(0, right)) - x ? left : right;
}

float CEditView::GetIndent(const EditDisplay& display) const {
    return display.showsImeMode ? IME_INDENT_FONT_HEIGHTS * FrameGetFontHeight(m_frame) : 0;
}

void CEditView::DrawRanges(const EditDisplay& display, size_t first, size_t end, const RectF& line,
                           const RectF& selectable) const {
    const auto getX = [&](size_t at) {
        const float x = line.x0 + GetWidth(display.text.substr(first, std::clamp(at, first, end) - first));
        return std::max(selectable.x0, std::min(x, selectable.x1));
    };
    const auto draw = [&](uint32_t element, size_t from, size_t to, float inset, const RectF& rows,
                          uint32_t layer) {
        if (from == to || to <= first || from >= end) return;
        const RectF rect = {getX(from) + inset, rows.y0, getX(to) - inset, rows.y1};
        if (rect.x0 < rect.x1) FrameDrawElement(m_frame, element, 0, rect, layer);
    };

    const auto [from, to] = std::minmax(display.caret, display.selectionEnd);
    draw(CTL_EDIT_ELEMENT_SELECTION, from, to, 0, selectable,
         display.blinksSelection ? FRAME_CONTENT_CARET : FRAME_CONTENT_SELECTION);

    const RectF taller = {line.x0, line.y0 - 1, line.x1, line.y1 + 1};
    const size_t marked = std::min(end, display.marks.size());
    for (size_t at = first, next; at < marked; at = next) {
        const uint32_t mark = display.marks[at];
        for (next = at + 1; next < marked && display.marks[next] == mark;) ++next;
        if (mark) draw(CTL_EDIT_ELEMENT_MARK + mark, at, next, 0, taller, FRAME_CONTENT_CLIENT);
    }
    for (const ImeRun& run : display.runs)
        draw(CTL_EDIT_ELEMENT_COMPOSITION + run.attribute, run.first, run.end, 1, taller,
             FRAME_CONTENT_CLIENT);
}

RectF CEditView::MakeCaret(float x, float bottom, float top, float halfWidth) const {
    const float last = FrameGetClientSize(m_frame).x - halfWidth;
    x = std::max(std::min(FrameSnapPointToPixel({x, 0}).x, last), halfWidth);
    return {x - halfWidth, bottom, x + halfWidth, top};
}

void CEditView::DrawCaret(const EditDisplay& display, const RectF& caret) const {
    if (display.showsCaret) FrameDrawElement(m_frame, CTL_EDIT_ELEMENT_CARET, 0, caret, FRAME_CONTENT_CARET);
}

float CEditView::GetImeModeSize() const {
    return std::max(IME_MODE_PIXELS * FrameGetPixelSize(), FrameGetFontHeight(m_frame));
}

void CEditView::DrawImeMode(const EditDisplay& display, float left, float middle) const {
    if (!display.showsImeMode) return;
    const float size = GetImeModeSize();
    FrameDrawElement(m_frame, CTL_EDIT_ELEMENT_IME_MODE, 0,
                     {left, middle - size / 2, left + size, middle + size / 2}, FRAME_CONTENT_TOP);
}
