// The view of a box with one line, which scrolls sideways in large steps.
#include "Engine/Controls/Edit/EditView.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

constexpr float SCROLL_STEP = 80;

class CEditViewLine final : public CEditView {
public:
    using CEditView::CEditView;

    RectF LocateCaret(const EditDisplay& display) override {
        const Coord2f size = FrameGetClientSize(m_frame);
        const float caretX = GetWidth(display.text.substr(0, display.caret));
        Scroll(display, caretX, size.x);
        return MakeCaret(m_offset + caretX, 0, size.y, FrameGetPixelSize());
    }

    void Draw(const EditDisplay& display) override {
        const Coord2f size = FrameGetClientSize(m_frame);
        DrawCaret(display, LocateCaret(display));

        // What has scrolled out gets no model: the text may be thousands of units long.
        const size_t first = CountFitting(display.text, -m_offset);
        const float left = m_offset + GetWidth(display.text.substr(0, first));
        const size_t count = CountFitting(display.text.substr(first), size.x - left);
        FrameSendMsg(m_frame, CTL_EDIT_MSG_DRAW_TEXT,
                     {display.text.substr(first, count),
                      {left, 0, size.x, size.y},
                      FRAME_TEXT_VCENTER | FRAME_TEXT_SINGLE_LINE});

        const float margin = (size.y - FrameGetFontHeight(m_frame)) / 2;
        DrawRanges(display, first, first + count, {left, margin, size.x, size.y - margin},
                   {0, 0, size.x, size.y});
        DrawImeMode(display, 1, size.y / 2);
    }

    size_t Point(const EditDisplay& display, Coord2f point) override {
        if (point.x > FrameGetClientSize(m_frame).x) return display.text.size();
        return FindNearestEdge(display.text, point.x - m_offset);
    }

private:
    void Scroll(const EditDisplay& display, float caretX, float width) {
        const float indent = GetIndent(display), textWidth = GetWidth(display.text);
        if (textWidth < width - indent) {
            m_offset = indent;
            return;
        }
        const auto reveal = [&](float x) {
            if (m_offset + x > width)
                m_offset -= SCROLL_STEP * std::ceil((m_offset + x - width) / SCROLL_STEP);
            else if (m_offset + x < indent)
                m_offset += SCROLL_STEP * std::ceil((indent - m_offset - x) / SCROLL_STEP);
            // A box that is narrower than a step would jump over it.
            m_offset = std::min(std::max(m_offset, indent - x), width - x);
        };
        if (display.isComposing) reveal(GetWidth(display.text.substr(0, display.selectionEnd)));
        reveal(caretX);
        m_offset = std::min(std::max(m_offset, width - textWidth), indent);
    }

    float m_offset = 0;  // where the text begins
};

}  // namespace

std::unique_ptr<CEditView> EditViewCreateLine(FrameId frame) {
    return std::make_unique<CEditViewLine>(frame);
}
