// The four general bags, one below the other.
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/Inventory/InvBag.h"
#include "Vq/Ui/Msg/UiMsgItem.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

class CAggregateBags final : public CUiPanel {
public:
    void OnFrameCreate() {
        FrameRegisterMsg(m_frame, UI_MSG_BAG_ADDED, UI_MSG_BAGS_SWAPPED, UI_MSG_BAG_REMOVED,
                         UI_MSG_PREF_CHANGED);
        Build();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_BAG_ADDED, [&] { Build(); });
        msg.On(UI_MSG_BAGS_SWAPPED, [&] { Build(); });
        msg.On(UI_MSG_BAG_REMOVED, [&] { Build(); });
        msg.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) {
            if (flag.pref == PREF_FLAG_INVENTORY_ONE_GRID) Build();
        });
    }

    // When one bag in the common grid changes its size, those after it begin at another column.
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(INV_BAG_NOTIFY_RESIZED, [&] {
            for (uint32_t bagSlot = 0; bagSlot < ITEM_BAG_SLOT_BASIC_LAST; ++bagSlot)
                if (const FrameId bag = Child(bagSlot)) {
                    FrameInvalidateLayout(bag);
                    FrameInvalidateSize(bag);
                }
        });
    }

    void Arrange(CFrameMargins& margins) override {
        bool isFirst = true;
        for (uint32_t bagSlot = 0; bagSlot < ITEM_BAG_SLOT_BASIC_LAST; ++bagSlot) {
            const FrameId bag = Child(bagSlot);
            if (!bag) continue;
            if (!std::exchange(isFirst, false) && !m_isOneGrid) margins.Shrink(4, FRAME_MARGINS_TOP);
            const float height = FrameMeasure(bag, {margins.GetRect().Width(), 0}).y;
            // All slots of this bag may fit into the last row of the bag before it.
            constexpr float noRow = 1;
            if (height > noRow || !m_isOneGrid)
                margins.PlaceRow(bag, {.height = FrameExactly(height)});
            else
                margins.Place(bag, FRAME_MARGINS_TOP | FRAME_MARGINS_FILL_X,
                              {.height = FrameExactly(height)});
        }
    }

private:
    void Build() {
        m_isOneGrid = PrefGetFlag(PREF_FLAG_INVENTORY_ONE_GRID);
        const uint32_t styles = INV_BAG_STYLE_FLEX_COLUMNS |
                                (m_isOneGrid ? INV_BAG_STYLE_NO_TITLE | INV_BAG_STYLE_CONTINUOUS : 0);
        FrameDestroyChildren(m_frame);
        for (uint32_t bagSlot = 0; bagSlot < ITEM_BAG_SLOT_BASIC_LAST; ++bagSlot)
            if (ItemCliBagGetId(bagSlot)) Create(bagSlot, InvBagProc(bagSlot), styles | FRAME_STYLE_MEASURED);
        FrameInvalidateLayout(m_frame);
        FrameInvalidateSize(m_frame);
    }

    bool m_isOneGrid = false;
};
constinit const TFrameProc<> InvAggregateBagsProc = FrameProcOf<CAggregateBags>("InvAggregateBags");

class CAggregate final : public CUiPanel {
    enum { VIEW };

public:
    void OnFrameCreate(bool) {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
        const FrameId view = Create(VIEW, UiCtlViewProc({0, InvAggregateBagsProc()}),
                                    CTL_VIEW_STYLE_SCROLL_ON_RIGHT | FRAME_STYLE_MEASURED);
        CtlViewSetScrollStep(view, 50);
        FrameSetDefaultSize(m_frame, {240, 200});
        FrameSetMaxSize(m_frame, {665, 765});
    }
    void Arrange(CFrameMargins& margins) override { margins.Place(Child(VIEW), FRAME_MARGINS_FILL); }
};

}  // namespace

constinit const TFrameProc<bool> InvAggregateProc = FrameProcOf<CAggregate>("InvAggregate");
