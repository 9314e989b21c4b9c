#include "Engine/Controls/List/CtlList.h"

#include "Engine/Controls/CtlInput.h"
#include "Engine/Controls/List/ListLayout.h"
#include "Engine/Controls/Scroll/CtlScroll.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameAnchor.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

using OptionalRow = std::optional<size_t>;

class CCtlList final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnFrameCreate(const CtlListCreate& create) {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_RIGHT | FRAME_MOUSE_FLAG_WHEEL, 0);
        Create(CTL_LIST_SCROLL, CtlScrollProc());
        const uint32_t side =
            HasStyle(CTL_LIST_STYLE_SCROLL_ON_LEFT) ? FRAME_ANCHOR_LEFT : FRAME_ANCHOR_RIGHT;
        FrameAddLayoutAnchor(m_frame, CTL_LIST_SCROLL, FRAME_ANCHOR_AREA | side);
        m_layout.SetColumns(create.widths);
        if (!HasStyle(CTL_LIST_STYLE_HEADER)) return;
        ASSERT(!HasStyle(CTL_LIST_STYLE_ORIGIN_BOTTOM));
        TArray<CtlListItem> header = create.headerItems;
        for (CtlListItem& item : header) item.flags = item.flags.value_or(0) | CtlListItem::FLAG_DISABLED;
        Insert({header, {}});
    }
    void OnFrameDestroy() override { DeleteFrom(0); }

    void OnMessage(FrameMsg& msg) override {
        OnRowMessage(msg);
        OnQuestion(msg);
        OnLookMessage(msg);
        OnDragMessage(msg);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (notify.childCode == CTL_LIST_SCROLL) m_layout.OnScrollBar(notify);
    }

    // Input

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        const std::optional<CListLayout::Hit> hit = m_layout.HitTest(mouse.point);
        if (!hit || GetCell(hit->cell).IsDisabled()) return;
        const CtlListPress press = {Describe(*hit, mouse.point), hit->rect.Size(), mouse.buttons,
                                    mouse.modifiers};
        Choose(hit->cell.row);
        if (mouse.button == MOUSE_LEFT && mouse.flags & FRAME_MOUSE_DOUBLE_CLICK)
            FrameNotify(m_frame, CTL_LIST_NOTIFY_DOUBLE_CLICKED, press);
        else if (mouse.buttons == 1 << MOUSE_LEFT)
            FrameNotify(m_frame, CTL_LIST_NOTIFY_PRESSED, press);
    }

    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (!m_selection || mouse.flags & FRAME_MOUSE_CANCELLED) return;
        if (mouse.button == MOUSE_LEFT) CtlListRaiseReleased(m_frame, m_selection, mouse.point);
        if (mouse.button == MOUSE_RIGHT) CtlListRaiseRightReleased(m_frame, m_selection, mouse.point);
    }

    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (mouse.buttons) return;
        const std::optional<CListLayout::Hit> hit = m_layout.HitTest(mouse.point);
        hit ? Enter(Describe(*hit, mouse.point)) : Leave();
    }
    void OnFrameMouseFocus(bool isOver) override {
        if (!isOver) Leave();
    }

    void OnFrameScroll(const FrameMsgWheel& wheel) override {
        const int32_t up = std::clamp(m_wheel.Add(wheel.amount), -1, 1);
        m_layout.ScrollBy(HasStyle(CTL_LIST_STYLE_ORIGIN_BOTTOM) ? up : -up);
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        OptionalRow row;
        if (key.key == KEY_DOWN || key.key == KEY_RIGHT)
            row = FindSelectableFrom(m_selection ? *m_selection + 1 : 0);
        else if (key.key == KEY_UP || key.key == KEY_LEFT)
            row = FindSelectableBefore(m_selection.value_or(m_rows.Count()));
        else
            return;
        Choose(row ? row : m_selection);
    }

    // The look

    void OnFrameLayout(const FrameMsgLayout& layout) override { m_layout.LayOut(layout.size); }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = m_layout.Measure(available);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        for (const CListLayout::ShownRow& shown : m_layout.GetShownRows()) {
            const bool isSelected = shown.index == m_selection;
            if (update.HasLayer(FRAME_CONTENT_TEXT))
                for (size_t column = 0; column < m_layout.CountColumns(); ++column)
                    shown.row->cells[column]->Draw({shown.index, column}, m_layout.GetCellRect(shown, column),
                                                   isSelected, m_images);
            if (!isSelected || !update.HasLayer(FRAME_CONTENT_CLIENT)) continue;
            FrameDrawElement(m_frame, CTL_LIST_ELEMENT_SELECTION, 0, m_layout.GetBarRect(shown),
                             FRAME_CONTENT_CLIENT);
        }
    }

private:
    void OnRowMessage(FrameMsg& msg) {
        msg.On(CTL_LIST_MSG_INSERT_ROW, [&](const CtlListNewRow& row) { Insert(row); });
        msg.On(CTL_LIST_MSG_CLEAR, [&] { DeleteFrom(m_layout.GetFirstDataRow()); });
        msg.On(CTL_LIST_MSG_DELETE_ROW, [&](OptionalRow row) {
            if ((row = Resolve(row))) Delete(*row);
        });
        msg.On(CTL_LIST_MSG_MOVE_ROW, [&](CtlListMove move) { Move(move.from, move.to); });
        msg.On(CTL_LIST_MSG_SET_ITEM, [&](const CtlListChange& change) {
            const std::shared_ptr<ListRow> held = m_rows[change.cell.row];
            CListCell& cell = GetCell(change.cell);
            ListInvalidate(m_frame);
            cell.Set(change.item);
        });
        msg.On(CTL_LIST_MSG_SELECT, [&](OptionalRow row) { Select(row); });
        msg.On(CTL_LIST_MSG_SET_TOP,
               [&](size_t top) { m_layout.ScrollTo(static_cast<int64_t>(std::min(top, m_rows.Count()))); });
        const auto raise = [&](const auto& message, const auto& notification) {
            msg.On(message, [&](const CtlListRaise& released) {
                if (const OptionalRow row = Resolve(released.row))
                    FrameNotify(m_frame, notification, {*row, ToParent(released.point)});
            });
        };
        raise(CTL_LIST_MSG_RAISE_RELEASED, CTL_LIST_NOTIFY_RELEASED);
        raise(CTL_LIST_MSG_RAISE_RIGHT_RELEASED, CTL_LIST_NOTIFY_RIGHT_RELEASED);
    }

    void OnQuestion(FrameMsg& msg) const {
        msg.On(CTL_LIST_MSG_GET_COUNT, [&](size_t& count) { count = m_rows.Count(); });
        msg.On(CTL_LIST_MSG_GET_TOP, [&](size_t& top) { top = m_layout.GetTop(); });
        msg.On(CTL_LIST_MSG_GET_SELECTION, [&](OptionalRow& row) { row = m_selection; });
        msg.On(CTL_LIST_MSG_GET_ITEM, [&](CtlListRowOrColumn place, std::optional<CtlListContent>& content) {
            if (const OptionalRow row = Resolve(place.row))
                content = GetCell({*row, place.column.value_or(0)}).Get();
        });
        msg.On(CTL_LIST_MSG_FIND, [&](const CtlListKey& key, OptionalRow& found) {
            for (size_t row = m_layout.GetFirstDataRow(); row < m_rows.Count() && !found; ++row)
                if (GetCell({row, key.column}).Matches(key)) found = row;
        });
        msg.On(CTL_LIST_MSG_HIT_TEST, [&](Coord2f point, std::optional<CtlListCell>& cell) {
            if (const std::optional<CListLayout::Hit> hit = m_layout.HitTest(point)) cell = hit->cell;
        });
    }

    void OnLookMessage(FrameMsg& msg) {
        msg.On(CTL_LIST_MSG_INVALIDATE, [&](CtlListRowOrColumn place) { Invalidate(place); });
        msg.On(FRAME_MSG_TEXT_STYLE, [&] { Invalidate({}); });
        msg.On(CTL_LIST_MSG_SET_IMAGE_LIST, [&](const HFrameImageList& images) {
            m_images = images;
            FrameClearContent(m_frame);
        });
        msg.On(CTL_LIST_MSG_ADD_SCROLL_CLASS,
               [&](const FrameRecipe& skin) { FrameAddClass(Child(CTL_LIST_SCROLL), skin); });
        msg.On(FRAME_MSG_POST_CREATE, [&] {
            if (const FrameRecipe skin = CtlListGetMetrics(m_frame).scrollSkin)
                CtlListAddScrollClass(m_frame, skin);
        });
        for (const auto* message :
             {&CTL_LIST_MSG_DRAW_TEXT, &CTL_LIST_MSG_DRAW_GREYED_TEXT, &CTL_LIST_MSG_DRAW_SELECTED_TEXT})
            msg.On(*message, [&](const FrameTextRequest& request) { FrameAddTextEx(m_frame, request); });
    }

    void OnDragMessage(FrameMsg& msg) const {
        const auto forward = [&]<class Reply>(const TFrameMsg<FrameMsgDrag, Reply>& message,
                                              const TFrameNotify<CtlListDrag, Reply>& notification) {
            msg.On(message, [&](const FrameMsgDrag& drag, Reply& reply) {
                FrameNotify(m_frame, notification, Describe(drag), reply);
            });
        };
        forward(FRAME_MSG_DRAG_END, CTL_LIST_NOTIFY_DRAG_END);
        forward(FRAME_MSG_DRAG_MOVE, CTL_LIST_NOTIFY_DRAG_MOVE);
        forward(FRAME_MSG_DROP, CTL_LIST_NOTIFY_DROP);
        forward(FRAME_MSG_DRAG_OVER, CTL_LIST_NOTIFY_DRAG_OVER);
    }

    // Rows

    OptionalRow Resolve(OptionalRow row) const {
        if (!row) return m_selection;
        return *row < m_rows.Count() ? row : std::nullopt;
    }
    CListCell& GetCell(CtlListCell cell) const {
        return *m_rows[cell.row]->cells[m_layout.CountColumns() > 1 ? cell.column : 0];
    }

    void OnRowsChanged() {
        m_hot.reset();
        ListInvalidate(m_frame);
    }

    void Insert(const CtlListNewRow& added) {
        ASSERT(added.items.size() == m_layout.CountColumns());
        const size_t index = std::min(added.row.value_or(m_rows.Count()), m_rows.Count());
        ASSERT(index >= m_layout.GetFirstDataRow() || m_rows.IsEmpty());
        const auto row = std::make_shared<ListRow>();
        row->cells.SetCount(added.items.size());
        for (std::unique_ptr<CListCell>& cell : row->cells) cell = std::make_unique<CListCell>(m_frame);
        m_rows.Insert(index, row);
        if (m_selection >= index) ++*m_selection;
        OnRowsChanged();
        for (size_t column = 0; column < added.items.size(); ++column)
            row->cells[column]->Set(added.items[column]);
    }

    // Tells the parent first. Where the row was, if it was the selected one.
    OptionalRow Remove(size_t index) {
        const std::shared_ptr<ListRow> row = m_rows[index];
        if (std::exchange(row->isGoing, true)) return {};
        FrameNotify(m_frame, CTL_LIST_NOTIFY_DELETING, index);
        if (index >= m_rows.Count() || m_rows[index] != row)
            index = static_cast<size_t>(std::ranges::find(m_rows, row) - m_rows.begin());
        m_rows.RemoveAt(index);
        OnRowsChanged();
        if (m_selection == index) return std::exchange(m_selection, {});
        if (m_selection > index) --*m_selection;
        return {};
    }

    void Delete(size_t index) {
        ASSERT(index >= m_layout.GetFirstDataRow());
        const OptionalRow gap = Remove(index);
        m_layout.ScrollBy(0);
        if (!gap) return;
        const OptionalRow before = FindSelectableBefore(std::min(*gap + 1, m_rows.Count()));
        Choose(before ? before : FindSelectableFrom(*gap));
    }

    void DeleteFrom(size_t first) {
        for (size_t end = m_rows.Count(); end > first; end = std::min(end - 1, m_rows.Count()))
            Remove(end - 1);
    }

    void Move(size_t from, size_t to) {
        ASSERT(std::min(from, to) >= m_layout.GetFirstDataRow() && std::max(from, to) < m_rows.Count());
        std::shared_ptr<ListRow> row = std::move(m_rows[from]);
        m_rows.RemoveAt(from);
        m_rows.Insert(to, std::move(row));
        if (m_selection == from) {
            m_selection = to;
        } else {
            if (m_selection > from) --*m_selection;
            if (m_selection >= to) ++*m_selection;
        }
        OnRowsChanged();
    }

    void Invalidate(CtlListRowOrColumn place) {
        const size_t end = place.row ? std::min(*place.row + 1, m_rows.Count()) : m_rows.Count();
        for (size_t row = place.row.value_or(0); row < end; ++row)
            for (size_t column = 0; column < m_layout.CountColumns(); ++column)
                GetCell({row, place.column.value_or(column)}).ForgetSize();
        ListInvalidate(m_frame);
    }

    // The selection

    OptionalRow FindSelectableFrom(size_t row) const {
        for (; row < m_rows.Count(); ++row)
            if (IsSelectable(row)) return row;
        return {};
    }
    OptionalRow FindSelectableBefore(size_t end) const {
        for (; end; --end)
            if (IsSelectable(end - 1)) return end - 1;
        return {};
    }
    bool IsSelectable(size_t row) const {
        return row >= m_layout.GetFirstDataRow() && row < m_rows.Count() && m_rows[row]->IsSelectable();
    }

    void Select(OptionalRow row) {
        if (row && !IsSelectable(*row)) row.reset();
        if (HasStyle(CTL_LIST_STYLE_NO_SELECT) || std::exchange(m_selection, row) == row) return;
        FrameClearContent(m_frame);
        if (row) m_layout.Reveal(*row);
    }
    void Choose(OptionalRow row) {
        Select(row);
        if (!HasStyle(CTL_LIST_STYLE_NO_SELECT))
            FrameNotify(m_frame, CTL_LIST_NOTIFY_SELECTED, OptionalRow(m_selection));
    }

    // The pointer

    Coord2f ToParent(Coord2f point) const {
        return FrameConvertPoint(m_frame, point, FrameGetParent(m_frame));
    }

    CtlListPointer Describe(const CListLayout::Hit& hit, Coord2f point) const {
        return {hit.cell, GetCell(hit.cell).GetParam(), ToParent(point),
                point - Coord2f{hit.rect.x0, hit.rect.y0}};
    }

    CtlListDrag Describe(const FrameMsgDrag& drag) const {
        const std::optional<CListLayout::Hit> hit = m_layout.HitTest(drag.point);
        if (!hit) return {{}, 0, ToParent(drag.point), {}, drag};
        const Coord2f corner = {m_layout.GetCellRect({}, 0).x0, hit->rect.y0};
        return {hit->cell.row, GetCell({hit->cell.row, 0}).GetParam(), ToParent(drag.point),
                drag.point - corner, drag};
    }

    void Enter(const CtlListPointer& hot) {
        const bool isNew = !m_hot || m_hot->cell != hot.cell;
        if (isNew) Leave();
        m_hot = hot;
        if (isNew) FrameNotify(m_frame, CTL_LIST_NOTIFY_ENTERED, hot);
    }
    void Leave() {
        if (!m_hot) return;
        const CtlListPointer left = *m_hot;
        m_hot.reset();
        FrameNotify(m_frame, CTL_LIST_NOTIFY_LEFT, left);
    }

    ListRows m_rows;
    CListLayout m_layout{m_frame, m_rows};
    OptionalRow m_selection;
    std::optional<CtlListPointer> m_hot;
    HFrameImageList m_images;
    CtlWheelAccum m_wheel;
};

}  // namespace

constinit const TFrameProc<CtlListCreate> CtlListProc = FrameProcOf<CCtlList>("CtlList");
