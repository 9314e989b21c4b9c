// The rows of lists. What lies below a row's own class lights its client area up under the pointer and while
// it is selected, asks the list for the selection when it is pressed, and lets the gamepad reach it. The list
// is one that selects: see CtlFrameList.h and GmCtlGroupList.h.
//
//     class CInviteRow final : public CGmListRow {
//         enum { GUILD };
//         void Build() override { GmCtlRowSetTitle(m_frame, AddText(GUILD, TEXT_ID_EMPTY)); }
//         void Refresh() override {
//             if (const GuildInvite* invite = GuildCliGetInvite(GetId()))
//                 CtlTextSetText(Child(GUILD), invite->name.View());
//         }
//         void Arrange(CFrameMargins& margins) override { margins.PlaceRow(Child(GUILD)); }
//     };
//     constinit const TFrameProc<uint32_t> InviteRowProc = FrameProcOf<CInviteRow>("GuildInvite");
//
//     notify.On(INVITES, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& row) {          its window
//         row.On(GM_CTL_ROW_NOTIFY_ACTIVATED, [&] { Accept(row.childCode); });
//     });
#pragma once

#include "Vq/Ui/Controls/UiPanel.h"

extern const TFrameProc<> GmCtlRowProc;

// These numbers leave the lower ones to the row's own class, and are none of the game's broadcasts.

// By a double press, which has selected it before.
inline constexpr TFrameNotify<> GM_CTL_ROW_NOTIFY_ACTIVATED{0x0FFF'FF00};

// What it shows may have changed: sent by lists that follow ids, to any kind of row that stays.
inline constexpr TFrameMsg<> GM_CTL_ROW_MSG_REFRESH{0x0FFF'FF00};
inline constexpr TFrameMsg<FrameId> GM_CTL_ROW_MSG_SET_TITLE{0x0FFF'FF01};
inline constexpr TFrameMsg<bool> GM_CTL_ROW_MSG_SET_GREY{0x0FFF'FF02};
// A text of CtlText.h or CtlTextMl.h, which is golden while the row is selected. There may be several.
inline void GmCtlRowSetTitle(FrameId row, FrameId text) { FrameSendMsg(row, GM_CTL_ROW_MSG_SET_TITLE, text); }
// Where its tip opens: below it, towards the middle of the screen. For each time that the mouse comes.
void GmCtlRowPlaceTip(FrameId row);
// Its titles are, as of something that can't be used.
inline void GmCtlRowSetGrey(FrameId row, bool isGrey) { FrameSendMsg(row, GM_CTL_ROW_MSG_SET_GREY, isGrey); }

// The usual row, made from an id. It keeps nothing else of its record, which may be gone at any time.
class CGmListRow : public CUiPanel {
public:
    static FrameRecipe Base() { return GmCtlRowProc(); }  // a class may hide it with its own

    void OnFrameCreate(uint32_t id) {
        m_id = id;
        Build();
        Refresh();
    }
    void OnMessage(FrameMsg& msg) final {
        msg.On(GM_CTL_ROW_MSG_REFRESH, [&] { Refresh(); });
        OnRowMessage(msg);
    }

protected:
    virtual void Build() {}                  // makes the children
    virtual void Refresh() = 0;              // shows the record as it is now
    virtual void OnRowMessage(FrameMsg&) {}  // any message but that

    uint32_t GetId() const { return m_id; }

private:
    uint32_t m_id = 0;
};
