// Logging in through the web portal, over real HTTPS.
#include <netinet/in.h>
#include <poll.h>
#include <unistd.h>

#include "Platform/Steam/Steam.h"
#include "Tests/Vq/Net/Cli/Fixture.h"

namespace {

struct Portal : NetTest {
    Portal() {
        StartClient(sandbox->GetServersForClient(true));
        sandbox->auth->sendMail = [this](auto, std::string_view text) {
            code = StrFromUtf8(text.substr(text.rfind(' ') + 1));
        };
    }
    void Begin() { NetGameClientLogin(ada.name, NET_STAGE_PASSWORD); }

    std::u16string code;
};

TEST_F(Portal, LogsInAndRenewsAnEndedSession) {
    EXPECT_EQ(LogInAs(ada.name, u"wrong"), NET_ERR_BAD_LOGIN);
    ASSERT_EQ(LogIn(ada).result, NET_SUCCESS);
    EXPECT_EQ(NetGameClientGetLoginProvider(), NET_LOGIN_PORTAL);
    EXPECT_EQ(EnterGame(u"Ada Quill"), NET_SUCCESS);

    LogInElsewhere(ada);
    EXPECT_FALSE(NetGameClientIsLoggedIn());
    // What is asked meanwhile waits for the log-in.
    const auto ask = [] {
        NetGameClientLogin();
        NetGameClientQueryDistrictCounts(0, 7, 2);
    };
    EXPECT_EQ(ResultOf(NET_EVENT_DISTRICT_COUNTS, ask), NET_SUCCESS);

    // The log-in also works where the client didn't hear of the session's end.
    sandbox->auth->GetLine().Cut();
    LogInElsewhere(ada);
    EXPECT_EQ(ResultOf(NET_EVENT_LOGIN, [] { NetGameClientLogin(); }), NET_SUCCESS);

    NetGameClientLogout();
    for (int i = 0; i < 5; ++i) LogInAs(ada.name, u"a guess");
    EXPECT_EQ(LogIn(ada).result, NET_ERR_PORTAL_TOO_MANY_TRIES);
    Advance(60'000, 10'000);
    EXPECT_EQ(LogIn(ada).result, NET_SUCCESS);
}

TEST_F(Portal, AsksForTheSecondFactorAndTheGameAccount) {
    Change(ada, [](Account& account) { account.secondFactor = NET_SECOND_FACTOR_EMAIL; });
    const Account second = AddAccount(u"second@example.com");
    const Account foreign = AddAccount(u"bo@example.com");
    Change(second, [&](Account& account) { account.owner = ada.id; });

    EXPECT_EQ(Await(NET_EVENT_SECOND_FACTOR, [&] { Begin(); }).kind, NET_SECOND_FACTOR_EMAIL);
    EXPECT_EQ(ResultOf(NET_EVENT_LOGIN, [] { NetGameClientPortalLoginSecondary(u"1", true); }),
              NET_ERR_WRONG_SECOND_FACTOR);
    Await(NET_EVENT_SECOND_FACTOR, [&] { Begin(); });
    EXPECT_EQ(ResultOf(NET_EVENT_LOGIN, [] { NetGameClientCancel(NET_TRANSACTION_LOGIN); }),
              NET_ERR_CANCELED);

    // A client that pretends not to have been asked gets nowhere.
    sandbox->portal->lie = [](std::string_view path, std::string& xml) {
        xml = path == PORTAL_LOGIN ? "<Reply/>" : xml;
    };
    EXPECT_EQ(LogIn(ada).result, NET_ERR_LOGIN_REQUIRED);
    sandbox->portal->lie = nullptr;

    Await(NET_EVENT_SECOND_FACTOR, [&] { Begin(); });
    Await(NET_EVENT_CHOOSE_GAME_ACCOUNT, [&] { NetGameClientPortalLoginSecondary(code, true); });
    ASSERT_EQ(NetGameClientPortalGetGameAccounts().size(), 2u);
    EXPECT_EQ(ResultOf(NET_EVENT_LOGIN, [&] { NetGameClientPortalResume(foreign.name); }),
              NET_ERR_NO_SUCH_ACCOUNT);
    // The portal trusts this address now.
    Await(NET_EVENT_CHOOSE_GAME_ACCOUNT, [&] { Begin(); });
    EXPECT_EQ(Await(NET_EVENT_LOGIN, [&] { NetGameClientPortalResume(second.name); }).accountId, second.id);

    StartClient(sandbox->GetServersForClient());
    EXPECT_EQ(LogIn(ada).result, NET_ERR_PORTAL_REQUIRED);
}

TEST_F(Portal, TrustsOnlyItsAuthorityAndWellFormedReplies) {
    const auto other = *CSandboxServers::Start(loop, folder + "/Other");
    int requests = 0;
    other->portal->lie = [&](auto, auto&) { ++requests; };
    for (const std::string& authority : {sandbox->GetServersForClient().portalAuthority, std::string()}) {
        NetServers servers = other->GetServersForClient(true);
        servers.portalAuthority = authority;
        StartClient(servers);
        EXPECT_EQ(LogIn(ada).result, NET_ERR_SERVER_NOT_TRUSTED);
    }
    EXPECT_EQ(requests, 0);
    NetServers renamed = sandbox->GetServersForClient(true);
    renamed.portal.replace(renamed.portal.find("127.0.0.1"), 9, "elsewhere.localhost");
    StartClient(renamed);
    EXPECT_EQ(LogIn(ada).result, NET_ERR_SERVER_NOT_TRUSTED);

    // Whoever has remembered a password finds it again by the address.
    const std::string address = sandbox->portal->GetAddress();
    RestartServers();
    EXPECT_EQ(sandbox->portal->GetAddress(), address);

    StartClient(sandbox->GetServersForClient(true));
    for (const char* path : {PORTAL_CREATE_SESSION, PORTAL_LOGIN, PORTAL_GAME_ACCOUNTS, PORTAL_TOKEN}) {
        for (const std::string& nonsense : {std::string("<Reply><Tok"), std::string(100'000, ' ')}) {
            sandbox->portal->lie = [&](std::string_view asked, std::string& xml) {
                xml = asked == path ? nonsense : xml;
            };
            EXPECT_EQ(LogIn(ada).result, NET_ERR_PROTOCOL) << path;
        }
    }
    sandbox->portal->lie = nullptr;
    const auto cancel = [&] {
        Begin();
        NetGameClientCancel(NET_TRANSACTION_LOGIN);
    };
    EXPECT_EQ(ResultOf(NET_EVENT_LOGIN, cancel), NET_ERR_CANCELED);
    EXPECT_EQ(LogIn(ada).result, NET_SUCCESS);
    sandbox->portal.reset();
    EXPECT_EQ(LogIn(ada).result, NET_ERR_CONNECT_FAILED);
    EXPECT_TRUE(NetGameClientIsLoggedIn());
}

TEST_F(Portal, DropsAClientThatTrickles) {
    const auto portal = *CPortalServer::Start(loop, *sandbox->auth, 0, 100);
    const int port = std::stoi(portal->GetAddress().substr(portal->GetAddress().rfind(':') + 1));
    const sockaddr_in address = {AF_INET, htons(static_cast<uint16_t>(port)), {htonl(INADDR_LOOPBACK)}, {}};
    pollfd client = {socket(AF_INET, SOCK_STREAM, 0), POLLIN, 0};
    ASSERT_EQ(connect(client.fd, reinterpret_cast<const sockaddr*>(&address), sizeof(address)), 0);

    // The start of a TLS greeting of 4,096 bytes, and then one of them every 20 ms.
    const uint8_t greeting[] = {22, 3, 1, 0x10, 0, 1, 0, 0x0F, 0xFC, 3, 3};
    send(client.fd, greeting, sizeof(greeting), MSG_NOSIGNAL);
    int left = 500;
    while (--left && !poll(&client, 1, 20)) send(client.fd, "", 1, MSG_NOSIGNAL);
    EXPECT_GT(left, 0);
    close(client.fd);
}

TEST_F(Portal, LogsInThePlatformsUser) {
    EXPECT_EQ(ResultOf(NET_EVENT_PLATFORM_TICKET, NetGameClientPlatformRequestTicket), NET_ERR_NO_PLATFORM);
    const CSteamStandIn steam({.userId = 7});
    EXPECT_EQ(ResultOf(NET_EVENT_PLATFORM_TICKET, NetGameClientPlatformRequestTicket), NET_SUCCESS);
    const auto login = [&](bool creates, const char16_t* name) {
        return Await(NET_EVENT_LOGIN, [&] { NetGameClientPlatformLogin(creates, name); });
    };
    EXPECT_EQ(login(false, u"").result, NET_ERR_BAD_LOGIN);
    EXPECT_EQ(login(true, u"").result, NET_ERR_DISPLAY_NAME_REQUIRED);
    const NetLoginResult created = login(true, u"Dee Marsh");
    EXPECT_EQ(created.result, NET_SUCCESS);
    NetGameClientLogout();
    EXPECT_EQ(login(false, u"").accountId, created.accountId);
}

}  // namespace
