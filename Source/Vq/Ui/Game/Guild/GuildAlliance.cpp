// The page with the guilds of the player's alliance.
#include "Base/Os/Calendar.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstTime.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Guild/GuildPages.h"
#include "Vq/Ui/Game/Guild/GuildTransaction.h"
#include "Vq/Ui/Icons/UiTabard.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

struct AllianceRank {
    EGuildAllianceRank rank;
    TextId title;
};
constexpr AllianceRank ALLIANCE_RANKS[] = {{GUILD_ALLIANCE_LEADER, TEXT_GUILD_ALLIANCE_LEADER.id},
                                           {GUILD_ALLIANCE_MEMBER, TEXT_GUILD_ALLIANCE_MEMBERS.id},
                                           {GUILD_ALLIANCE_INVITED, TEXT_GUILD_ALLIANCE_INVITED.id}};

class CAllianceMember final : public CGmListRow {
    enum { TABARD, TITLE, FACTION, JOINED };
    static constexpr float TABARD_WIDTH = 20, GAP = 3;

    void Build() override {
        Create(TABARD, UiTabardProc(), FRAME_STYLE_PARENT_LAYOUT | UI_TABARD_STYLE_SMALL);
        GmCtlRowSetTitle(m_frame,
                         AddText(TITLE, TEXT_ID_EMPTY,
                                 {.textStyle = TEXT_STYLE_HEADER1, .fontFlags = GR_FONT_FLAG_SHADOW}));
        for (const uint32_t code : {FACTION, JOINED})
            AddText(code, TEXT_ID_EMPTY,
                    {.textStyle = TEXT_STYLE_DEEMPHASIS,
                     .fontFlags = GR_FONT_FLAG_SHADOW,
                     .styles = CTLTEXT_STYLE_SINGLE_LINE});
    }
    void Refresh() override {
        const Guild& guild = GuildCliGet(GetId());
        const GuildAllianceEntry* entry = GuildCliAllianceFind(GetId());
        if (!entry) return;
        CtlTextSetCodedText(Child(TITLE),
                            TextEncodeId(TEXT_GUILD_WITH_TAG, guild.name.View(), guild.tag.View()));
        CtlTextSetCodedText(Child(FACTION), TextEncodeId(TEXT_GUILD_ALLIANCE_POINTS, guild.faction.points));
        const CodedView date = ConstTimeFormatDateShort(OsTimeFromPackedDate(entry->date), false);
        CtlTextSetCodedText(Child(JOINED), !entry->date ? TextEncodeId(TEXT_ID_EMPTY)
                                           : entry->rank == GUILD_ALLIANCE_INVITED
                                               ? TextEncodeId(TEXT_GUILD_ALLIANCE_ASKED, date)
                                               : TextEncodeId(TEXT_GUILD_ALLIANCE_SINCE, date));
        const GuildTabard* tabard = GuildCliGetTabard(GetId());
        FrameSendMsg(Child(TABARD), UI_TABARD_MSG_SET, {0, tabard ? std::optional(*tabard) : std::nullopt});
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(GAP, FRAME_MARGINS_EDGES);
        margins.Place(Child(TABARD), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                      {FrameExactly(TABARD_WIDTH), FrameExactly(2 * TABARD_WIDTH)});
        margins.Shrink(2 * GAP, FRAME_MARGINS_LEFT);
        margins.PlaceRow(Child(TITLE));
        CFrameMargins below = margins;
        below.Place(Child(JOINED), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(below.PlaceRow(Child(FACTION)).Height(), FRAME_MARGINS_TOP);
    }
};
constinit const TFrameProc<uint32_t> MemberProc = FrameProcOf<CAllianceMember>("GuildAllianceMember");

class CAlliance final : public CUiPanel {
    enum { GUILDS, TABARD, INVITES, REMOVE, LEAVE, LEAVE_HALL, WITHDRAW, TRAVEL, QUESTION };

public:
    void OnFrameCreate() {
        const FrameId guilds = Create(
            GUILDS,
            UiCtlViewProc({CTL_FRAMELIST_STYLE_SELECT_FIRST, GmCtlGroupListProc({MakeMember, 16.0f, true})}),
            FRAME_STYLE_PARENT_LAYOUT | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        FrameAddClass(guilds, UiCtlPanelProc());
        Create(TABARD, UiTabardProc(), FRAME_STYLE_PARENT_LAYOUT | UI_TABARD_STYLE_FOLDS);
        AddButton(WITHDRAW, TEXT_GUILD_ALLIANCE_WITHDRAW);
        AddButton(REMOVE, TEXT_GUILD_ALLIANCE_REMOVE);
        AddButton(LEAVE, TEXT_GUILD_ALLIANCE_LEAVE);
        if (GuildOfferLeave()) AddButton(LEAVE_HALL, TEXT_GUILD_HALL_LEAVE);
        if (GuildTravelAllowed()) AddButton(TRAVEL, TEXT_GUILD_TRAVEL_TO);
        GmCtlGroupListRefreshOn(guilds, UI_MSG_GUILD_ALLIANCE_ADD, UI_MSG_GUILD_ALLIANCE_REMOVE,
                                UI_MSG_GUILD_ALLIANCE_CLEAR, UI_MSG_GUILD_RANK, UI_MSG_GUILD_INFO_ADD,
                                UI_MSG_GUILD_INFO_UPDATE, UI_MSG_GUILD_FACTION, UI_MSG_GUILD_PROGRESS);
        FrameRegisterMsg(m_frame, UI_MSG_GUILD_ALLIANCE_ADD, UI_MSG_GUILD_ALLIANCE_REMOVE,
                         UI_MSG_GUILD_ALLIANCE_CLEAR, UI_MSG_GUILD_RANK, UI_MSG_GUILD_PROGRESS,
                         UI_MSG_GUILD_INVITE_ADD, UI_MSG_GUILD_INVITE_REMOVE, UI_MSG_GUILD_INFO_ADD,
                         UI_MSG_GUILD_INFO_UPDATE);
        Show();
    }

    void OnMessage(FrameMsg& msg) override {
        if (msg.IsBroadcast()) Show();
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(GUILDS, GM_CTL_GROUP_LIST_NOTIFY_FILL, [](TArray<GmCtlGroup>& groups) { Fill(groups); });
        notify.On(GUILDS, GM_CTL_GROUP_LIST_NOTIFY_OPEN, [](const GmCtlGroupOpen& group) {
            GuildContextGet().closedAllianceRanks[group.code] = !group.isOpen;
        });
        for (const auto* change : {&CTL_FRAMELIST_NOTIFY_SELECTED, &CTL_FRAMELIST_NOTIFY_DESELECTED})
            notify.On(GUILDS, *change, [&](uint32_t) { Show(); });
        notify.On(GUILDS, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& row) {
            row.On(GM_CTL_ROW_NOTIFY_ACTIVATED, [&] {
                for (const uint32_t button : {LEAVE_HALL, TRAVEL})
                    if (Child(button) && FrameIsShown(Child(button))) return CtlBtnClick(Child(button));
            });
        });
        notify.On(REMOVE, CTL_BTN_NOTIFY_CLICKED,
                  [&] { Ask(TRANSACTION_ALLIANCE_REMOVE, TEXT_GUILD_ASK_ALLIANCE_REMOVE.id); });
        notify.On(LEAVE, CTL_BTN_NOTIFY_CLICKED,
                  [&] { Ask(TRANSACTION_ALLIANCE_LEAVE, TEXT_GUILD_ASK_ALLIANCE_LEAVE.id); });
        notify.On(WITHDRAW, CTL_BTN_NOTIFY_CLICKED,
                  [&] { Ask(TRANSACTION_CANCEL_ALLIANCE_INVITE, TEXT_GUILD_ASK_ALLIANCE_WITHDRAW.id); });
        notify.On(LEAVE_HALL, CTL_BTN_NOTIFY_CLICKED, [] { FrameBroadcastMsg(UI_MSG_TRAVEL_DEFAULT); });
        notify.On(TRAVEL, CTL_BTN_NOTIFY_CLICKED, [&] {
            if (const GuildAllianceEntry* guild = GetSelected())
                FrameBroadcastMsg(UI_MSG_TRAVEL_BY_KEY, guild->key);
        });
        // The guild may have left while the player thought about the question, and its id may be another's
        // now.
        notify.On(QUESTION, DLG_MSG_NOTIFY_YES, [&] {
            const bool leaves = m_asked == TRANSACTION_ALLIANCE_LEAVE;
            const GuildAllianceEntry* guild = GuildCliAllianceFind(m_askedGuild);
            if (leaves || (guild && guild->key == m_askedKey))
                m_command.Begin(
                    m_asked,
                    std::u16string(GuildCliGetName(leaves ? GuildCliGetAllianceLeaderId() : m_askedGuild)),
                    m_askedGuild);
        });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float gap = 6, buttonWidth = 150, invitesHeight = 150, invitesShare = 0.5f;
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        if (Child(INVITES)) {
            margins.PlaceRow(Child(INVITES),
                             {.height = FrameExactly(std::min(invitesHeight, layout.size.y * invitesShare))});
            margins.Shrink(gap, FRAME_MARGINS_TOP);
        }
        UiCtlBtnPlaceRow(margins,
                         {Child(TRAVEL), Child(LEAVE_HALL), Child(LEAVE), Child(REMOVE), Child(WITHDRAW)},
                         gap, FrameAtLeast(buttonWidth));
        GuildPlaceTabard(margins, Child(TABARD), GetLeadersTabard());
        margins.Place(Child(GUILDS), FRAME_MARGINS_FILL);
    }

private:
    // Rows are measured, since long names take two lines.
    static GmListItem MakeMember(uint32_t guild) { return {MemberProc(guild), FRAME_STYLE_MEASURED}; }

    static void Fill(TArray<GmCtlGroup>& groups) {
        const bool mayInvite = !MissionCliIsObserver() && GuildCliIsAllianceLeader();
        for (const auto& [rank, title] : ALLIANCE_RANKS) {
            TArray<const GuildAllianceEntry*> entries;
            // The game server may not have told of the guild yet.
            for (const GuildAllianceEntry* entry = nullptr; (entry = GuildCliAllianceNext(entry));)
                if (entry->rank == rank && entry->guild) entries.Add(entry);
            std::ranges::sort(entries, {},
                              [](const GuildAllianceEntry* entry) { return GuildCliGetName(entry->guild); });
            const auto count = static_cast<uint32_t>(entries.Count());
            GmCtlGroup& group = groups.Emplace();
            group.code = rank;
            group.title = CodedString(count > 1 ? TextEncodeId(TEXT_GUILD_COUNT, count, TextEncodeId(title))
                                                : TextEncodeId(title));
            group.isOpen = !GuildContextGet().closedAllianceRanks[rank];
            for (const GuildAllianceEntry* entry : entries) group.ids.Add(entry->guild);
            if (rank != GUILD_ALLIANCE_INVITED || MissionCliIsObserver() || (!mayInvite && !count)) continue;
            const Guild& own = GuildCliGet(GUILD_OWN);
            const bool isYoung = own.status < GUILD_STATUS_TABARD,
                       hasFaction = own.faction.faction != GUILD_FACTION_NONE;
            const TextId why = !mayInvite    ? TEXT_GUILD_ALLIANCE_NOT_LEADER.id
                               : isYoung     ? TEXT_GUILD_ALLIANCE_TOO_YOUNG.id
                               : !hasFaction ? TEXT_GUILD_ALLIANCE_NO_FACTION.id
                                             : TEXT_GUILD_ALLIANCE_WHY.id;
            group.parts.Add({why, GuildInviteHintProc(TextEncodeId(why)), FRAME_STYLE_MEASURED});
            if (mayInvite && !isYoung && hasFaction)
                group.parts.Add({GUILD_INVITE_ALLIANCE, GuildInviteEditProc(GUILD_INVITE_ALLIANCE),
                                 FRAME_STYLE_MEASURED});
        }
    }

    static const GuildTabard* GetLeadersTabard() {
        const uint32_t leader = GuildCliGetAllianceLeaderId();
        return leader ? GuildCliGetTabard(leader) : nullptr;
    }
    const GuildAllianceEntry* GetSelected() const {
        const std::optional<uint32_t> guild = CtlFrameListGetSelection(Child(GUILDS));
        return guild ? GuildCliAllianceFind(*guild) : nullptr;
    }

    void Show() {
        const bool hasInvites = GuildCliGetInviteCount(GUILD_INVITE_ALLIANCE) != 0;
        if (hasInvites && !Child(INVITES))
            Create(INVITES, GuildInvitationListProc(GUILD_INVITE_ALLIANCE), FRAME_STYLE_PARENT_LAYOUT);
        if (!hasInvites) FrameDestroy(Child(INVITES));
        if (const GuildTabard* tabard = GetLeadersTabard())
            FrameSendMsg(Child(TABARD), UI_TABARD_MSG_SET, {0, *tabard});

        const GuildAllianceEntry* guild = GetSelected();
        const bool leads = GuildCliIsAllianceLeader(), isIdle = guild && !m_command.IsWaiting();
        const bool isOwn = guild && guild->guild == GuildCliGetPlayerGuildId();
        const bool isInvited = guild && guild->rank == GUILD_ALLIANCE_INVITED;
        const auto offer = [&](uint32_t button, bool isShown, bool isEnabled) {
            if (!Child(button)) return;
            FrameShow(Child(button), isShown);
            FrameEnable(Child(button), isIdle && isShown && isEnabled);
        };
        offer(REMOVE, leads && !isOwn && !isInvited, true);
        offer(LEAVE, isOwn && GuildCliGetPlayerRank() == GUILD_RANK_LEADER,
              guild && guild->rank != GUILD_ALLIANCE_LEADER);
        offer(LEAVE_HALL, isOwn, true);
        offer(WITHDRAW, leads && isInvited, true);
        offer(TRAVEL, !(isOwn && Child(LEAVE_HALL)), guild && GuildHasHall(guild->guild) && !isInvited);
        FrameInvalidateLayout(m_frame);
    }

    void Ask(EGuildTransaction type, TextId question) {
        const GuildAllianceEntry* guild = GetSelected();
        if (!guild) return;
        m_asked = type;
        m_askedGuild = guild->guild;
        m_askedKey = guild->key;
        UiQuestionShow(m_frame, QUESTION, TextEncodeId(question, GuildCliGetName(m_askedGuild)));
    }

    EGuildTransaction m_asked = TRANSACTION_NONE;
    uint32_t m_askedGuild = 0;
    GuildKey m_askedKey = {};
    CGuildCommand m_command{[this] { Show(); }};
};

}  // namespace

constinit const TFrameProc<> GuildAllianceProc = FrameProcOf<CAlliance>("GuildAlliance");
