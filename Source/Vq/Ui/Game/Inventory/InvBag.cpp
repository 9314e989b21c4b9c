#include "Vq/Ui/Game/Inventory/InvBag.h"

#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Text.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Trade/Cli/TradeCli.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Inventory/InvUse.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

bool IsOffered(ItemId item) {
    const TArray<TradeItem>& offer = TradeCliGetPlayerOffer().items;
    return item && std::ranges::find(offer, item, &TradeItem::item) != offer.end();
}

class CInvBag final : public CInvPlaces {
    static constexpr Coord2f PLACE = {39, 48}, PITCH = {41, 50};
    static constexpr uint32_t COLUMNS = 5;

public:
    static FrameRecipe Base(uint32_t, uint32_t& styles) {
        return styles & INV_BAG_STYLE_NO_TITLE ? FrameRecipe() : UiCtlBagFrameProc();
    }

    void OnFrameCreate(uint32_t bagSlot) {
        FrameIgnoreMouse(m_frame);
        Follow(bagSlot);
        if (!HasStyle(INV_BAG_STYLE_CONTINUOUS))
            FrameAddClass(m_frame, UiCtlPanelProc().WithFlags(UI_CTL_PANEL_OUTLINE));
        FrameRegisterMsg(m_frame, FRAME_MSG_KEY_REMAP);
        ShowTitle();
    }

    void OnFrameKeyRemap() override { ShowTitle(); }
    void OnFrameGamepadQuery(Coord2f, FrameGamepadLanding& landing) override {
        landing.redirect = GetPlace(0);
    }

    void OnMessage(FrameMsg& msg) override {
        CInvPlaces::OnMessage(msg);
        msg.On(INV_BAG_MSG_TAKE, [&](const InvItemDrop& drop) { Take(drop, ITEM_SLOT_ANY); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const uint32_t slot = GetSlot(notify);
        notify.On(INV_SLOT_NOTIFY_PAGE_DROP, [&](const GmPageDrag& drop) {
            if (ItemCliValidate(drop.book)) ItemCliBookTakePage(drop.book, drop.page, GetBagSlot(), slot);
        });
        notify.On(INV_SLOT_NOTIFY_ITEM_DROP, [&](const InvItemDrop& drop) { Take(drop, slot); });
        notify.On(INV_SLOT_NOTIFY_DOUBLE_CLICK, [&] {
            const ItemId seen = FrameSendMsg(notify.frame, GM_CTL_ITEM_MSG_GET_ID);
            Refresh();
            if (seen == GetItem(slot)) InvUseItem(notify.frame, seen);
        });
        notify.On(INV_SLOT_NOTIFY_DRAG_DONE, [&] { FrameNotify(m_frame, INV_BAG_NOTIFY_DRAG_DONE); });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float scale = GetScale(layout.size);
        const Grid grid = GetGrid(layout.size.x, scale);
        const float margin = HasStyle(INV_BAG_STYLE_CONTINUOUS) ? (grid.offset ? 0 : 2) : 4;
        const float top = layout.size.y - margin * scale - (grid.offset ? 0 : PLACE.y * scale);
        for (uint32_t slot = 0; slot < GetPlaceCount(); ++slot) {
            const uint32_t cell = slot + grid.offset;
            const auto column = static_cast<float>(cell % grid.columns),
                       row = static_cast<float>(cell / grid.columns);
            FrameSetPosSize(GetPlace(slot), {4 + PITCH.x * scale * column, top - PITCH.y * scale * row},
                            PLACE * scale);
        }
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = MeasureGrid(available.x, 1);
    }

private:
    struct Grid {
        uint32_t columns = COLUMNS, offset = 0;
    };

    void ShowItem(FrameId place, ItemId item) override {
        constexpr uint32_t flags = INV_SLOT_FLAG_TAKES_EMPTY_BAG | INV_SLOT_FLAG_TAKES_ITEM |
                                   INV_SLOT_FLAG_NO_SWAP_EQUIPPED | INV_SLOT_FLAG_SHOW_QUANTITY;
        const bool isInSet = ItemCliValidate(item) && ItemCliGetEquipSetMask(item);
        FrameSendMsg(place, INV_SLOT_MSG_SET_ITEM, item);
        FrameSendMsg(place, INV_SLOT_MSG_SET_FLAGS, isInSet ? flags | INV_SLOT_FLAG_WEAPON_SET : flags);
        FrameSendMsg(place, INV_SLOT_MSG_SET_LOCKED, IsOffered(item));
    }

    void Take(const InvItemDrop& drop, uint32_t slot) const {
        FrameBroadcastMsg(UI_MSG_ITEM_MOVE, {drop.item, GetBagSlot(), slot, drop.isSplit});
    }

    void ShowTitle() const {
        const uint32_t bagSlot = GetBagSlot();
        const ItemId bag = ItemCliBagGetItemId(bagSlot);
        if (HasStyle(INV_BAG_STYLE_NO_TITLE) || !ItemCliIsBasicBagSlot(bagSlot) || !ItemCliValidate(bag))
            return;
        FrameSetTitle(m_frame, ItemCliGetName(bag, ITEM_NAME_WITH_QUANTITY));
        FrameSetHotkeyText(m_frame, bagSlot < ITEM_BAG_SLOT_BASIC_LAST
                                        ? UiInputGetKeyName(CONST_KEY_BACKPACK + bagSlot)
                                        : TextEncodeId(TEXT_ID_EMPTY));
    }

    // In the touch layout the grid fills its frame, since a finger needs larger slots.
    float GetScale(Coord2f size) const {
        if (!GmViewIsTouchLayout()) return 1;
        const Coord2f natural = MeasureGrid(FRAME_LENGTH_UNBOUNDED, 1);
        return std::min(size.x / natural.x, size.y / natural.y);
    }

    Grid GetGrid(float width, float scale) const {
        Grid grid;
        if (HasStyle(INV_BAG_STYLE_FLEX_COLUMNS) && width < FRAME_LENGTH_UNBOUNDED)
            grid.columns = std::max(static_cast<uint32_t>(width / (PITCH.x * scale)), COLUMNS);
        if (!HasStyle(INV_BAG_STYLE_CONTINUOUS)) return grid;
        for (uint32_t below = 0; below < GetBagSlot(); ++below) grid.offset += ItemCliBagGetSlotCount(below);
        grid.offset %= grid.columns;
        return grid;
    }

    Coord2f MeasureGrid(float width, float scale) const {
        const Grid grid = GetGrid(width, scale);
        const uint32_t begun = grid.offset ? grid.columns - grid.offset : 0,
                       count = GetPlaceCount() > begun ? GetPlaceCount() - begun : 0,
                       rows = (count + grid.columns - 1) / grid.columns;
        const float margin = HasStyle(INV_BAG_STYLE_CONTINUOUS) ? 0 : 6;
        return {scale * (PITCH.x * static_cast<float>(grid.columns) + 6),
                rows ? scale * (PITCH.y * static_cast<float>(rows) + margin) : 1};
    }
};

}  // namespace

constinit const TFrameProc<uint32_t> InvBagProc = FrameProcOf<CInvBag>("InvBag");
