// The view of a box with several lines. It shows whole ones, from the first that its scroll bar names.
#include "Engine/Controls/CtlInput.h"
#include "Engine/Controls/Edit/EditLines.h"
#include "Engine/Controls/Edit/EditView.h"
#include "Engine/Controls/Scroll/CtlScroll.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameAnchor.h"
#include "Engine/Frame/Layout/FrameRect.h"

namespace {

class CEditViewLines final : public CEditView {
public:
    using CEditView::CEditView;

    RectF LocateCaret(const EditDisplay& display) override {
        LayOut(display);
        const RectF line = GetRect(std::clamp(FindCaretLine(display), m_first, m_first + m_pageLines - 1));
        return MakeCaret(m_area.x0 + GetCaretX(display), line.y0, line.y1, 1);
    }

    void Draw(const EditDisplay& display) override {
        const RectF caret = LocateCaret(display);
        UpdateScrollBar();
        const size_t end = std::min(m_first + m_pageLines, m_lines.Count());
        const size_t start = m_lines.GetStart(m_first);
        FrameSendMsg(m_frame, CTL_EDIT_MSG_DRAW_TEXT,
                     {display.text.substr(start, m_lines.GetEnd(end - 1) - start), m_area});
        for (size_t line = m_first; line < end; ++line)
            DrawRanges(display, m_lines.GetStart(line), GetLastPlace(display, line), GetRect(line),
                       GetRect(line));
        DrawImeMode(display, 0, m_area.y1 - GetImeModeSize() / 2);
        if (const size_t line = FindCaretLine(display); line >= m_first && line < end)
            DrawCaret(display, caret);
    }

    size_t Point(const EditDisplay& display, Coord2f point) override {
        LayOut(display);
        // A selection that is dragged beyond the top or the bottom scrolls.
        const float line = static_cast<float>(m_first) + std::floor((m_area.y1 - point.y) / m_pitch);
        m_wantedX.reset();
        return GoTo(display,
                    static_cast<size_t>(std::clamp(line, 0.0f, static_cast<float>(m_lines.Count() - 1))),
                    point.x - m_area.x0);
    }

    std::optional<size_t> Move(const EditDisplay& display, const FrameMsgKey& key) override {
        LayOut(display);
        const size_t line = FindCaretLine(display);
        const bool isCtrl = key.modifiers & KEY_MODIFIER_CTRL;
        switch (key.key) {
            case KEY_UP:
            case KEY_DOWN:
                KeepX(display);
                if (line == (key.key == KEY_UP ? 0 : m_lines.Count() - 1)) return display.caret;
                return GoTo(display, key.key == KEY_UP ? line - 1 : line + 1, *m_wantedX);
            case KEY_HOME:
            case KEY_END:
                if (isCtrl) return {};
                m_wantedX = key.key == KEY_HOME ? 0 : m_area.Width();
                return GoTo(display, line, *m_wantedX);
            case KEY_PAGE_UP:
                KeepX(display);
                m_lineEnd.reset();
                m_first -= std::min(m_first, m_pageLines);
                return m_lines.GetStart(m_first);
            case KEY_PAGE_DOWN:
                KeepX(display);
                m_lineEnd.reset();
                m_first += m_pageLines;
                return m_first < m_lines.Count() ? m_lines.GetStart(m_first) : display.text.size();
            default: return {};
        }
    }

    void FollowCaret() override {
        m_followsCaret = true;
        m_wantedX.reset();
        m_lineEnd.reset();
    }

    void OnPostCreate() override {
        const bool hasBar = !FrameTestStyles(m_frame, CTL_EDIT_STYLE_NO_SCROLLBAR);
        FrameCreate(m_frame, hasBar ? 0 : FRAME_STYLE_HIDDEN, CTL_EDIT_SCROLL,
                    CtlEditGetChildClasses(m_frame).scroll);
        FrameAddLayoutAnchor(m_frame, CTL_EDIT_SCROLL, FRAME_ANCHOR_AREA | FRAME_ANCHOR_RIGHT);
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_WHEEL, 0);
    }

    void OnWheel(float amount) override { ScrollBy(-std::clamp(m_wheel.Add(amount), -1, 1)); }

    void OnNotify(FrameNotifyMsg& notify) override {
        const auto page = static_cast<int64_t>(m_pageLines);
        notify.On(CTL_EDIT_SCROLL, CTL_SCROLL_NOTIFY_LINE_FORWARD, [&] { ScrollBy(1); });
        notify.On(CTL_EDIT_SCROLL, CTL_SCROLL_NOTIFY_LINE_BACK, [&] { ScrollBy(-1); });
        notify.On(CTL_EDIT_SCROLL, CTL_SCROLL_NOTIFY_PAGE_FORWARD, [&] { ScrollBy(page); });
        notify.On(CTL_EDIT_SCROLL, CTL_SCROLL_NOTIFY_PAGE_BACK, [&] { ScrollBy(-page); });
        notify.On(CTL_EDIT_SCROLL, CTL_SCROLL_NOTIFY_POSITION,
                  [&](int32_t line) { ScrollBy(line - static_cast<int64_t>(m_first)); });
    }

private:
    FrameId GetBar() const { return FrameGetChild(m_frame, CTL_EDIT_SCROLL); }
    size_t GetLastFirst() const { return m_lines.Count() - std::min(m_lines.Count(), m_pageLines); }

    // Several keys may come before the next drawing, so whatever needs the lines begins with this.
    void LayOut(const EditDisplay& display) {
        const Coord2f size = FrameGetClientSize(m_frame);
        m_lineHeight = FrameGetFontHeight(m_frame);
        m_pitch = FrameMeasureText(m_frame, u"\n.", {0, 0, size.x + 1, 3 * m_lineHeight}).y - m_lineHeight;
        m_pitch = std::max(m_pitch, m_lineHeight);
        const float bar = FrameIsShown(GetBar()) ? FrameMeasure(GetBar(), size).x + m_lineHeight / 4 : 0;
        const float indent = GetIndent(display);
        m_area = {indent, 0, std::max(size.x - bar, indent), size.y};
        m_pageLines = 1 + static_cast<size_t>(std::max((size.y - m_lineHeight) / m_pitch + 0.001f, 0.0f));
        m_lines.Update(m_frame, display.text, m_area.Width());

        if (std::exchange(m_followsCaret, false)) {
            const size_t line = FindCaretLine(display);
            m_first = std::clamp(m_first, line - std::min(line, m_pageLines - 1), line);
        }
        m_first = std::min(m_first, GetLastFirst());
    }

    void UpdateScrollBar() const {
        const bool fits = GetLastFirst() == 0;
        CtlScrollSetRange(GetBar(), {0, static_cast<int32_t>(fits ? m_lines.Count() - 1 : GetLastFirst())});
        CtlScrollSetPage(GetBar(), fits ? static_cast<uint32_t>(m_lines.Count()) : 1);
        CtlScrollSetPos(GetBar(), static_cast<int32_t>(m_first));
    }

    void ScrollBy(int64_t lines) {
        const auto first = static_cast<size_t>(std::clamp<int64_t>(static_cast<int64_t>(m_first) + lines, 0,
                                                                   static_cast<int64_t>(GetLastFirst())));
        if (std::exchange(m_first, first) != first) FrameClearContent(m_frame);
    }

    RectF GetRect(size_t line) const {
        const float top = m_area.y1 - static_cast<float>(line - m_first) * m_pitch;
        return {m_area.x0, top - m_lineHeight, m_area.x1, top};
    }

    // Before the blank or line feed at which the line breaks.
    size_t GetLastPlace(const EditDisplay& display, size_t line) const {
        const size_t end = m_lines.GetEnd(line);
        return end - (line + 1 < m_lines.Count() && display.text[end - 1] <= u' ');
    }

    size_t FindCaretLine(const EditDisplay& display) const {
        return m_lines.Find(display.caret - (display.caret && display.caret == m_lineEnd));
    }

    float GetCaretX(const EditDisplay& display) const {
        const size_t start = m_lines.GetStart(FindCaretLine(display));
        return std::min(GetWidth(display.text.substr(start, display.caret - start)), m_area.Width());
    }

    void KeepX(const EditDisplay& display) {
        if (!m_wantedX) m_wantedX = GetCaretX(display);
        m_followsCaret = true;
    }

    size_t GoTo(const EditDisplay& display, size_t line, float x) {
        const size_t start = m_lines.GetStart(line);
        const std::u16string_view text = display.text.substr(start, GetLastPlace(display, line) - start);
        const size_t place = start + (x >= m_area.Width() ? text.size() : FindNearestEdge(text, x));
        m_lineEnd = m_lines.Find(place) == line ? std::nullopt : std::optional(place);
        m_followsCaret = true;
        return place;
    }

    CEditLines m_lines;
    RectF m_area = {};
    float m_lineHeight = 0, m_pitch = 0;
    size_t m_pageLines = 1;
    size_t m_first = 0;
    bool m_followsCaret = false;
    std::optional<float> m_wantedX;  // which moves up and down keep to, also through shorter lines
    // Where a line breaks without a blank, its end is the next one's start too. This caret stands at the end.
    std::optional<size_t> m_lineEnd;
    CtlWheelAccum m_wheel;
};

}  // namespace

std::unique_ptr<CEditView> EditViewCreateLines(FrameId frame) {
    return std::make_unique<CEditViewLines>(frame);
}
