#include "Tests/Sandbox/Server/MoveFixture/MoveStage.h"

#include "Engine/Map/Path/PathData.h"
#include "Vq/Protocol/AgentDefs.h"

class CMoveClient::CCharacter final : public IAgentObject {
public:
    explicit CCharacter(CMoveClient& client) : m_client(client) {}

    void OnAgentNotify(const AgentNotify& notify) override {
        if (notify.targetAgent != m_client.agent) return;
        if (notify.code == NOTIFY_MOVE_DONE && notify.cookie == m_client.m_cookie) m_client.StartLeg(false);
    }

private:
    CMoveClient& m_client;
};

CMoveClient::CMoveClient(CServerPort& port, const PathState& paths, const NetToken& ticket)
    : m_path(paths.data) {
    const auto onMessage = [this](std::span<const std::byte> stream) {
        const CPropScope scope(&m_context);
        return MsgChannelGet().Dispatch(stream);
    };
    m_conn = std::make_unique<CMsgConn>(port.GetLoop(), NetConnect(port.GetLoop(), port.GetHost()),
                                        MsgConnEvents{.onMessage = onMessage});
    m_conn->StartClient(MSG_CHANNEL_GAME, port.GetPublicKey());
    Send(GameMsgEnter{ticket});

    const CPropScope scope(&m_context);
    AgentSetWorldRect(paths.data->params.rect);
    AgentSetMap(&m_map);
    AgentSetConnection(m_conn.get());
    AgentRegisterDef(VQ_AGENTDEF_CHAR,
                     [this](AgentId, uint32_t) { return std::make_unique<CCharacter>(*this); });
}

void CMoveClient::HoldKey(float radians) {
    const bool isNew = !m_wanted;
    m_wanted = {std::cos(radians), std::sin(radians)};
    if (isNew) Aim(true);
}

void CMoveClient::ReleaseKey() {
    const CPropScope scope(&m_context);
    m_wanted.reset();
    AgentMoveStop(agent, 0);
    Send(CharMsgReportPosition{CharMsgFromPoint(GetPoint())});
}

void CMoveClient::Click(const AgentPoint& goal) {
    std::array<AgentPoint, CHAR_PATH_POINTS> points;
    Walk(std::span(points).first(m_map.FindPath(GetPoint(), goal, CHAR_PATH_LIMIT, points)));
    Send(CharMsgWalkToPoint{CharMsgFromPoint(goal)});
}

// The walk follows the camera all the time, and the server hears of it only now and then.
void CMoveClient::Frame() {
    const CPropScope scope(&m_context);
    m_sinceSentMs += MOVE_FRAME_MS;
    m_sinceAimedMs += MOVE_FRAME_MS;
    if (m_wanted) {
        const Coord2f toGoal = m_sentGoal - GetPoint().Xy();
        const float off = MathLengthSq(MathNormalize(toGoal) - *m_wanted);
        const bool sends = MathLength(toGoal) < 256 || (m_sinceSentMs > 250 && off >= 0.268f) ||
                           (m_sinceSentMs > 500 && off >= 0.0003f);
        if (sends || (m_sinceAimedMs >= 50 && off >= 0.0003f)) Aim(sends);
    }
    AgentUpdate(MOVE_FRAME_MS);
}

void CMoveClient::Aim(bool sends) {
    const CPropScope scope(&m_context);
    const AgentPoint start = GetPoint();
    const Coord2f motion = *m_wanted * 768;
    std::array<AgentPoint, CHAR_PATH_POINTS> points;
    AgentSetFacing(agent, *m_wanted, AGENT_FACING_FORWARD);
    Walk(std::span(points).first(RouteWalk(m_path, m_mesh, start, motion, PATH_WALK_SLIDE, points)));
    m_sinceAimedMs = 0;
    if (!sends) return;
    Send(CharMsgWalkDirection{CharMsgFromPoint(start), motion, AGENT_FACING_FORWARD});
    m_sentGoal = start.Xy() + motion;
    m_sinceSentMs = 0;
}

void CMoveClient::Walk(std::span<const AgentPoint> points) {
    m_legs.assign(points.begin(), points.end());
    while (!m_legs.empty() && m_map.GetPathLength(GetPoint(), m_legs.front(), 1) <= 1) m_legs.pop_front();
    StartLeg(true);
}

void CMoveClient::StartLeg(bool isFirstLeg) {
    if (m_legs.empty()) return;
    const CPropScope scope(&m_context);
    const Coord2f leg = m_legs.front().Xy() - GetPoint().Xy();
    const float speed = m_wanted ? CharGetWalkSpeed(AGENT_FACING_FORWARD, *m_wanted, leg, isFirstLeg) : 1;
    AgentMoveTo(agent, m_legs.front(), speed,
                m_wanted && isFirstLeg ? AGENT_FACING_KEEP : AGENT_FACING_FORWARD, ++m_cookie);
    m_legs.pop_front();
}

namespace {

struct MovePlayerState {
    std::unique_ptr<CMovePlayer> character;
};

template <class Message>
void Forward(CGamePlayer& player, const Message& msg) {
    if (const auto& character = player.GetState<MovePlayerState>().character) character->On(msg);
}

class CMoveRules final : public IGameRules {
public:
    explicit CMoveRules(CGameServer& game) {
        game.GetChannel().Register(MsgHandlers<Forward<CharMsgWalkDirection>, Forward<CharMsgWalkToPoint>,
                                               Forward<CharMsgTurn>, Forward<CharMsgReportPosition>,
                                               Forward<AgentMsgLagBegin>, Forward<AgentMsgLagEnd>>());
    }
    void OnLeave(CGamePlayer& player, bool) override { player.GetState<MovePlayerState>().character.reset(); }
};

}  // namespace

class CMoveStage::CEntry final : public IGameRules {
public:
    CEntry(CGameServer&, CMoveStage& stage) : m_stage(stage) {}

    void OnEnter(CGamePlayer& player) override {
        auto& character = player.GetState<MovePlayerState>().character;
        character =
            std::make_unique<CMovePlayer>(m_stage.world, player, MoveDescribePerson(m_stage.m_entryPoint));
        m_stage.m_clients.back().agent = character->GetAgent();
    }

private:
    CMoveStage& m_stage;
};

CMoveStage::CMoveStage(uint32_t roundTripMs, uint32_t jitterMs, const PathScene& scene)
    : paths(*scene.BuildPaths()) {
    AgentContextRegister();
    MsgChannelGet().Ignore(std::array{&MSG_DEF<GameMsgAdmission>});
    m_game->AddRules<CMoveRules>();
    m_game->AddRules<CEntry>(*this);
    GetLine().delayMs = roundTripMs / 2;
    GetLine().jitterMs = jitterMs;
}

CMoveStage::~CMoveStage() = default;

CMoveClient& CMoveStage::Join(const AgentPoint& point) {
    m_entryPoint = point;
    const NetGuid account = std::bit_cast<NetGuid>(CptRandom<sizeof(NetGuid)>());
    const GameSeat seat = *m_game->Reserve(
        account, {.gameType = NET_GAME_TYPE_CHARACTER_CREATION, .territory = ENetTerritory{}});
    CMoveClient& client = m_clients.emplace_back(*m_port, paths, *m_game->IssueTicket(account, seat.id));
    while (!client.GetAgents().predicted.Find(client.agent)) Play(MOVE_FRAME_MS);
    return client;
}

void CMoveStage::Play(uint32_t ms, const std::function<void()>& onFrame) {
    for (uint32_t played = 0; played < ms; played += MOVE_FRAME_MS) {
        loop.Advance(MOVE_FRAME_MS);
        for (CMoveClient& client : m_clients) client.Frame();
        onFrame();
    }
}

CMovePlayer& CMoveStage::GetOnServer(const CMoveClient& client) {
    const auto getCharacter = [](CGamePlayer* player) -> CMovePlayer& {
        return *player->GetState<MovePlayerState>().character;
    };
    return getCharacter(*std::ranges::find(m_game->GetPlayers(), client.agent, [&](CGamePlayer* player) {
        return getCharacter(player).GetAgent();
    }));
}

TownsfolkPlan CMoveStage::PlanTownsfolk() {
    return {.spots = {TOWN_SQUARE, TOWN_BEFORE_GATE, TOWN_FAR_BANK, TOWN_ON_TERRACE, TOWN_ON_JETTY}};
}
