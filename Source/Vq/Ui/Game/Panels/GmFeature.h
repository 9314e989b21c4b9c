// A feature's own part of the game view: what it does beside its windows, and in their folder. It joins by a
// row of GmPanels::whileInView, and listens through the view. An object keeps its state:
//
//     void GmSkLearnJoin(IGmView& view) {
//         view.On(UI_MSG_SKILL_PLACE_OPEN,
//                 [&](const UiSkillOffer& offer) { view.OpenDialog(DLG_SKILL_PLACE, offer); });
//     }
//
//     class CDrops {
//     public:
//         explicit CDrops(IGmView& view) {
//             view.On(DLG_TRADE, TRADE_NOTIFY_COMPLETED, [this] { m_lastTradeMs = TimeGetMs(); });
//         ...
//     };
//     std::shared_ptr<void> GmDropJoin(IGmView& view) { return std::make_shared<CDrops>(view); }
//
//     panels.whileInView.Add(GmDropJoin);                                           in Vq/Main/Panels.cpp
//
// Any window can open another: a floating dialog (GmDialog.h), or one that only its feature knows, which
// needs no row.
//
//     GmViewGet().OpenDialog(DLG_QUEST);
//     GmViewGet().children.ReplaceWithWindow(CONTROL_DROP_GOLD, GmGoldSplitProc(question), FRAME_STYLE_POPUP);
//
// Features join before the view has children, and end after these: when the player leaves the map, and when
// the view is built anew. On the interactive thread.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameNotify.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Pref/PrefIds.h"
#include "Vq/Ui/Game/Panels/GmViewFrames.h"

class IGmView {
public:
    // Listens to a broadcast, or to a message for the view, as FrameMsg::On does. Only while joining. Several
    // features may listen to one message. They get it in the order of their rows, after the view itself and
    // before its children. They share one reply, which begins as zeros, so a feature without an answer leaves
    // it alone.
    template <class Data, class Reply, class Function>
    void On(const TFrameMsg<Data, Reply>& message, Function function) {
        Listen(&message, [&message, function](FrameMsg& msg) { msg.On(message, function); });
    }
    // Listens to one notification of a child, or to all of them.
    template <class Data, class Reply, class Function>
    void On(GmChildCode child, const TFrameNotify<Data, Reply>& notification, Function function) {
        On(child, [child, &notification, function](const FrameNotifyMsg& notify) {
            notify.On(child, notification, function);
        });
    }
    virtual void On(GmChildCode child, std::function<void(const FrameNotifyMsg&)> function) = 0;

    // One that is open comes to the front or, with a record, is made anew.
    FrameId OpenDialog(const GmDialogBase& dialog) { return Open(dialog, nullptr); }
    template <class Record>
    FrameId OpenDialog(const GmDialog<Record>& dialog, const std::type_identity_t<Record>& record) {
        return Open(dialog, &record);
    }
    // In the touch layout a dialog that has a page there opens and closes that.
    void ToggleDialog(const GmDialogBase& dialog) { Toggle(dialog, nullptr); }
    template <class Record>
    void ToggleDialog(const GmDialog<Record>& dialog, const std::type_identity_t<Record>& record) {
        Toggle(dialog, &record);
    }
    virtual void CloseDialog(const GmDialogBase& dialog) = 0;
    // Asks a question in a box (UiMsgBox.h), which notifies of DLG_MSG_NOTIFY_YES or DLG_MSG_NOTIFY_NO.
    FrameId Ask(GmChildCode code, CodedView question, uint32_t styles);

    // EndTalk closes the dialogs of a conversation, as happens when the player walks. BeginTalk begins
    // another conversation; its dialogs stay while the player has that agent as his target.
    virtual void EndTalk() = 0;
    virtual void BeginTalk(AgentId agent) = 0;

    virtual bool IsInCinematic() const = 0;

    const FrameId frame;
    const bool isObserver;
    const bool isGameMap;  // not an outpost
    CGmViewFrames children;

protected:
    explicit IGmView(FrameId itsFrame);
    ~IGmView();

    virtual FrameId Open(const GmDialogBase& dialog, const void* record) = 0;
    virtual void Toggle(const GmDialogBase& dialog, const void* record) = 0;
    virtual void Listen(FrameMsgId message, std::function<void(FrameMsg&)> function) = 0;
};

// There must be a game view.
IGmView& GmViewGet();

// Messages of the view to itself, for features to hear. TOGGLE: the player wants the window behind an item of
// the start menu that is no floating dialog.
inline constexpr TFrameMsg<const GmMenuItem*> GM_VIEW_MSG_TOGGLE;
// The player wants to see the world again. A feature that covers it gives way, and answers true.
inline constexpr TFrameMsg<FrameNothing, bool> GM_VIEW_MSG_UNCOVER;
// The view has created its children.
struct GmViewBuilt {
    bool beginsWithCinematic;  // the map begins with a cinematic
    bool hadPartyWindow;       // before the view was built anew
};
inline constexpr TFrameMsg<GmViewBuilt> GM_VIEW_MSG_BUILT;

// Places a child where the player has left it. A width or height that isn't kept is the child's own.
void GmViewApplyWindowPref(FrameId frame, bool keepsWidth, bool keepsHeight, EPrefWindow pref);
