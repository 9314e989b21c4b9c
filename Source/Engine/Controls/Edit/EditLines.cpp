#include "Engine/Controls/Edit/EditLines.h"

#include "Engine/Frame/Layout/FrameRect.h"

// Where a line breaks depends on the first character that it has no room for, and that may begin the line
// after the next.
constexpr size_t LINES_BEFORE_EDIT = 2;
constexpr float FIRST_BATCH_LINES = 5, LARGEST_BATCH_LINES = 1000;

size_t CEditLines::Find(size_t position) const {
    return static_cast<size_t>(std::ranges::upper_bound(m_starts, position) - m_starts.begin()) - 1;
}

void CEditLines::Update(FrameId frame, std::u16string_view text, float width) {
    const std::tuple measures = {width, FrameGetTextStyle(frame), FrameGetLayoutEpoch()};
    if (std::exchange(m_measures, measures) != measures || m_starts.IsEmpty()) {
        m_text.clear();
        m_starts = {0};
    }
    if (text == m_text) return;

    // The edit lies between what the two texts begin with and what they end with.
    const auto head = static_cast<size_t>(std::ranges::mismatch(text, m_text).in1 - text.begin());
    const std::u16string_view rest = text.substr(head), oldRest = std::u16string_view(m_text).substr(head);
    const auto tail = static_cast<size_t>(
        std::mismatch(rest.rbegin(), rest.rend(), oldRest.rbegin(), oldRest.rend()).first - rest.rbegin());
    const size_t oldSize = m_text.size(), edited = Find(head);
    const TArray<size_t> old = m_starts;
    m_starts.SetCount(edited - std::min(edited, LINES_BEFORE_EDIT) + 1);
    m_text = text;

    TArray<FrameTextLine> lines;
    for (float batch = FIRST_BATCH_LINES;; batch = std::min(2 * batch, LARGEST_BATCH_LINES)) {
        const size_t from = m_starts.Top();
        lines.Clear();
        FrameLayoutText(frame, text.substr(from), {0, 0, width, batch * FrameGetFontHeight(frame)}, {},
                        {.lines = &lines});
        if (lines.IsEmpty()) return;
        for (const FrameTextLine& line : lines) {
            const size_t next = from + line.start + line.consumed, left = text.size() - next;
            if (!left && !text.ends_with(u'\n')) return;
            // From a line on that begins where one did before, all are as they were.
            auto same = left && left <= tail ? std::ranges::lower_bound(old, oldSize - left) : old.end();
            if (same != old.end() && *same == oldSize - left) {
                for (; same != old.end(); ++same) m_starts.Add(*same + text.size() - oldSize);
                return;
            }
            m_starts.Add(next);
        }
    }
}
