#include "Engine/Controls/List/CtlDropList.h"

#include "Engine/Controls/CtlInput.h"
#include "Engine/Event/EventInput.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

constexpr float BUTTON_WIDTH = 16;
constexpr float TYPE_AHEAD_SECONDS = 1;
constexpr size_t TYPE_AHEAD_KEYS = 32;
constexpr uint32_t COLOR_LIST = 0xFF000000, COLOR_FIELD = 0xFF202020;
constexpr uint32_t COLOR_BUTTON = 0xFF404040, COLOR_BUTTON_OPEN = 0xFF8080FF;

void SelectRowAt(FrameId list, Coord2f point) {
    if (const std::optional<CtlListCell> cell = CtlListHitTest(list, point)) CtlListSelect(list, cell->row);
}

class CPlainList final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlListProc(); }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        if (draw.element == FRAME_ELEMENT_BACKGROUND)
            model = FrameAddColor(m_frame, draw.rect, COLOR_LIST, draw.layer);
    }
};
constinit const TFrameProc<> PlainListProc = FrameProcOf<CPlainList>("CtlDropListPlainList");

// On top of whichever list is opened: its selection follows the pointer.
class CCtlDropListList final : public CFrameClass {
public:
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (!mouse.buttons) SelectRowAt(m_frame, mouse.point);
    }
};
constinit const TFrameProc<> CtlDropListListProc = FrameProcOf<CCtlDropListList>("CtlDropListList");

// Whether the key is the one for that character, in either case.
bool IsKeyFor(uint32_t key, char16_t character) {
    if (key == KEY_SPACE) return character == u' ';
    // In the Latin, Greek and Cyrillic alphabets small letters lie this far behind their capitals.
    constexpr char16_t toSmall = 0x20;
    const auto matches = [&](char16_t capital) {
        return capital && (character == capital || (capital > u'9' && character == capital + toSmall));
    };
    return matches(CtlKeyToLetter(key)) || matches(CtlKeyToShortcut(key));
}

class CCtlDropList final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnFrameCreate(const TArray<CodedString>& texts) {
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        for (const CodedString& text : texts) Add({text, {}}, true);
        Select(Find(0));
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_DROPLIST_MSG_ADD_ITEM, [&](const CtlDropListNewItem& item) { Add(item, true); });
        msg.On(CTL_DROPLIST_MSG_ADD_GREYED_ITEM, [&](const CtlDropListNewItem& item) { Add(item, false); });
        msg.On(CTL_DROPLIST_MSG_CLEAR, [&] { Clear(); });
        msg.On(CTL_DROPLIST_MSG_CLOSE, [&] { Close(); });
        msg.On(CTL_DROPLIST_MSG_OPEN, [&] { OpenWithKeys(); });
        msg.On(CTL_DROPLIST_MSG_GET_COUNT, [&](size_t& count) { count = m_items.Count(); });
        msg.On(CTL_DROPLIST_MSG_GET_SELECTION, [&](std::optional<size_t>& index) { index = GetSelection(); });
        msg.On(CTL_DROPLIST_MSG_GET_ITEM_TEXT, [&](size_t index, std::u16string& text) {
            if (const Item* item = Find(index)) text = item->text.Get();
        });
        msg.On(CTL_DROPLIST_MSG_GET_ITEM_DATA, [&](size_t index, FrameValue& data) {
            if (const Item* item = Find(index)) data = item->data;
        });
        msg.On(CTL_DROPLIST_MSG_SET_ITEM_DATA, [&](const CtlDropListNewData& change) {
            if (Item* item = Find(change.index)) item->data = change.data;
        });
        msg.On(CTL_DROPLIST_MSG_SET_MAX_HEIGHT, [&](float height) {
            m_maxHeight = height;
            FrameInvalidateLayout(m_frame);
        });
        msg.On(CTL_DROPLIST_MSG_SELECT, [&](size_t index) {
            if (const Item* item = Find(index)) Select(item);
        });
        msg.On(CTL_DROPLIST_MSG_SET_SORT_FUNC, [&](const CtlDropListSortFunc& sortsAfter) {
            m_sortsAfter = sortsAfter;
            Sort();
        });
        msg.On(CTL_DROPLIST_MSG_DRAW_TEXT,
               [&](const FrameTextRequest& request) { FrameAddTextEx(m_frame, request); });
        msg.On(FRAME_MSG_TEXT_STYLE, [&] { CtlInvalidate(m_frame); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const auto* released : {&CTL_LIST_NOTIFY_RELEASED, &CTL_LIST_NOTIFY_RIGHT_RELEASED})
            notify.On(CTL_DROPLIST_LIST, *released,
                      [&](const CtlListRelease& release) { ChooseAndClose(release.row); });
        notify.On(CTL_DROPLIST_LIST, FRAME_NOTIFY_DESTROYED, [&] {
            FrameUnregisterAllKeys(m_frame);
            FrameClearContent(m_frame);
            m_typedKeys.Clear();
            LeaveTyping();
            FrameNotify(m_frame, CTL_DROPLIST_NOTIFY_CLOSED);
        });
    }

    void OnFrameDestroy() override { LeaveTyping(); }
    void OnFrameShow(bool show) override {
        if (!show) Close();
    }
    void OnFrameEnable(bool enable) override {
        if (!enable) Close();
    }
    void OnFrameFocus(bool hasFocus) override {
        if (!hasFocus) Close();
        FrameClearContent(m_frame);
    }

    // The mouse. The press that opens the list may go on to choose in it.

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT) GetList() ? Close() : OpenForPlayer();
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (CtlIsLeftHeld(mouse) && GetList()) SelectRowAt(GetList(), ToList(mouse.point));
    }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT || mouse.flags & FRAME_MOUSE_CANCELLED || !GetList()) return;
        if (const std::optional<CtlListCell> cell = CtlListHitTest(GetList(), ToList(mouse.point)))
            ChooseAndClose(cell->row);
    }

    // The keyboard

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        const bool isNext = key.key == KEY_DOWN || key.key == KEY_RIGHT;
        if (!GetList()) {
            if (!isNext) return;
            OpenForPlayer();
        } else if (isNext || key.key == KEY_UP || key.key == KEY_LEFT) {
            Walk(isNext);
        } else if (key.key == KEY_RETURN || key.key == KEY_PAD_ENTER) {
            Close();
        } else if (!TypeAhead(key.key)) {
            return;
        }
        Stop();
    }
    void OnFrameTimer(const FrameMsgTimer&) override { m_typedKeys.Clear(); }

    // The look

    void OnFrameGetInsets(FrameInsets& insets) override {
        insets = {0, 0, BUTTON_WIDTH, 0};
        Stop();
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired.x = desired.y = FrameGetFontHeight(m_frame);
        for (const std::shared_ptr<Item>& item : m_items)
            desired.x = std::max(
                desired.x, FrameMeasureText(m_frame, item->text.Get(), {0, 0, available.x, available.y}).x);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        CtlPopupPlace(GetList(), layout.frameRect, CtlDropListGetPlacement(m_frame).offsets, m_maxHeight);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (m_selected && m_selected->isDecoded && update.HasLayer(FRAME_CONTENT_TEXT))
            FrameSendMsg(m_frame, CTL_DROPLIST_MSG_DRAW_TEXT, {m_selected->text.Get(), update.clientRect});
    }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel&) override {
        if (draw.element != FRAME_ELEMENT_BACKGROUND) return;
        const RectF& rect = draw.rect;
        const float edge = std::max(rect.x1 - rect.Height(), rect.x0);
        FrameAddColor(m_frame, {edge, rect.y0, rect.x1, rect.y1},
                      GetList() ? COLOR_BUTTON_OPEN : COLOR_BUTTON, draw.layer);
        FrameAddColor(m_frame, {rect.x0, rect.y0, edge, rect.y1}, COLOR_FIELD, draw.layer);
    }

private:
    struct Item {
        Item(CCtlDropList& owner, FrameValue value, bool enabled)
            : text(owner.m_frame, nullptr, [&](bool) { isDecoded = true, owner.Sort(); }),
              data(std::move(value)),
              isEnabled(enabled) {}

        CFrameText text;
        FrameValue data;
        const bool isEnabled;
        bool isDecoded = false;
    };

    // Items

    Item* Find(size_t index) const {
        if (index == CTL_DROPLIST_LAST) return m_lastAdded;
        return index < m_items.Count() ? m_items[index].get() : nullptr;
    }

    std::optional<size_t> GetSelection() const {
        for (size_t index = 0; index < m_items.Count(); ++index)
            if (m_items[index].get() == m_selected) return index;
        return {};
    }

    void Add(const CtlDropListNewItem& added, bool isEnabled) {
        // Held, since other texts that arrive during the decode may have the list cleared.
        const auto item = std::make_shared<Item>(*this, added.data, isEnabled);
        m_items.Add(item);
        m_lastAdded = item.get();
        item->text.SetCoded(added.text);
        FillList();
    }

    void Clear() {
        Close();
        m_selected = m_lastAdded = nullptr;
        m_items.Clear();
        CtlInvalidate(m_frame);
        FillList();
    }

    // An insertion sort, which is safe with any function, and quick when all but one are in their places.
    void Sort() {
        if (!m_sortsAfter) return;
        const auto sortsAfter = [&](const Item& a, const Item& b) {
            return a.isDecoded && b.isDecoded && m_sortsAfter({a.text.Get(), a.data}, {b.text.Get(), b.data});
        };
        bool hasMoved = false;
        for (size_t next = 1; next < m_items.Count(); ++next)
            for (size_t at = next; at && sortsAfter(*m_items[at - 1], *m_items[at]); --at) {
                std::swap(m_items[at - 1], m_items[at]);
                hasMoved = true;
            }
        if (hasMoved) FillList();
    }

    void Select(const Item* item) {
        m_selected = item;
        FrameClearContent(m_frame);
        if (GetList()) CtlListSelect(GetList(), GetSelection());
    }

    // The player's choice.
    void Choose(size_t index) {
        const Item* item = Find(index);
        if (!item || item == m_selected) return;
        Select(item);
        FrameNotify(m_frame, CTL_DROPLIST_NOTIFY_SELECTED, index);
    }
    void ChooseAndClose(size_t index) {
        if (const Item* item = Find(index); !item || !item->isEnabled) return;
        Choose(index);
        Close();
    }

    void Walk(bool isForward) {
        const std::optional<size_t> selection = GetSelection();
        if (!selection) return Choose(isForward ? 0 : m_items.Count() - 1);
        if (isForward || *selection) Choose(*selection + (isForward ? 1 : -1));
    }

    // Whether the key goes no further.
    bool TypeAhead(uint32_t key) {
        if (!HasStyle(CTL_STYLE_FOCUSABLE)) return false;
        if (key != KEY_SPACE && !CtlKeyToLetter(key)) return true;
        if (m_typedKeys.Count() < TYPE_AHEAD_KEYS) m_typedKeys.Add(key);
        FrameRestartTimer(m_frame, 0, TYPE_AHEAD_SECONDS);
        for (size_t index = 0; index < m_items.Count(); ++index) {
            const std::u16string_view start =
                std::u16string_view(m_items[index]->text.Get()).substr(0, m_typedKeys.Count());
            if (std::ranges::equal(m_typedKeys, start, IsKeyFor)) {
                Choose(index);
                break;
            }
        }
        return true;
    }

    // The list

    FrameId GetList() const { return Child(CTL_DROPLIST_LIST); }
    Coord2f ToList(Coord2f point) const { return FrameConvertPoint(m_frame, point, GetList()); }
    void Close() const { FrameDestroy(GetList()); }

    void Open() {
        if (GetList()) return;
        const FrameRecipe skinned = CtlDropListGetPlacement(m_frame).list;
        FrameAddClass(Create(CTL_DROPLIST_LIST, skinned ? skinned : PlainListProc(), CTL_POPUP_STYLES),
                      CtlDropListListProc());
        FrameClearContent(m_frame);
        FillList();
    }
    void OpenForPlayer() {
        Open();
        TakeTyping();
        FrameNotify(m_frame, CTL_DROPLIST_NOTIFY_OPENED);
    }
    void OpenWithKeys() {
        Open();
        if (!HasStyle(CTL_STYLE_FOCUSABLE) || !GetList()) return;
        FrameSetKeyCapture(m_frame, FRAME_KEY_PRIORITY);
        FrameSetFocus(m_frame);
        TakeTyping();
    }
    void TakeTyping() {
        m_takesTyping = GetList() && FrameHasFocus(m_frame);
        if (m_takesTyping) EventSetTyping(EVENT_TYPING_PLAIN);
    }
    void LeaveTyping() {
        if (std::exchange(m_takesTyping, false)) EventSetTyping(EVENT_TYPING_UNUSED);
    }

    void FillList() {
        const FrameId list = GetList();
        if (!list) return;
        const uint32_t fill = ++m_fillCount;
        const uint32_t flags = HasStyle(CTL_DROPLIST_STYLE_SINGLE_LINE) ? CtlListItem::FLAG_SINGLE_LINE : 0;
        CtlListClear(list);
        // A row's decode may let the items' finish, which sorts them and fills the list anew.
        for (size_t index = 0; index < m_items.Count() && fill == m_fillCount; ++index) {
            const Item& item = *m_items[index];
            CtlListInsertRow(list, {{.text = CodedString(item.text.GetCoded()),
                                     .flags = flags | (item.isEnabled ? 0 : CtlListItem::FLAG_DISABLED)}});
        }
        CtlListSelect(list, GetSelection());
    }

    TArray<std::shared_ptr<Item>> m_items;
    const Item* m_selected = nullptr;
    Item* m_lastAdded = nullptr;
    CtlDropListSortFunc m_sortsAfter;
    float m_maxHeight = 2000;
    bool m_takesTyping = false;
    TArray<uint32_t> m_typedKeys;
    uint32_t m_fillCount = 0;
};

}  // namespace

constinit const TFrameProc<TArray<CodedString>> CtlDropListProc = FrameProcOf<CCtlDropList>("CtlDropList");
