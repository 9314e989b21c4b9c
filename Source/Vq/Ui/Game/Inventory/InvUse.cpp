#include "Vq/Ui/Game/Inventory/InvUse.h"

#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Game/ItemParts/InvSlot.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

HGrTexture GetDyeOverlay(const ItemData& dye) {
    const HGrTexture drop = UiArtLoadTexture(PICTURE_TOOL_DYE, GR_TEXTURE_ENABLE_MODIFICATION);
    if (!ConstItemColorIsIdentity(dye.dye, dye.flags))
        GrTextureAdjust(drop, ConstItemColorGetAdjust(dye.dye, dye.flags, dye.material));
    return drop;
}

void UseOn(FrameId place, EGmDrag kind, const HGrTexture& overlay = {}) {
    FrameSendMsg(place, INV_SLOT_MSG_BEGIN_TOOL_DRAG, {kind, overlay});
}

void UseKit(FrameId place, ItemId kit) {
    switch (ItemCliGetTool(kit)) {
        case ITEM_TOOLS: return;
        case ITEM_TOOL_BY_ITSELF: ItemCliOpenItem(kit); break;
        case ITEM_TOOL_SALVAGE_EXPERT:
        case ITEM_TOOL_SALVAGE:
        case ITEM_TOOL_SALVAGE_UPGRADES: UseOn(place, MOUSE_OP_DRAG_TOOL_SALVAGE); break;
        case ITEM_TOOL_DYE_REMOVER:
            UseOn(place, MOUSE_OP_DRAG_TOOL_APPLY, UiArtLoadTexture(PICTURE_TOOL_SOAP));
            break;
        default: UseOn(place, MOUSE_OP_DRAG_TOOL_APPLY, UiArtLoadTexture(PICTURE_CURSOR_SALVAGE));
    }
    UiPlaySound(SOUND_KIT_TAKEN);
}

void Use(FrameId place, ItemId item) {
    const ItemData& data = ItemCliGetData(item);
    switch (data.type) {
        case ITEM_TYPE_COMPONENT:
            return UseOn(place, MOUSE_OP_DRAG_TOOL_UPGRADE, UiArtLoadTexture(PICTURE_CURSOR_SALVAGE));
        case ITEM_TYPE_USABLE:
        case ITEM_TYPE_SCROLL:
        case ITEM_TYPE_GIFT:
        case ITEM_TYPE_FIGURINE:
        case ITEM_TYPE_BOOK: return ItemCliOpenItem(item);
        case ITEM_TYPE_DYE:
            UseOn(place, MOUSE_OP_DRAG_TOOL_DYE, GetDyeOverlay(data));
            return UiPlaySound(SOUND_DYE_TAKEN);
        case ITEM_TYPE_QUEST:
            return UseOn(place, MOUSE_OP_DRAG_TOOL_GADGET, UiArtLoadTexture(PICTURE_TOOL_DYE));
        case ITEM_TYPE_KIT: return UseKit(place, item);
        default: return;
    }
}

}  // namespace

void InvUseItem(FrameId place, ItemId item) {
    if (!ItemCliValidate(item)) return;
    if (ItemCliGetData(item).flags & ITEM_FLAG_USABLE) return Use(place, item);
    if (ItemCliIsEquippable(item)) {
        const AgentId wearer = FrameBroadcastMsg(UI_MSG_INV_USE_TARGET_QUERY);
        return FrameBroadcastMsg(UI_MSG_ITEM_USE_ON_AGENT,
                                 {item, wearer ? wearer : CharCliAgentGetControlled()});
    }
    if (ItemCliGetData(item).type == ITEM_TYPE_BAG) ItemCliEquipBag(item, ITEM_BAG_SLOT_ANY);
}
