// Which of a list's rows can be seen and where, and the scroll bar that says so. It measures only those, and
// the rows of the last page. For the list alone.
#pragma once

#include "Engine/Controls/List/ListRows.h"

class CListLayout {
public:
    struct ShownRow {
        size_t index;
        std::shared_ptr<ListRow> row;
        float bottom, height;
    };

    CListLayout(FrameId list, const ListRows& rows) : m_list(list), m_rows(rows) {}
    void SetColumns(std::span<const float> widths);
    size_t CountColumns() const { return m_widths.Count(); }
    size_t GetFirstDataRow() const { return FrameTestStyles(m_list, CTL_LIST_STYLE_HEADER) != 0; }

    void LayOut(Coord2f size);
    Coord2f Measure(Coord2f available) const;

    size_t GetTop() const { return m_top; }
    void ScrollTo(int64_t top);
    void ScrollBy(int64_t rows) { ScrollTo(static_cast<int64_t>(m_top) + rows); }
    // As soon as the list has a size.
    void Reveal(size_t row);
    void OnScrollBar(const FrameNotifyMsg& notify);

    // The header first.
    TArray<ShownRow> GetShownRows() const;
    RectF GetCellRect(const ShownRow& shown, size_t column) const;
    RectF GetBarRect(const ShownRow& shown) const;  // behind it when it is selected
    struct Hit {
        CtlListCell cell;
        RectF rect;
    };
    std::optional<Hit> HitTest(Coord2f point) const;

private:
    bool IsUpwards() const { return FrameTestStyles(m_list, CTL_LIST_STYLE_ORIGIN_BOTTOM); }
    FrameId GetBar() const { return FrameGetChild(m_list, CTL_LIST_SCROLL); }
    size_t CountDataRows() const { return m_rows.Count() - std::min(GetFirstDataRow(), m_rows.Count()); }
    size_t GetLastTop() const { return CountDataRows() - std::min(m_pageRows, CountDataRows()); }

    Coord2f MeasureRow(size_t index, Coord2f room) const;
    // How many data rows fit, going back from before that row; at least one.
    size_t CountFitting(size_t end) const;
    void UpdateBarPosition() const;

    const FrameId m_list;
    const ListRows& m_rows;
    TArray<float> m_widths;
    CtlListMetrics m_metrics;
    float m_left = 0;
    std::optional<Coord2f> m_inner;  // what the cells have, from the first layout on
    size_t m_pageRows = 1;           // on the last page
    size_t m_top = 0;
    std::optional<size_t> m_revealed;
};
