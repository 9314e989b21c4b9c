#include "Vq/Ui/Game/Trade/TradeCart.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/ItemParts/GmItemCursor.h"
#include "Vq/Ui/Game/ItemParts/GmSplit.h"
#include "Vq/Ui/Game/ItemParts/InvSlotRules.h"
#include "Vq/Ui/Game/Trade/Assets.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

constexpr Coord2f PLACE_SIZE = {52, 64};

struct CartPlace {
    TradeItem item = {};
    bool isLocked = true;

    bool operator==(const CartPlace&) const = default;
};
constexpr TFrameMsg<CartPlace> PLACE_MSG_SET;
constexpr TFrameNotify<> PLACE_NOTIFY_TAKEN;
constexpr TFrameNotify<ItemId, bool> PLACE_NOTIFY_CAN_PUT_IN;
constexpr TFrameNotify<ItemId> PLACE_NOTIFY_PUT_IN;

class CTradeCartSlot final : public CFrameClass {
public:
    static FrameRecipe Base() { return GmCtlItemImageProc({GM_CTL_ITEM_STYLE_COUNT}); }

    void OnFrameCreate() {
        SendToBase(GM_CTL_ITEM_MSG_SET_SIZE, PLACE_SIZE);
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
    }

    void OnFrameMouseFocus(bool) override { ShowCursor(); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        m_drag.Press(mouse);
        const bool isDoubleClick = mouse.button == MOUSE_LEFT && mouse.flags & FRAME_MOUSE_DOUBLE_CLICK;
        if (isDoubleClick && CanBeTaken()) FrameNotify(m_frame, PLACE_NOTIFY_TAKEN);
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (!CanBeTaken() || !m_drag.IsPulled(mouse)) return;
        GmItemBeginTradeDrag(m_drag, m_place.item.item, m_place.item.quantity);
        ShowState();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(PLACE_MSG_SET, [&](const CartPlace& place) { Set(place); });
        msg.On(FRAME_MSG_DRAG_HOVER, [&](bool isOver) { Highlight(isOver); });
        msg.On(FRAME_MSG_DRAG_OVER, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (Takes(drag)) result = INV_ANSWER_PLACE;
        });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            Highlight(false);
            if (!Takes(drag)) return;
            result = INV_ANSWER_PLACE;
            FrameNotify(m_frame, PLACE_NOTIFY_PUT_IN, *drag.data.Get<ItemId>());
        });
        m_drag.OnMessage(msg, [&](const FrameMsgDrag& end) {
            ShowState();
            ShowCursor();
            if (end.result == GM_DROP_DISCARD && CanBeTaken()) FrameNotify(m_frame, PLACE_NOTIFY_TAKEN);
        });
    }

private:
    bool CanBeTaken() const { return m_place.item.item && !m_place.isLocked; }
    bool Takes(const FrameMsgDrag& drag) const {
        const ItemId* item = drag.data.Get<ItemId>();
        return (drag.kind == MOUSE_OP_DRAG_ITEM || drag.kind == MOUSE_OP_DRAG_BAG) && item &&
               FrameNotify(m_frame, PLACE_NOTIFY_CAN_PUT_IN, *item);
    }

    void Set(const CartPlace& place) {
        if (place == m_place) return;
        const bool isOther = place.item != m_place.item;
        m_place = place;
        // The dragged item may now be in another slot, or can no longer be taken.
        if (isOther || place.isLocked) m_drag.Cancel();
        if (isOther) {
            SendToBase(GM_CTL_ITEM_MSG_SET_ITEM, {place.item.item});
            SendToBase(GM_CTL_ITEM_MSG_SET_COUNT, std::optional<uint32_t>(place.item.quantity));
        }
        ShowState();
        ShowCursor();
    }

    void Highlight(bool isOn) {
        m_isHighlighted = isOn;
        ShowState();
    }
    void ShowState() {
        uint32_t style = GM_CTL_ITEM_STYLE_COUNT;
        if (m_isHighlighted && !m_place.isLocked) style |= GM_CTL_ITEM_STYLE_FRAME_1;
        if (m_drag.IsRunning()) style |= GM_CTL_ITEM_STYLE_BACKGROUND_2;
        SendToBase(GM_CTL_ITEM_MSG_SET_STYLE, style);
    }
    void ShowCursor() const { m_drag.ShowTakeable(CanBeTaken()); }

    CartPlace m_place;
    bool m_isHighlighted = false;  // something is dragged over it
    CGmDrag m_drag{m_frame};
};
constinit const TFrameProc<> TradeCartSlotProc = FrameProcOf<CTradeCartSlot>("TradeCartSlot");

class CTradeCart final : public CUiPanel {
    enum : uint32_t { SUMMARY, HOW_MANY, PLACE_FIRST };
    static constexpr uint32_t PLACES = 7;

public:
    void OnFrameCreate() {
        AddMarkup(SUMMARY, TEXT_ID_EMPTY);
        for (uint32_t place = 0; place < PLACES; ++place) Create(PLACE_FIRST + place, TradeCartSlotProc());
        m_isLocked = HasStyle(TRADE_CART_STYLE_READ_ONLY);
        ShowPlaces();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(TRADE_CART_MSG_SHOW, [&](std::span<const TradeItem> items) {
            m_items.Clear();
            for (const TradeItem& item : items)
                if (ItemCliValidate(item.item) && m_items.Count() < PLACES) m_items.Add(item);
            ShowNames();
            ShowPlaces();
        });
        msg.On(TRADE_CART_MSG_LOCK, [&](bool isLocked) {
            if (std::exchange(m_isLocked, isLocked) == isLocked) return;
            ShowPlaces();
            FrameClearContent(m_frame);
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(HOW_MANY, SPLIT_NOTIFY_CHOSEN, [&](const GmSplitResult& split) {
            if (CanTake(split.item)) PutIn(split.item, split.quantity);
        });
        notify.On(PLACE_NOTIFY_CAN_PUT_IN, [&](ItemId item, bool& canPutIn) { canPutIn = CanTake(item); });
        notify.On(PLACE_NOTIFY_PUT_IN, [&](ItemId item) { PutIn(item); });
        if (const uint32_t place = notify.childCode - PLACE_FIRST; place < m_items.Count())
            notify.On(notify.childCode, PLACE_NOTIFY_TAKEN,
                      [&] { FrameNotify(m_frame, TRADE_CART_NOTIFY_TAKEN_OUT, m_items[place].item); });
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr uint32_t veil = 0x80FFFFFF;
        if (!m_isLocked || !update.HasLayer(FRAME_CONTENT_SELECTION)) return;
        const FramePosSize place = FrameGetPosSize(Child(PLACE_FIRST));
        RectF rect = update.clientRect;
        rect.y1 = place.position.y + place.size.y;
        FrameAddColor(m_frame, rect, veil, FRAME_CONTENT_SELECTION);
    }

    // The width is fixed, so that the names can take as many lines as they need.
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        CUiPanel::OnFrameMeasure({PLACES * PLACE_SIZE.x + FrameGetFontHeight(m_frame), available.y}, desired);
    }
    void Arrange(CFrameMargins& margins) override {
        const float gap = FrameGetFontHeight(m_frame) / 2;
        margins.Shrink(gap, FRAME_MARGINS_EDGES);
        // An empty summary keeps one line, so that the window doesn't move with the first item.
        margins.PlaceRow(Child(SUMMARY), {.height = FrameAtLeast(FrameGetFontHeight(m_frame))});
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        for (uint32_t place = 0; place < PLACES; ++place)
            margins.Place(Child(PLACE_FIRST + place),
                          FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X);
    }

private:
    bool CanTake(ItemId item) const {
        return !m_isLocked && m_items.Count() < PLACES && ItemCliValidate(item) &&
               ItemCliIsBasicBagSlot(ItemCliGetContainerBagSlot(item)) &&
               !(ItemCliGetData(item).flags & ITEM_FLAG_BOUND) &&
               ItemCliGetBagSlot(item).bagSlot == ITEM_BAG_SLOTS &&
               std::ranges::find(m_items, item, &TradeItem::item) == m_items.end();
    }

    void PutIn(ItemId item) const {
        if (ItemCliGetQuantity(item) < 2) return PutIn(item, 1);
        GmSplitShow(m_frame, HOW_MANY, {item, TEXT_TRADE_HOW_MANY, TEXT_TRADE_PUT_IN});
    }
    // A message has one byte for the quantity.
    void PutIn(ItemId item, uint32_t quantity) const {
        FrameNotify(m_frame, TRADE_CART_NOTIFY_PUT_IN,
                    {item, static_cast<uint8_t>(std::min<uint32_t>(quantity, UINT8_MAX))});
    }

    void ShowNames() const {
        CodedString names;
        for (const auto [item, quantity] : m_items) {
            if (!names.IsEmpty()) TextAppendId(names, TEXT_ID_LITERAL, u". ");
            const CodedView name = ItemCliGetName(item, ITEM_NAME_FULL, quantity);
            TextAppendCoded(names, quantity == 1 ? TextEncodeId(TEXT_TRADE_ONE_ITEM, name) : name);
        }
        CtlTextMlSetCodedText(Child(SUMMARY), names.IsEmpty() ? TextEncodeId(TEXT_ID_EMPTY) : names);
    }
    void ShowPlaces() const {
        for (uint32_t place = 0; place < PLACES; ++place)
            FrameSendMsg(Child(PLACE_FIRST + place), PLACE_MSG_SET,
                         {place < m_items.Count() ? m_items[place] : TradeItem(), m_isLocked});
    }

    TArray<TradeItem> m_items;
    bool m_isLocked = true;
};

}  // namespace

constinit const TFrameProc<> TradeCartProc = FrameProcOf<CTradeCart>("GmTradeCart");
