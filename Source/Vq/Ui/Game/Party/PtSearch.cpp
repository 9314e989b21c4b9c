#include "Vq/Ui/Game/Party/PtSearch.h"

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtInvite.h"
#include "Vq/Ui/Game/Party/PtSearchActions.h"
#include "Vq/Ui/Game/Party/PtSearchDescription.h"
#include "Vq/Ui/Game/Party/PtSearchLists.h"
#include "Vq/Ui/Game/Party/PtUtil.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

// There is no search where a party is one player, nor in a guild's hall.
bool MaySearch() {
    const MissionClientData& mission = ConstMissionGetClientData(MissionCliGetMissionId());
    return mission.type != MISSION_TYPE_GUILD_HALL && mission.partySizeMax != 1 && mission.playersMax != 1;
}

bool HasPage(EPtSearchPage page) {
    switch (page) {
        case PT_SEARCH_PARTIES: return MaySearch();
        case PT_SEARCH_HEROES:
            return !(MissionCliGetMissionFlags() & MISSION_FLAG_NO_HEROES) && !CharCliGetHeroPool().empty();
        default: return !CharCliGetHenchmenForHire().empty();
    }
}

CodedView GetHeading(EPtSearchPage page) {
    const bool isLeader = PartyCliIsLeader();
    const CodedView leader = PtPartyGetLeaderName(PARTY_OWN);
    if (page == PT_SEARCH_HEROES) return TextEncodeId(TEXT_PT_SEARCH_HEROES_HINT);
    if (page == PT_SEARCH_HENCHMEN)
        return isLeader ? TextEncodeId(TEXT_PT_SEARCH_HENCHMEN_HINT)
                        : TextEncodeId(TEXT_PT_SEARCH_HENCHMEN_OF_LEADER, leader);
    if (isLeader) return TextEncodeId(TEXT_PT_SEARCH_HINT);
    const PartySearchEntry* own = PartyCliSearchGet(PartyCliSearchGetOwnId());
    if (!own) return TextEncodeId(TEXT_PT_SEARCH_NOT_LEADER, leader);
    const std::u16string_view advertiser = own->leaderName;
    const std::u16string description = PtSearchGetDescription(*own);
    return description.empty() ? TextEncodeId(TEXT_PT_SEARCH_ADVERTISED, advertiser)
                               : TextEncodeId(TEXT_PT_SEARCH_ADVERTISED_AS, advertiser, description);
}

class CSearch final : public CUiPanel {
    enum : uint32_t { HEADING = PT_SEARCH_ACTIONS, DESCRIPTION, INVITE, ALL_LANGUAGES, PAGES, CLOSE };

public:
    void OnFrameCreate() {
        constexpr TextId captions[PT_SEARCH_ACTIONS] = {
            TEXT_PT_REMOVE,  TEXT_PT_TAKE_HENCHMAN, TEXT_PT_TAKE_HERO, TEXT_JOIN,     TEXT_PT_WITHDRAW,
            TEXT_PT_DECLINE, TEXT_PT_ACCEPT,        TEXT_PT_WHISPER,   TEXT_VOTE_SEND};
        AddText(HEADING, TEXT_ID_EMPTY);
        Create(INVITE, PtInviteProc(false), FRAME_STYLE_MEASURED);
        Create(ALL_LANGUAGES, UiCtlBtnProc(TextEncodeId(TEXT_PT_SEARCH_ALL_LANGUAGES)),
               FRAME_STYLE_MEASURED | CTL_BTN_STYLE_CHECK);
        for (uint32_t action = 0; const TextId caption : captions) AddButton(action++, caption);
        AddButton(CLOSE, TEXT_CLOSE);

        const FrameId pages = Create(PAGES, UiCtlTabPageProc(), FRAME_STYLE_PARENT_LAYOUT);
        const struct {
            TextId title;
            FrameRecipe recipe;
        } all[PT_SEARCH_PAGES] = {
            {TEXT_PT_SEARCH_PARTIES, MaySearch() ? PtSearchPartyListProc() : UiCtlPanelProc()},
            {TEXT_PT_SEARCH_HEROES, PtSearchHeroListProc()},
            {TEXT_PT_SEARCH_HENCHMEN, PtSearchHenchmanListProc()}};
        for (uint32_t code = 0; const auto& [title, recipe] : all)
            CtlPageAddPage(pages, TextEncodeId(title), 0, code++, recipe);
        CtlPageShowPage(pages, GmContextGet().partySearchTab);

        Refresh();
        PtRegisterMemberListMsgs(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_HENCHMAN_AVAILABLE, UI_MSG_CHAR_HENCHMAN_UNAVAILABLE,
                         UI_MSG_CHAR_HERO_ACTIVATED, UI_MSG_CHAR_HERO_DATA_ADDED, UI_MSG_HERO_REMOVED,
                         UI_MSG_PARTY_ASSIGNED, UI_MSG_PARTY_LEADER, UI_MSG_PARTY_MEMBERSHIP_LOCK,
                         UI_MSG_PARTY_SEARCH_OWN_ENTRY, UI_MSG_PARTY_SEARCH_ENTRY_ADDED,
                         UI_MSG_PARTY_SEARCH_ENTRY_CHANGED, UI_MSG_PARTY_SEARCH_ENTRY_REMOVED,
                         UI_MSG_PARTY_SEARCH_REQUEST_IN, UI_MSG_PARTY_SEARCH_REQUEST_CLEARED,
                         UI_MSG_PARTY_SEARCH_REQUEST_OUT, UI_MSG_PREF_CHANGED, UI_MSG_PARTY_SEARCH_IS_OPEN);
        FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_OPENED);
    }
    void OnFrameDestroy() override { FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_CLOSED); }

    void OnMessage(FrameMsg& msg) override {
        if (msg.On(UI_MSG_PARTY_SEARCH_IS_OPEN, [](bool& isOpen) { isOpen = true; })) return;
        if (msg.IsBroadcast()) Refresh();
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameClose(m_frame); });
        for (uint32_t action = 0; action < PT_SEARCH_ACTIONS; ++action)
            notify.On(action, CTL_BTN_NOTIFY_CLICKED, [&] { Act(static_cast<EPtSearchAction>(action)); });
        notify.On(ALL_LANGUAGES, CTL_BTN_NOTIFY_CHECKED,
                  [] { PrefSetFlag(PREF_FLAG_ADVERTS_OF_OTHER_REGIONS, true); });
        notify.On(ALL_LANGUAGES, CTL_BTN_NOTIFY_UNCHECKED,
                  [] { PrefSetFlag(PREF_FLAG_ADVERTS_OF_OTHER_REGIONS, false); });
        notify.On(PAGES, CTL_PAGE_NOTIFY_SHOWN, [&] { Refresh(); });
        notify.On(PAGES, CTL_PAGE_NOTIFY_PAGE, [&](const FrameNotifyMsg& page) {
            page.On(PT_SEARCH_LIST_NOTIFY_SELECTED, [&](uint32_t) { ShowActions(); });
            page.On(PT_SEARCH_LIST_NOTIFY_ACTIVATED, [&](FrameNothing) { ActAsUsual(); });
        });
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float gap = 4, widest = 400, buttonWidthMin = 100;
        const float line = FrameGetFontHeight(m_frame);
        margins.PlaceRow(Child(HEADING));
        margins.Shrink(line, FRAME_MARGINS_TOP);
        const auto placeRow = [&](uint32_t code, const FrameMarginsParams& params = {}) {
            if (!Child(code) || !FrameIsShown(Child(code))) return;
            margins.Place(Child(code), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y,
                          params);
            margins.Shrink(gap, FRAME_MARGINS_TOP);
        };
        const float width = margins.GetRect().Width();
        placeRow(DESCRIPTION, {FrameExactly(width)});
        placeRow(INVITE, {FrameExactly(std::min(width, widest))});
        placeRow(ALL_LANGUAGES);
        margins.Shrink(line - gap, FRAME_MARGINS_TOP);

        const FrameLength buttonWidth = FrameAtLeast(buttonWidthMin);
        CFrameMargins row =
            UiCtlBtnPlaceRow(margins,
                             {Child(CLOSE), Child(PT_SEARCH_DISMISS), Child(PT_SEARCH_ADD_HENCHMAN),
                              Child(PT_SEARCH_ADD_HERO), Child(PT_SEARCH_ASK), Child(PT_SEARCH_WITHDRAW),
                              Child(PT_SEARCH_DECLINE), Child(PT_SEARCH_ACCEPT)},
                             gap, buttonWidth);
        for (const uint32_t action : {PT_SEARCH_WHISPER, PT_SEARCH_REPORT}) {
            if (!FrameIsShown(Child(action))) continue;
            row.Place(Child(action), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X,
                      {buttonWidth});
            row.Shrink(gap, FRAME_MARGINS_LEFT);
        }
        margins.Place(Child(PAGES), FRAME_MARGINS_FILL);
    }

private:
    EPtSearchPage GetPage() const {
        return static_cast<EPtSearchPage>(CtlPageGetCurrent(Child(PAGES)).value_or(PT_SEARCH_PARTIES));
    }
    // The selected advert, hero or henchman, who may be gone by now.
    uint32_t GetSelection() const {
        return FrameSendMsg(CtlPageGetPage(Child(PAGES), GetPage()), PT_SEARCH_LIST_MSG_GET_SELECTION);
    }

    void Refresh() const {
        FollowPages();
        GmContextGet().partySearchTab = GetPage();
        const bool mayAdvertise = MaySearch() && PartyCliIsLeader();
        if (!mayAdvertise)
            FrameDestroy(Child(DESCRIPTION));
        else if (!Child(DESCRIPTION))
            Create(DESCRIPTION, PtSearchDescriptionProc(), FRAME_STYLE_MEASURED);
        CtlTextSetCodedText(Child(HEADING), GetHeading(GetPage()));
        FrameShow(Child(ALL_LANGUAGES), PtIsAccountEuropean());
        CtlBtnSetChecked(Child(ALL_LANGUAGES), PrefGetFlag(PREF_FLAG_ADVERTS_OF_OTHER_REGIONS));
        ShowActions();
    }

    // Disables the pages that can't be used now, and leaves such a page for the next usable one.
    void FollowPages() const {
        const FrameId pages = Child(PAGES);
        for (uint32_t page = 0; page < PT_SEARCH_PAGES; ++page)
            (HasPage(static_cast<EPtSearchPage>(page)) ? CtlPageEnableTab : CtlPageDisableTab)(pages, page);
        for (uint32_t step = 0; step < PT_SEARCH_PAGES; ++step) {
            const uint32_t page = (GetPage() + step) % PT_SEARCH_PAGES;
            if (CtlPageIsTabEnabled(pages, page)) return CtlPageShowPage(pages, page);
        }
    }

    PtSearchSubject GetSubject() const {
        const uint32_t id = GetSelection();
        PtSearchSubject subject = {.page = GetPage(), .isLeader = PartyCliIsLeader()};
        if (subject.page == PT_SEARCH_HEROES) {
            const CharHeroData* hero = CharCliHeroFindByHero(id);
            subject.isSelected = hero;
            subject.isOwn = hero && hero->agent;
        } else if (subject.page == PT_SEARCH_HENCHMEN) {
            subject.isSelected = id;
            subject.isOwn = PartyCliFindHenchman(PARTY_OWN, id);
        } else if (const PartySearchEntry* advert = PartyCliSearchGet(id)) {
            subject.isSelected = true;
            subject.isOwn = id == PartyCliSearchGetOwnId();
            subject.isHere = advert->district == MissionCliGetDistrict();
            subject.hasAsked = PartyCliSearchTestIncoming(id);
            subject.wasAsked = PartyCliSearchTestOutgoing(id);
            subject.fits = PtPartyGetSizeNoHenchmen(PARTY_OWN) + advert->memberCount <= PtGetMaxPartySize();
        }
        return subject;
    }

    void ShowActions() const {
        const PtSearchOffer offer = PtSearchGetOffer(GetSubject());
        for (uint32_t action = 0; action < PT_SEARCH_ACTIONS; ++action) {
            FrameShow(Child(action), offer.Shows(action));
            FrameEnable(Child(action), offer.Enables(action));
        }
        FrameInvalidateLayout(m_frame);
    }

    void ActAsUsual() const {
        const PtSearchOffer offer = PtSearchGetOffer(GetSubject());
        for (const EPtSearchAction action : PtSearchGetUsualActions(GetPage()))
            if (offer.Enables(action)) return Act(action);
    }

    void Act(EPtSearchAction action) const {
        const uint32_t id = GetSelection();
        const PartySearchEntry* advert = PartyCliSearchGet(id);
        const std::u16string leader(advert ? advert->leaderName.View() : std::u16string_view());
        switch (action) {
            case PT_SEARCH_ADD_HERO: return CharCliHeroAdd(id);
            case PT_SEARCH_ADD_HENCHMAN: return PartyCliInviteAgent(id);
            case PT_SEARCH_DISMISS:
                return GetPage() == PT_SEARCH_HEROES ? CharCliHeroKick(id) : PartyCliKickHenchman(id);
            // A player without an advert publishes one together with the request.
            case PT_SEARCH_ASK:
                if (!PartyCliSearchGetOwnId())
                    return FrameSendMsg(Child(DESCRIPTION), PT_SEARCH_DESCRIPTION_MSG_PUBLISH, id);
                return PartyCliSearchRequestSend(id);
            case PT_SEARCH_ACCEPT: return PartyCliSearchRequestSend(id);
            case PT_SEARCH_DECLINE:
            case PT_SEARCH_WITHDRAW: return PartyCliSearchRequestDrop(id);
            case PT_SEARCH_WHISPER:
                if (advert) FrameBroadcastMsg(UI_MSG_CHAT_WHISPER, leader);
                return;
            case PT_SEARCH_REPORT:
                if (advert) FrameBroadcastMsg(UI_MSG_OPEN_REPORT, {false, leader});
                return;
            default: return;
        }
    }
};

}  // namespace

constinit const TFrameProc<> PtSearchProc = FrameProcOf<CSearch>("PtSearch");
