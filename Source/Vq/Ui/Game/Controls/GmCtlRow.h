// What lies below the class of a list's row: the row lights up under the pointer and while it is selected,
// asks its list for the selection when it is pressed, and can be reached by gamepad. Its list is one that
// selects (CtlFrameList.h, GmCtlGroupList.h), or else it never stays lit.
//
//     class CInviteRow final : public CUiPanel {
//         enum { GUILD };
//     public:
//         static FrameRecipe Base() { return GmCtlRowProc(); }
//         void OnFrameCreate(uint32_t invite) {
//             m_invite = invite;
//             GmCtlRowSetTitle(m_frame, AddText(GUILD, CodedView()));
//             Refresh();
//         }
//         void OnMessage(FrameMsg& msg) override {
//             msg.On(GM_CTL_ROW_MSG_REFRESH, [&] { Refresh(); });
//         }
//         ...
//     };
//     constinit const TFrameProc<uint32_t> InviteRowProc = FrameProcOf<CInviteRow>("GuildInvite");
//
//     notify.On(INVITES, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& row) {          its window
//         row.On(GM_CTL_ROW_NOTIFY_ACTIVATED, [&] { Accept(row.childCode); });
//     });
#pragma once

#include "Engine/Controls/Ctl.h"

extern const TFrameProc<> GmCtlRowProc;

// By a double press, which has selected it before.
inline constexpr TFrameNotify<> GM_CTL_ROW_NOTIFY_ACTIVATED{9};

// These two leave the lower numbers to the row's own class.

// What it shows may have changed: sent by lists that follow ids, to any kind of row that stays.
inline constexpr TFrameMsg<> GM_CTL_ROW_MSG_REFRESH{0x7FFF'FF00};
inline constexpr TFrameMsg<FrameId> GM_CTL_ROW_MSG_SET_TITLE{0x7FFF'FF01};
// A text of CtlText.h or CtlTextMl.h, which is golden while the row is selected.
inline void GmCtlRowSetTitle(FrameId row, FrameId text) { FrameSendMsg(row, GM_CTL_ROW_MSG_SET_TITLE, text); }
