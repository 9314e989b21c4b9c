// The list of received invitations of one kind.
#include <map>

#include "Base/Os/Calendar.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstTime.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Guild/GuildPages.h"
#include "Vq/Ui/Game/Guild/GuildTransaction.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

class CInvitation final : public CGmListRow {
    enum { GUILD, INVITER, REMAINING };
    static constexpr float GAP = 4, REFRESH_SECONDS = 30;

public:
    void OnFrameTimer(const FrameMsgTimer&) override { ShowRemaining(); }

private:
    void Build() override {
        GmCtlRowSetTitle(m_frame,
                         AddText(GUILD, TEXT_ID_EMPTY,
                                 {.fontFlags = GR_FONT_FLAG_SHADOW, .styles = CTLTEXT_STYLE_SINGLE_LINE}));
        AddText(INVITER, TEXT_ID_EMPTY,
                {.textStyle = TEXT_STYLE_DEEMPHASIS, .styles = CTLTEXT_STYLE_SINGLE_LINE});
        const GuildInvite* invite = GuildCliGetInvite(GetId());
        if (!invite || invite->kind != GUILD_INVITE_GUEST) return;
        AddText(REMAINING, TEXT_ID_EMPTY,
                {.textStyle = TEXT_STYLE_DEEMPHASIS, .styles = CTLTEXT_STYLE_SINGLE_LINE});
        ShowRemaining();
    }
    void Refresh() override {
        const GuildInvite* invite = GuildCliGetInvite(GetId());
        if (!invite) return;
        CtlTextSetCodedText(Child(GUILD),
                            TextEncodeId(TEXT_GUILD_WITH_TAG, invite->name.View(), invite->tag.View()));
        CtlTextSetCodedText(Child(INVITER), TextEncodeId(TEXT_GUILD_INVITE_FROM, invite->inviter.View(),
                                                         ConstTimeFormatDateShort(
                                                             OsTimeFromPackedDate(invite->date), false)));
    }
    // An invitation as a guest lasts eight hours. The remaining time is rounded up to hours.
    void ShowRemaining() const {
        constexpr uint32_t MINUTES = 480, HOUR = 60;
        const GuildInvite* invite = GuildCliGetInvite(GetId());
        if (!invite) return;
        FrameSetTimer(m_frame, 0, REFRESH_SECONDS);
        const uint32_t elapsed = invite->minutesAgo + (TimeGetMs() - invite->receivedMs) / 60'000;
        const uint32_t remaining = MINUTES - std::min(elapsed, MINUTES);
        CtlTextSetCodedText(Child(REMAINING),
                            remaining >= HOUR
                                ? TextEncodeId(TEXT_GUILD_INVITE_HOURS, (remaining + HOUR - 1) / HOUR)
                                : TextEncodeId(TEXT_GUILD_INVITE_MINUTES, remaining));
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(GAP, FRAME_MARGINS_EDGES);
        CFrameMargins first = margins;
        first.Place(Child(REMAINING), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(first.PlaceRow(Child(GUILD)).Height(), FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(INVITER));
    }
};
constinit const TFrameProc<uint32_t> InvitationProc = FrameProcOf<CInvitation>("GuildInvitation");

class CInvitationList final : public CUiPanel {
    enum { HEADER, INVITES, ACCEPT, DECLINE };

public:
    void OnFrameCreate(EGuildInviteKind kind) {
        constexpr TextId HEADERS[GUILD_INVITE_KINDS] = {
            TEXT_GUILD_INVITES_ALLIANCE.id, TEXT_GUILD_INVITES_GUEST.id, TEXT_GUILD_INVITES_MEMBER.id};
        m_kind = kind;
        Create(HEADER, UiCtlTextProc(TextEncodeId(HEADERS[kind])),
               FRAME_STYLE_MEASURED | CTLTEXT_STYLE_SINGLE_LINE | CTLTEXT_STYLE_VCENTER);
        AddButton(ACCEPT, kind == GUILD_INVITE_GUEST ? TextId{TEXT_GUILD_INVITE_VISIT}
                                                     : TextId{TEXT_GUILD_INVITE_ACCEPT});
        AddButton(DECLINE, TEXT_GUILD_INVITE_DECLINE);
        const FrameId list =
            Create(INVITES,
                   UiCtlViewProc({CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR | CTL_FRAMELIST_STYLE_SELECT_FIRST,
                                  CtlFrameListSelectProc()}),
                   FRAME_STYLE_PARENT_LAYOUT | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        FrameAddClass(list, UiCtlPanelProc());
        FrameRegisterMsg(m_frame, UI_MSG_GUILD_RANK, UI_MSG_GUILD_INVITE_ADD, UI_MSG_GUILD_INVITE_REMOVE);
        List();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_GUILD_RANK, [&](EGuildRank) { Show(); });
        msg.On(UI_MSG_GUILD_INVITE_ADD, [&](const GuildInvite*) { List(); });
        msg.On(UI_MSG_GUILD_INVITE_REMOVE, [&](uint32_t) { List(); });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const auto* change : {&CTL_FRAMELIST_NOTIFY_SELECTED, &CTL_FRAMELIST_NOTIFY_DESELECTED})
            notify.On(INVITES, *change, [&](uint32_t) { Show(); });
        notify.On(INVITES, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& row) {
            row.On(GM_CTL_ROW_NOTIFY_ACTIVATED, [&] {
                if (FrameIsShown(Child(ACCEPT))) CtlBtnClick(Child(ACCEPT));
            });
        });
        notify.On(ACCEPT, CTL_BTN_NOTIFY_CLICKED, [&] {
            const GuildInvite* invite = GetSelected();
            if (!invite) return;
            if (m_kind == GUILD_INVITE_GUEST) return FrameBroadcastMsg(UI_MSG_TRAVEL_BY_KEY, invite->key);
            m_accepted = invite->id;
            Answer(*invite,
                   m_kind == GUILD_INVITE_MEMBER ? TRANSACTION_ACCEPT_MEMBERSHIP : TRANSACTION_ACCEPT);
        });
        notify.On(DECLINE, CTL_BTN_NOTIFY_CLICKED, [&] {
            if (const GuildInvite* invite = GetSelected())
                Answer(*invite,
                       m_kind == GUILD_INVITE_MEMBER ? TRANSACTION_DECLINE_MEMBERSHIP : TRANSACTION_DECLINE);
        });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float gap = 6, buttonWidth = 110;
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        margins.PlaceRow(Child(HEADER));
        margins.Shrink(gap / 2, FRAME_MARGINS_TOP);
        UiCtlBtnPlaceRow(margins, {Child(DECLINE), Child(ACCEPT)}, gap, FrameAtLeast(buttonWidth));
        margins.Place(Child(INVITES), FRAME_MARGINS_FILL);
    }

private:
    const GuildInvite* GetSelected() const {
        const std::optional<uint32_t> id = CtlFrameListGetSelection(Child(INVITES));
        return id ? GuildCliGetInvite(*id) : nullptr;
    }

    void List() {
        TArray<uint32_t> ids;
        for (uint32_t cursor = 0; const GuildInvite* invite = GuildCliInviteNext(cursor);)
            if (invite->kind == m_kind) ids.Add(invite->id);
        GmListFollow(Child(INVITES), ids, InvitationProc);
        Show();
    }
    void Answer(const GuildInvite& invite, EGuildTransaction type) {
        CGuildCommand& answer = m_answers.try_emplace(invite.id, [this] { Show(); }).first->second;
        answer.Begin(type, std::u16string(invite.name), invite.id);
    }
    bool IsAnswering(uint32_t invite) const {
        const auto answer = m_answers.find(invite);
        return answer != m_answers.end() && answer->second.IsWaiting();
    }
    void Show() {
        const bool leads = GuildCliGetPlayerRank() == GUILD_RANK_LEADER;
        const bool mayAccept = m_kind == GUILD_INVITE_ALLIANCE ? leads
                               : m_kind == GUILD_INVITE_GUEST  ? GuildTravelAllowed()
                                                               : true;
        FrameShow(Child(ACCEPT), mayAccept);
        FrameShow(Child(DECLINE), mayAccept && m_kind != GUILD_INVITE_GUEST);
        const GuildInvite* selected = GetSelected();
        const bool canAnswer = selected && !IsAnswering(selected->id);
        FrameEnable(Child(ACCEPT), canAnswer && !(m_accepted && IsAnswering(*m_accepted)));
        FrameEnable(Child(DECLINE), canAnswer);
        FrameInvalidateLayout(m_frame);
    }

    EGuildInviteKind m_kind = GUILD_INVITE_MEMBER;
    std::map<uint32_t, CGuildCommand> m_answers;  // by the invitations' ids
    std::optional<uint32_t> m_accepted;           // the last one
};

}  // namespace

constinit const TFrameProc<EGuildInviteKind> GuildInvitationListProc =
    FrameProcOf<CInvitationList>("GuildInvitationList");
