// Rows in groups, with one selection over all of them. The player opens and closes a group by its heading.
// The list asks its owner what to show: at first, and once before the next picture whenever that may have
// changed. A row that is still listed keeps its frame, also in another group. Mostly the list is the page of
// a view. On the interactive thread.
//
//     class CMembers final : public CUiPanel {
//         enum { LIST };
//         enum { INVITE };  // parts
//     public:
//         void OnFrameCreate() {
//             Create(LIST, UiCtlViewProc({0, GmCtlGroupListProc(MemberRowProc)}),
//                    CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
//             GmCtlGroupListRefreshOn(Child(LIST), UI_MSG_GUILD_MEMBER_ADD, UI_MSG_GUILD_MEMBER_REMOVE);
//         }
//         void OnFrameNotify(FrameNotifyMsg& notify) override {
//             notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_FILL, [&](TArray<GmCtlGroup>& groups) {
//                 for (const EGuildRank rank : RANKS)
//                     groups.Add({.code = rank,
//                                 .title = GetTitle(rank),
//                                 .isOpen = !(s_closedRanks & 1 << rank),
//                                 .ids = GetMembers(rank)});
//                 if (GuildCliMayInvite()) groups.Top().parts = {{INVITE, InviteEditProc()}};
//             });
//             notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_OPEN, [](const GmCtlGroupOpen& group) { ... });
//             notify.On(LIST, CTL_FRAMELIST_NOTIFY_SELECTED, [&](uint32_t member) { Show(member); });
//         }
//     };
//
// Rows that stand on GmCtlRow.h can be selected. The list otherwise takes the messages of a frame list that
// selects (CtlFrameList.h): CtlFrameListGetSelection and its like take ids, and so do the two styles that
// select by themselves. An id may be selected before it is listed, and while its group is closed. Once it has
// been cleared, the list asks its owner anew, and opens the groups as at first.
#pragma once

#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"

struct GmCtlGroupListCreate {
    CGmListMaker makeRow;
    float indent = 0;        // of everything below the headings
    bool spacesOut = false;  // leaves room below headings and parts
};
extern const TFrameProc<GmCtlGroupListCreate> GmCtlGroupListProc;

// A frame of the owner's between a heading and its rows, such as a box to add a name. It stays as long as its
// code is listed, so a part that must look different gets another code.
struct GmCtlGroupPart {
    uint32_t code;  // unique among the parts of the list
    FrameRecipe recipe;
    uint32_t styles = 0;
};
struct GmCtlGroup {
    uint32_t code = 0;
    CodedString title = {};  // none: no heading, and always open
    bool isOpen = true;      // when it is first listed, or again; then the player opens and closes it
    bool isFixed = false;    // its heading always stands, and doesn't close. Others go when they are empty.
    bool hasInertName = false;  // only the mark opens and closes the group
    TArray<GmCtlGroupPart> parts = {};
    TArray<uint32_t> ids = {};  // in their order. Below 0xF000'0000, and each once in the whole list.
};
inline constexpr TFrameNotify<FrameNothing, TArray<GmCtlGroup>> GM_CTL_GROUP_LIST_NOTIFY_FILL;

struct GmCtlGroupOpen {
    uint32_t code;
    bool isOpen;
};
inline constexpr TFrameNotify<GmCtlGroupOpen> GM_CTL_GROUP_LIST_NOTIFY_OPEN;  // by the player
// A part's notification, with the part's code. Those of rows are CTL_FRAMELIST_NOTIFY_ITEM.
inline constexpr TFrameNotify<FrameNotifyMsg> GM_CTL_GROUP_LIST_NOTIFY_PART;

inline constexpr TFrameMsg<> GM_CTL_GROUP_LIST_MSG_REFRESH;
inline constexpr TFrameMsg<FrameMsgId> GM_CTL_GROUP_LIST_MSG_REFRESH_ON;
inline constexpr TFrameMsg<uint32_t, FrameId> GM_CTL_GROUP_LIST_MSG_GET_PART;
inline constexpr TFrameMsg<uint32_t, bool> GM_CTL_GROUP_LIST_MSG_IS_OPEN;

// Has the list ask its owner again before the next picture.
inline void GmCtlGroupListRefresh(FrameId list) { FrameSendMsg(list, GM_CTL_GROUP_LIST_MSG_REFRESH); }
// From now on each of these broadcasts refreshes the list.
template <class... Messages>
void GmCtlGroupListRefreshOn(FrameId list, const Messages&... messages) {
    (FrameSendMsg(list, GM_CTL_GROUP_LIST_MSG_REFRESH_ON, &messages), ...);
}
// No frame while the part isn't listed, or its group is closed.
inline FrameId GmCtlGroupListGetPart(FrameId list, uint32_t code) {
    return FrameSendMsg(list, GM_CTL_GROUP_LIST_MSG_GET_PART, code);
}
inline bool GmCtlGroupListIsOpen(FrameId list, uint32_t group) {
    return FrameSendMsg(list, GM_CTL_GROUP_LIST_MSG_IS_OPEN, group);
}
