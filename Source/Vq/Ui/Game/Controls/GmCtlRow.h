// The rows of lists. GmCtlRowProc, the base of a row's own class, lights the row up under the pointer and
// while it is selected, asks the list for the selection when it is pressed, and lets the gamepad reach it.
// The list must be one that selects: see CtlFrameList.h and GmCtlGroupList.h.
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

// Numbers that neither the rows' own classes use, from the low end, nor the game's broadcasts.

// The player has pressed the row twice. Its first press has selected it.
inline constexpr TFrameNotify<> GM_CTL_ROW_NOTIFY_ACTIVATED;

// What the row shows may have changed. Lists that follow ids send this to every row that stays.
inline constexpr TFrameMsg<> GM_CTL_ROW_MSG_REFRESH;
inline constexpr TFrameMsg<FrameId> GM_CTL_ROW_MSG_SET_TITLE;
inline constexpr TFrameMsg<bool> GM_CTL_ROW_MSG_SET_GREY;
// Adds a title: a text of CtlText.h or CtlTextMl.h that is golden while the row is selected.
inline void GmCtlRowSetTitle(FrameId row, FrameId text) { FrameSendMsg(row, GM_CTL_ROW_MSG_SET_TITLE, text); }
// Opens the row's tip below it, towards the middle of the screen. To be called each time that the pointer
// enters.
void GmCtlRowPlaceTip(FrameId row);
// Greys the row's titles, as for something that can't be used.
inline void GmCtlRowSetGrey(FrameId row, bool isGrey) { FrameSendMsg(row, GM_CTL_ROW_MSG_SET_GREY, isGrey); }

// The usual row, made from the id of a record. It keeps only the id, since the record may go at any time.
class CGmListRow : public CUiPanel {
public:
    static FrameRecipe Base() { return GmCtlRowProc(); }  // a derived class may hide this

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
    virtual void OnRowMessage(FrameMsg&) {}  // any message but GM_CTL_ROW_MSG_REFRESH

    uint32_t GetId() const { return m_id; }

private:
    uint32_t m_id = 0;
};
