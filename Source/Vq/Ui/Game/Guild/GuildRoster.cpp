// The page with the guild's members, by rank.
#include "Base/Rtl/Time.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Guild/GuildPages.h"
#include "Vq/Ui/Icons/UiTabard.h"

namespace {

struct Rank {
    EGuildRank rank;
    TextId title;
};
constexpr Rank RANKS[] = {{GUILD_RANK_LEADER, TEXT_GUILD_LEADER.id},
                          {GUILD_RANK_OFFICER, TEXT_GUILD_OFFICERS.id},
                          {GUILD_RANK_MEMBER, TEXT_GUILD_MEMBERS.id},
                          {GUILD_RANK_INVITED, TEXT_GUILD_INVITED.id},
                          {GUILD_RANK_GUEST, TEXT_GUILD_GUESTS.id}};

// Sorts members who are online first, then those who were online last. Compares whole days, not minutes.
bool ComesBefore(const GuildMember* a, const GuildMember* b) {
    const auto getAbsence = [](const GuildMember* member) {
        const uint32_t minutes = GuildGetMinutesAway(*member);
        const TimeDuration duration = TimeDurationToUnit(minutes * 60);
        const bool isUnknown = !member->status && !minutes;
        return std::tuple(member->status == 0, isUnknown, uint32_t{duration.unit}, duration.count);
    };
    const auto first = getAbsence(a), second = getAbsence(b);
    return first != second ? first < second : a->character.View() < b->character.View();
}

class CRoster final : public CUiPanel {
    enum { MEMBERS, TABARD };

public:
    void OnFrameCreate() {
        const FrameId members =
            Create(MEMBERS, UiCtlViewProc({0, GmCtlGroupListProc({GuildMemberProc, 16.0f, true})}),
                   FRAME_STYLE_PARENT_LAYOUT | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        FrameAddClass(members, UiCtlPanelProc());
        GmCtlGroupListRefreshOn(members, UI_MSG_GUILD_MEMBER_ADD, UI_MSG_GUILD_MEMBER_REMOVE,
                                UI_MSG_GUILD_MEMBER_UPDATE, UI_MSG_GUILD_RANK, UI_MSG_GUILD_PROGRESS);
        Create(TABARD, UiTabardProc(),
               FRAME_STYLE_PARENT_LAYOUT | UI_TABARD_STYLE_OWN_GUILD | UI_TABARD_STYLE_FOLDS);
        FrameRegisterMsg(m_frame, UI_MSG_GUILD_INFO_UPDATE, UI_MSG_GUILD_PROGRESS);
        FrameSetTimer(m_frame, 0, REFRESH_SECONDS);
    }
    // Updates how long members have been away. Their order stays until the next refresh.
    void OnFrameTimer(const FrameMsgTimer&) override {
        for (const FrameId row : CtlGetChildren(CtlViewGetPage(Child(MEMBERS))))
            FrameSendMsg(row, GM_CTL_ROW_MSG_REFRESH);
        FrameSetTimer(m_frame, 0, REFRESH_SECONDS);
    }
    void OnMessage(FrameMsg& msg) override {
        for (const auto* news : {&UI_MSG_GUILD_INFO_UPDATE, &UI_MSG_GUILD_PROGRESS})
            msg.On(*news, [&](const Guild*) {
                const GuildTabard* tabard = GuildCliGetTabard(GUILD_OWN);
                FrameSendMsg(Child(TABARD), UI_TABARD_MSG_SET,
                             {.tabard = tabard ? std::optional(*tabard) : std::nullopt});
                FrameInvalidateLayout(m_frame);
            });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(MEMBERS, GM_CTL_GROUP_LIST_NOTIFY_FILL, [](TArray<GmCtlGroup>& groups) { Fill(groups); });
        notify.On(MEMBERS, GM_CTL_GROUP_LIST_NOTIFY_OPEN, [](const GmCtlGroupOpen& group) {
            GuildContextGet().closedRanks[group.code] = !group.isOpen;
        });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        GuildPlaceTabard(margins, Child(TABARD), GuildCliGetTabard(GUILD_OWN));
        margins.Place(Child(MEMBERS), FRAME_MARGINS_FILL);
    }

private:
    static constexpr float REFRESH_SECONDS = 60;

    static void Fill(TArray<GmCtlGroup>& groups) {
        std::array<TArray<const GuildMember*>, GUILD_RANKS> members;
        for (uint32_t cursor = 0; const GuildMember* member = GuildCliMemberNext(cursor);)
            members[member->rank].Add(member);
        for (const auto& [rank, title] : RANKS) {
            std::ranges::stable_sort(members[rank], ComesBefore);
            GmCtlGroup& group = groups.Emplace();
            group.code = rank;
            group.title = CodedString(DescribeRank(rank, title, members[rank]));
            group.isOpen = !GuildContextGet().closedRanks[rank];
            for (const GuildMember* member : members[rank]) group.ids.Add(member->id);
            if (rank < GUILD_RANK_MEMBER && !MissionCliIsObserver() &&
                (GuildIsOfficer() || !group.ids.IsEmpty()))
                AddInviting(group, rank);
        }
    }
    static CodedView DescribeRank(EGuildRank rank, TextId title, const TArray<const GuildMember*>& members) {
        const auto total = static_cast<uint32_t>(members.Count());
        const CodedView name = TextEncodeId(title);
        if (!total || rank == GUILD_RANK_LEADER) return name;
        if (rank == GUILD_RANK_INVITED) return TextEncodeId(TEXT_GUILD_COUNT, total, name);
        const auto online = static_cast<uint32_t>(
            std::ranges::count_if(members, [](const GuildMember* member) { return member->status != 0; }));
        return TextEncodeId(TEXT_GUILD_COUNT_ONLINE, online, total, name);
    }

    // Adds an explanation about inviting, whose text is the part's code, and the box to invite somebody.
    static void AddInviting(GmCtlGroup& group, EGuildRank rank) {
        const bool isGuest = rank == GUILD_RANK_GUEST, mayInvite = !isGuest || GuildHasHall(GUILD_OWN);
        const TextId why = !GuildIsOfficer()
                               ? (isGuest ? TEXT_GUILD_GUESTS_WHY_NOT.id : TEXT_GUILD_INVITED_WHY_NOT.id)
                           : !mayInvite ? TEXT_GUILD_GUESTS_NO_HALL.id
                           : isGuest    ? TEXT_GUILD_GUESTS_WHY.id
                                        : TEXT_GUILD_INVITED_WHY.id;
        group.parts.Add({why, GuildInviteHintProc(TextEncodeId(why)), FRAME_STYLE_MEASURED});
        const EGuildInviteKind kind = isGuest ? GUILD_INVITE_GUEST : GUILD_INVITE_MEMBER;
        if (GuildIsOfficer() && mayInvite)
            group.parts.Add({kind, GuildInviteEditProc(kind), FRAME_STYLE_MEASURED});
    }
};

}  // namespace

constinit const TFrameProc<> GuildRosterProc = FrameProcOf<CRoster>("GuildRoster");
