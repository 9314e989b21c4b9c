#include "Vq/Ui/Game/Party/PtRoster.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtAddHero.h"
#include "Vq/Ui/Game/Party/PtMinionRoster.h"

namespace {

class CTeamName final : public CFrameClass {
public:
    static FrameRecipe Base(const CodedString& name) { return CtlTextMlProc(name); }
    void OnFrameCreate() { FrameSetOpacity(m_frame, 0.7f); }
};
constinit const TFrameProc<CodedString> TeamNameProc = FrameProcOf<CTeamName>("PtTeamName");

class CRoster final : public CFrameClass {
    enum { TEAM_NAME, ADD_HERO };  // parts
    enum { MEMBERS, HELPERS = PT_MINION_GROUPS, PETS, ALLIES, INVITES };

public:
    static FrameRecipe Base(const PtRoster& roster) {
        return GmCtlGroupListProc({[roster](uint32_t row) { return PtMakeMemberRow(row, roster); }});
    }

    void OnFrameCreate(const PtRoster& roster) {
        m_roster = roster;
        for (const FrameMsgId id : PT_MEMBER_LIST_MSGS)
            FrameSendMsg(m_frame, GM_CTL_GROUP_LIST_MSG_REFRESH_ON, id);
        GmCtlGroupListRefreshOn(m_frame, UI_MSG_PARTY_ASSIGNED, UI_MSG_PARTY_PLAYER_PRESENT,
                                UI_MSG_PARTY_PLAYER_ABSENT, UI_MSG_PARTY_PLAYER_READY,
                                UI_MSG_PARTY_CALLED_TARGET, UI_MSG_PARTY_MINION_ADDED,
                                UI_MSG_PARTY_MINION_REMOVED, UI_MSG_PET_ADDED, UI_MSG_PET_REMOVED);
        if (!MissionCliIsInOutpost() || m_roster.party != PARTY_OWN) return;
        GmCtlGroupListRefreshOn(m_frame, UI_MSG_PARTY_INVITE_OUT_ADDED, UI_MSG_PARTY_INVITE_REMOVED,
                                UI_MSG_PARTY_MEMBERSHIP_LOCK, UI_MSG_CHAR_HERO_DATA_ADDED,
                                UI_MSG_CHAR_HERO_ACTIVATED, UI_MSG_HERO_REMOVED);
    }

    // Tells a second press on the selected row, too: the button that removes members has forgotten him.
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CTL_ITEM_NOTIFY_WANTS_SELECTION, [&] {
            if (CtlFrameListGetSelection(m_frame) == notify.childCode) TellSelection();
        });
    }
    void OnFrameNotifySelf(FrameNotifyMsg& notify) override {
        notify.On(GM_CTL_GROUP_LIST_NOTIFY_FILL, [&](TArray<GmCtlGroup>& groups) {
            notify.SetHandled();
            Fill(groups);
        });
        notify.On(CTL_FRAMELIST_NOTIFY_SELECTED, [&] { TellSelection(); });
        // If another row has been selected instead, that sends its own notification.
        notify.On(CTL_FRAMELIST_NOTIFY_DESELECTED, [&] {
            if (!CtlFrameListGetSelection(m_frame)) TellSelection();
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(PT_ROSTER_MSG_SHOW_MINIONS, [&](bool show) {
            m_showsMinions = show && MissionCliIsInGameMap() && m_roster.party == PARTY_OWN;
            GmCtlGroupListRefresh(m_frame);
        });
    }

private:
    void TellSelection() const {
        FrameNotify(m_frame, PT_ROSTER_NOTIFY_SELECTED, PtRosterGetSelection(m_frame));
    }

    void Fill(TArray<GmCtlGroup>& groups) const {
        const uint32_t party = m_roster.party;
        groups.Add({.code = MEMBERS});
        if (m_roster.isObserved)
            groups.Top().parts.Add({TEAM_NAME, TeamNameProc(PtTeamGetDisplayName(party))});
        const auto add = [&](EGmPartyMember kind, uint32_t id) {
            groups.Top().ids.Add(PtGetRow({kind, id}));
        };

        for (const PartyPlayer& player : PartyCliGetPlayers(party)) {
            add(GM_PARTY_PLAYER, player.id);
            for (const PartyHero& hero : PartyCliGetHeroes(party))
                if (hero.owner == player.id) add(GM_PARTY_HERO, hero.agent);
            if (party == PARTY_OWN && player.id == MissionCliGetPlayerId() && PtAddHeroIsOffered())
                groups.Add({.code = HELPERS, .parts = {{ADD_HERO, PtAddHeroProc()}}});
        }
        for (const PartyHenchman& henchman : PartyCliGetHenchmen(party))
            add(GM_PARTY_HENCHMAN, henchman.agent);

        AddCompany(groups);
        if (m_showsMinions) PtAddMinionGroups(party, groups);
        if (party != PARTY_OWN || !MissionCliIsInOutpost()) return;
        groups.Add({.code = INVITES});
        for (const uint32_t invited : PartyCliGetInvitesSent()) add(GM_PARTY_INVITE_SENT, invited);
    }

    // Adds pets and allies, who aren't members. Minions have their own groups.
    void AddCompany(TArray<GmCtlGroup>& groups) const {
        GmCtlGroup pets = {
            .code = PETS, .title = CodedString(TextEncodeId(TEXT_PT_PETS)), .hasInertName = true};
        GmCtlGroup allies = {
            .code = ALLIES, .title = CodedString(TextEncodeId(TEXT_PT_ALLIES)), .hasInertName = true};
        for (const AgentId agent : PartyCliGetMinions(m_roster.party)) {
            const uint32_t flags = CharCliMinionGetClassData(agent).flags,
                           row = PtGetRow({GM_PARTY_MINION, agent});
            if (m_roster.IsBrief() && !(flags & CHAR_CLASS_FLAG_IN_ROSTER)) continue;
            if (CharCliPetFind(agent))
                pets.ids.Add(row);
            else if (!(flags & (CHAR_CLASS_FLAG_MINION | CHAR_CLASS_FLAG_SPIRIT)))
                allies.ids.Add(row);
        }
        groups.Add(std::move(pets));
        groups.Add(std::move(allies));
    }

    PtRoster m_roster;
    bool m_showsMinions = false;
};

}  // namespace

constinit const TFrameProc<PtRoster> PtRosterProc = FrameProcOf<CRoster>("PtRoster");
