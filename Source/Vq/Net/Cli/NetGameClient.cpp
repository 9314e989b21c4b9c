// The network client's start and end, and its requests.
#include "Vq/Net/Cli/NetState.h"

namespace {

class Running {
public:
    Running(CNetLoop* netLoop, const NetServers& servers, IMsgConn* recorderOrNull)
        : loop(netLoop),
          recorder(recorderOrNull),
          m_parts{NetAccountStart(), NetGameConnStart(), loop ? NetCredentialsStart(servers) : nullptr} {
        ASSERT(!s_running);
        s_running = this;
        if (loop) loop->Call([&] { client = std::make_unique<CNetClient>(*loop, servers); });
    }
    ~Running() {
        // The parts go first, since they still send what they hold.
        m_parts = {};
        if (loop) loop->Call([&] { client.reset(); });
        s_running = nullptr;
    }

    static inline Running* s_running;
    CNetLoop* const loop;
    IMsgConn* const recorder;
    std::unique_ptr<CNetClient> client;

private:
    std::array<std::shared_ptr<void>, 3> m_parts;
};

// For requests that may be sent twice.
constexpr TransactionRule Repeatable(ENetTransaction kind) { return {.kind = kind, .isRepeatable = true}; }

// The player doesn't wait for these requests, so they can wait for the server for a long time.
constexpr TransactionRule STORE_DATA = {
    .kind = NET_TRANSACTION_STORE_DATA, .isRepeatable = true, .timeoutMs = 600'000};

template <class Request, class Answer = typename Request::Answer>
void Start(const TransactionRule& rule, const Request& request,
           const std::type_identity_t<Answer>& unanswered,
           std::function<void(const NetPoster&, const std::type_identity_t<Answer>&)> report) {
    MsgConnSend(NetGetRecorder(), request);
    NetRun([=](CNetClient& client) {
        client.auth.Ask(rule, request, unanswered,
                        [report, &client](const Answer& answer) { report(client.post, answer); });
    });
}

// The server's answer is posted as the event.
template <class Request, class Answer>
void Ask(const TransactionRule& rule, const Request& request, TEventMessage<Answer> event,
         const std::type_identity_t<Answer>& unanswered = {}) {
    Start(rule, request, unanswered,
          [event](const NetPoster& post, const Answer& answer) { post(event, answer); });
}

// Posts `notice` with the server's result. So the event names what was requested, whatever the server
// answers.
template <class Request, class Notice>
void AskForResult(const TransactionRule& rule, const Request& request, TEventMessage<Notice> event,
                  const std::type_identity_t<Notice>& notice = {}) {
    Start(rule, request, {}, [event, notice](const NetPoster& post, const typename Request::Answer& answer) {
        Notice ended = notice;
        ended.result = answer.result;
        post(event, ended);
    });
}

void Rename(std::u16string_view oldName, std::u16string_view newName, bool isPaid) {
    AskForResult({NET_TRANSACTION_CHARACTER_RENAME},
                 AuthMsgRenameCharacter{.oldName = oldName, .newName = newName, .isPaid = isPaid},
                 isPaid ? NET_EVENT_CHARACTER_PAID_RENAME : NET_EVENT_CHARACTER_RENAME,
                 {.newName = newName, .oldName = oldName});
}

void SetFriend(const AuthMsgSetFriend& set) {
    Ask({NET_TRANSACTION_FRIEND}, set, NET_EVENT_FRIEND,
        {.type = set.type,
         .user = set.user,
         .characterName = set.characterName,
         .friendName = set.friendName});
}

}  // namespace

void NetRun(std::function<void(CNetClient& client)> function) {
    const Running* running = Running::s_running;
    if (!running || !running->client) return;
    // The client is destroyed by a later call on the same thread.
    running->loop->Post([&client = *running->client, function = std::move(function)] { function(client); });
}

IMsgConn* NetGetRecorder() { return Running::s_running ? Running::s_running->recorder : nullptr; }

EventHandler NetRegisterBytes(uint32_t id, std::function<void(std::span<const std::byte>)> function) {
    const auto take = [id, function = std::move(function)](const EventMessage& message) {
        if (message.id == id) function(message.data);
        return message.id == id;
    };
    return EventRegister(EVENT_MESSAGE, take, NET_HANDLER_PRIORITY);
}

std::shared_ptr<void> NetGameClientInitialize(CNetLoop& loop, const NetServers& servers) {
    return std::make_shared<Running>(EventIsPlayback() ? nullptr : &loop, servers, nullptr);
}

CNetRecording::CNetRecording() : m_client(std::make_shared<Running>(nullptr, NetServers(), &sent)) {}

void CNetRecording::PostCharacters(std::span<const NetCharacterInfo> characters) {
    EventPostBytes(NET_POSTED_AUTH_MESSAGE, TMsgEncoded(AuthMsgCharacters{characters}));
}

void NetGameClientCancel(ENetTransaction kind) {
    NetRun([kind](CNetClient& client) { client.Cancel(kind); });
}

void NetGameClientSetTextLanguage(uint32_t language) {
    if (language >= NET_LANGUAGES) return;
    NetRun([language](CNetClient& client) { client.login.SetLanguage(static_cast<uint8_t>(language)); });
}

void NetGameClientSendAuthValue(std::u16string_view text) {
    const AuthMsgRelayText relay = {text};
    MsgConnSend(NetGetRecorder(), relay);
    NetRun([relay](CNetClient& client) { client.auth.Tell(relay); });
}

void NetGameClientLogin(std::u16string_view account, std::u16string_view password,
                        std::u16string_view character) {
    MsgConnSend(NetGetRecorder(), AuthMsgGetChallenge{.name = account});
    NetRun([name = NetAccountName(account), secret = CSecret(password), played = NetCharacterName(character)](
               CNetClient& client) { client.login.Start(name, secret, played); });
}

void NetGameClientLogin() {
    MsgConnSend(NetGetRecorder(), AuthMsgEnter{});
    NetRun([](CNetClient& client) { client.login.StartWithKeptSession(); });
}

void NetGameClientPortalLoginSecondary(std::u16string_view code, bool trustsAddress) {
    NetRun([secret = CSecret(code), trustsAddress](CNetClient& client) {
        client.login.GiveSecondFactor(secret, trustsAddress);
    });
}

void NetGameClientPortalResume(std::u16string_view gameAccount) {
    NetRun(
        [name = NetAccountName(gameAccount)](CNetClient& client) { client.login.ChooseGameAccount(name); });
}

void NetGameClientLogout() {
    NetGameClientGameDisconnect();
    NetAccountForget();
    NetCredentialsForget();
    MsgConnSend(NetGetRecorder(), AuthMsgLogout{});
    NetRun([](CNetClient& client) { client.Logout(); });
}

void NetGameClientAccountCreate(std::u16string_view address, std::u16string_view password) {
    const NetAccountName name = address;
    MsgConnSend(NetGetRecorder(), AuthMsgCreateAccount{.name = name});
    NetRun([name, secret = CSecret(password)](CNetClient& client) {
        client.auth.Ask({.kind = NET_TRANSACTION_ACCOUNT_CREATE, .needsLogin = false},
                        AuthMsgCreateAccount{.name = name, .verifier = ScramMakeVerifier(secret)},
                        {.accountName = name}, [&client](const NetAccountCreateResult& answer) {
                            client.post(NET_EVENT_ACCOUNT_CREATE, answer);
                        });
    });
}

void NetGameClientAccountChangeName(std::u16string_view newName, std::u16string_view password) {
    const NetAccountName name = newName;
    MsgConnSend(NetGetRecorder(), AuthMsgChangeName{.newName = name});
    NetRun([name, secret = CSecret(password)](CNetClient& client) { client.login.ChangeName(name, secret); });
}

void NetGameClientAccountResendEmail() {
    Ask({NET_TRANSACTION_RESEND_MAIL}, AuthMsgResendMail{}, NET_EVENT_RESEND_MAIL);
}

void NetGameClientAcceptLicence(uint8_t version) {
    AskForResult(STORE_DATA, AuthMsgAcceptLicence{.version = version}, NET_EVENT_STORED,
                 {.what = NET_STORED_LICENCE});
}

void NetGameClientSetAuthData(std::span<const std::byte> data) {
    AskForResult(STORE_DATA, AuthMsgSetAccountData{.data = data}, NET_EVENT_STORED,
                 {.what = NET_STORED_ACCOUNT_DATA});
}

void NetGameClientCharacterListRefresh() {
    Ask(Repeatable(NET_TRANSACTION_CHARACTER_LIST), AuthMsgListCharacters{}, NET_EVENT_CHARACTER_LIST);
}

void NetGameClientCharacterPlay(std::u16string_view name) {
    Ask(Repeatable(NET_TRANSACTION_CHARACTER_PLAY), AuthMsgPlayCharacter{.name = name},
        NET_EVENT_CHARACTER_PLAY);
}

void NetGameClientCharacterDelete(std::u16string_view name) {
    AskForResult({NET_TRANSACTION_CHARACTER_DELETE}, AuthMsgDeleteCharacter{.name = name},
                 NET_EVENT_CHARACTER_DELETE, {.name = name});
}

void NetGameClientCharacterRename(std::u16string_view oldName, std::u16string_view newName) {
    Rename(oldName, newName, false);
}

void NetGameClientCharacterPaidRename(std::u16string_view oldName, std::u16string_view newName) {
    Rename(oldName, newName, true);
}

void NetGameClientCharacterSetSummary(const NetGuid& id, std::span<const std::byte> summary) {
    NetAccountSetSummary(id, summary);
    AskForResult(STORE_DATA, AuthMsgSetSummary{.id = id, .summary = summary}, NET_EVENT_STORED,
                 {.what = NET_STORED_SUMMARY});
}

void NetGameClientFriendAdd(std::u16string_view characterName, std::u16string_view friendName,
                            ENetFriendType type) {
    SetFriend({.characterName = characterName, .friendName = friendName, .type = type});
}

void NetGameClientFriendUpdate(const NetGuid& user, std::u16string_view friendName, ENetFriendType type) {
    SetFriend({.user = user, .friendName = friendName, .type = type});
}

void NetGameClientFriendRename(const NetGuid& user, std::u16string_view newName) {
    AskForResult(Repeatable(NET_TRANSACTION_FRIEND), AuthMsgRenameFriend{.user = user, .newName = newName},
                 NET_EVENT_FRIEND_RENAME, {.user = user, .newName = newName});
}

void NetGameClientSendFriendStatus(ENetFriendStatus status) {
    ASSERT(status < NET_FRIEND_STATUSES);
    MsgConnSend(NetGetRecorder(), AuthMsgSetStatus{status});
    NetRun([status](CNetClient& client) { client.login.SetStatus(status); });
}

void NetGameClientShopInit() {
    Ask(Repeatable(NET_TRANSACTION_SHOP), AuthMsgShopInit{}, NET_EVENT_SHOP_INIT);
}

void NetGameClientShopCatalog() {
    Ask(Repeatable(NET_TRANSACTION_SHOP), AuthMsgShopCatalog{}, NET_EVENT_SHOP_CATALOG);
}

void NetGameClientShopCheckout(std::span<const NetShopLine> lines) {
    Ask({NET_TRANSACTION_SHOP}, AuthMsgShopCheckout{.lines = lines}, NET_EVENT_SHOP_CHECKOUT);
}

void NetGameClientShopEnd() { Ask(Repeatable(NET_TRANSACTION_SHOP), AuthMsgShopEnd{}, NET_EVENT_SHOP_END); }

void NetGameClientQueryPromotions() {
    Ask(Repeatable(NET_TRANSACTION_SHOP), AuthMsgGetPromotions{}, NET_EVENT_PROMOTIONS);
}

void NetGameClientQueryDistrictCounts(uint32_t gameType, uint32_t mission, int32_t key) {
    Ask(Repeatable(NET_TRANSACTION_DISTRICT_COUNTS),
        AuthMsgCountDistricts{.gameType = gameType, .mission = mission, .key = key},
        NET_EVENT_DISTRICT_COUNTS, {.mission = mission, .key = key});
}

void NetGameClientRequestGameServer(const NetGameRequest& request) {
    AuthMsgRequestGame message = {.game = request};
    if (request.territory == TERRITORY_CURRENT) message.game.territory = NetGameClientGetDistrictTerritory();
    Ask(Repeatable(NET_TRANSACTION_GAME_SERVER), message, NET_EVENT_GAME_SERVER,
        {.gameType = request.gameType, .mission = request.mission});
}

void NetGameClientRequestGameServerDefault() {
    NetGameClientRequestGameServer({.gameType = NET_GAME_TYPE_CHARACTER_CREATION});
}
