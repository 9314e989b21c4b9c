#include "Vq/Ui/Game/ItemParts/GmItemCursor.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"

static FrameId Begin(CGmDrag& drag, EGmDrag kind, ItemId item) {
    constexpr Coord2f size = {39, 48};
    constexpr uint32_t style =
        GM_CTL_ITEM_STYLE_NO_BACKGROUND | GM_CTL_ITEM_STYLE_COUNT | GM_CTL_ITEM_STYLE_NO_TIP;
    const FrameId picture = drag.Begin(
        {.kind = kind, .data = item, .picture = GmCtlItemImageProc({style, {item}}), .size = size});
    // The slot below shows through, with its highlight.
    if (picture) FrameSetOpacity(picture, 0.7f);
    return picture;
}

void GmItemBeginDrag(CGmDrag& drag, ItemId item) {
    const bool isBag = ItemCliGetData(item).type == ITEM_TYPE_BAG;
    Begin(drag, isBag ? MOUSE_OP_DRAG_BAG : MOUSE_OP_DRAG_ITEM, item);
}

void GmItemBeginTradeDrag(CGmDrag& drag, ItemId item, uint32_t quantity) {
    if (const FrameId picture = Begin(drag, MOUSE_OP_DRAG_TRADE_ITEM, item))
        FrameSendMsg(picture, GM_CTL_ITEM_MSG_SET_COUNT, quantity);
}
