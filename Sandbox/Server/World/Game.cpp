#include "Sandbox/Server/World/Game.h"

#include "Base/Rtl/Angle.h"
#include "Sandbox/Server/World/World.h"
#include "Vq/Protocol/CharClassMsg.h"

CGame::CGame(CWorld& itsWorld, uint32_t itsId, const GameDesc& itsDesc,
             std::shared_ptr<const PathStaticData> paths)
    : world(itsWorld),
      id(itsId),
      desc(itsDesc),
      m_moves(itsWorld.server.GetLoop(), std::move(paths)),
      m_random(itsId) {
    Later(GAME_TICK_MS, [this] { Tick(); });
}

CGame::~CGame() {
    ASSERT(m_players.empty());
    m_laters.clear();
    while (!m_actors.empty()) RemoveActor(*m_actors.rbegin()->second);
    ClearStates();
}

const PlaceSpot& CGame::GetStart(uint32_t teamToken) const {
    if (desc.mission == MISSION_RUIN && !desc.isOutpost) return GetPlace().GetSpot("below the rotunda");
    if (!desc.IsBout()) return GetPlace().start;
    return GetPlace().GetSpot(teamToken == TEAM_RIVALS ? "blue team" : "red team");
}

void CGame::Send(const MsgDef& def, std::span<const std::byte> bytes) {
    // What follows from a walk must not overtake the clock.
    m_moves.Sync();
    for (const auto& [playerId, player] : m_players)
        if (player->HasEntered()) player->Send(def, bytes);
}

void CGame::Later(uint32_t delayMs, std::function<void()> function) {
    const auto self = std::make_shared<std::list<CAgentTimer>::iterator>();
    *self = m_laters.emplace(m_laters.end(), [this, self, function = std::move(function)] {
        function();
        m_laters.erase(*self);
    });
    m_moves.Schedule(m_laters.back(), delayMs);
}

void CGame::Tick() {
    Later(GAME_TICK_MS, [this] { Tick(); });
    world.Tell(&CWorldRules::OnGameTick, *this);
}

std::optional<AgentPoint> CGame::Walk(const AgentPoint& from, float radians, float distance) {
    AgentPoint end[1];
    const auto count =
        PathWalk(m_moves.GetPaths(), from, MathFromHeading(radians), distance, PATH_WALK_SINGLE_STEP, end);
    if (!count.value_or(0) || !PathValidatePoint(m_moves.GetPaths(), end[0])) return std::nullopt;
    return end[0];
}

AgentPoint CGame::FindPointNear(const AgentPoint& point, float radius) {
    constexpr int TRIES = 12;
    for (int i = 0; i < TRIES; ++i) {
        const float radians = m_random.GetFloat() * 2 * MATH_PI;
        if (const auto end = Walk(point, radians, radius * std::sqrt(m_random.GetFloat()))) return *end;
    }
    return point;
}

AgentPoint CGame::FindRoomAt(const AgentPoint& point, float facingRadians) {
    constexpr float SPACING = 60, TOO_NEAR = 0.9f * SPACING;
    constexpr uint32_t RINGS = 6, PLACES_IN_FIRST = 6;
    const auto isFree = [&](const AgentPoint& place) {
        return std::ranges::none_of(GetActors(), [&](const CActor* actor) {
            const AgentPoint there = actor->GetPoint();
            return actor->IsCharacter() && std::hypot(there.x - place.x, there.y - place.y) < TOO_NEAR;
        });
    };
    if (isFree(point)) return point;
    for (uint32_t ring = 1; ring <= RINGS; ++ring)
        for (uint32_t i = 0, count = ring * PLACES_IN_FIRST; i < count; ++i) {
            const float radians = facingRadians + MATH_PI / 2 + 2 * MATH_PI * float(i) / float(count);
            const AgentPoint place = Walk(point, radians, SPACING * float(ring)).value_or(point);
            if (isFree(place)) return place;
        }
    return point;
}

Result<CPlayer*> CGame::Admit(CGamePlayer& connection) {
    ASSERT(!PlayerOfConnection(connection));
    Character character = TRY(world.server.GetAccounts().GetCharacter(connection.GetSeat().game.characterId));
    uint32_t playerId = 1;
    while (m_players.contains(playerId)) ++playerId;
    auto& player = m_players[playerId];
    player = std::make_unique<CPlayer>(*this, connection, playerId, std::move(character));
    return player.get();
}

void CGame::Enter(CPlayer& player, const PlaceSpot* spot) {
    ASSERT(!player.HasEntered());
    world.Tell(&CWorldRules::OnPlayerLoad, player);
    m_moves.Sync();
    for (CActor* actor : GetActors()) world.Tell(&CWorldRules::OnActorAnnounce, *actor, player);
    m_moves.AddViewer(player);
    player.m_hasEntered = true;
    for (CActor* actor : GetActors()) world.Tell(&CWorldRules::OnActorShow, *actor, player);
    if (spot) AddCharacter(player, *spot);
    world.Tell(&CWorldRules::OnPlayerEnter, player);
}

void CGame::AddCharacter(CPlayer& player, const PlaceSpot& spot) {
    AgentMsgCreate description = MoveDescribePerson(FindRoomAt(GameGetPoint(spot), spot.facingRadians),
                                                    CHAR_CLASS_PLAYER_BASE + player.id);
    description.direction = Coord2f{std::cos(spot.facingRadians), std::sin(spot.facingRadians)};
    description.teamToken = player.teamToken;
    CActor& actor = Announce(description, &player, [&](CActor& made) { player.m_actor = &made; });
    player.m_walker = std::make_unique<CMovePlayer>(m_moves, player, description);
    Show(actor);
    MsgConnSend(player, AgentMsgValue{actor.agent, CHAR_CONTROL_TAKE | CHAR_CONTROL_NEW_PLAYER});
}

void CGame::Remove(CPlayer& player) {
    if (player.HasEntered()) world.Tell(&CWorldRules::OnPlayerLeave, player);
    player.m_hasEntered = false;
    m_moves.RemoveViewer(player);
    if (CActor* actor = player.GetActor()) {
        Hide(*actor);
        player.m_walker.reset();
        Forget(*actor);
    }
    m_players.erase(player.id);
}

TArray<CPlayer*> CGame::GetPlayers() const {
    TArray<CPlayer*> players;
    for (const auto& [playerId, player] : m_players) players.Add(player.get());
    return players;
}

CPlayer* CGame::FindPlayer(uint32_t playerId) const {
    const auto found = m_players.find(playerId);
    return found == m_players.end() ? nullptr : found->second.get();
}

CActor& CGame::AddActor(AgentMsgCreate description, const Prepare& prepare) {
    CActor& actor = Announce(description, nullptr, prepare);
    m_moves.Spawn(description);
    Show(actor);
    return actor;
}

void CGame::RemoveActor(CActor& actor) {
    ASSERT(!actor.player);
    if (!actor.IsShown()) return;
    Hide(actor);
    m_moves.Despawn(actor.agent);
    Forget(actor);
}

CActor& CGame::Announce(AgentMsgCreate& description, CPlayer* player, const Prepare& prepare) {
    description.agent = m_moves.ReserveAgent();
    CActor& actor = *(m_actors[description.agent] = std::make_unique<CActor>(*this, description, player));
    if (prepare) prepare(actor);
    world.Tell(&CWorldRules::OnActorAdd, actor);
    for (CPlayer* viewer : GetPlayers())
        if (viewer->HasEntered()) world.Tell(&CWorldRules::OnActorAnnounce, actor, *viewer);
    return actor;
}

void CGame::Show(CActor& actor) {
    actor.m_isShown = true;
    for (CPlayer* viewer : GetPlayers())
        if (viewer->HasEntered()) world.Tell(&CWorldRules::OnActorShow, actor, *viewer);
}

void CGame::Hide(CActor& actor) {
    actor.Interrupt();
    actor.m_isShown = false;
    world.TellBackwards(&CWorldRules::OnActorRemove, actor);
}

void CGame::Forget(CActor& actor) {
    world.TellBackwards(&CWorldRules::OnActorForget, actor);
    m_actors.extract(actor.agent);
}

CActor* CGame::FindActor(AgentId agent) const {
    const auto found = m_actors.find(agent);
    return found != m_actors.end() && found->second->IsShown() ? found->second.get() : nullptr;
}

TArray<CActor*> CGame::GetActors() const {
    TArray<CActor*> actors;
    for (const auto& [agent, actor] : m_actors)
        if (actor->IsShown()) actors.Add(actor.get());
    return actors;
}
