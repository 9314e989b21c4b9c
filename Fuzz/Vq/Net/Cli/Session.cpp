// A client and the servers, with requests, cuts, pauses and well-formed nonsense from either side in any
// order. Every request ends exactly once.
#include "Fuzz/Fuzz.h"
#include "Sandbox/Server/Auth/AuthServer.h"
#include "Vq/Net/Cli/NetClient.h"

namespace {

constexpr auto TO_CLIENT = MsgListDefs<MSG_CHANNEL_AUTH, MSG_DIRECTION_TO_CLIENT, 0, 0x1ff>();
constexpr auto TO_SERVER = MsgListDefs<MSG_CHANNEL_AUTH, MSG_DIRECTION_TO_SERVER, 0, 0x1ff>();
constexpr char16_t NAME[] = u"ada@example.com";
constexpr size_t COMMANDS_MAX = 40;

enum ECommand {
    LOGIN,
    LOGIN_AGAIN,
    LOGOUT,
    CANCEL,
    ASK,
    PLAY,
    LEAVE,
    SERVER_SAYS,
    CLIENT_SAYS,
    CUT,
    DELAY,
    WAIT,
    COMMANDS
};

class Session {
public:
    explicit Session(std::span<const std::byte> choices) : m_choices(choices) {
        static const ScramVerifier verifier = ScramMakeVerifier(m_password);
        m_account = m_accounts->Create(NAME, verifier)->id;
        ASSERT(m_accounts->CreateCharacter(m_account, u"Ada Quill"));
    }

    void Run() {
        for (size_t i = 0; i < COMMANDS_MAX && !m_choices.empty(); ++i) {
            Do(static_cast<ECommand>(Choose() % COMMANDS));
            m_loop.Settle();
        }
        m_loop.Advance(4 * NET_TRANSACTION_TIMEOUT_MS);
        ASSERT(m_unanswered == 0);
    }

private:
    uint8_t Choose() {
        if (m_choices.empty()) return 0;
        return std::to_integer<uint8_t>(std::exchange(m_choices, m_choices.subspan(1)).front());
    }
    ByteArray Generate(const MsgDef& def) {
        ByteArray bytes;
        MsgGenerate(def, m_choices, bytes);
        return bytes;
    }

    void Do(ECommand command) {
        switch (command) {
            case LOGIN: return ++m_unanswered, m_client.login.Start(NAME, m_password, {});
            case LOGIN_AGAIN: return ++m_unanswered, m_client.login.StartWithKeptSession();
            case LOGOUT: return m_client.Logout();
            case CANCEL: return m_client.Cancel(static_cast<ENetTransaction>(Choose() % 18));
            case ASK:
                ++m_unanswered;
                return m_client.auth.Ask({NET_TRANSACTION_CHARACTER_LIST, Choose() % 2 == 0},
                                         AuthMsgListCharacters{}, {}, [this](auto&) { --m_unanswered; });
            case PLAY: return Play();
            case LEAVE:
                return m_client.game.Disconnect(Choose() % 2 ? NET_ERR_CANCELED : NET_ERR_CONNECTION_LOST);
            case SERVER_SAYS: {
                const MsgDef& def = *TO_CLIENT[Choose() % TO_CLIENT.Count()];
                for (CAuthPeer& peer : m_auth->GetServer().GetPeers()) peer.Send(def, Generate(def));
                return;
            }
            case CLIENT_SAYS:
                for (CAuthPeer& peer : m_auth->GetServer().GetPeers())
                    m_auth->GetServer().channel.Dispatch(peer,
                                                         Generate(*TO_SERVER[Choose() % TO_SERVER.Count()]));
                return;
            case CUT:
                (Choose() % 2 ? m_auth->GetLine() : m_game.GetLine()).cutAfterMessagesOut = Choose() % 12;
                return;
            case DELAY: m_auth->GetLine().delayMs = m_game.GetLine().jitterMs = Choose(); return;
            default: return m_loop.Advance(Choose() * 8u);
        }
    }
    void Play() {
        const auto seat = m_game.Reserve(
            m_account, {.gameType = NET_GAME_TYPE_CHARACTER_CREATION, .territory = TERRITORY_AMERICA});
        ++m_unanswered;
        m_client.game.Connect({.server = m_port->GetAddress(), .seat = seat->id}, {});
    }
    void OnPosted(uint32_t id) {
        m_unanswered -= id == NET_EVENT_LOGIN.id || id == NET_EVENT_GAME_CONNECT.id;
    }

    std::span<const std::byte> m_choices;
    const CSecret m_password{u"a password"};
    NetGuid m_account = {};
    int m_unanswered = 0;
    CNetLoop m_loop{NET_LOOP_STEPPED};
    const std::unique_ptr<CAccounts> m_accounts = *CAccounts::Open(":memory:");
    const std::unique_ptr<CServerPort> m_port = *CServerPort::Open(m_loop);
    CGameServer m_game{*m_port, *m_accounts};
    const std::unique_ptr<CAuthServer> m_auth = *CAuthServer::Start(*m_port, m_game);
    CNetClient m_client{m_loop,
                        {{m_port->GetHost()}, {}, m_port->GetPublicKey(), "", ""},
                        {[this](uint32_t id, auto) { OnPosted(id); }}};
};

}  // namespace

void FuzzInput(std::span<const std::byte> input) { Session(input).Run(); }

std::vector<ByteArray> FuzzSeeds() {
    ByteArray seed;
    for (const uint8_t choice :
         std::initializer_list<uint8_t>{LOGIN, PLAY, ASK, 0, DELAY, 50, CUT, 1, 0, ASK, 1, WAIT, 200,
                                        LOGIN_AGAIN, SERVER_SAYS, 3, CLIENT_SAYS, 9, LOGOUT})
        seed.Add(std::byte{choice});
    return {seed};
}
