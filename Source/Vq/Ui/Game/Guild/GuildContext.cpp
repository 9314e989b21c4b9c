#include "Vq/Ui/Game/Guild/GuildContext.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Guild/GuildPages.h"
#include "Vq/Ui/Game/Guild/GuildTransaction.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"
#include "Vq/Ui/Widgets/Assets.h"
#include "Vq/Ui/Widgets/UiJourney.h"

namespace {

GuildContext* s_context = nullptr;

// The page of received invitations. A player who has a guild gets it too, for invitations as a guest.
class CInviteIncoming final : public CUiPanel {
    enum { TITLE, FOUNDING, MEMBER, GUEST };

public:
    void OnFrameCreate() {
        Create(GUEST, GuildInvitationListProc(GUILD_INVITE_GUEST), FRAME_STYLE_PARENT_LAYOUT);
        if (GuildCliGetPlayerGuildId()) return;
        AddText(TITLE, TEXT_GUILD_FOUNDING, {.textStyle = TEXT_STYLE_HEADER2, .color = UI_COLOR_GOLD});
        AddText(FOUNDING, TEXT_GUILD_FOUNDING_HOW);
        Create(MEMBER, GuildInvitationListProc(GUILD_INVITE_MEMBER), FRAME_STYLE_PARENT_LAYOUT);
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        margins.PlaceRow(Child(TITLE));
        margins.PlaceRow(Child(FOUNDING));
        // Their headings bring a gap along.
        if (Child(MEMBER))
            margins.PlaceRow(Child(MEMBER), {.height = FrameExactly(margins.GetRect().Height() / 2)});
        margins.Place(Child(GUEST), FRAME_MARGINS_FILL);
    }
};
constinit const TFrameProc<> InviteIncomingProc = FrameProcOf<CInviteIncoming>("GuildInviteIncoming");

class CGuildNav final : public CUiPanel {
    enum { GUILD, STATUS, TRAVEL, PAGES };

public:
    void OnFrameCreate() {
        AddText(GUILD, TEXT_ID_EMPTY,
                {.textStyle = TEXT_STYLE_HEADER2,
                 .color = UI_COLOR_GOLD,
                 .styles = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_SINGLE_LINE});
        AddButton(TRAVEL, GuildOfferLeave() ? TextId{TEXT_GUILD_HALL_LEAVE} : TextId{TEXT_GUILD_HALL},
                  {.classFlags = UI_CTL_BTN_SMALL});
        AddText(STATUS, TEXT_ID_EMPTY);
        const FrameId pages = Create(PAGES, UiCtlTabPageProc(), FRAME_STYLE_PARENT_LAYOUT);
        const struct {
            TextId title;
            FrameRecipe recipe;
        } all[] = {{TEXT_GUILD_ROSTER.id, GuildRosterProc()},
                   {TEXT_GUILD_STATUS.id, GuildStatusProc()},
                   {TEXT_GUILD_INVITATIONS.id, InviteIncomingProc()},
                   {TEXT_GUILD_ALLIANCE.id, GuildAllianceProc()}};
        for (uint32_t code = 0; const auto& [title, recipe] : all)
            CtlPageAddPage(pages, TextEncodeId(title), 0, code++, recipe);
        CtlPageShowPage(pages, GuildContextGet().page);
        FrameRegisterMsg(m_frame, UI_MSG_GUILD_INFO_UPDATE, UI_MSG_GUILD_INFO_ADD, UI_MSG_GUILD_ALLIANCE_ADD,
                         UI_MSG_GUILD_ALLIANCE_REMOVE, UI_MSG_GUILD_TOURNAMENT_POINTS, UI_MSG_GUILD_FACTION,
                         UI_MSG_GUILD_PROGRESS, UI_MSG_GUILD_LADDER_PLACE, UI_MSG_GUILD_RATING,
                         UI_MSG_GUILD_CHANGED);
        Show();
    }

    void OnMessage(FrameMsg& msg) override {
        if (msg.IsBroadcast()) Show();
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TRAVEL, CTL_BTN_NOTIFY_CLICKED, [&] {
            m_journey.Begin();
            GuildOfferLeave() ? FrameBroadcastMsg(UI_MSG_TRAVEL_DEFAULT)
                              : FrameBroadcastMsg(UI_MSG_TRAVEL_BY_KEY, GuildCliGetPlayerGuildKey());
        });
        notify.On(PAGES, CTL_PAGE_NOTIFY_SHOWN, [](uint32_t page) { GuildContextGet().page = page; });
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float gap = 6;
        CFrameMargins title = margins;
        float height = 0;
        if (FrameIsShown(Child(TRAVEL))) {
            height =
                title.Place(Child(TRAVEL), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X)
                    .Height();
            title.Shrink(gap, FRAME_MARGINS_RIGHT);
        }
        margins.Shrink(std::max(height, title.PlaceRow(Child(GUILD)).Height()) + gap, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(STATUS));
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        margins.Place(Child(PAGES), FRAME_MARGINS_FILL);
    }

private:
    void Show() const {
        const Guild& own = GuildCliGet(GUILD_OWN);
        FrameShow(Child(TRAVEL), GuildTravelAllowed() && GuildHasHall(GUILD_OWN));
        FrameEnable(Child(TRAVEL), !m_journey.IsWaiting());
        FrameInvalidateLayout(m_frame);
        CtlTextSetCodedText(Child(GUILD), TextEncodeId(TEXT_GUILD_WITH_TAG, std::u16string_view(own.name),
                                                       std::u16string_view(own.tag)));
        const GuildFaction alliance = GuildCliGetAllianceFaction();
        const CodedView none = TextEncodeId(TEXT_NONE);
        CtlTextSetCodedText(
            Child(STATUS),
            TextEncodeId(TEXT_GUILD_SUMMARY, own.rating, alliance.points, own.tournamentPoints,
                         own.territory == GUILD_TERRITORY_NONE
                             ? none
                             : TextEncodeId(UiGetKindText(static_cast<int32_t>(own.territory))),
                         own.ladderPlace ? TextEncodeId(TEXT_ID_NUMBER, own.ladderPlace) : none,
                         alliance.faction == GUILD_FACTION_NONE
                             ? none
                             : TextEncodeId(ConstCharGetFactionText(alliance.faction))));
    }

    CGmRequest m_journey{[this] { Show(); }};
    const UiJourneyWatch m_journeys = UiJourneyOnAbandoned([this] { m_journey.End(); });
};
constinit const TFrameProc<> NavProc = FrameProcOf<CGuildNav>("GuildNav");

class CGuildWindow final : public CFrameClass {
    enum { CONTENT };

public:
    void OnFrameCreate() {
        FrameRegisterMsg(m_frame, UI_MSG_GUILD_JOINED, UI_MSG_GUILD_CLEARED, UI_MSG_GUILD_READY);
        Build();
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_GUILD_JOINED, [&](const Guild*) { Build(); });
        msg.On(UI_MSG_GUILD_CLEARED, [&] { Build(); });
        msg.On(UI_MSG_GUILD_READY, [&] { Build(); });
    }

private:
    void Build() const {
        FrameDestroy(Child(CONTENT));
        if (GuildCliIsReady())
            Create(CONTENT, GuildCliGetPlayerGuildId() ? NavProc() : InviteIncomingProc(),
                   FRAME_STYLE_FILL_PARENT);
    }

    CGuildTransactions m_transactions;
};

}  // namespace

constinit const TFrameProc<> GuildContextProc = FrameProcOf<CGuildWindow>("GuildWindow");

std::shared_ptr<void> GuildContextCreate() {
    ASSERT(!s_context);
    s_context = new GuildContext;
    return {s_context, [](GuildContext* context) {
                s_context = nullptr;
                delete context;
            }};
}

GuildContext& GuildContextGet() {
    static GuildContext s_none;
    return s_context ? *s_context : s_none = {};
}

bool GuildIsOfficer() { return GuildCliGetPlayerRank() >= GUILD_RANK_OFFICER; }

bool GuildTravelAllowed() {
    const uint32_t world = MissionCliIsObserver()
                               ? ConstMissionGetClientData(MissionCliGetPlayerMissionId()).world
                               : MissionCliGetMissionWorld();
    return world != WORLD_OF_BEGINNERS;
}

bool GuildOfferLeave() {
    return MissionCliGetMissionType() == MISSION_TYPE_GUILD_HALL && !GuildCliGet(GUILD_OWN).keepsToHall;
}

uint32_t GuildGetMinutesAway(const GuildMember& member) {
    return member.status || !member.minutesOffline ? 0 : GuildCliGetMinutesOffline(member);
}

void GuildPlaceTabard(CFrameMargins& margins, FrameId frame, const GuildTabard* tabard) {
    constexpr float width = 64, gap = 8, leastWidth = 340;
    const bool isShown =
        tabard && margins.GetRect().Width() >= leastWidth && margins.GetRect().Height() >= 2 * width;
    FrameShow(frame, isShown);
    if (!isShown) return;
    margins.Place(frame, FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                  {FrameExactly(width), FrameExactly(2 * width)});
    margins.Shrink(gap, FRAME_MARGINS_RIGHT);
}

bool GuildHasHall(uint32_t guild) { return GuildCliGet(guild).status >= GUILD_STATUS_HALL; }
