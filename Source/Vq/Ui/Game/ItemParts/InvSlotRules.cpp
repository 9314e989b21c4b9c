#include "Vq/Ui/Game/ItemParts/InvSlotRules.h"

#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"

namespace {

// The slot of a bag in use; for other items ITEM_BAG_SLOTS.
uint32_t GetBagSlot(ItemId item) {
    return ItemCliValidate(item) ? ItemCliGetBagSlot(item).bagSlot : ITEM_BAG_SLOTS;
}

EInvAnswer AnswerSalvage(ItemId target, ItemId kit) {
    constexpr uint32_t precious = ITEM_FLAG_RARE | ITEM_FLAG_UNCOMMON;
    const ItemData& data = ItemCliGetData(target);
    switch (data.type) {
        case ITEM_TYPE_BAG:
        case ITEM_TYPE_USABLE:
        case ITEM_TYPE_KEY:
        case ITEM_TYPE_KIT:
        case ITEM_TYPE_SCROLL: return INV_ANSWER_REFUSED;
        default: break;
    }
    if (data.flags & ITEM_FLAG_PVP || ItemCliGetUpgradeTargetType(target) != ITEM_TYPE_NONE)
        return INV_ANSWER_REFUSED;

    const EItemTool tool = ItemCliGetTool(kit);
    const bool hasUpgrades = data.flags & ITEM_FLAGS_UPGRADED;
    const bool yieldsMaterials = tool != ITEM_TOOL_SALVAGE_UPGRADES && GmItemHasMaterials(target);
    if (!yieldsMaterials && (data.flags & ITEM_FLAG_UNIDENTIFIED || !hasUpgrades)) return INV_ANSWER_REFUSED;
    const bool isPlain = yieldsMaterials && !hasUpgrades && !(data.flags & precious);
    return tool == ITEM_TOOL_SALVAGE || isPlain ? INV_ANSWER_SALVAGE : INV_ANSWER_SALVAGE_WITH_CARE;
}

EInvAnswer AnswerTool(ItemId target, EGmDrag kind, ItemId tool) {
    if (kind == MOUSE_OP_DRAG_TOOL_DYE) return GmDyeIsDyeable(target) ? INV_ANSWER_DYE : INV_ANSWER_REFUSED;
    if (!target || target == tool) return INV_ANSWER_REFUSED;
    if (kind == MOUSE_OP_DRAG_TOOL_APPLY) return INV_ANSWER_APPLY;
    if (kind == MOUSE_OP_DRAG_TOOL_SALVAGE) return AnswerSalvage(target, tool);
    const bool isInscription = ItemCliGetData(tool).flags & ITEM_FLAG_INSCRIPTION,
               isInscribable = ItemCliGetData(target).flags & ITEM_FLAG_INSCRIBABLE;
    return ItemCliCanApplyComponent(target, tool) && (!isInscription || isInscribable) ? INV_ANSWER_UPGRADE
                                                                                       : INV_ANSWER_REFUSED;
}

}  // namespace

bool InvSlotOpensFor(ItemId placeItem, ItemId dragged) {
    return GetBagSlot(placeItem) != ITEM_BAG_SLOT_BASIC_LAST || !ItemCliValidate(dragged) ||
           ItemCliIsEquippable(dragged);
}

EInvAnswer InvSlotGetAnswer(const InvPlace& place, EGmDrag kind, ItemId dragged) {
    const ItemId item = ItemCliValidate(place.item) ? place.item : 0;
    const auto has = [&](uint32_t flag) { return (place.flags & flag) != 0; };
    if (kind == MOUSE_OP_DRAG_PAGE) return item ? INV_ANSWER_REFUSED : INV_ANSWER_PLACE;
    if (!ItemCliValidate(dragged)) return INV_ANSWER_REFUSED;

    const EInvAnswer otherwise = GetBagSlot(item) != ITEM_BAG_SLOTS ? INV_ANSWER_OPEN : INV_ANSWER_REFUSED;
    bool isTaken = false;
    switch (kind) {
        case MOUSE_OP_DRAG_ITEM:
            if (ItemCliGetTypeClass(dragged) & place.classMask && !has(INV_SLOT_FLAG_NO_DRAG))
                return INV_ANSWER_WEAR;
            isTaken = has(INV_SLOT_FLAG_TAKES_ITEM) && !(item && has(INV_SLOT_FLAG_NO_SWAP_EQUIPPED) &&
                                                         ItemCliGetEquipSlot(dragged) != ITEM_EQUIP_NONE);
            break;
        case MOUSE_OP_DRAG_BAG:
            isTaken = has(ItemCliGetBagSlot(dragged).itemCount ? INV_SLOT_FLAG_TAKES_FULL_BAG
                                                               : INV_SLOT_FLAG_TAKES_EMPTY_BAG);
            break;
        case MOUSE_OP_DRAG_TOOL_UPGRADE:
        case MOUSE_OP_DRAG_TOOL_DYE:
        case MOUSE_OP_DRAG_TOOL_APPLY:
        case MOUSE_OP_DRAG_TOOL_SALVAGE: {
            const EInvAnswer answer = AnswerTool(item, kind, dragged);
            return answer ? answer : otherwise;
        }
        default: return INV_ANSWER_REFUSED;
    }
    if (!isTaken || dragged == item) return otherwise;
    return InvSlotOpensFor(item, dragged) ? INV_ANSWER_PLACE : INV_ANSWER_REFUSED;
}
