#include "Tests/Vq/Net/Stage/NetStage.h"

#include <climits>

namespace {

EventContextDesc OnClock(EventContextDesc desc, IClock& clock) {
    desc.interactive = true;
    desc.clock = &clock;
    return desc;
}

}  // namespace

CNetStage::CNetStage(const std::string& folder, EventContextDesc desc, FileServerContent files)
    : sandbox(*CSandboxServers::Start(loop, folder, 0, files)),
      context(OnClock(std::move(desc), clock)),
      m_folder(folder),
      m_files(std::move(files)),
      m_counter(EventRegister(
          EVENT_MESSAGE, [this] { ++m_messages; }, INT_MAX)) {
    StartClient(sandbox->GetServersForClient());
}

CNetStage::~CNetStage() = default;

void CNetStage::StopClient() {
    m_client.reset();
    Settle();
}

void CNetStage::StartClient(const NetServers& servers) {
    StopClient();
    m_client = NetGameClientInitialize(loop, servers);
    Settle();
}

void CNetStage::RestartServers() {
    const uint16_t port = sandbox->port->GetAddress().port;
    sandbox.reset();
    Settle();
    sandbox = *CSandboxServers::Start(loop, m_folder, port, m_files);
}

void CNetStage::Settle() {
    // A step without messages may still have run a timer that sends or posts, so it takes two in a row.
    for (int quietSteps = 0; quietSteps < 2;) {
        loop.Settle();
        context.Step();
        quietSteps = std::exchange(m_messages, 0) ? 0 : quietSteps + 1;
    }
}

void CNetStage::Advance(uint32_t ms, uint32_t frameMs) {
    for (Settle(); ms; Settle()) {
        const uint32_t stepMs = std::min(ms, frameMs);
        loop.Advance(stepMs);
        ms -= stepMs;
    }
}

Account CNetStage::AddAccount(std::u16string_view name,
                              std::initializer_list<std::u16string_view> characters) {
    static const ScramVerifier verifier = ScramMakeVerifier(CSecret(NET_STAGE_PASSWORD));
    const Account account = *sandbox->accounts->Create(name, verifier);
    for (const std::u16string_view character : characters)
        ASSERT(sandbox->accounts->CreateCharacter(account.id, character));
    return account;
}

NetLoginResult CNetStage::LogIn(const Account& account) {
    return Await(NET_EVENT_LOGIN, [&] { NetGameClientLogin(account.name, NET_STAGE_PASSWORD); });
}

NetGameTarget CNetStage::RequestGame(std::u16string_view character, uint32_t gameType, uint32_t mission) {
    const NetGameServerResult answer = Await(NET_EVENT_GAME_SERVER, [&] {
        NetGameClientRequestGameServer({.gameType = gameType,
                                        .mission = mission,
                                        .characterName = character,
                                        .characterId = NetGameClientFindCharacter(character).value().id});
    });
    ASSERT(answer.result == NET_SUCCESS);
    return {answer.gameType, answer.mission, answer.server, answer.seat};
}

ENetError CNetStage::Connect(const NetGameTarget& target) {
    return Await(NET_EVENT_GAME_CONNECT, [&] { NetGameClientMissionQuery(target); }).result;
}
