// The members of parties, and the invitations between parties.
#include "Base/Rtl/Find.h"
#include "Net/Msg/MsgChannel.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Party/Cli/PartyState.h"

// Far above any real game's numbers.
static constexpr size_t PARTIES_MAX = 4096, MEMBERS_MAX = 256;

static Party* FindParty(uint32_t id) {
    PartyGame& game = PartyGetGame();
    if (id == PARTY_OWN) return game.own;
    const auto found = game.parties.find(id);
    return found == game.parties.end() ? nullptr : &found->second;
}

static Party* FindOrAddParty(uint32_t id) {
    if (Party* party = FindParty(id)) return party;
    PartyGame& game = PartyGetGame();
    if (game.parties.size() == PARTIES_MAX) {
        PartyRefuse("There are too many parties");
        return nullptr;
    }
    Party& party = game.parties[id];
    party.id = id;
    return &party;
}

static Party* ExpectParty(uint32_t id) {
    Party* party = FindParty(id);
    if (!party) PartyRefuse("Party %u isn't known", id);
    return party;
}

static const PartyLists& GetLists(uint32_t id) {
    static const PartyLists NOBODY;
    const Party* party = FindParty(id);
    return party ? party->roster.Get() : NOBODY;
}

static uint32_t GetUiId(const Party& party) { return &party == PartyGetGame().own ? PARTY_OWN : party.id; }

// Drops players who have left the party, or have joined it anew and so call no target.
static TArray<uint32_t>& GetCallers() {
    TArray<uint32_t>& callers = PartyGetGame().callers;
    callers.RemoveIf([](uint32_t id) {
        const PartyPlayer* player = PartyCliFindPlayer(PARTY_OWN, id);
        return !player || !player->calledTarget;
    });
    return callers;
}

// Building

static void OnBuildBegin(const PartyMsgBuildBegin& message) {
    std::optional<Party>& building = PartyGetGame().building;
    if (building) return PartyRefuse("Party %u is still being built", building->id);
    building.emplace().id = message.party;
}

static void OnBuildEnd(const PartyMsgBuildEnd& message) {
    std::optional<Party>& building = PartyGetGame().building;
    if (!building || building->id != message.party)
        return PartyRefuse("Party %u isn't being built", *message.party);
    Party* party = FindOrAddParty(message.party);
    if (party) {
        PartyLists& lists = party->roster.Edit();
        building->roster.Edit().minions = std::move(lists.minions);
        lists = std::move(building->roster.Edit());
    }
    building.reset();
    // The only broadcast from which the interface learns that a known party has other members.
    if (party) FrameBroadcastMsg(UI_MSG_PARTY_EXTRA_MEMBERS, {GetUiId(*party), party->extraMemberCount});
    AvCharRefreshPartyAll();
}

static void OnAssign(const PartyMsgAssign& message) {
    Party* party = ExpectParty(message.party);
    if (!party) return;
    PartyGame& game = PartyGetGame();
    game.isEnterPending = game.isLeavePending = game.isBattlePending = false;
    game.own = party;
    game.isLeader = message.isLeader;
    FrameBroadcastMsg(UI_MSG_PARTY_ASSIGNED, {message.party, message.isLeader});
    if (message.isLeader) FrameBroadcastMsg(UI_MSG_PARTY_LEADER);
    AvCharRefreshPartyAll();
}

static void OnLeader(const PartyMsgLeader& message) {
    if (!ExpectParty(PARTY_OWN)) return;
    PartyGetGame().isLeader = message.isLeader;
    FrameBroadcastMsg(UI_MSG_PARTY_LEADER);
}

static void OnListComplete(const PartyMsgListComplete&) {
    PartyGetGame().isListComplete = true;
    FrameBroadcastMsg(UI_MSG_PARTY_LIST_COMPLETE);
}

static void OnExtraMembers(const PartyMsgExtraMembers& message) {
    Party* party = FindParty(message.party);
    if (!party) return;
    party->extraMemberCount = message.count;
    FrameBroadcastMsg(UI_MSG_PARTY_EXTRA_MEMBERS, {GetUiId(*party), message.count});
}

// Members

// The party that a new member joins, if it has room. The interface isn't told of a party that is still being
// built.
struct Destination {
    Party* party;
    bool isShown;
};
static Destination FindDestination(uint32_t id) {
    std::optional<Party>& building = PartyGetGame().building;
    const bool isBuilding = building && building->id == id;
    Party* party = isBuilding ? &*building : FindParty(id);
    if (party && party->roster.Get().Count() >= MEMBERS_MAX) {
        PartyRefuse("Party %u has too many members", id);
        party = nullptr;
    }
    return {party, !isBuilding};
}

template <class Record, class Member>
static std::optional<Record> Remove(TArray<Record>& records, Member member, uint32_t id) {
    Record* found = FindBy(records, member, id);
    if (!found) return std::nullopt;
    std::optional<Record> removed = std::move(*found);
    records.RemoveAt(static_cast<size_t>(found - records.data()));
    return removed;
}

static void OnPlayerAdd(const PartyMsgPlayerAdd& message) {
    const auto [party, isShown] = FindDestination(message.party);
    if (!party || party->roster.FindPlayer(message.player))
        return PartyRefuse("Player %u can't join party %u", *message.player, *message.party);
    TArray<PartyPlayer>& players = party->roster.Edit().players;
    players.Add({message.player, 0, message.flags & uint32_t(PARTY_PLAYER_PRESENT | PARTY_PLAYER_READY)});
    if (isShown) FrameBroadcastMsg(UI_MSG_PARTY_PLAYER_ADDED, {GetUiId(*party), &players.Top()});
}

static void OnPlayerRemove(const PartyMsgPlayerRemove& message) {
    Party* party = FindParty(message.party);
    if (!party) return;
    if (!Remove(party->roster.Edit().players, &PartyPlayer::id, message.player))
        return PartyRefuse("Player %u isn't in party %u", *message.player, party->id);
    FrameBroadcastMsg(UI_MSG_PARTY_PLAYER_REMOVED, {GetUiId(*party), message.player});
    if (const AgentId agent = CharCliPlayerGetAgent(message.player)) AvCharRefreshParty(agent);
}

static void SetPlayerFlag(const auto& message, uint32_t flag, bool isSet, const UiPartyPlayerMsg& uiMsg) {
    Party* party = FindParty(message.party);
    PartyPlayer* player = party ? party->roster.FindPlayer(message.player) : nullptr;
    if (!player) return PartyRefuse("Player %u isn't in party %u", *message.player, *message.party);
    player->flags = isSet ? player->flags | flag : player->flags & ~flag;
    FrameBroadcastMsg(uiMsg, {GetUiId(*party), player});
}

static void OnPlayerPresent(const PartyMsgPlayerPresent& message) {
    SetPlayerFlag(message, PARTY_PLAYER_PRESENT, true, UI_MSG_PARTY_PLAYER_PRESENT);
}
static void OnPlayerAbsent(const PartyMsgPlayerAbsent& message) {
    if (FindParty(message.party))
        SetPlayerFlag(message, PARTY_PLAYER_PRESENT, false, UI_MSG_PARTY_PLAYER_ABSENT);
}
static void OnPlayerAway(const PartyMsgPlayerAway& message) {
    SetPlayerFlag(message, PARTY_PLAYER_AWAY, true, UI_MSG_PARTY_PLAYER_AWAY);
}
static void OnPlayerBack(const PartyMsgPlayerBack& message) {
    SetPlayerFlag(message, PARTY_PLAYER_AWAY, false, UI_MSG_PARTY_PLAYER_BACK);
}
static void OnPlayerReady(const PartyMsgPlayerReady& message) {
    SetPlayerFlag(message, PARTY_PLAYER_READY, message.isReady, UI_MSG_PARTY_PLAYER_READY);
}

static void OnHenchmanAdd(const PartyMsgHenchmanAdd& message) {
    const auto [party, isShown] = FindDestination(message.party);
    if (!party || FindBy(party->roster.Get().henchmen, &PartyHenchman::agent, *message.agent)) return;
    TArray<PartyHenchman>& henchmen = party->roster.Edit().henchmen;
    henchmen.Add(
        {message.agent, CodedString(GameMsgGetCoded(message.name)), message.profession, message.level});
    if (!isShown) return;
    FrameBroadcastMsg(UI_MSG_PARTY_HENCHMAN_ADDED, {GetUiId(*party), &henchmen.Top()});
    AvCharRefreshParty(message.agent);
}

static void OnHenchmanRemove(const PartyMsgHenchmanRemove& message) {
    Party* party = FindParty(message.party);
    if (!party || !Remove(party->roster.Edit().henchmen, &PartyHenchman::agent, message.agent)) return;
    FrameBroadcastMsg(UI_MSG_PARTY_HENCHMAN_REMOVED, {GetUiId(*party), message.agent});
    AvCharRefreshParty(message.agent);
}

static void OnHenchmenClear(const PartyMsgHenchmenClear& message) {
    Party* party = FindParty(message.party);
    if (!party) return;
    party->roster.Edit().henchmen.Clear();
    FrameBroadcastMsg(UI_MSG_PARTY_HENCHMEN_CLEARED, GetUiId(*party));
    AvCharRefreshPartyAll();
}

static void OnHeroAdd(const PartyMsgHeroAdd& message) {
    const auto [party, isShown] = FindDestination(message.party);
    if (!party) return;
    TArray<PartyHero>& heroes = party->roster.Edit().heroes;
    heroes.Add({message.agent, message.owner, message.hero, message.level});
    if (!isShown) return;
    FrameBroadcastMsg(UI_MSG_PARTY_HERO_ADDED, {GetUiId(*party), &heroes.Top()});
    AvCharRefreshParty(message.agent);
}

static void OnHeroRemove(const PartyMsgHeroRemove& message) {
    Party* party = FindParty(message.party);
    if (!party) return;
    const std::optional<PartyHero> removed =
        Remove(party->roster.Edit().heroes, &PartyHero::agent, message.agent);
    if (removed && removed->hero != HERO_UNUSED)
        FrameBroadcastMsg(UI_MSG_PARTY_HERO_REMOVED,
                          {GetUiId(*party), message.agent, message.owner, removed->hero});
    AvCharRefreshParty(message.agent);
}

void PartyCliMinionAdd(uint32_t partyId, AgentId agent) {
    Party* party = FindOrAddParty(partyId);
    if (!party || std::ranges::count(party->roster.Get().minions, agent)) return;
    if (party->roster.Get().Count() >= MEMBERS_MAX)
        return PartyRefuse("Party %u has too many members", partyId);
    party->roster.Edit().minions.Add(agent);
    FrameBroadcastMsg(UI_MSG_PARTY_MINION_ADDED, {GetUiId(*party), agent});
    AvCharRefreshParty(agent);
}

void PartyCliMinionRemove(uint32_t partyId, AgentId agent) {
    Party* party = FindParty(partyId);
    if (!party) return;
    if (Remove(party->roster.Edit().minions, std::identity(), agent))
        FrameBroadcastMsg(UI_MSG_PARTY_MINION_REMOVED, {GetUiId(*party), agent});
    AvCharRefreshParty(agent);
}

void PartyCliPlayerSetTarget(uint32_t playerId, AgentId target) {
    Party* own = PartyGetGame().own;
    PartyPlayer* player = own ? own->roster.FindPlayer(playerId) : nullptr;
    if (!player) return;
    const bool wasNewest = PartyCliGetCaller(0) == player;
    TArray<uint32_t>& callers = GetCallers();
    Remove(callers, std::identity(), playerId);
    player->calledTarget = target;
    if (target) {
        callers.Add(playerId);
        return FrameBroadcastMsg(UI_MSG_PARTY_CALLED_TARGET, {playerId, target, 0});
    }
    const PartyPlayer* next = wasNewest ? PartyCliGetCaller(0) : nullptr;
    FrameBroadcastMsg(UI_MSG_PARTY_CALLED_TARGET,
                      {next ? next->id : 0, next ? next->calledTarget : 0, playerId});
}

// Invitations

static void AddInvite(TArray<uint32_t>& invites, uint32_t partyId, const TFrameMsg<uint32_t>& uiMsg) {
    const Party* party = ExpectParty(partyId);
    if (!party) return;
    if (std::ranges::count(PartyCliGetInvitesReceived(), party->id) ||
        std::ranges::count(PartyCliGetInvitesSent(), party->id))
        return PartyRefuse("There is an invitation with party %u already", party->id);
    invites.Add(party->id);
    FrameBroadcastMsg(uiMsg, GetUiId(*party));
}

static void RemoveInvite(TArray<uint32_t>& invites, uint32_t partyId, EPartyInviteEnd end) {
    const Party* party = FindParty(partyId);
    if (!party || !Remove(invites, std::identity(), party->id))
        return PartyRefuse("There is no such invitation with party %u", partyId);
    FrameBroadcastMsg(UI_MSG_PARTY_INVITE_REMOVED, {GetUiId(*party), end});
}

static void OnInviteSent(const PartyMsgInviteSent& message) {
    AddInvite(PartyGetGame().invitesSent, message.party, UI_MSG_PARTY_INVITE_OUT_ADDED);
}
static void OnInviteReceived(const PartyMsgInviteReceived& message) {
    AddInvite(PartyGetGame().invitesReceived, message.party, UI_MSG_PARTY_INVITE_IN_ADDED);
}
static void OnSentCanceled(const PartyMsgSentInviteCanceled& message) {
    RemoveInvite(PartyGetGame().invitesSent, message.party, PARTY_INVITE_SENT_CANCELED);
}
static void OnSentDeclined(const PartyMsgSentInviteDeclined& message) {
    RemoveInvite(PartyGetGame().invitesSent, message.party, PARTY_INVITE_SENT_DECLINED);
}
static void OnReceivedCanceled(const PartyMsgReceivedInviteCanceled& message) {
    RemoveInvite(PartyGetGame().invitesReceived, message.party, PARTY_INVITE_RECEIVED_CANCELED);
}
static void OnReceivedDeclined(const PartyMsgReceivedInviteDeclined& message) {
    RemoveInvite(PartyGetGame().invitesReceived, message.party, PARTY_INVITE_RECEIVED_DECLINED);
}

void PartyMembersRegister() {
    MsgChannelRegister(
        MsgHandlers<OnBuildBegin, OnBuildEnd, OnAssign, OnLeader, OnListComplete, OnExtraMembers, OnPlayerAdd,
                    OnPlayerRemove, OnPlayerPresent, OnPlayerAbsent, OnPlayerAway, OnPlayerBack,
                    OnPlayerReady, OnHenchmanAdd, OnHenchmanRemove, OnHenchmenClear, OnHeroAdd, OnHeroRemove,
                    OnInviteSent, OnInviteReceived, OnSentCanceled, OnSentDeclined, OnReceivedCanceled,
                    OnReceivedDeclined>());
}

// Questions

std::span<const PartyPlayer> PartyCliGetPlayers(uint32_t party) { return GetLists(party).players; }
std::span<const PartyHero> PartyCliGetHeroes(uint32_t party) { return GetLists(party).heroes; }
std::span<const PartyHenchman> PartyCliGetHenchmen(uint32_t party) { return GetLists(party).henchmen; }
std::span<const AgentId> PartyCliGetMinions(uint32_t party) { return GetLists(party).minions; }
std::span<const uint32_t> PartyCliGetInvitesReceived() { return PartyGetGame().invitesReceived; }
std::span<const uint32_t> PartyCliGetInvitesSent() { return PartyGetGame().invitesSent; }

uint32_t PartyCliGetExtraMemberCount(uint32_t id) {
    const Party* party = FindParty(id);
    return party ? party->extraMemberCount : 0;
}

const PartyPlayer* PartyCliFindPlayer(uint32_t party, uint32_t player) {
    return FindBy(GetLists(party).players, &PartyPlayer::id, player);
}
const PartyHero* PartyCliFindHero(uint32_t party, AgentId agent) {
    return FindBy(GetLists(party).heroes, &PartyHero::agent, agent);
}
const PartyHenchman* PartyCliFindHenchman(uint32_t party, AgentId agent) {
    return FindBy(GetLists(party).henchmen, &PartyHenchman::agent, agent);
}

const PartyMember* PartyCliGetMember(uint32_t id, uint32_t position) {
    Party* party = FindParty(id);
    return party ? party->roster.GetMember(position) : nullptr;
}
const PartyMember* PartyCliFindMemberByPlayer(uint32_t id, uint32_t player) {
    Party* party = FindParty(id);
    return party ? party->roster.FindMember(true, player) : nullptr;
}
const PartyMember* PartyCliFindMemberByAgent(uint32_t id, AgentId agent) {
    Party* party = FindParty(id);
    return party ? party->roster.FindMember(false, agent) : nullptr;
}

bool PartyCliIsPlayerReady(uint32_t party, uint32_t playerId) {
    const PartyPlayer* player = PartyCliFindPlayer(party, playerId);
    return !player || (player->flags & PARTY_PLAYER_READY);
}

const PartyPlayer* PartyCliGetCaller(uint32_t age) {
    const TArray<uint32_t>& callers = GetCallers();
    return age < callers.Count() ? PartyCliFindPlayer(PARTY_OWN, callers[callers.Count() - 1 - age])
                                 : nullptr;
}

bool PartyCliIsPlayerInvited(uint32_t player) {
    return std::ranges::any_of(PartyCliGetInvitesSent(),
                               [&](uint32_t party) { return PartyCliFindPlayer(party, player) != nullptr; });
}
