#include "Vq/Ui/Game/ItemParts/InvSlotTools.h"

#include "Engine/Frame/Input/FrameCursor.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

// The index of the place that the upgrade goes to in ITEM_UPGRADE_FLAGS, or their number.
uint32_t GetUpgradePlace(ItemId upgrade) {
    const uint32_t flags = ItemCliGetData(upgrade).flags;
    return static_cast<uint32_t>(
        std::ranges::find_if(ITEM_UPGRADE_FLAGS, [&](uint32_t flag) { return flags & flag; }) -
        ITEM_UPGRADE_FLAGS);
}

FileId GetUpgradeSound(EItemType target, uint32_t place) {
    if (place > 1) return SOUND_UPGRADE;
    switch (target) {
        case ITEM_TYPE_HAMMER: return place ? SOUND_UPGRADE_HAMMER_GRIP : SOUND_UPGRADE_HAMMER_HEAD;
        case ITEM_TYPE_BOW: return place ? SOUND_UPGRADE_BOW_GRIP : SOUND_UPGRADE_BOW_NOCK;
        case ITEM_TYPE_GLAIVE: return place ? SOUND_UPGRADE_GLAIVE_GRIP : SOUND_UPGRADE_GLAIVE_SOCKET;
        case ITEM_TYPE_STAFF: return place ? SOUND_UPGRADE_STAFF_GRIP : SOUND_UPGRADE_STAFF_COLLAR;
        case ITEM_TYPE_SWORD:
        case ITEM_TYPE_KNIVES: return place ? SOUND_UPGRADE_BLADE_GRIP : SOUND_UPGRADE_BLADE_GUARD;
        case ITEM_TYPE_FLAIL:
        case ITEM_TYPE_JAVELIN: return SOUND_UPGRADE_STAFF_GRIP;
        default: return SOUND_UPGRADE;
    }
}

}  // namespace

void InvSlotUseTool(EInvAnswer answer, ItemId tool, ItemId target) {
    switch (answer) {
        case INV_ANSWER_UPGRADE: {
            const uint32_t place = GetUpgradePlace(tool);
            UiPlaySound(GetUpgradeSound(ItemCliGetUpgradeTargetType(tool), place));
            return FrameBroadcastMsg(UI_MSG_UPGRADE_REQUEST, {place, target, tool});
        }
        case INV_ANSWER_DYE:
            // A dye's colours are tried on the character's doll, so only for items that can be worn.
            if (ItemTypeGetEquipSlot(ItemCliGetData(target).type) != ITEM_EQUIP_NONE)
                return FrameBroadcastMsg(UI_MSG_DYE_OPEN, {tool, target});
            ItemCliDyeItem(target, {&tool, 1});
            return UiPlaySound(SOUND_ITEM_DYED);
        case INV_ANSWER_APPLY: ItemCliApplyKit(tool, target); return UiPlaySound(SOUND_TOOL_USED);
        case INV_ANSWER_SALVAGE:
        case INV_ANSWER_SALVAGE_WITH_CARE:
            if (!ItemCliGetInventoryOf(target)) return;
            FrameBroadcastMsg(UI_MSG_ITEM_USE_TARGET, {target, tool});
            return UiPlaySound(SOUND_TOOL_USED);
        default: return;
    }
}

std::function<void(int32_t)> InvSlotGetToolCursors(FrameId source, EGmDrag kind, const HGrTexture& overlay) {
    return [=](int32_t answer) {
        const bool isSalvage = kind == MOUSE_OP_DRAG_TOOL_SALVAGE;
        const PictureAsset& art = !isSalvage                               ? PICTURE_CURSOR_TOOL
                                  : answer == INV_ANSWER_SALVAGE_WITH_CARE ? PICTURE_CURSOR_SALVAGE_WITH_CARE
                                                                           : PICTURE_CURSOR_SALVAGE;
        FrameSetCursorArt(source, art, {0, 0});
        if (overlay && !isSalvage) FrameAddCursorOverlayTexture(source, overlay);
        if (!answer) FrameAddCursorOverlay(source, PICTURE_CURSOR_REFUSED);
    };
}
