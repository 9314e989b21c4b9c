#include "Engine/Controls/Scroll/CtlFrameList.h"

#include "Engine/Frame/Layout/FrameRect.h"

namespace {

// For a code that must be an item's.
FrameId GetItem(FrameId list, uint32_t code) {
    const FrameId item = FrameGetChild(list, code);
    ASSERT(item != FrameId());
    return item;
}

FrameId GetNeighbour(FrameId item, bool isForward) {
    return isForward ? CtlGetNextSibling(item) : CtlGetPrevSibling(item);
}

FrameId SkipHidden(FrameId item, bool isForward) {
    while (item && (!FrameIsShown(item) || FrameIsDestroying(item))) item = GetNeighbour(item, isForward);
    return item;
}

// Bottom-up. Unlike the library's sorts it stays inside the array whatever the handler answers.
void MergeSort(TArray<FrameId>& items, const CtlFrameListSortHandler& isAfter) {
    TArray<FrameId> merged = items;
    const auto at = [&](size_t index) { return items.data() + std::min(index, items.Count()); };
    for (size_t run = 1; run < items.Count(); run *= 2) {
        for (size_t i = 0; i < items.Count(); i += 2 * run)
            std::merge(at(i), at(i + run), at(i + run), at(i + 2 * run), merged.data() + i,
                       [&](FrameId right, FrameId left) { return isAfter(left, right); });
        std::swap(items, merged);
    }
}

class CCtlFrameList final : public CFrameClass {
public:
    // Handlers are called as copies, since they may replace themselves.
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const TArray<FrameId> items = GetItems();
        if (m_layout) return CtlFrameListLayoutHandler(m_layout)(items, layout);
        float y = layout.size.y;
        for (const FrameId item : items) {
            const float height = FrameMeasure(item, {layout.size.x, 0}).y;
            FrameSetPosSize(item, {0, y -= height}, {layout.size.x, height});
        }
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const TArray<FrameId> items = GetItems();
        desired = m_measure ? CtlFrameListMeasureHandler(m_measure)(items, available)
                            : MeasureStack(items, available.x);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (!notify.IsOfEngine()) FrameNotify(m_frame, CTL_FRAMELIST_NOTIFY_ITEM, notify);
    }

    void OnFrameGamepadQuery(Coord2f, FrameGamepadLanding& landing) override {
        if (const FrameId first = Find({CTL_FRAMELIST_FIRST, 0})) landing.redirect = first;
    }

    void OnMessage(FrameMsg& msg) override {
        if (msg.IsOfEngine()) return;
        OnQuestion(msg);
        OnCommand(msg);
    }

private:
    void OnQuestion(FrameMsg& msg) const {
        msg.On(CTL_FRAMELIST_MSG_GET_RELATIVE_ITEM,
               [&](CtlFrameListPlace place, FrameId& item) { item = Find(place); });
        msg.On(CTL_FRAMELIST_MSG_GET_RELATIVE_SHOWN_ITEM, [&](CtlFrameListPlace place, FrameId& item) {
            item = SkipHidden(Find(place), LooksForward(place));
        });
        msg.On(CTL_FRAMELIST_MSG_GET_ITEM_FRAME_ID,
               [&](uint32_t code, FrameId& item) { item = Child(code); });
        msg.On(CTL_FRAMELIST_MSG_GET_ITEM_RECT, [&](uint32_t code, RectF& rect) {
            if (Child(code)) rect = FrameGetScreenRect(Child(code));
        });
        msg.On(CTL_FRAMELIST_MSG_IS_EMPTY, [&](bool& isEmpty) { isEmpty = !Find({CTL_FRAMELIST_FIRST, 0}); });
        msg.On(CTL_FRAMELIST_MSG_IS_ITEM_SHOWN,
               [&](uint32_t code, bool& isShown) { isShown = FrameIsShown(GetItem(m_frame, code)); });
    }

    void OnCommand(FrameMsg& msg) {
        msg.On(CTL_FRAMELIST_MSG_CLEAR, [&] { FrameDestroyChildren(m_frame); });
        msg.On(CTL_FRAMELIST_MSG_ADD_ITEM,
               [&](const CtlFrameListNewItem& added, FrameId& item) { item = Add(added); });
        msg.On(CTL_FRAMELIST_MSG_DELETE_ITEM, [&](uint32_t code) { FrameDestroy(GetItem(m_frame, code)); });
        msg.On(CTL_FRAMELIST_MSG_MOVE_ITEM, [&](const CtlFrameListMove& move) {
            Move(GetItem(m_frame, move.code), LooksForward(move.place), GetSibling(move.place));
        });
        msg.On(CTL_FRAMELIST_MSG_SHOW_ITEM,
               [&](CtlFrameListShow show) { Show(GetItem(m_frame, show.code), show.show); });
        msg.On(CTL_FRAMELIST_MSG_SORT, [&] { Sort(); });
        msg.On(CTL_FRAMELIST_MSG_SORT_ITEM, [&](uint32_t code) { SortItem(GetItem(m_frame, code)); });
        msg.On(CTL_FRAMELIST_MSG_SET_LAYOUT_HANDLER, [&](const CtlFrameListLayoutHandler& handler) {
            m_layout = handler;
            FrameInvalidateLayout(m_frame);
        });
        msg.On(CTL_FRAMELIST_MSG_SET_MEASURE_HANDLER, [&](const CtlFrameListMeasureHandler& handler) {
            m_measure = handler;
            FrameInvalidateSize(m_frame);
        });
        msg.On(CTL_FRAMELIST_MSG_SET_SORT_HANDLER, [&](const CtlFrameListSortHandler& handler) {
            m_isAfter = handler;
            Sort();
        });
    }

    TArray<FrameId> GetItems() const {
        TArray<FrameId> items = CtlGetChildren(m_frame);
        if (!HasStyle(CTL_FRAMELIST_STYLE_KEEP_HIDDEN))
            items.RemoveIf([](FrameId item) { return !FrameIsShown(item); });
        return items;
    }

    Coord2f MeasureStack(std::span<const FrameId> items, float width) const {
        Coord2f size = {};
        for (const FrameId item : items) {
            const Coord2f own = FrameMeasure(item, {width, 0});
            size = {std::max(size.x, own.x), size.y + own.y};
        }
        return {HasStyle(CTL_FRAMELIST_STYLE_OWN_WIDTH) ? size.x : width, size.y};
    }

    // The first place is the one after no sibling, and the last that before none.
    static bool LooksForward(CtlFrameListPlace place) {
        ASSERT(place.relation <= CTL_FRAMELIST_LAST);
        return place.relation == CTL_FRAMELIST_AFTER || place.relation == CTL_FRAMELIST_FIRST;
    }
    FrameId GetSibling(CtlFrameListPlace place) const {
        return place.relation <= CTL_FRAMELIST_BEFORE ? GetItem(m_frame, place.siblingCode) : FrameId();
    }
    FrameId Find(CtlFrameListPlace place) const {
        if (const FrameId sibling = GetSibling(place)) return GetNeighbour(sibling, LooksForward(place));
        return FrameGetRelative(m_frame, LooksForward(place) ? FRAME_REL_FIRST_CHILD : FRAME_REL_LAST_CHILD);
    }

    FrameId Add(const CtlFrameListNewItem& added) const {
        const FrameId item = Create(added.code, added.recipe, added.styles | FRAME_STYLE_MEASURED);
        const FrameId first = Find({CTL_FRAMELIST_FIRST, 0});
        if (!m_isAfter || !FrameIsValid(item)) return item;
        // Items often come in order, or in the opposite one.
        if (first != item && !m_isAfter(item, first))
            Move(item, false, first);
        else
            SortItem(item);
        return item;
    }

    void Show(FrameId item, bool show) const {
        if (FrameIsShown(item) == show) return;
        FrameShow(item, show);
        if (HasStyle(CTL_FRAMELIST_STYLE_KEEP_HIDDEN)) return;
        FrameInvalidateSize(m_frame);
        FrameInvalidateLayout(m_frame);
    }

    void Move(FrameId item, bool isAfter, FrameId sibling) const {
        FrameSetOrder(item, isAfter ? FRAME_ORDER_AFTER : FRAME_ORDER_BEFORE, sibling);
        FrameInvalidateLayout(m_frame);
    }

    void Sort() const {
        if (!m_isAfter) return;
        const TArray<FrameId> before = CtlGetChildren(m_frame);
        TArray<FrameId> items = before;
        MergeSort(items, m_isAfter);
        if (items == before) return;
        for (const FrameId item : items) Move(item, false, {});
    }

    void SortItem(FrameId item) const {
        if (m_isAfter && !MoveWhileOutOfOrder(item, true)) MoveWhileOutOfOrder(item, false);
    }

    bool MoveWhileOutOfOrder(FrameId item, bool isForward) const {
        FrameId passed = item;
        for (FrameId other; (other = GetNeighbour(passed, isForward)); passed = other)
            if (!(isForward ? m_isAfter(item, other) : m_isAfter(other, item))) break;
        if (passed != item) Move(item, isForward, passed);
        return passed != item;
    }

    CtlFrameListLayoutHandler m_layout;
    CtlFrameListMeasureHandler m_measure;
    CtlFrameListSortHandler m_isAfter;
};

class CCtlFrameListSelect final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlFrameListProc(); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const auto leave = [&] { Leave(notify.frame); };
        if (notify.On(CTL_ITEM_NOTIFY_WANTS_SELECTION, [&] { Select(notify.frame); }) ||
            notify.On(CTL_ITEM_NOTIFY_UNSELECTABLE, leave))
            Stop();
        notify.On(FRAME_NOTIFY_DESTROYED, leave);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_FRAMELIST_MSG_CLEAR, [&] { ClearSelection(); });
        msg.On(CTL_FRAMELIST_MSG_ADD_ITEM, [&](const CtlFrameListNewItem&, FrameId& item) {
            PassOn();
            if (HasStyle(CTL_FRAMELIST_STYLE_SELECT_FIRST) && FrameIsValid(item) &&
                !CtlGetPrevSibling(item) && !CtlGetNextSibling(item))
                Select(item);
        });
        msg.On(CTL_FRAMELIST_MSG_SHOW_ITEM, [&](CtlFrameListShow show) {
            if (!show.show) Leave(Child(show.code));
            // The parent's handlers may have deleted it.
            if (!show.show && !Child(show.code)) Stop();
        });
        msg.On(CTL_FRAMELIST_MSG_CLEAR_SELECTION, [&] { ClearSelection(); });
        msg.On(CTL_FRAMELIST_MSG_GET_SELECTION, [&](std::optional<uint32_t>& code) {
            if (FrameIsValid(m_selected)) code = FrameGetChildCode(m_selected);
        });
        msg.On(CTL_FRAMELIST_MSG_SELECT, [&](uint32_t code) {
            const FrameId item = GetItem(m_frame, code);
            ASSERT(!item || FrameIsShown(item));
            Select(item);
        });
    }

private:
    // Each message may lead to another selection, and the last one holds.
    void Select(FrameId item) {
        if (item == m_selected) return;
        ClearSelection();
        if (m_selected || !FrameIsShown(item) || FrameIsDestroying(item)) return;
        m_selected = item;
        CtlItemSelect(item);
        if (m_selected == item) FrameNotify(m_frame, CTL_FRAMELIST_NOTIFY_SELECTED, FrameGetChildCode(item));
    }

    void ClearSelection() {
        const FrameId item = std::exchange(m_selected, {});
        if (!FrameIsValid(item)) return;
        const uint32_t code = FrameGetChildCode(item);
        CtlItemDeselect(item);
        FrameNotify(m_frame, CTL_FRAMELIST_NOTIFY_DESELECTED, code);
    }

    // Takes the selection away from the item, if it has it.
    void Leave(FrameId item) {
        if (!item || item != m_selected || FrameIsDestroying(m_frame)) return;
        if (HasStyle(CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR))
            for (const bool isForward : {true, false})
                if (const FrameId next = SkipHidden(GetNeighbour(item, isForward), isForward))
                    return Select(next);
        ClearSelection();
    }

    FrameId m_selected;
};

}  // namespace

constinit const TFrameProc<> CtlFrameListProc = FrameProcOf<CCtlFrameList>("CtlFrameList");
constinit const TFrameProc<> CtlFrameListSelectProc = FrameProcOf<CCtlFrameListSelect>("CtlFrameListSelect");
