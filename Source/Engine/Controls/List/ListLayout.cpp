#include "Engine/Controls/List/ListLayout.h"

#include "Engine/Controls/Scroll/CtlScroll.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

// A list that got the height that it asked for must have room for all its rows, whatever was rounded on the
// way.
constexpr float HEIGHT_SLACK = 0.25f;

void CListLayout::SetColumns(std::span<const float> widths) {
    constexpr float rounding = 1e-5f;
    float rest = 1;
    for (const float width : widths) {
        ASSERT(width > -rounding && width <= rest + rounding);
        rest -= width;
    }
    m_widths.Assign(widths);
    m_widths.Add(std::max(rest, 0.0f));
}

Coord2f CListLayout::MeasureRow(size_t index, Coord2f room) const {
    Coord2f size = {};
    if (index >= m_rows.Count()) return size;
    const std::shared_ptr<ListRow> row = m_rows[index];
    for (size_t column = 0; column < CountColumns(); ++column) {
        const Coord2f cell =
            row->cells[column]->Measure({index, column}, {m_widths[column] * room.x, room.y});
        size = {size.x + cell.x, std::max(size.y, cell.y)};
    }
    return size;
}

Coord2f CListLayout::Measure(Coord2f available) const {
    const CtlListMetrics metrics = CtlListGetMetrics(m_list);
    const FrameInsets& border = metrics.border;
    const Coord2f around = {
        border.left + border.right + metrics.columnGap * static_cast<float>(CountColumns()),
        border.bottom + border.top};
    const Coord2f room = {std::max(available.x - around.x, 0.0f), std::max(available.y - around.y, 0.0f)};
    Coord2f size = {};
    for (size_t index = 0; index < m_rows.Count(); ++index) {
        const Coord2f row = MeasureRow(index, room);
        const float height = size.y + row.y + (index > GetFirstDataRow() ? metrics.rowGap : 0);
        if (height > room.y + HEIGHT_SLACK) break;
        size = {std::max(size.x, row.x), height};
    }
    return size + around;
}

size_t CListLayout::CountFitting(size_t end) const {
    const size_t first = GetFirstDataRow();
    float height = (first ? MeasureRow(CTL_LIST_INDEX_HEADER, *m_inner).y : 0) - m_metrics.rowGap;
    size_t count = 0;
    for (; first + count < end; ++count) {
        height += m_metrics.rowGap + MeasureRow(end - 1 - count, *m_inner).y;
        if (height > m_inner->y + HEIGHT_SLACK) break;
    }
    return std::max<size_t>(count, 1);
}

void CListLayout::LayOut(Coord2f size) {
    m_metrics = CtlListGetMetrics(m_list);
    const FrameInsets& border = m_metrics.border;
    const float gaps = m_metrics.columnGap * static_cast<float>(CountColumns());
    const auto fit = [&](float barWidth) {
        m_left = border.left + (FrameTestStyles(m_list, CTL_LIST_STYLE_SCROLL_ON_LEFT) ? barWidth : 0);
        m_inner = {std::max(size.x - border.left - border.right - gaps - barWidth, 0.0f),
                   std::max(size.y - border.bottom - border.top, 0.0f)};
        m_pageRows = CountFitting(m_rows.Count());
    };
    fit(0);
    const bool hasBar = GetLastTop() || FrameTestStyles(m_list, CTL_LIST_STYLE_SCROLL_ALWAYS);
    FrameShow(GetBar(), hasBar);
    if (hasBar) fit(FrameMeasure(GetBar(), size).x + FrameGetFontHeight(m_list) / 4);

    CtlScrollSetRange(GetBar(), {0, std::max(static_cast<int32_t>(CountDataRows()) - 1, 0)});
    CtlScrollSetPage(GetBar(), static_cast<uint32_t>(m_pageRows));
    if (m_revealed) Reveal(*m_revealed);
    ScrollBy(0);
    m_revealed.reset();
    FrameClearContent(m_list);
}

// Scrolling

void CListLayout::UpdateBarPosition() const {
    CtlScrollSetPos(GetBar(), static_cast<int32_t>(IsUpwards() ? GetLastTop() - m_top : m_top));
}

void CListLayout::ScrollTo(int64_t wanted) {
    const auto top = static_cast<size_t>(std::clamp<int64_t>(wanted, 0, static_cast<int64_t>(GetLastTop())));
    m_revealed.reset();
    if (std::exchange(m_top, top) != top) FrameClearContent(m_list);
    UpdateBarPosition();
}

void CListLayout::Reveal(size_t row) {
    if (!m_inner) m_revealed = row;
    if (!m_inner || row >= m_rows.Count()) return;
    const size_t asTop = row - GetFirstDataRow(), asLast = asTop + 1 - CountFitting(row + 1);
    ScrollTo(static_cast<int64_t>(std::clamp(m_top, asLast, asTop)));
}

void CListLayout::OnScrollBar(const FrameNotifyMsg& notify) {
    const int64_t forward = IsUpwards() ? -1 : 1;
    // A page scrolls so far that one of the rows before stays in sight.
    const auto getPage = [&] { return std::max<int64_t>(std::ssize(GetShownRows()) - 1, 1); };
    notify.On(CTL_SCROLL_NOTIFY_LINE_FORWARD, [&] { ScrollBy(forward); });
    notify.On(CTL_SCROLL_NOTIFY_LINE_BACK, [&] { ScrollBy(-forward); });
    notify.On(CTL_SCROLL_NOTIFY_PAGE_FORWARD, [&] { ScrollBy(forward * getPage()); });
    notify.On(CTL_SCROLL_NOTIFY_PAGE_BACK, [&] { ScrollBy(-forward * getPage()); });
    notify.On(CTL_SCROLL_NOTIFY_POSITION, [&](int32_t position) {
        ScrollTo(IsUpwards() ? static_cast<int64_t>(GetLastTop()) - position : position);
    });
}

// Places

TArray<CListLayout::ShownRow> CListLayout::GetShownRows() const {
    TArray<ShownRow> shown;
    if (!m_inner) return shown;
    const size_t first = GetFirstDataRow() + m_top;
    float used = 0;
    for (size_t index = GetFirstDataRow() ? CTL_LIST_INDEX_HEADER : first; index < m_rows.Count();
         index = std::max(index + 1, first)) {
        std::shared_ptr<ListRow> row = m_rows[index];
        const float height = MeasureRow(index, *m_inner).y;
        if (index > first) used += m_metrics.rowGap;
        // The first is shown in any case: a row that is too tall mustn't hide the list.
        if (index > first && used + height > m_inner->y + HEIGHT_SLACK) break;
        const float bottom = m_metrics.border.bottom + (IsUpwards() ? used : m_inner->y - used - height);
        shown.Add({index, std::move(row), bottom, height});
        used += height;
    }
    return shown;
}

RectF CListLayout::GetCellRect(const ShownRow& shown, size_t column) const {
    float x = m_left;
    for (size_t before = 0; before < column; ++before)
        x += m_widths[before] * m_inner->x + m_metrics.columnGap;
    const Coord2f corner = FrameSnapPointToPixel({x, shown.bottom});
    return {corner.x, corner.y, corner.x + m_widths[column] * m_inner->x, corner.y + shown.height};
}

RectF CListLayout::GetBarRect(const ShownRow& shown) const {
    const RectF first = GetCellRect(shown, 0);
    return {first.x0, first.y0, first.x0 + m_inner->x, first.y1};
}

std::optional<CListLayout::Hit> CListLayout::HitTest(Coord2f point) const {
    for (const ShownRow& shown : GetShownRows())
        for (size_t column = 0; column < CountColumns(); ++column) {
            // The gap above a row belongs to it.
            const RectF rect = GetCellRect(shown, column);
            const float top = rect.y1 + (shown.index || IsUpwards() ? m_metrics.rowGap : 0);
            if (MathRectContains({rect.x0, rect.y0, rect.x1, top}, point))
                return shown.index < m_rows.Count() ? std::optional(Hit{{shown.index, column}, rect})
                                                    : std::nullopt;
        }
    return {};
}
