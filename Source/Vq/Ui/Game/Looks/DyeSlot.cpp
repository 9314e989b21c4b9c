#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Const/ConstItemColor.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/Looks/DyeParts.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

class CDyeSlot final : public CFrameClass {
public:
    static FrameRecipe Base() { return GmCtlItemImageProc({GM_CTL_ITEM_STYLE_NO_TIP}); }

    void OnFrameCreate(ItemId dye) {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAGS_DEFAULT | FRAME_MOUSE_FLAG_DROP, 0);
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_DELETED);
        Show(dye);
    }

    // The dye leaves the slot at once, so dropping it outside the window takes it out.
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT || !m_dye) return;
        constexpr uint32_t style = GM_CTL_ITEM_STYLE_NO_BACKGROUND | GM_CTL_ITEM_STYLE_DIMMED;
        m_dragged = m_dye;
        m_drag.Begin({.kind = MOUSE_OP_DRAG_DYE,
                      .data = m_dye,
                      .picture = GmCtlItemImageProc({style, {m_dye}}),
                      .size = {52, 64}});
        Change(0);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(DYE_SLOT_MSG_CLEAR, [&] { Show(0); });
        msg.On(FRAME_MSG_DRAG_OVER, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (!GetDye(drag)) return;
            result = DYE_DROP_TAKEN;
            Highlight(true);
        });
        msg.On(FRAME_MSG_DRAG_HOVER, [&](bool isOver) {
            if (!isOver) Highlight(false);
        });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            Highlight(false);
            const ItemId dye = GetDye(drag);
            if (!dye) return;
            result = DYE_DROP_TAKEN;
            Change(dye);
        });
        msg.On(UI_MSG_ITEM_OUT_OF_BAG, [&](const UiItemInBag& gone) { LetGo(gone.item); });
        msg.On(UI_MSG_ITEM_DELETED, [&](ItemId item) { LetGo(item); });
        m_drag.OnMessage(msg, [&](const FrameMsgDrag&) { m_dragged = 0; });
    }

private:
    // The dragged dye, or 0 if it is anything else.
    static ItemId GetDye(const FrameMsgDrag& drag) {
        const bool isOfKind = drag.kind == MOUSE_OP_DRAG_DYE || drag.kind == MOUSE_OP_DRAG_ITEM;
        const ItemId* item = isOfKind ? drag.data.Get<ItemId>() : nullptr;
        return item && GmDyeIsDye(*item) ? *item : 0;
    }

    void LetGo(ItemId gone) {
        if (gone == m_dragged) m_drag.Cancel();
        if (gone == m_dye) Change(0);
    }

    void Change(ItemId dye) {
        Show(dye);
        FrameNotify(m_frame, DYE_NOTIFY_SLOT_CHANGED, dye);
    }

    void Show(ItemId dye) {
        m_dye = dye;
        SendToBase(GM_CTL_ITEM_MSG_SET_ITEM, {dye});
        if (!dye) return FrameClearTip(m_frame);
        CodedString names(TextEncodeId(TEXT_ID_EMPTY));
        for (uint32_t rest = ItemCliGetComponents(dye).value_or(0), count = 0; rest; rest >>= 4, ++count) {
            if (count) TextAppendId(names, TEXT_ID_SEPARATOR);
            TextAppendId(names, ConstItemGetColorText(rest & 0xF));
        }
        FrameSetTip(m_frame, 0, UiTipTextProc(names));
        FrameSetTipPlacement(m_frame, FRAME_TIP_RIGHT | FRAME_TIP_TOP, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT,
                             {-20, -20});
    }

    void Highlight(bool isOn) {
        SendToBase(GM_CTL_ITEM_MSG_SET_STYLE,
                   GM_CTL_ITEM_STYLE_NO_TIP | (isOn ? uint32_t{GM_CTL_ITEM_STYLE_FRAME_1} : 0));
    }

    ItemId m_dye = 0, m_dragged = 0;
    CGmDrag m_drag{m_frame};
};

}  // namespace

bool GmDyeIsDye(ItemId item) {
    return ItemCliValidate(item) && ItemCliGetData(item).type == ITEM_TYPE_DYE &&
           ItemCliGetComponents(item).value_or(0);
}

constinit const TFrameProc<ItemId> GmDyeSlotProc = FrameProcOf<CDyeSlot>("GmDyeSlot");
