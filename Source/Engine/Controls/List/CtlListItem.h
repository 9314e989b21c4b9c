// The records of a list (CtlList.h): what goes into its cells, and what it tells about them.
#pragma once

#include "Engine/Controls/Ctl.h"

struct CtlListCell {
    size_t row, column;

    bool operator==(const CtlListCell&) const = default;
};

struct CtlListLook {
    uint32_t color = 0;
    uint32_t fontFlags = 0;

    bool operator==(const CtlListLook&) const = default;
};

struct CtlListItem {
    static constexpr uint32_t FLAG_DISABLED = 0x1;  // in its first cell: the row can't be selected
    static constexpr uint32_t FLAG_SINGLE_LINE = 0x2;

    std::optional<CodedString> text = {};  // a cell without one is a dividing line
    std::optional<uint32_t> flags = {};
    std::optional<TArray<uint32_t>> images = {};  // of the list's image list, before the text
    std::optional<uint32_t> param = {};           // comes back in notifications
    std::optional<FrameValue> data = {};
    std::optional<CtlListLook> look = {};
};

// What a cell holds.
struct CtlListContent {
    std::u16string text;  // empty until it is decoded
    uint32_t flags = 0;
    TArray<uint32_t> images;
    uint32_t param = 0;
    FrameValue data;
    std::optional<CtlListLook> look;
};

// A cell is found when it agrees with all that is given. Data can't be compared, and needs the function.
struct CtlListKey {
    CtlListItem item = {};
    size_t column = 0;
    std::function<bool(const FrameValue&)> matchesData = nullptr;
};

// Notifications

struct CtlListPointer {
    CtlListCell cell;
    uint32_t param;
    Coord2f inParent, inCell;
};
struct CtlListPress : CtlListPointer {
    Coord2f cellSize;
    uint32_t buttons, modifiers;
};
struct CtlListRelease {
    size_t row;
    Coord2f inParent;
};
struct CtlListDrag {
    std::optional<size_t> row;
    uint32_t param;  // of the row's first cell
    Coord2f inParent, inRow;
    const FrameMsgDrag& drag;
};
struct CtlListMeasureCell {
    CtlListCell cell;
    Coord2f available;
};
struct CtlListDrawCell {
    CtlListCell cell;
    RectF rect;  // from (0, 0)
    Coord2f position;
};
