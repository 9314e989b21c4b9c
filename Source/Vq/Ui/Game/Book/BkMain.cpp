#include "Vq/Ui/Game/Book/BkMain.h"

#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Sound/Snd.h"
#include "Vq/AgentView/AvCharSound.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Book/BkBook.h"
#include "Vq/Ui/Game/Book/BkKinds.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

const TFrameProc<>& GetKind() {
    switch (BkGet().GetDef().type) {
        case ITEM_BOOK_TYPE_CIPHER: return BkCipherProc;
        case ITEM_BOOK_TYPE_COLLECTION: return BkCollectionProc;
        case ITEM_BOOK_TYPE_LETTER: return BkLetterProc;
        default: return BkStoryProc;
    }
}

class CBkMain final : public CFrameClass {
    enum { CONTENT };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
        UiCtlBtnSetCloseButton(m_frame, true, true);
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_IN_BAG, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_DELETED,
                         UI_MSG_ITEM_CHANGED, UI_MSG_ITEM_BOOK_CLOSE, UI_MSG_PREF_CHANGED);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        if (Child(CONTENT)) desired = FrameMeasure(Child(CONTENT), available);
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        if (Child(CONTENT)) FrameSetPosSize(Child(CONTENT), {0, 0}, layout.size);
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (key.key == KEY_ESCAPE || key.key == UI_KEY_CANCEL) FrameClose(m_frame);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CONTENT, BOOK_NOTIFY_CLOSE, [&] { FrameClose(m_frame); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(BOOK_MSG_OPEN, [&](const UiBookOpen& book) {
            if (Child(CONTENT) && book.item == BkGet().GetItem()) return void(FrameClose(m_frame));
            PlayOnPlayer(book.sound);
            Open(book.item, true);
        });
        msg.On(UI_MSG_ITEM_BOOK_CLOSE, [&](FileId sound) {
            PlayOnPlayer(sound);
            FrameClose(m_frame);
        });
        msg.On(UI_MSG_ITEM_CHANGED, [&](ItemId item) {
            if (item == BkGet().GetItem()) Open(item, false);
        });
        msg.On(UI_MSG_ITEM_IN_BAG, [&](const UiItemInBag&) { Refresh(); });
        msg.On(UI_MSG_ITEM_OUT_OF_BAG, [&](const UiItemInBag& gone) { OnGone(gone.item); });
        msg.On(UI_MSG_ITEM_DELETED, [&](ItemId item) { OnGone(item); });
        msg.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) {
            if (flag.pref == PREF_FLAG_ESCAPE_KEEPS_WINDOWS) UiCtlBtnSetCloseButton(m_frame, true, true);
        });
    }

private:
    static void PlayOnPlayer(FileId sound) {
        if (sound) AvCharPlaySound(CharCliAgentGetControlled(), sound, SND_TYPE_DIALOG);
    }

    // The item may have other pages now, be another book, or none at all.
    void Open(ItemId item, bool isAsked) {
        const uint32_t before = Child(CONTENT) ? BkGet().GetDef().book : ITEM_BOOKS;
        if (!BkGet().Open(item)) return void(FrameClose(m_frame));
        if (Child(CONTENT) && !FrameHasClass(Child(CONTENT), GetKind())) FrameDestroy(Child(CONTENT));
        if (!Child(CONTENT)) Create(CONTENT, GetKind()(), FRAME_STYLE_PARENT_SIZE);
        FrameInvalidateLayout(m_frame);
        FrameGamepadRegister(m_frame);
        FrameSendMsg(Child(CONTENT),
                     isAsked || BkGet().GetDef().book != before ? BOOK_MSG_BEGIN : BOOK_MSG_REFRESH);
    }
    void OnGone(ItemId item) {
        if (Child(CONTENT) && item == BkGet().GetItem()) return void(FrameClose(m_frame));
        Refresh();
    }
    void Refresh() const {
        if (Child(CONTENT)) FrameSendMsg(Child(CONTENT), BOOK_MSG_REFRESH);
    }
};

}  // namespace

constinit const TFrameProc<> BkMainProc = FrameProcOf<CBkMain>("BkMain");
