// Windows that open because the server or another panel asks for them.
#include "Engine/Frame/FrameForm.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"
#include "Vq/Ui/Game/Walk/GmWalk.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

namespace {

// Opens the dialog on a broadcast, whose record is its parameter.
template <class Record>
void OpenOn(GmView& view, TFrameMsg<Record> message, EGmDialog dialog) {
    view.On(message, [&, dialog](const Record& record) {
        view.OpenDialog(dialog, std::is_same_v<Record, FrameNothing> ? std::any() : std::any(record));
    });
}

void OpenBook(GmView& view, const UiBookOpen& book) {
    view.EndTalk();
    if (!view.children.Has(CONTROL_BOOK)) {
        view.children.Create(CONTROL_BOOK, view.panels.book(), {FRAME_STYLE_POPUP, 0, u"Book"});
        FrameSetForm(view.frame, u"GmView");
        view.places.Add(CONTROL_BOOK);
    }
    view.children.Send(CONTROL_BOOK, BOOK_MSG_OPEN, book);
}

void ListenToSpeakers(GmView& view) {
    view.On(UI_MSG_NPC_INTERACT_OPEN, [&](const UiNpcInteract& talk) {
        if (talk.text.IsEmpty()) return view.CloseDialog(DLG_NPC_INTERACT);
        view.BeginTalk(talk.agent);
        view.OpenDialog(DLG_NPC_INTERACT, talk);
    });
    view.On(UI_MSG_WALK_STOPPED, [&] {
        if (AvGetTarget() != view.npcDialogAgent) view.EndTalk();
        if (!view.isObserver) GmWalkFlush();
    });
    view.On(UI_MSG_OPEN_FEAT_BOARD, [&](const UiAgentValue& board) {
        if (!view.children.Get(DLG_FEAT_BOARD))
            GmSend(view.OpenDialog(DLG_FEAT_BOARD), UI_MSG_OPEN_FEAT_BOARD, board);
    });
    view.On(UI_MSG_CHAR_ANNOUNCEMENT,
            [&](CodedView text) { view.OpenDialog(DLG_ANNOUNCEMENT, CodedString(text)); });
    view.On(UI_MSG_OPEN_STORE_OFFER, [] { FrameBroadcastMsg(UI_MSG_PROMOTION_ACCEPTED, true); });
    // The inventory opens too, since things are dragged from there into the storage.
    view.On(UI_MSG_OPEN_ACCOUNT_INVENTORY, [&](const UiOpenStorage& storage) {
        if (!view.children.Has(DLG_INVENTORY) && !view.children.Has(DLG_INV_AGGREGATE))
            view.OpenDialog(DLG_INVENTORY);
        view.OpenDialog(DLG_INV_ACCOUNT, storage);
    });
    OpenOn(view, UI_MSG_OPEN_AUTO_TOURNAMENTS, DLG_AUTO_TOURN);
    OpenOn(view, UI_MSG_OPEN_HAIR_STYLE, DLG_HAIR_STYLE);
    OpenOn(view, UI_MSG_OPEN_MERCENARY_ROSTER, DLG_MERCENARY_ROSTER);
    OpenOn(view, UI_MSG_OPEN_REPORT, DLG_VOTE);
}

}  // namespace

void GmViewListenToWindows(GmView& view) {
    ListenToSpeakers(view);
    OpenOn(view, UI_MSG_OPEN_HAIR_STYLE_UI, DLG_HAIR_STYLE);
    OpenOn(view, UI_MSG_OPEN_HELP, DLG_HELP_GUIDE);
    OpenOn(view, UI_MSG_DYE_OPEN, DLG_DYE);
    view.On(UI_MSG_AUTO_TOURN_TOGGLE, [&] { view.ToggleDialog(DLG_AUTO_TOURN); });
    view.On(UI_MSG_TOURNAMENT_WINDOW_SHOW, [&](uint32_t tournament) {
        GmSend(view.OpenDialog(DLG_AUTO_TOURN), AUTO_TOURN_MSG_SHOW, tournament);
    });

    view.On(UI_MSG_ITEM_BOOK_OPEN, [&](const UiBookOpen& book) { OpenBook(view, book); });
}
