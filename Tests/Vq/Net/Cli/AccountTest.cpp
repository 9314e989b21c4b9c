// Accounts, characters and friends, directly at the authentication server.
#include <set>

#include "Tests/Vq/Net/Cli/Fixture.h"
#include "Vq/Net/Cli/NetState.h"

namespace {

using Accounts = NetTest;

std::string ListCharacters() {
    std::string list;
    for (size_t i = 0; const auto character = NetGameClientGetCharacter(i); ++i)
        StrAppendf(list, "%s%s;", character->name.View(), character->isDeleted ? " (deleted)" : "");
    return list;
}

TEST_F(Accounts, AreMadeKeptAndRenamedWithoutTheServerLearningThePassword) {
    EXPECT_EQ(NetGameClientGetLoginStatus(), TERRITORY_AMERICA);
    const auto create = [] { NetGameClientAccountCreate(u"Bo@example.com", u"hunter two"); };
    EXPECT_EQ(ResultOf(NET_EVENT_ACCOUNT_CREATE, create), NET_SUCCESS);
    EXPECT_EQ(ResultOf(NET_EVENT_ACCOUNT_CREATE, create), NET_ERR_ACCOUNT_EXISTS);
    EXPECT_EQ(LogInAs(u"bo@example.com", u"hunter too"), NET_ERR_BAD_LOGIN);
    EXPECT_EQ(LogInAs(u"nobody@example.com"), NET_ERR_BAD_LOGIN);
    EXPECT_EQ(LogInAs(u"DOMAIN\\bo"), NET_ERR_NOT_SUPPORTED);
    EXPECT_EQ(ResultOf(NET_EVENT_CHARACTER_LIST, NetGameClientCharacterListRefresh), NET_ERR_LOGIN_REQUIRED);
    ASSERT_EQ(LogInAs(u"BO@example.com", u"hunter two"), NET_SUCCESS);
    EXPECT_TRUE(NetGameClientIsLoggedIn());

    const auto rename = [&](const char16_t* name, const char16_t* password) {
        return ResultOf(NET_EVENT_CHANGE_NAME, [&] { NetGameClientAccountChangeName(name, password); });
    };
    EXPECT_EQ(rename(u"cy@example.com", u"wrong"), NET_ERR_WRONG_PASSWORD);
    EXPECT_EQ(rename(u"ada@example.com", u"hunter two"), NET_ERR_ACCOUNT_EXISTS);
    EXPECT_EQ(rename(u"cy@example.com", u"hunter two"), NET_SUCCESS);
    EXPECT_EQ(NetGameClientGetAccountName(), u"cy@example.com");
    NetGameClientAcceptLicence(3);
    NetGameClientSetAuthData(CptBytes("prefs"));
    Seen states(NET_EVENT_LOGIN_STATE);
    NetGameClientLogout();
    EXPECT_EQ(NetGameClientGetAccountName(), u"");
    Settle();
    ASSERT_EQ(states.Count(), 1u);
    EXPECT_FALSE(states[0].isLoggedIn);
    EXPECT_EQ(ResultOf(NET_EVENT_LOGIN, [] { NetGameClientLogin(); }), NET_ERR_LOGIN_REQUIRED);

    RestartServers();
    Seen mail(NET_EVENT_MAIL_STATUS);
    EXPECT_EQ(
        Await(NET_EVENT_LOGIN, [] { NetGameClientLogin(u"cy@example.com", u"hunter two"); }).acceptedLicence,
        3);
    EXPECT_EQ(mail[0].status, NET_MAIL_VALIDATION_PENDING);
    EXPECT_TRUE(std::ranges::equal(NetGameClientGetAuthData(), CptBytes("prefs")));
    for (const auto& file : std::filesystem::directory_iterator(folder))
        EXPECT_FALSE(Holds(ReadFile(file.path().filename()), u"hunter two")) << file;
}

TEST_F(Accounts, EachWayThatALoginFailsHasItsResultAndTheNextTryWorks) {
    const NetServers good = sandbox->GetServersForClient();
    const NetHost nobody = (*CServerPort::Open(loop))->GetHost();
    const std::pair<NetServers, ENetError> cases[] = {
        {{}, NET_ERR_NO_AUTH_SERVER},
        {{{nobody}, {}, good.key, "", ""}, NET_ERR_CONNECT_FAILED},
        {{{nobody, good.auth[0]}, {}, good.key, "", ""}, NET_SUCCESS},
        {{good.auth, {}, CptDhGetPublic(CptRandom<DH_BYTES>()), "", ""}, NET_ERR_SERVER_NOT_TRUSTED},
    };
    for (const auto& [servers, result] : cases) {
        StartClient(servers);
        EXPECT_EQ(LogIn(ada).result, result);
    }

    sandbox->auth->GetServer().oldestBuild = UINT32_MAX;
    StartClient(good);
    EXPECT_EQ(LogIn(ada).result, NET_ERR_OLD_BUILD);
    sandbox->auth->GetServer().oldestBuild = 0;

    // A server that has the key, but not the verifier; and one that wants a cheap proof to guess from.
    CBadLine& line = sandbox->auth->GetLine();
    line.Lie([](AuthMsgSession& session) { session.signature = {}; });
    EXPECT_EQ(LogIn(ada).result, NET_ERR_SERVER_NOT_TRUSTED);
    line.Lie([](AuthMsgChallenge& challenge) { challenge.iterations = 1; });
    EXPECT_EQ(LogIn(ada).result, NET_ERR_PROTOCOL);
    line.lie = [](const MsgDef&, ByteArray& bytes) { bytes.Clear(); };
    EXPECT_EQ(ResultOf(
                  NET_EVENT_LOGIN, [&] { NetGameClientLogin(ada.name, u"-"); }, 30'000),
              NET_ERR_TIMEOUT);
    line.lie = nullptr;

    Change(ada, [](Account& account) { account.suspensionReason = 4, account.suspensionMinutes = 90; });
    const NetLoginResult suspended = LogIn(ada);
    EXPECT_EQ(suspended.result, NET_ERR_ACCOUNT_SUSPENDED);
    EXPECT_EQ(suspended.suspensionMinutes, 90u);
    EXPECT_FALSE(NetGameClientIsLoggedIn());
    Change(ada, [](Account& account) { account.suspensionReason = 0; });
    EXPECT_EQ(LogIn(ada).result, NET_SUCCESS);
}

TEST_F(Accounts, ALoginCutOrCancelledAtAnyPointEndsOnceAndLeavesNobodyLoggedIn) {
    CBadLine& line = sandbox->auth->GetLine();
    for (uint64_t messages = 0;; ++messages) {
        line.cutAfterMessagesOut = messages;
        const ENetError result = LogIn(ada).result;
        if (result == NET_SUCCESS) {
            EXPECT_GT(messages, 5u);
            break;
        }
        EXPECT_EQ(result, NET_ERR_CONNECTION_LOST) << messages;
        Advance(31'000, 1'000);
        EXPECT_FALSE(NetGameClientIsLoggedIn() || sandbox->auth->FindPeer(ada.id)) << messages;
    }
    Advance(31'000, 1'000);
    EXPECT_TRUE(NetGameClientIsLoggedIn());
    NetGameClientLogout();

    line.delayMs = 50;
    for (uint32_t ms = 0; ms < 300; ms += 50) {
        const auto cancel = [&] {
            NetGameClientLogin(ada.name, NET_STAGE_PASSWORD);
            Advance(ms);
            NetGameClientCancel(NET_TRANSACTION_LOGIN);
        };
        EXPECT_EQ(ResultOf(NET_EVENT_LOGIN, cancel, 1'000), NET_ERR_CANCELED) << ms;
        EXPECT_FALSE(NetGameClientIsLoggedIn() || sandbox->auth->FindPeer(ada.id)) << ms;
    }
}

TEST_F(Accounts, ALostConnectionComesBackAndNothingIsDoneTwice) {
    LogIn(ada);
    const NetGuid session = NetGameClientGetSessionGuid();
    Seen logins(NET_EVENT_LOGIN);
    CBadLine& line = sandbox->auth->GetLine();

    // The server deletes, and its answer is lost. A new character of that name must survive.
    line.cutAfterMessagesOut = 0;
    EXPECT_EQ(ResultOf(NET_EVENT_CHARACTER_DELETE, [] { NetGameClientCharacterDelete(u"Old Name"); }),
              NET_ERR_CONNECTION_LOST);
    EXPECT_FALSE(NetGameClientIsLoggedIn());
    ASSERT_TRUE(sandbox->accounts->CreateCharacter(ada.id, u"Old Name"));
    // Asked meanwhile, and then asked as the line breaks again.
    EXPECT_EQ(ResultOf(NET_EVENT_CHARACTER_LIST, NetGameClientCharacterListRefresh, 1'000), NET_SUCCESS);
    line.cutAfterMessagesOut = 0;
    EXPECT_EQ(ResultOf(
                  NET_EVENT_CHARACTER_PLAY, [] { NetGameClientCharacterPlay(u"Old Name"); }, 1'000),
              NET_SUCCESS);
    EXPECT_EQ(ListCharacters(), "Ada Quill;Old Name;");
    EXPECT_TRUE(NetGameClientIsLoggedIn());
    EXPECT_EQ(NetGameClientGetSessionGuid(), session);
    EXPECT_TRUE(logins.IsEmpty());

    // A server that turns everybody away is tried ever more rarely.
    int tries = 0;
    const auto onOpen =
        std::exchange(sandbox->auth->GetServer().onOpen, [&](CAuthPeer& peer) { ++tries, peer.Close(""); });
    line.Cut();
    Advance(120'000, 1'000);
    EXPECT_GE(tries, 6);
    EXPECT_LE(tries, 10);

    // A server that has forgotten the session wants the password again.
    RestartServers();
    EXPECT_EQ(ResultOf(NET_EVENT_CHARACTER_LIST, NetGameClientCharacterListRefresh, 30'000),
              NET_ERR_LOGIN_REQUIRED);
    EXPECT_EQ(NetGameClientGetAccountName(), ada.name.View());
    EXPECT_EQ(LogIn(ada).result, NET_SUCCESS);

    // So does a log-in elsewhere, which the client doesn't fight.
    const auto elsewhere = LogInElsewhere(ada);
    Advance(60'000, 1'000);
    EXPECT_FALSE(NetGameClientIsLoggedIn());
}

TEST_F(Accounts, CharactersAreChosenRenamedAndDeleted) {
    AddAccount(u"bo@example.com", {u"Bo Fenn"});
    Character old = *sandbox->accounts->FindCharacter(u"Old Name");
    old.info.playCode = NET_ERR_RENAME_REQUIRED;
    ASSERT_TRUE(sandbox->accounts->SaveCharacter(old));
    ASSERT_TRUE(sandbox->accounts->AddItems(ada.id, NET_ACCOUNT_ITEM_PAID_RENAME, 1));
    EXPECT_EQ(sandbox->accounts->CreateCharacter(ada.id, u"One Too Many").ErrorCode(),
              NET_ERR_CHARACTER_SLOTS_FULL);
    LogIn(ada);
    EXPECT_EQ(NetGameClientGetAccountItemCount(NET_ACCOUNT_ITEM_PAID_RENAME), 1u);
    EXPECT_FALSE(NetGameClientFindCharacter());
    EXPECT_EQ(ResultOf(NET_EVENT_CHARACTER_PLAY, [] { NetGameClientCharacterPlay(u"Old Name"); }),
              NET_ERR_RENAME_REQUIRED);

    const struct {
        const char16_t *from, *to;
        bool isPaid;
        ENetError result;
    } renames[] = {
        {u"Old Name", u"x'); DROP--", false, NET_ERR_CHARACTER_NAME_INVALID},
        {u"Old Name", u"Bo Fenn", false, NET_ERR_CHARACTER_NAME_TAKEN},
        {u"Old Name", u"Game Master Ada", false, NET_ERR_CHARACTER_NAME_RESERVED},
        {u"Old Name", u"New Name", false, NET_SUCCESS},
        {u"New Name", u"Free Name", false, NET_ERR_NO_RENAME_BOUGHT},
        {u"Bo Fenn", u"Not Mine", true, NET_ERR_NO_SUCH_CHARACTER},
        {u"New Name", u"Bo Fenn", true, NET_ERR_CHARACTER_NAME_TAKEN},  // and doesn't use it up
        {u"New Name", u"Paid Name", true, NET_SUCCESS},
        {u"Paid Name", u"Second Name", true, NET_ERR_NO_RENAME_BOUGHT},
    };
    sandbox->auth->GetLine().Lie([](NetCharacterRenameResult& answer) { answer.newName = u"A Lie"; });
    for (const auto& rename : renames) {
        const auto answer =
            Await(rename.isPaid ? NET_EVENT_CHARACTER_PAID_RENAME : NET_EVENT_CHARACTER_RENAME, [&] {
                (rename.isPaid ? NetGameClientCharacterPaidRename : NetGameClientCharacterRename)(rename.from,
                                                                                                  rename.to);
            });
        EXPECT_EQ(answer.result, rename.result) << StrToUtf8(rename.to);
        EXPECT_EQ(answer.newName.View(), rename.to);
    }

    EXPECT_EQ(ResultOf(NET_EVENT_CHARACTER_PLAY, [] { NetGameClientCharacterPlay(u"Paid Name"); }),
              NET_SUCCESS);
    NetGameClientCharacterSetSummary(old.info.id, CptBytes("looks"));
    EXPECT_EQ(ResultOf(NET_EVENT_CHARACTER_DELETE, [] { NetGameClientCharacterDelete(u"Bo Fenn"); }),
              NET_ERR_NO_SUCH_CHARACTER);
    EXPECT_EQ(ResultOf(NET_EVENT_CHARACTER_DELETE, [] { NetGameClientCharacterDelete(u"Ada Quill"); }),
              NET_SUCCESS);
    EXPECT_EQ(ListCharacters(), "Ada Quill (deleted);Paid Name;");

    NetGameClientLogout();
    EXPECT_EQ(LogIn(ada).paidRenamesUsed, 1u);
    EXPECT_EQ(ListCharacters(), "Paid Name;");
    EXPECT_TRUE(std::ranges::equal(NetGameClientFindCharacter().value().summary, CptBytes("looks")));
}

TEST_F(Accounts, FriendsAreKeptAndSeenComingAndGoing) {
    const Account bo = AddAccount(u"bo@example.com", {u"Bo Fenn"});
    LogIn(ada);
    Seen statuses(NET_EVENT_FRIEND_STATUS);
    const auto add = [&](const char16_t* name) {
        return Await(NET_EVENT_FRIEND, [&] { NetGameClientFriendAdd(name, name, NET_FRIEND_FRIEND); });
    };
    EXPECT_EQ(add(u"No Body").result, NET_ERR_NO_SUCH_ACCOUNT);
    EXPECT_EQ(add(u"Bo Fenn").user, bo.id);
    EXPECT_EQ(ResultOf(NET_EVENT_FRIEND_RENAME, [&] { NetGameClientFriendRename(bo.id, u"Bo"); }),
              NET_SUCCESS);

    auto other = LogInElsewhere(bo);
    other->login.SetStatus(NET_FRIEND_AWAY);
    Settle();
    EXPECT_EQ(statuses.Top().friendName.View(), u"Bo");
    EXPECT_EQ(statuses.Top().status, NET_FRIEND_AWAY);
    other.reset();
    Settle();
    EXPECT_EQ(statuses.Top().status, NET_FRIEND_OFFLINE);

    NetGameClientLogout();
    EXPECT_EQ(Await(NET_EVENT_FRIEND, [&] { LogIn(ada); }).friendName.View(), u"Bo");
    EXPECT_EQ(
        Await(NET_EVENT_FRIEND, [&] { NetGameClientFriendUpdate(bo.id, u"Bo", NET_FRIEND_NONE); }).result,
        NET_SUCCESS);
    Seen listed(NET_EVENT_FRIEND);
    LogIn(ada);
    EXPECT_TRUE(listed.IsEmpty());
}

TEST_F(Accounts, AnnouncementsReachTheArchiveOnlyWhole) {
    const auto announce = [&](std::string_view text) {
        ASSERT_TRUE(sandbox->auth->SetAnnouncements(CptBytes(text)));
    };
    Seen replaced(NET_EVENT_ANNOUNCEMENTS);
    for (int i = 0; i < 2; ++i, Settle()) announce("[News]");
    sandbox->auth->GetLine().Lie([](AuthMsgAnnouncements& message) { ++message.crc; });
    announce("[Damaged]");
    Settle();
    EXPECT_EQ(replaced.Count(), 1u);
    EXPECT_EQ(*FileRead(NetGameClientGetChatFilterFileId().value()), ByteArray(CptBytes("[News]")));
    Await(NET_EVENT_ANNOUNCEMENTS, [&] { announce(""); });
    EXPECT_FALSE(FileExists(NET_ANNOUNCEMENTS_FILE));
}

TEST_F(Accounts, ABadCatalogFailsButABadReceiptDoesNot) {
    LogIn(ada);
    CBadLine& line = sandbox->auth->GetLine();
    line.Lie([](NetShopCatalog& catalog) { catalog.currency = NET_SHOP_CURRENCIES; });
    EXPECT_EQ(ResultOf(NET_EVENT_SHOP_CATALOG, NetGameClientShopCatalog), NET_ERR_PROTOCOL);
    line.Lie([](NetShopCheckoutResult& receipt) { receipt.result = NET_SUCCESS, receipt.amounts[2] = NAN; });
    EXPECT_EQ(ResultOf(NET_EVENT_SHOP_CHECKOUT,
                       [] {
                           NetGameClientShopCheckout(std::array{NetShopLine{1, 1}});
                       }),
              NET_SUCCESS);
}

TEST_F(Accounts, WithoutAKeyringNoPasswordIsRemembered) {
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent", true);
    Seen written(NET_EVENT_CREDENTIAL_WRITE);
    Seen read(NET_EVENT_CREDENTIAL_READ);
    NetGameClientCredentialWrite(ada.name, NET_STAGE_PASSWORD);
    NetGameClientCredentialRead();
    while (read.IsEmpty()) Settle();
    EXPECT_EQ(written.Top().result, NET_ERR_NO_KEYRING);
    EXPECT_EQ(read.Top().result, NET_ERR_NO_KEYRING);
    EXPECT_TRUE(NetGameClientCredentialTakePassword().IsEmpty());
}

TEST(NetCredentials, APasswordIsRememberedForWhoeverGetsIt) {
    const DhNumber key = {std::byte{1}}, otherKey = {std::byte{2}};
    const std::string direct = NetCredentialsGetRealm({{{"here", 1}}, {}, key, "", ""});
    EXPECT_EQ(NetCredentialsGetRealm({{{"there", 2}}, {}, key, "", ""}), direct);
    const std::set realms = {direct, NetCredentialsGetRealm({{}, {}, otherKey, "", ""}),
                             NetCredentialsGetRealm({{}, {}, key, "https://one.example", ""}),
                             NetCredentialsGetRealm({{}, {}, key, "https://one.example", "/other.pem"}),
                             NetCredentialsGetRealm({{}, {}, key, "https://two.example", ""})};
    EXPECT_EQ(realms.size(), 5u);
}

TEST(NetRecording, KeepsRequestsAndTakesWhatIsPosted) {
    EventContext context({.interactive = true});
    const EventScope scope(context);
    CNetRecording net;
    net.PostCharacters(std::array{NetCharacterInfo{.name = u"Ada Quill"}});
    context.Step();
    NetGameClientCharacterDelete(NetGameClientGetCharacter(0).value().name);
    MsgConnSend(NetGameClientGetGameConn(), GameMsgLeave{});
    EXPECT_EQ(net.sent.TakeDump(),
              "AuthMsgDeleteCharacter{transaction: 0, name: \"Ada Quill\"}\nGameMsgLeave{}\n");
}

}  // namespace
