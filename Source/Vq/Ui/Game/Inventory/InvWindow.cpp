// The inventory window: equipment, the bags, and the content of one bag.
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Game/Doll/GmPosseRoster.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/Inventory/InvBag.h"
#include "Vq/Ui/Game/Inventory/InvParts.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmRosterMsg.h"
#include "Vq/Ui/Msg/UiMsgChar.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

constexpr uint32_t KEYS_OF_BAGS = 4;

class CInventory final : public CUiPanel {
    enum : uint32_t { BAGS = 6, EQUIPMENT, SEPARATOR, ROSTER };  // lower codes are bag slots

public:
    void OnFrameCreate(bool isLocked) {
        m_isLocked = isLocked;
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        Create(BAGS, InvBagsProc(), FRAME_STYLE_MEASURED);
        Create(EQUIPMENT, InvEquipmentProc(), FRAME_STYLE_MEASURED);
        Create(ROSTER, GmPosseRosterProc(), FRAME_STYLE_MEASURED | (IsPage() ? HERO_ROSTER_STYLE_COLUMN : 0));
        Create(SEPARATOR, UiCtlSeparatorProc(),
               FRAME_STYLE_MEASURED | (IsPage() ? UI_CTL_SEPARATOR_STYLE_VERTICAL : 0));
        AreAllBagsOpen() ? Show(ITEM_BAG_SLOT_BASIC_LAST) : ShowRemembered();
        const AgentId agent = FrameSendMsg(Child(ROSTER), HERO_ROSTER_MSG_GET_AGENT);
        ShowAgent(agent ? agent : CharCliAgentGetControlled());
        for (uint32_t key = 0; key < KEYS_OF_BAGS; ++key)
            FrameRegisterHotKey(m_frame, CONST_KEY_BACKPACK + key, FRAME_KEY_ANY_MODIFIERS);
        FrameRegisterMsg(m_frame, UI_MSG_BAGS_SWAPPED, UI_MSG_BAG_REMOVED, UI_MSG_HERO_REMOVED);
    }

    void OnFrameGamepadQuery(Coord2f, FrameGamepadLanding& landing) override {
        landing.redirect = Child(m_current < BAGS ? m_current : BAGS);
    }
    void OnFrameKeyDown(const FrameMsgKey& key) override {
        const uint32_t bagSlot = key.key - CONST_KEY_BACKPACK;
        if (bagSlot >= KEYS_OF_BAGS || m_isLocked || !ItemCliBagGetItemId(bagSlot)) return;
        FrameNotify(m_frame, INV_NOTIFY_CLOSE_ALL_BAGS);
        Show(bagSlot);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(INV_MSG_ALL_BAGS_OPENED, [&] {
            if (m_current != ITEM_BAG_SLOTS) Show(ITEM_BAG_SLOT_BASIC_LAST);
        });
        msg.On(INV_MSG_ALL_BAGS_CLOSED, [&] { ShowRemembered(); });
        msg.On(INV_MSG_SHOW_BAG, [&](uint32_t bagSlot) {
            if (!AreAllBagsOpen()) Show(bagSlot);
        });
        msg.On(UI_MSG_BAGS_SWAPPED, [&](const UiBagsSwapped& swap) {
            if (swap.first == m_current || swap.second == m_current) SetCurrent(ITEM_BAG_SLOTS);
        });
        msg.On(UI_MSG_BAG_REMOVED, [&](const UiBag& gone) {
            if (gone.bagSlot == m_current) SetCurrent(ITEM_BAG_SLOTS);
        });
        msg.On(UI_MSG_HERO_REMOVED, [&](const CharHero* hero) {
            if (hero->agent == m_agent) ShowAgent(CharCliAgentGetControlled());
        });
        // The storage, which it comes from, then withdraws some.
        for (const auto* message : {&FRAME_MSG_DRAG_OVER, &FRAME_MSG_DROP})
            msg.On(*message, [](const FrameMsgDrag& drag, int32_t& result) {
                if (drag.kind == MOUSE_OP_DRAG_STORED_GOLD) result = GM_DROP_DISCARD;
            });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(BAGS, INV_BAGS_NOTIFY_CHOSEN, [&](uint32_t bagSlot) {
            if (m_isLocked) return;
            if (bagSlot != ITEM_BAG_SLOT_BASIC_LAST) FrameNotify(m_frame, INV_NOTIFY_CLOSE_ALL_BAGS);
            Show(bagSlot);
        });
        notify.On(BAGS, INV_BAGS_NOTIFY_HOVERED, [&](uint32_t bagSlot) { ShowForDrop(bagSlot); });
        notify.On(EQUIPMENT, INV_EQUIPMENT_NOTIFY_SETS,
                  [&] { FrameNotify(m_frame, INV_NOTIFY_TOGGLE_EQUIP_SETS); });
        notify.On(EQUIPMENT, INV_EQUIPMENT_NOTIFY_PVP_ITEMS,
                  [&] { FrameNotify(m_frame, INV_NOTIFY_TOGGLE_PVP_ITEMS); });
        notify.On(ROSTER, HERO_ROSTER_NOTIFY_SELECTED, [&](AgentId agent) { ShowAgent(agent); });
        if (notify.childCode < BAGS) notify.On(INV_BAG_NOTIFY_DRAG_DONE, [&] { DropOtherBags(); });
    }

    void Arrange(CFrameMargins& margins) override {
        IsPage() ? ArrangeBeside(margins) : ArrangeBelow(margins);
    }

private:
    // Whether the inventory is a page of the touch menu, which fills the screen.
    bool IsPage() const { return HasStyle(FRAME_STYLE_FILL_PARENT); }
    bool AreAllBagsOpen() const { return FrameNotify(m_frame, INV_NOTIFY_ARE_ALL_BAGS_OPEN); }

    void ShowAgent(AgentId agent) {
        m_agent = agent;
        FrameSendMsg(Child(EQUIPMENT), GM_MSG_SET_AGENT, agent);
        const CodedView title = TextEncodeId(TEXT_DLG_INVENTORY);
        FrameSetTitle(m_frame, agent == CharCliAgentGetControlled()
                                   ? title
                                   : TextEncodeId(TEXT_DLG_OF, title, CharCliAgentGetName(agent)));
    }

    void ShowRemembered() {
        if (const uint32_t remembered = PrefGetValue(PREF_VALUE_INVENTORY_BAG)) Show(remembered - 1);
    }
    void Show(uint32_t bagSlot) {
        if (bagSlot != m_current) SetCurrent(bagSlot);
    }

    void SetCurrent(uint32_t bagSlot) {
        const bool isThere = bagSlot <= ITEM_BAG_SLOT_BASIC_LAST && ItemCliBagGetItemId(bagSlot);
        const uint32_t before = std::exchange(m_current, isThere ? bagSlot : ITEM_BAG_SLOTS);
        if (before < BAGS && before != m_current) FrameDestroy(Child(before));
        FrameSendMsg(Child(BAGS), INV_BAGS_MSG_SET_CURRENT, m_current);
        FrameInvalidateLayout(m_frame);
        FrameInvalidateSize(m_frame);
        if (!isThere) return;
        if (const FrameId hidden = Child(bagSlot))
            FrameShow(hidden, true);
        else
            Create(bagSlot, InvBagProc(bagSlot), FRAME_STYLE_MEASURED);
        PrefSetValue(PREF_VALUE_INVENTORY_BAG, bagSlot + 1);
    }

    // The open bag may be the source of the drag, so it is only hidden until the drag has ended.
    void ShowForDrop(uint32_t bagSlot) {
        if (bagSlot == m_current || !ItemCliBagGetItemId(bagSlot) || AreAllBagsOpen()) return;
        if (const FrameId source = Child(m_current)) FrameShow(source, false);
        m_current = ITEM_BAG_SLOTS;
        SetCurrent(bagSlot);
    }
    void DropOtherBags() const {
        for (uint32_t bagSlot = 0; bagSlot < BAGS; ++bagSlot)
            if (bagSlot != m_current) FrameDestroy(Child(bagSlot));
    }

    FrameId GetBag() const { return m_current < BAGS ? Child(m_current) : FrameId(); }

    // The layout in one column, with the roster no wider than the rest. On a low screen the open bag stands
    // on the right.
    void ArrangeBelow(CFrameMargins& margins) const {
        constexpr float gap = 8, windowEdges = 64;
        const Coord2f equipment = FrameMeasureUnbounded(Child(EQUIPMENT)),
                      bags = FrameMeasureUnbounded(Child(BAGS)),
                      content = GetBag() ? FrameMeasureUnbounded(GetBag()) : Coord2f{};
        const float width = std::max(equipment.x, bags.x),
                    rosterHeight = Child(ROSTER) ? FrameMeasure(Child(ROSTER), {width, 0}).y : 0;
        const bool isTooTall =
            rosterHeight + equipment.y + bags.y + content.y + windowEdges > FrameGetScreenSize().y;
        if (GetBag() && isTooTall) {
            margins.Place(GetBag(), FRAME_MARGINS_TOP | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X);
            margins.Shrink(gap, FRAME_MARGINS_RIGHT);
        }
        if (Child(ROSTER)) {
            margins.PlaceCenteredRow(Child(ROSTER), {FrameExactly(width), FrameExactly(rosterHeight)});
            margins.Shrink(2, FRAME_MARGINS_TOP);
            margins.PlaceRow(Child(SEPARATOR));
        }
        margins.PlaceCenteredRow(Child(EQUIPMENT));
        margins.Shrink(5, FRAME_MARGINS_TOP);
        margins.PlaceCenteredRow(Child(BAGS));
        if (!GetBag() || isTooTall) return;
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        margins.PlaceCenteredRow(GetBag());
    }

    // The touch layout: the roster, then the equipment over the bags, then the open bag, all as large as
    // possible.
    void ArrangeBeside(CFrameMargins& margins) const {
        constexpr uint32_t column = FRAME_MARGINS_LEFT | FRAME_MARGINS_FILL_Y | FRAME_MARGINS_CONSUME_X;
        constexpr float gap = 5;
        for (const uint32_t child : {ROSTER, SEPARATOR})
            if (Child(child)) {
                margins.Place(Child(child), column);
                margins.Shrink(4, FRAME_MARGINS_LEFT);
            }
        const Coord2f equipment = FrameMeasureUnbounded(Child(EQUIPMENT)),
                      bags = FrameMeasureUnbounded(Child(BAGS));
        // The open bag gets as much width as equipment and bags.
        const RectF room = margins.GetRect();
        const float scale = std::min((room.Height() - gap) / (equipment.y + bags.y),
                                     (room.Width() - gap) / (2 * std::max(equipment.x, bags.x)));
        CFrameMargins left = margins;
        left.Place(Child(EQUIPMENT), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_Y,
                   {FrameExactly(equipment.x * scale), FrameExactly(equipment.y * scale)});
        left.Shrink(gap, FRAME_MARGINS_TOP);
        left.Place(Child(BAGS), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT,
                   {FrameExactly(bags.x * scale), FrameExactly(bags.y * scale)});
        margins.Shrink(std::max(equipment.x, bags.x) * scale + gap, FRAME_MARGINS_LEFT);
        margins.Place(GetBag(), FRAME_MARGINS_FILL);
    }

    uint32_t m_current = ITEM_BAG_SLOTS;  // whose content is shown
    bool m_isLocked = false;
    AgentId m_agent = 0;
};

}  // namespace

constinit const TFrameProc<bool> InvProc = FrameProcOf<CInventory>("Inv");
