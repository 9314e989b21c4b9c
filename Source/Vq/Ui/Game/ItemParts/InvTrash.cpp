// The trash can at the end of the bags.
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Game/ItemParts/InvSlot.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

class CTrash final : public CFrameClass {
    enum { QUESTION };

public:
    void OnFrameCreate() {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_DELETED);
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = {PICTURE_TRASH.dims.x, PICTURE_TRASH.dims.y};
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArt(m_frame, update.frameRect, PICTURE_TRASH, FRAME_CONTENT_BACKGROUND);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_DRAG_OVER, [](const FrameMsgDrag& drag, int32_t& result) { result = Answer(drag); });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            result = Answer(drag);
            if (result) Ask(*drag.data.Get<ItemId>());
        });
        msg.On(UI_MSG_ITEM_DELETED, [&](ItemId item) {
            const FrameId question = Child(QUESTION);
            if (question && item == FrameGetUserData<ItemId>(question)) FrameDestroy(question);
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(QUESTION, DLG_MSG_NOTIFY_OK, [&] {
            const ItemId item = FrameGetUserData<ItemId>(notify.frame);
            if (ItemCliValidate(item)) ItemCliDestroyItem(item);
        });
    }

private:
    static EInvAnswer Answer(const FrameMsgDrag& drag) {
        const ItemId* item = drag.data.Get<ItemId>();
        if (!item || !ItemCliValidate(*item)) return INV_ANSWER_REFUSED;
        const bool canGo =
            drag.kind == MOUSE_OP_DRAG_ITEM || (drag.kind == MOUSE_OP_DRAG_BAG && GmItemIsSpareBag(*item));
        return canGo ? INV_ANSWER_TRASH : INV_ANSWER_REFUSED;
    }

    void Ask(ItemId item) const {
        const CodedView question = TextEncodeId(TEXT_DESTROY_ITEM, ItemCliGetName(item, ITEM_NAME_FULL));
        FrameSetUserData(
            UiQuestionShow(m_frame, QUESTION, question, DLG_MSG_STYLE_OK_CANCEL | DLG_MSG_STYLE_ICON_INFO),
            item);
    }
};

}  // namespace

constinit const TFrameProc<> InvTrashProc = FrameProcOf<CTrash>("InvTrash");
