#include "Vq/Ui/Game/Inventory/InvPlaces.h"

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Panels/GmRow.h"
#include "Vq/Ui/Msg/UiMsgItem.h"
#include "Vq/Ui/Msg/UiMsgTrade.h"

void CInvPlaces::Follow(uint32_t bagSlot) {
    m_bagSlot = bagSlot;
    FrameRegisterMsg(m_frame, UI_MSG_BAG_ADDED, UI_MSG_BAG_CONTENTS, UI_MSG_BAGS_SWAPPED, UI_MSG_BAG_REMOVED,
                     UI_MSG_BAG_RESIZED, UI_MSG_ITEM_IN_BAG, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_CHANGED,
                     UI_MSG_ITEM_SET_MASK, UI_MSG_TRADE_ITEM_OFFERED, UI_MSG_TRADE_ITEM_WITHDRAWN);
    Refresh();
}

void CInvPlaces::OnFrameShow(bool show) {
    if (show) Refresh();
}

void CInvPlaces::OnMessage(FrameMsg& msg) {
    const auto refreshIf = [&](bool concerns) {
        if (concerns) Refresh();
    };
    const auto onItem = [&](ItemId item) {
        refreshIf(ItemCliValidate(item) && ItemCliGetContainerBagSlot(item) == m_bagSlot);
    };
    const auto onBag = [&](const auto& news) { refreshIf(news.bagSlot == m_bagSlot); };
    msg.On(UI_MSG_BAG_ADDED, onBag);
    msg.On(UI_MSG_BAG_CONTENTS, onBag);
    msg.On(UI_MSG_BAG_REMOVED, onBag);
    msg.On(UI_MSG_BAG_RESIZED, onBag);
    msg.On(UI_MSG_BAGS_SWAPPED, [&](const UiBagsSwapped& swap) {
        refreshIf(swap.first == m_bagSlot || swap.second == m_bagSlot);
    });
    for (const auto* news : {&UI_MSG_ITEM_IN_BAG, &UI_MSG_ITEM_OUT_OF_BAG}) msg.On(*news, onBag);
    msg.On(UI_MSG_ITEM_CHANGED, onItem);
    msg.On(UI_MSG_ITEM_SET_MASK, [&](const UiItemSetMask& change) { onItem(change.item); });
    const auto lock = [&](ItemId item, bool isLocked) {
        if (ItemCliValidate(item) && ItemCliGetContainerBagSlot(item) == m_bagSlot)
            GmSend(GetPlace(ItemCliGetSlot(item)), INV_SLOT_MSG_SET_LOCKED, isLocked);
    };
    msg.On(UI_MSG_TRADE_ITEM_OFFERED, [&](ItemId item) { lock(item, true); });
    msg.On(UI_MSG_TRADE_ITEM_WITHDRAWN, [&](ItemId item) { lock(item, false); });
}

ItemId CInvPlaces::GetItem(uint32_t slot) const {
    const std::span<const ItemId> items = ItemCliBagGetItems(m_bagSlot);
    return slot < items.size() ? items[slot] : 0;
}

uint32_t CInvPlaces::CountPlaces() const { return ItemCliBagGetSlotCount(m_bagSlot); }

void CInvPlaces::Refresh() {
    const uint32_t count = CountPlaces();
    const bool isResized = count != m_placeCount;
    while (m_placeCount > count) FrameDestroy(GetPlace(--m_placeCount));
    for (; m_placeCount < count; ++m_placeCount)
        if (const FrameRecipe place = MakePlace(m_placeCount)) Create(PLACE_FIRST + m_placeCount, place);
    for (uint32_t slot = 0; slot < count; ++slot)
        if (const FrameId place = GetPlace(slot)) ShowItem(place, GetItem(slot));
    if (!isResized) return;
    FrameInvalidateLayout(m_frame);
    FrameInvalidateSize(m_frame);
    FrameNotify(m_frame, INV_BAG_NOTIFY_RESIZED);
}
