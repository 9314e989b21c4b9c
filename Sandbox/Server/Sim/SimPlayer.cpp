#include "Sandbox/Server/Sim/SimPlayer.h"

#include "Base/Rtl/Angle.h"
#include "Sandbox/Server/Entry/Travel.h"
#include "Sandbox/Server/Fight/Combat.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Sandbox/Server/Social/Parties.h"
#include "Sandbox/Server/Social/Trades.h"
#include "Vq/Const/ConstGuild.h"

namespace {

constexpr uint32_t ARRIVAL_GAP_MS = 40, THOUGHT_MS = 1000;
constexpr float CIRCLE = 170, HAUNT = 420, HEEL = 160, SLACK = 280, ELBOW = 55;
constexpr uint32_t VISITS_ONE_IN = 3;
constexpr std::string_view WALKS[] = {"well",  "potter", "fruiterer", "glazier",
                                      "forge", "garden", "terrace",   "before the gate"};

struct Companionship {
    bool isReady = false;
};

SimAnswers MakeAnswers() {
    SimAnswers answers;
    for (const auto add : {SimAnswerInvites, SimAnswerTrades}) add(answers);
    return answers;
}

}  // namespace

CSimPlayer::CSimPlayer(CSimPlayers& all, CServerPort& port, CAuthServer& auth, Character itsCharacter,
                       const SimRole& role, uint32_t index)
    : CSimClient(port, auth, std::move(itsCharacter)),
      m_loop(port.GetLoop()),
      m_all(all),
      m_role(role),
      m_world(*auth.GetGame().FindRules<CWorld>()),
      m_guilds(auth.GetGame().FindRules<CGuilds>()->book),
      m_index(index),
      m_random(index + 1),
      m_thought(m_loop),
      m_reaction(m_loop) {
    m_thought.Start(index * ARRIVAL_GAP_MS, [this] { Think(); });
}

CPlayer* CSimPlayer::FindSelf() const {
    CPlayer* self = HasEntered() ? m_world.FindPlayer(character.info.id) : nullptr;
    return self && self->GetActor() ? self : nullptr;
}

void CSimPlayer::Think() {
    m_thought.Start(THOUGHT_MS, [this] { Think(); });
    CPlayer* self = FindSelf();
    if (self && TradeIsOpen(*self)) return;
    if (self) {
        const TArray<CPlayer*>& mates = PartyOf(*self).players;
        const auto master = std::ranges::find_if(mates, [&](const CPlayer* mate) { return IsReal(mate); });
        if (master != mates.end()) return Accompany(*self, **master);
        if (m_world.server.FindRules<CParties>()->IsAwaiting(PartyOf(*self))) return;
    }
    if (m_role.habit == SIM_DUELS) return Duel(self);
    if (self && m_role.invitesPassersBy) InvitePasserBy(*self);
    const GameDesc district = ChooseDistrict();
    if (std::exchange(m_district, district) != district) Wait(0, 12);
    if (m_waitSeconds && m_waitSeconds--) return;
    if (!self || self->game.desc != district) return Arrive();
    if (PartyOf(*self).players.Count() > 1) MsgConnSend(*this, PartyMsgLeave{});
    PassTime(*self);
}

// The town's first district; but where players are in others, some go there for company.
GameDesc CSimPlayer::ChooseDistrict() const {
    TArray<GameDesc> visited;
    for (const CGame* game : m_world.GetGames())
        if (game->desc.isOutpost && game->desc.mission == MISSION_TOWN && game->desc != GameDesc() &&
            std::ranges::any_of(game->GetPlayers(), [&](const CPlayer* player) { return IsReal(player); }))
            visited.Add(game->desc);
    if (visited.IsEmpty() || m_index % VISITS_ONE_IN) return {};
    return visited[m_index / VISITS_ONE_IN % visited.Count()];
}

void CSimPlayer::Arrive() {
    if (!std::exchange(m_isOnline, true))
        LogIn(m_role.habit == SIM_SITS ? NET_FRIEND_AWAY : NET_FRIEND_ONLINE);
    territory = m_district.region.territory;
    language = m_district == GameDesc() ? m_role.language : int32_t(m_district.region.language);
    // Whoever logs in again from a game comes back to where he was.
    if (CPlayer* self = FindSelf())
        (void)TravelSend(
            *self, {.mission = MISSION_TOWN, .district = m_district.district, .region = m_district.region});
    else
        Request(MISSION_TOWN, m_district.district);
    m_isArriving = true;
    Wait(20, 30);
}

// Else all thirty would stand on the spot where a player arrives.
void CSimPlayer::AppearAtHaunt() {
    m_isArriving = false;
    const CPlayer* self = m_world.FindPlayer(character.info.id);
    if (!self || !self->GetActor() || self->game.desc.mission != MISSION_TOWN) return;
    CGame& game = self->game;
    game.GetMoves().Teleport(self->GetActor()->agent, FindPlaceAt(game, m_role.haunt));
    m_isUnderWay = true;
    m_waitSeconds = 0;
    const GuildRecord* guild = m_guilds.FindOf(character.account);
    if (m_role.guild == SIM_FIRST_GUILD && m_role.rank == GUILD_RANK_LEADER && guild && guild->motd.IsEmpty())
        MsgConnSend(*this, GuildMsgSetMotd{0, SIM_GUILD_MOTD.english});
}

AgentPoint CSimPlayer::FindPlaceAt(CGame& game, std::string_view spot) const {
    return game.FindRoomAt(game.FindPointNear(GameGetPoint(game.GetPlace().GetSpot(spot)),
                                              m_role.habit == SIM_GATHERS ? CIRCLE : HAUNT));
}

void CSimPlayer::Accompany(CPlayer& self, CPlayer& player) {
    // So long he waits for a master who is slower to load the next map.
    Wait(90, 120);
    self.GetState<ItemsShare>().isTaken = false;
    CActor &actor = *self.GetActor(), &master = *player.GetActor();
    // Whoever has accepted his invitation chooses the way, or he would stay behind at the gate.
    if (const CParty& party = PartyOf(self);
        &party.GetLeader() == &self && PartyCheckChange(party) == PARTY_REASON_OK) {
        m_world.server.FindRules<CParties>()->LetLead(player);
        Type(SIM_FOLLOWS.english);
    }
    if (self.game.desc.isOutpost && !std::exchange(self.GetState<Companionship>().isReady, true))
        React(PartyMsgSetReady{true});
    if (const AgentId foe = CombatGetFoe(master)) {
        // The foe is called out, too.
        if (CombatGetFoe(actor) != foe) MsgConnSend(*this, CharMsgAttack{{foe, true}});
    } else if (const float distance = actor.GetDistance(master);
               distance > SLACK || (distance < ELBOW && !self.game.GetMoves().IsWalking(master.agent))) {
        WalkTo(self.game.FindRoomAt(self.game.FindPointNear(master.GetPoint(), HEEL)));
    }
}

// Whoever stands alone where he does, but nobody twice.
void CSimPlayer::InvitePasserBy(CPlayer& self) {
    for (const CPlayer* other : self.game.GetPlayers()) {
        if (!IsReal(other) || !other->GetActor() || PartyOf(*other).GetSize() > 1) continue;
        if (self.GetActor()->GetDistance(*other->GetActor()) > HAUNT) continue;
        if (!m_invited.emplace(std::u16string_view(other->character.info.name)).second) continue;
        MsgConnSend(*this, PartyMsgInvitePlayer{other->id});
        return;
    }
}

void CSimPlayer::PassTime(CPlayer& self) {
    CGame& game = self.game;
    if (game.GetMoves().IsWalking(self.GetActor()->agent)) return;
    if (std::exchange(m_isUnderWay, false)) return Settle(self);
    if (m_role.habit == SIM_COMES_AND_GOES && !Draw(6)) {
        m_isOnline = false;
        LogOut();
        return Wait(40, 150);
    }
    const bool roams = m_role.habit == SIM_STROLLS || m_role.habit == SIM_COMES_AND_GOES || !Draw(5);
    WalkTo(FindPlaceAt(game, roams ? Pick(WALKS) : m_role.haunt));
    m_isUnderWay = true;
}

// Where he has got to, he does what he is used to.
void CSimPlayer::Settle(CPlayer& self) {
    const Coord2f here = self.GetActor()->GetPoint().Xy();
    const Coord2f toHaunt = self.game.GetPlace().GetSpot(m_role.haunt).at - here;
    const bool isAtHome = MathLength(toHaunt) < 2 * HAUNT;
    if (isAtHome) MsgConnSend(*this, CharMsgTurn{MathHeading(toHaunt), 1});
    Wait(4, 18);
    if (isAtHome && m_role.habit != SIM_STROLLS && m_role.habit != SIM_COMES_AND_GOES) Wait(50, 160);
    if (isAtHome && m_role.habit == SIM_SITS) Type(u"/sit");
    if (isAtHome && m_role.habit == SIM_DANCES) Type(u"/dance");
    if (!m_role.advert.english.empty())
        MsgConnSend(*this, PartyMsgSearchPublish{EPartySearchCategory(m_role.advertCategory),
                                                 m_role.advert.english, 0});
    if (!Draw(12)) Chat(self);
}

void CSimPlayer::Chat(CPlayer& self) {
    for (CPlayer* other : self.game.GetPlayers())
        if (IsReal(other) && other->GetActor() && !self.GetActor()->GetActivity() &&
            self.GetActor()->GetDistance(*other->GetActor()) < HAUNT)
            return Type(u"/wave", other->GetActor()->agent);
    Type(m_all.DrawLine().english);
}

void CSimPlayer::OnGameMessage(const MsgDef& def, std::span<const std::byte> bytes) {
    if (m_isArriving && MsgDecode<PartyMsgListComplete>(bytes)) AppearAtHaunt();
    static const SimAnswers s_answers = MakeAnswers();
    if (s_answers.FindDef(def.id.code)) s_answers.Dispatch(*this, bytes);
}

// An officer takes in whoever asks about his guild, and promotes a member who does.
void CSimPlayer::OnWhisper(const NetWhisper& whisper) {
    const std::u16string sender(whisper.sender.View());
    const bool recruits =
        m_role.rank >= GUILD_RANK_OFFICER &&
        (StrFindI(whisper.text, u"guild") != sender.npos || StrFindI(whisper.text, u"gilde") != sender.npos);
    m_reaction.Start(REACTION_MS, [=, this] {
        const Result<Character> asker = m_world.server.GetAccounts().FindCharacter(sender);
        const bool isMate = asker && m_guilds.FindOf(asker->account) == m_guilds.FindOf(character.account);
        Wording answer = Pick(SimGetAnswers());
        if (recruits && isMate) {
            MsgConnSend(*this, GuildMsgPromote{{0, sender}});
            answer = {u"We can always use another officer.",
                      u"Einen Offizier mehr können wir immer brauchen."};
        } else if (recruits) {
            if (CPlayer* self = FindSelf())
                ItemsGive(*self, {}, ConstGuildGetInvitePrice(GUILD_INVITE_MEMBER));
            MsgConnSend(*this, GuildMsgInvite{0, sender, GUILD_INVITE_MEMBER});
            answer = {u"Gladly! Look in your guild window.", u"Gern! Sieh in dein Gildenfenster."};
        }
        Type(u'"' + sender + u',' +
             std::u16string(asker ? m_all.Word(answer, asker->account) : answer.english));
    });
}
