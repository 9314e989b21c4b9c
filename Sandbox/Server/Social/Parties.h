// The rules of parties: one for everybody who enters, invitations, heroes and henchmen, and staying together
// from one game to the next.
#pragma once

#include "Sandbox/Server/Social/Party.h"
#include "Sandbox/Server/Social/Reach.h"
#include "Vq/Protocol/CharCommandMsg.h"

// A module that keeps something of a party.
class IPartyWatcher {
public:
    virtual ~IPartyWatcher() = default;

    virtual void OnPartyChange(CParty&) = 0;
    virtual void OnPartyJoin(CParty&, CPlayer&) {}
    // Come before a player goes out of the party, and before it goes itself.
    virtual void OnPartyLeave(CParty&, CPlayer&) {}
    virtual void OnPartyEnd(CParty&) {}
};

class CParties final : public CWorldRules {
public:
    explicit CParties(CGameServer& server);

    // The watcher is a module that is added later.
    void Watch(IPartyWatcher& watcher) { m_watchers.Add(&watcher); }
    // The guests join the host, and their party is gone, unless there is a reason against it.
    EPartyReason Merge(CParty& host, CParty& guests);
    void SetLocked(CParty& party, bool isLocked);
    // Makes the player his party's leader in place of whoever leads now. The party must be free to change.
    void LetLead(CPlayer& player);
    // Tells all parties to whoever watches, when he knows the teams.
    void DescribeAll(CPlayer& observer) const;
    // The player goes to watch a match, and then finds his party again if it has stayed.
    void KeepPlace(CPlayer& player);
    // Whether somebody will come back to it who watches a match or has lost his line.
    bool IsAwaiting(const CParty& party) const;
    // Refusals are told to the player.
    void Hire(CPlayer& leader, EFolk henchman);
    void Dismiss(CPlayer& leader, EFolk henchman);

    void OnPlayerEnter(CPlayer& player) override;
    void OnPlayerLeave(CPlayer& player) override;
    void OnLeave(CGamePlayer& connection, bool mayReturn) override;
    void OnActorAnnounce(CActor& actor, CPlayer& viewer) override;
    void OnActorRemove(CActor& actor) override;
    void OnTravel(CPlayer& leader, TArray<CPlayer*>& company) override;
    void OnAskTravel(CPlayer& player, bool& isDoubtful) override;

private:
    // A party between two games, or one that somebody may come back to.
    struct Journey {
        TArray<NetGuid> characters;  // the leader first
        bool isHardMode;
    };
    struct Traveller {
        std::shared_ptr<const Journey> journey;
        TArray<PartyCompanionKind> companions;
        uint64_t endMs;
        bool isMissed = false;  // by his party, which stays in an outpost
        bool wasCut = false;
    };
    // Kept for a party: the one that it came from.
    struct Origin {
        std::shared_ptr<const Journey> journey;
    };

    static std::shared_ptr<const Journey> Plan(std::span<CPlayer* const> company);
    void Expect(std::span<CPlayer* const> company, const std::shared_ptr<const Journey>& journey);
    // He goes for a while, and then finds his party again.
    Traveller& Await(CPlayer& player);
    void Arrive(CPlayer& player, const Traveller& traveller);

    void Join(CParty& party, CPlayer& player, size_t place, std::span<const PartyCompanion> companions);
    // Returns his companions, who are in no party then.
    TArray<PartyCompanion> Leave(CPlayer& player);
    // Whether the party's clients still list him by his id.
    bool Welcome(CParty& party, const CPlayer& player);
    void SetApart(CPlayer& player);
    void Announce(CParty& party);
    void TakeAlong(CPlayer& owner, PartyCompanionKind kind);
    void Invite(CPlayer& player, CPlayer* other);

    void OnInvitePlayer(CPlayer& player, const PartyMsgInvitePlayer& message);
    void OnInviteByName(CPlayer& player, const PartyMsgInviteByName& message);
    void OnAccept(CPlayer& player, const PartyMsgAcceptInvite& message);
    void OnDecline(CPlayer& player, const PartyMsgDeclineInvite& message);
    void OnCancel(CPlayer& player, const PartyMsgCancelInvite& message);
    void OnLeaveParty(CPlayer& player, const PartyMsgLeave&);
    void OnKickPlayer(CPlayer& player, const PartyMsgKickPlayer& message);
    void OnHire(CPlayer& player, const PartyMsgInviteAgent& message);
    void OnKickHenchman(CPlayer& player, const PartyMsgKickHenchman& message);
    void OnHeroInvite(CPlayer& player, const CharMsgHeroInvite& message);
    void OnHeroKick(CPlayer& player, const CharMsgHeroKick& message);
    void OnSetReady(CPlayer& player, const PartyMsgSetReady& message);
    void OnSetHardMode(CPlayer& player, const PartyMsgSetHardMode& message);

    CReach& m_reach;
    TArray<IPartyWatcher*> m_watchers;
    std::map<NetGuid, Traveller> m_travellers;  // by character
};
