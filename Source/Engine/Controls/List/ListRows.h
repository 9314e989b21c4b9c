// A list's rows, and the measuring and drawing of their cells. For the list alone.
//
// The list's parent may change the rows whenever it is told or asked something. So rows are shared, and
// whoever calls out holds on to his.
#pragma once

#include "Engine/Controls/List/CtlList.h"

class CListCell {
public:
    explicit CListCell(FrameId list);

    void Set(const CtlListItem& item);
    CtlListContent Get() const;
    bool Matches(const CtlListKey& key) const;
    uint32_t GetParam() const { return m_content.param; }
    bool IsDisabled() const { return m_content.flags & CtlListItem::FLAG_DISABLED; }

    // The answer is kept.
    Coord2f Measure(CtlListCell place, Coord2f available);
    void ForgetSize() { m_measured.reset(); }
    void Draw(CtlListCell place, const RectF& rect, bool isSelected, const HFrameImageList& images) const;

private:
    struct Measured {
        Coord2f available;
        uint32_t epoch;
        Coord2f size;
    };

    uint32_t GetLayoutFlags() const;
    Coord2f GetPen() const;

    const FrameId m_list;
    CtlListContent m_content;  // but for the text
    CFrameText m_text;
    bool m_hasText = false;
    std::optional<Measured> m_measured;
};

struct ListRow {
    TArray<std::unique_ptr<CListCell>> cells;
    bool isGoing = false;

    bool IsSelectable() const { return !cells[0]->IsDisabled(); }
};
using ListRows = TArray<std::shared_ptr<ListRow>>;

// Something in the list has changed that may move its rows.
void ListInvalidate(FrameId list);
