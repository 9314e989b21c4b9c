#include "Base/Services/Color.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Const/ConstItemColor.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Looks/DyeParts.h"
#include "Vq/Ui/Game/Looks/LooksDoll.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

constexpr EDollPreset GetFraming(EItemEquipSlot slot) {
    switch (slot) {
        case ITEM_EQUIP_PRIMARY_HAND: return DOLL_PRESET_RIGHT_ARM;
        case ITEM_EQUIP_SECONDARY_HAND: return DOLL_PRESET_LEFT_ARM;
        case ITEM_EQUIP_CHEST:
        case ITEM_EQUIP_COSTUME: return DOLL_PRESET_CHEST;
        case ITEM_EQUIP_LEGS: return DOLL_PRESET_LEGS;
        case ITEM_EQUIP_HELM:
        case ITEM_EQUIP_COSTUME_HAT: return DOLL_PRESET_HEAD;
        case ITEM_EQUIP_BOOTS: return DOLL_PRESET_FEET;
        case ITEM_EQUIP_GLOVES: return DOLL_PRESET_HAND;
        default: ASSERT_NO_CASE(slot);
    }
}

EItemEquipSlot GetSlot(ItemId item) {
    return ItemCliValidate(item) ? ItemTypeGetEquipSlot(ItemCliGetData(item).type) : ITEM_EQUIP_NONE;
}

uint32_t GetBackdrop(uint16_t mix) {
    if (!mix) return LOOKS_BACKGROUND_COLOR;
    ColorRgb colors[ITEM_DYE_MIX_MAX];
    size_t count = 0;
    for (uint32_t rest = mix; rest; rest >>= 4)
        colors[count++] = ConstColorBlend(ConstItemGetMaterialColor(rest & 0xF, 0));
    const ColorRgb color = ColorMixDyes({colors, count});
    return 0xFFu << 24 | uint32_t{color.r} << 16 | uint32_t{color.g} << 8 | color.b;
}

class CDyePreview final : public CFrameClass {
public:
    static FrameRecipe Base(ItemId) {
        return LooksDollProc(CHAR_VISIBLE_IN_OUTPOST).WithFlags(LOOKS_DOLL_KEEPS_CLOTHES);
    }

    void OnFrameCreate(ItemId item) {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_DELETED);
        SetItem(item);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(DYE_PREVIEW_MSG_SET_MIX, [&](uint16_t mix) {
            m_mix = mix;
            ShowItem();
            SendToBase(DOLL_MSG_SET_BACKGROUND_COLOR, {GetBackdrop(mix)});
        });
        msg.On(FRAME_MSG_DRAG_OVER, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (GetDyeable(drag)) result = DYE_DROP_TAKEN;
        });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            const ItemId item = GetDyeable(drag);
            if (!item) return;
            result = DYE_DROP_TAKEN;
            Change(item);
        });
        msg.On(UI_MSG_ITEM_OUT_OF_BAG, [&](const UiItemInBag& gone) {
            if (gone.item == m_item) Change(0);
        });
        msg.On(UI_MSG_ITEM_DELETED, [&](ItemId item) {
            if (item == m_item) Change(0);
        });
    }

private:
    static ItemId GetDyeable(const FrameMsgDrag& drag) {
        const ItemId* item = drag.kind == MOUSE_OP_DRAG_ITEM ? drag.data.Get<ItemId>() : nullptr;
        return item && GmDyeCanPreview(*item) ? *item : 0;
    }

    void Change(ItemId item) {
        SetItem(item);
        FrameNotify(m_frame, DYE_NOTIFY_ITEM_CHANGED, item);
    }
    void SetItem(ItemId item) {
        m_item = item;
        const EItemEquipSlot slot = GetSlot(item);
        constexpr uint32_t COSTUMES = 1u << ITEM_EQUIP_COSTUME | 1u << ITEM_EQUIP_COSTUME_HAT;
        const uint32_t its = slot == ITEM_EQUIP_NONE ? 0 : 1u << slot;
        // Takes the costume off, which would hide a piece of armour.
        const bool isUnder = its && !(its & COSTUMES) && !GmItemIsHandMask(its);
        SendToBase(LOOKS_DOLL_MSG_LEAVE_SLOTS, isUnder ? its | COSTUMES : its);
        ShowItem();
    }

    void ShowItem() {
        const EItemEquipSlot slot = GetSlot(m_item);
        if (slot == ITEM_EQUIP_NONE) return;
        const EDollPreset framing = GetFraming(slot);
        SendToBase(DOLL_MSG_SET_EQUIP_SLOT, {m_item, slot, m_mix});
        SendToBase(DOLL_MSG_SET_INTERACTION, {.hasCursor = true, .zoomPreset = framing});
        SendToBase(DOLL_MSG_SET_FRAMING, {framing});
        // Setting the interaction has cleared the mouse flags.
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
    }

    ItemId m_item = 0;
    uint16_t m_mix = 0;
};

}  // namespace

bool GmDyeCanPreview(ItemId item) { return GmDyeIsDyeable(item) && GetSlot(item) != ITEM_EQUIP_NONE; }

constinit const TFrameProc<ItemId> GmDyePreviewProc = FrameProcOf<CDyePreview>("GmDyePreview");
