// Windows that open because the server or another panel asks for them.
#include "Engine/Frame/FrameForm.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmTalkMsg.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"
#include "Vq/Ui/Game/Walk/GmWalk.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

namespace {

void OpenBook(GmView& view, const UiBookOpen& book) {
    view.EndTalk();
    if (!view.children.Has(CONTROL_BOOK)) {
        view.children.Create(CONTROL_BOOK, view.panels.book(), {FRAME_STYLE_POPUP, 0, u"Book"});
        FrameSetForm(view.frame, u"GmView");
    }
    view.children.Send(CONTROL_BOOK, BOOK_MSG_OPEN, book);
}

}  // namespace

void GmViewListenToWindows(GmView& view) {
    view.On(UI_MSG_NPC_INTERACT_OPEN, [&](const UiNpcInteract& talk) {
        if (talk.text.IsEmpty()) return view.CloseDialog(DLG_NPC_INTERACT);
        view.BeginTalk(talk.agent);
        view.OpenDialog(DLG_NPC_INTERACT, talk);
    });
    view.On(UI_MSG_WALK_STOPPED, [&] {
        if (AvGetTarget() != view.npcDialogAgent) view.EndTalk();
        if (!view.isObserver) GmWalkFlush();
    });
    view.On(UI_MSG_OPEN_STORE_OFFER, [] { FrameBroadcastMsg(UI_MSG_PROMOTION_ACCEPTED, true); });
    view.On(UI_MSG_ITEM_BOOK_OPEN, [&](const UiBookOpen& book) { OpenBook(view, book); });
}
