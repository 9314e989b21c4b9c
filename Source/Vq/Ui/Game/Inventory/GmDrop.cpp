// Throwing gold, items and bags on the ground.
#include "Base/Rtl/Time.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameInputMsg.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/ItemParts/GmSplit.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"

namespace {

// For so long after a trade the player is asked before he drops an item, since that is often a trick to cheat
// him.
constexpr uint32_t AFTER_TRADE_MS = 60'000;

class CDrops {
public:
    explicit CDrops(IGmView& view) : m_view(view) {
        view.On(FRAME_MSG_DRAG_OVER, [this](const FrameMsgDrag& drag, int32_t& result) {
            if (CanDrop(drag)) result = GM_DROP_DISCARD;
        });
        view.On(FRAME_MSG_DROP, [this](const FrameMsgDrag& drag, int32_t& result) {
            if (!CanDrop(drag)) return;
            result = GM_DROP_DISCARD;
            drag.kind == MOUSE_OP_DRAG_GOLD ? AskForGold() : AskForItem(*drag.data.Get<ItemId>());
        });
        view.On(CONTROL_CONFIRM_DROP, DLG_MSG_NOTIFY_YES, [&] {
            const ItemId item = FrameGetUserData<ItemId>(view.children.Get(CONTROL_CONFIRM_DROP));
            if (ItemCliValidate(item)) CharCliDropItem(item, 1);
        });
        view.On(CONTROL_DROP_GOLD, SPLIT_NOTIFY_CHOSEN, [](const GmSplitResult& split) {
            if (split.quantity) CharCliDropGold(split.quantity);
        });
        view.On(CONTROL_DROP_QUANTITY, SPLIT_NOTIFY_CHOSEN, [](const GmSplitResult& split) {
            if (ItemCliValidate(split.item)) CharCliDropItem(split.item, split.quantity);
        });
        view.On(DLG_TRADE, TRADE_NOTIFY_COMPLETED, [this] { m_lastTradeMs = TimeGetMs(); });
    }

private:
    bool CanDrop(const FrameMsgDrag& drag) const {
        // Something that is dropped over a window isn't thrown on the ground behind it.
        if (!m_view.isGameMap || m_view.IsInCinematic() || drag.isCovered) return false;
        if (drag.kind == MOUSE_OP_DRAG_GOLD) return true;
        if (drag.kind != MOUSE_OP_DRAG_ITEM && drag.kind != MOUSE_OP_DRAG_BAG) return false;
        const ItemId* item = drag.data.Get<ItemId>();
        if (!item || !ItemCliValidate(*item)) return false;
        return drag.kind == MOUSE_OP_DRAG_ITEM ? !(ItemCliGetData(*item).flags & ITEM_FLAG_BOUND)
                                               : GmItemIsSpareBag(*item);
    }

    void Ask(uint32_t code, const FrameRecipe& question) const {
        m_view.children.ReplaceWithWindow(code, question, FRAME_STYLE_POPUP | FRAME_STYLE_MODAL);
    }

    void AskForGold() const {
        if (ItemCliGetGold() <= 1)
            CharCliDropGold(1);
        else
            Ask(CONTROL_DROP_GOLD, GmGoldSplitProc({0, TEXT_DROP_HOW_MUCH, TEXT_DROP_GOLD}));
    }

    void AskForItem(ItemId item) const {
        if (ItemCliGetQuantity(item) > 1)
            return Ask(CONTROL_DROP_QUANTITY, GmItemSplitProc({item, TEXT_DROP_HOW_MANY, TEXT_DROP}));
        const bool isTrading = m_view.children.Send(DLG_TRADE, TRADE_MSG_IS_TRADING);
        const bool hasTraded = m_lastTradeMs && TimeGetMs() - *m_lastTradeMs < AFTER_TRADE_MS;
        if (!isTrading && !hasTraded) {
            CharCliDropItem(item, 1);
            return;
        }
        const auto text = isTrading ? TEXT_DROP_IN_TRADE : TEXT_DROP_AFTER_TRADE;
        FrameSetUserData(m_view.Ask(CONTROL_CONFIRM_DROP, TextEncodeId(text, ItemCliGetName(item, 0)),
                                    DLG_MSG_STYLE_ICON_INFO),
                         item);
    }

    IGmView& m_view;
    std::optional<uint32_t> m_lastTradeMs;
};

}  // namespace

std::shared_ptr<void> GmDropJoin(IGmView& view) { return std::make_shared<CDrops>(view); }
