#include "Sandbox/Server/Social/Departures.h"

#include "Sandbox/Server/Entry/Travel.h"
#include "Sandbox/Server/Social/Assets.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Sandbox/Server/Social/Trades.h"
#include "Sandbox/Server/World/Words.h"

namespace {

// A battle's id is its place here, from 1.
constexpr struct {
    EPartyBattleType type;
    uint32_t mission;
    std::u16string_view name;
} BATTLES[] = {{PARTY_BATTLE_PRACTICE, MISSION_ARENA, u""},
               {PARTY_BATTLE_CHALLENGED, MISSION_ARENA, u"The Kiln Keepers"},
               {PARTY_BATTLE_CHALLENGE, MISSION_ARENA, u""},
               {PARTY_BATTLE_FIELD, MISSION_RUIN, u"The Rotunda"},
               {PARTY_BATTLE_RATED, MISSION_ARENA, u""}};
constexpr uint32_t CHOICE[] = {MISSION_ARENA, MISSION_RUIN};

struct Departure {
    bool isChoosing = false;
    std::optional<CNetTimer> countdown;
};

bool IsCounting(CParty& party) { return party.GetState<Departure>().countdown.has_value(); }

EPartyReason CheckMayLeave(const CPlayer& player) {
    if (&PartyOf(player).GetLeader() != &player) return PARTY_REASON_NOT_LEADER;
    return player.game.desc.isOutpost ? PARTY_REASON_OK : PARTY_REASON_NO_MISSION;
}

EPartyReason CheckParty(CParty& party, uint32_t mission) {
    if (IsCounting(party)) return PARTY_REASON_STATE;
    if (!TravelDescribe(mission, true)) return PARTY_REASON_NO_MISSION;
    const MissionClientData& row = ConstMissionGetClientData(mission);
    if (party.GetSize() > row.partySizeMax || party.players.Count() > row.playersMax)
        return PARTY_REASON_TOO_LARGE;
    if (party.players.Count() < row.playersMin) return PARTY_REASON_TOO_SMALL;
    for (const CPlayer* player : party.players) {
        if (player->profile.GetLevel() < row.levelMin) return PARTY_REASON_LEVEL_LOW;
        if (player->profile.GetLevel() > row.levelMax) return PARTY_REASON_LEVEL_HIGH;
        if (TradeIsOpen(*player)) return PARTY_REASON_MEMBER_TRADING;
    }
    return PARTY_REASON_OK;
}

}  // namespace

CDepartures::CDepartures(CGameServer& server)
    : CWorldRules(server), m_parties(*server.FindRules<CParties>()) {
    m_parties.Watch(*this);
    using Self = CDepartures;
    Listen(&Self::OnEnterHall, &Self::OnCancelEnter, &Self::OnChoose, &Self::OnJoin, &Self::OnJoinMission,
           &Self::OnLeaveBattle, &Self::OnAskChoice, &Self::OnRedirect);
}

void CDepartures::Update(CParty& party, bool isChoosing, bool isCounting) {
    Departure& departure = party.GetState<Departure>();
    if (isCounting && !departure.countdown) {
        departure.countdown.emplace(m_world.server.GetLoop());
        MsgConnSend(party, PartyMsgBattleState{PARTY_BATTLE_STATE_WAITING, true, {}});
        MsgConnSend(party, PartyMsgCountdown{DEPARTURE_SECONDS, true, Words(TEXT_PARTY_SETTING_OUT)});
    } else if (!isCounting && departure.countdown) {
        departure.countdown.reset();
        MsgConnSend(party, PartyMsgCountdown{});
        MsgConnSend(party, PartyMsgBattleState{});
    }
    if (std::exchange(departure.isChoosing, isChoosing) != isChoosing) {
        if (isChoosing)
            MsgConnSend(party, PartyMsgEnteringBegin{});
        else
            MsgConnSend(party, PartyMsgEnteringEnd{});
    }
    m_parties.SetLocked(party, isChoosing || isCounting);
}

// The others may not want to go without him.
void CDepartures::OnPartyLeave(CParty& party, CPlayer&) {
    if (party.isLocked) Update(party, false, false);
}

void CDepartures::SetOut(CPlayer& player, uint32_t mission) {
    CParty& party = PartyOf(player);
    EPartyReason reason = CheckMayLeave(player);
    if (reason == PARTY_REASON_OK) reason = CheckParty(party, mission);
    if (reason != PARTY_REASON_OK) return MsgConnSend(player, PartyMsgBattleRefused{reason});
    Departure& departure = party.GetState<Departure>();
    Update(party, departure.isChoosing, true);
    departure.countdown->Start(DEPARTURE_SECONDS * 1000, [this, &party, mission] { Depart(party, mission); });
}

void CDepartures::Depart(CParty& party, uint32_t mission) {
    if (TravelSend(party.GetLeader(), {mission, true})) return;
    Update(party, false, false);
    MsgConnSend(party, PartyMsgRefused{PARTY_REASON_NO_MISSION});
}

void CDepartures::OnEnterHall(CPlayer& player, const PartyMsgEnter&) {
    CParty& party = PartyOf(player);
    const EPartyReason reason = party.isLocked ? PARTY_REASON_STATE : CheckMayLeave(player);
    if (reason != PARTY_REASON_OK) return MsgConnSend(player, PartyMsgEnterRefused{reason});
    Update(party, true, false);
    for (uint32_t id = 0; const auto& [type, mission, name] : BATTLES) {
        const uint8_t size = ConstMissionGetClientData(mission).partySizeMax;
        MsgConnSend(party, PartyMsgBattleList{{++id, type, name, 0, size, 0}});
    }
    MsgConnSend(party, PartyMsgBattlesListed{});
}

void CDepartures::OnCancelEnter(CPlayer& player, const PartyMsgCancelEnter&) {
    CParty& party = PartyOf(player);
    const EPartyReason reason =
        party.GetState<Departure>().isChoosing ? CheckMayLeave(player) : PARTY_REASON_STATE;
    if (reason != PARTY_REASON_OK) return MsgConnSend(player, PartyMsgEnterRefused{reason});
    Update(party, false, false);
}

void CDepartures::OnChoose(CPlayer& player, const PartyMsgBattleChoose& message) {
    if (!PartyOf(player).GetState<Departure>().isChoosing || !message.id || message.id > std::size(BATTLES))
        return MsgConnSend(player, PartyMsgBattleRefused{PARTY_REASON_NO_SUCH_BATTLE});
    const auto& battle = BATTLES[message.id - 1];
    if (battle.type == PARTY_BATTLE_CHALLENGE) {
        const CGuildBook& guilds = m_world.server.FindRules<CGuilds>()->book;
        const GuildRecord* opponent = guilds.FindByName(message.opponent.View());
        if (!opponent) return MsgConnSend(player, PartyMsgBattleRefused{PARTY_REASON_NO_SUCH_GUILD});
        if (opponent == guilds.FindOf(player.character.account))
            return MsgConnSend(player, PartyMsgBattleRefused{PARTY_REASON_OWN_GUILD});
    }
    SetOut(player, battle.mission);
}

void CDepartures::OnJoin(CPlayer& player, const PartyMsgBattleJoin& message) {
    // A bout alone is only for those who mean it.
    if (message.mayAsk && player.game.desc.mission == MISSION_ARENA && PartyOf(player).GetSize() == 1)
        return MsgConnSend(player, PartyMsgBattleNotice{PARTY_NOTICE_NO_OPPONENT});
    SetOut(player, player.game.desc.mission);
}

void CDepartures::OnJoinMission(CPlayer& player, const PartyMsgBattleJoinMission& message) {
    const bool isOffered = std::ranges::count(CHOICE, *message.mission) > 0;
    SetOut(player, isOffered ? *message.mission : MISSIONS);
}

// Any member may hold the party back.
void CDepartures::OnLeaveBattle(CPlayer& player, const PartyMsgBattleLeave&) {
    CParty& party = PartyOf(player);
    if (!IsCounting(party)) return MsgConnSend(player, PartyMsgBattleLeaveRefused{PARTY_REASON_STATE});
    Update(party, party.GetState<Departure>().isChoosing, false);
}

void CDepartures::OnAskChoice(CPlayer& player, const PartyMsgAskMissionChoice&) {
    PartyMissionChoice choice = {{}, {{0, TEXT_PARTY_USUAL_FOES.id, TEXT_PARTY_USUAL_FOES_ARE.id}}};
    for (const uint32_t mission : CHOICE) choice.missions.Add(mission);
    MsgConnSend(player, PartyMsgMissionChoice{choice});
}

// In a story mission, a party that has fallen may give up.
void CDepartures::OnActorDeath(CActor& victim, CActor*) {
    if (!victim.player || ConstMissionGetClientData(victim.game.desc.mission).type != MISSION_TYPE_STORY)
        return;
    CParty& party = PartyOf(*victim.player);
    if (std::ranges::all_of(party.players, [](const CPlayer* each) { return each->GetActor()->isDead; }))
        MsgConnSend(party, PartyMsgRedirectOffer{});
}

void CDepartures::OnRedirect(CPlayer& player, const PartyMsgRedirect&) {
    if (&PartyOf(player).GetLeader() != &player)
        return MsgConnSend(player, PartyMsgBattleRefused{PARTY_REASON_NOT_LEADER});
    if (!TravelSend(player, {player.profile.lastOutpost}))
        MsgConnSend(player, PartyMsgBattleRefused{PARTY_REASON_STATE});
}
