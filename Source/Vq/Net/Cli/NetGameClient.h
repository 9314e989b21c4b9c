// The network client as the game uses it: the account, its characters and friends, the store, and the way
// into a game. For the interactive thread, in its event context.
//
//     NetGameClientLogin(name, password);
//     m_onLogin = EventRegister(NET_EVENT_LOGIN, [](const NetLoginResult& login) { ... });
//
// Calls don't wait. Each request ends in exactly one of the events in NetEvents.h, even if it is cancelled,
// times out or loses its connection. The accessors return what the events so far have brought. A lost
// connection to the authentication server is reconnected automatically. A pending request is then sent again
// only if repeating it does no harm.
//
// Tests run it against Sandbox/Server/All, or without servers through a CNetRecording.
#pragma once

#include "Base/Crypt/Secret.h"
#include "Base/File/FilePath.h"
#include "Net/Auth/AuthRequests.h"
#include "Net/Msg/MsgConn.h"
#include "Vq/Net/Cli/NetEvents.h"
#include "Vq/Net/Cli/NetTransaction.h"
#include "Vq/Net/Servers/Servers.h"

// Starts the client, which runs until the result is destroyed. The loop and the event context must outlive
// it. In a playback it doesn't connect to servers.
[[nodiscard]] std::shared_ptr<void> NetGameClientInitialize(CNetLoop& loop, const NetServers& servers);

// Replaces NetGameClientInitialize in a test: requests and the game's messages are recorded here, and only
// the test posts answers. A log-in is recorded as AuthMsgGetChallenge, and a game connection as
// AuthMsgGetTicket.
class CNetRecording {
public:
    CNetRecording();

    // Post the list as if the server had sent it. It arrives in the next step.
    void PostCharacters(std::span<const NetCharacterInfo> characters);

    CMsgRecorder sent;

private:
    std::shared_ptr<void> m_client;
};

void NetGameClientCancel(ENetTransaction kind);

// The authentication server

// The server's territory, once it has answered.
std::optional<ENetTerritory> NetGameClientGetLoginStatus();
// NET_SUCCESS if requests that need a log-in can be sent now, or else the reason why not.
ENetError NetGameClientCheckAuth();
void NetGameClientSetTextLanguage(uint32_t language);
// Sends the authentication server a text on behalf of a game server. At most 255 units are sent.
void NetGameClientSendAuthValue(std::u16string_view text);
std::optional<NetServerInfo> NetGameClientFindServerInfo(const NetGuid& id);

// The message of the day and the chat filter's words. The file doesn't exist if the server has neither.
constexpr FileId NET_ANNOUNCEMENTS_FILE = 10;
// Nothing until the file is up to date.
std::optional<FileId> NetGameClientGetChatFilterFileId();

// Logging in. All end in NET_EVENT_LOGIN; through the portal, NET_EVENT_SECOND_FACTOR and
// NET_EVENT_CHOOSE_GAME_ACCOUNT may come first, and the log-in then waits until it is continued or cancelled.

void NetGameClientLogin(std::u16string_view account, std::u16string_view password,
                        std::u16string_view character = {});
void NetGameClientLogin();  // with the session that has been kept
void NetGameClientPortalLoginSecondary(std::u16string_view code, bool trustsAddress);
std::span<const NetAccountName> NetGameClientPortalGetGameAccounts();
void NetGameClientPortalResume(std::u16string_view gameAccount);
// Leaves the game, cancels all requests and forgets the account.
void NetGameClientLogout();
// False while the connection is lost, though the account's values are kept.
bool NetGameClientIsLoggedIn();

// The account

constexpr bool NetPasswordIsLongEnough(std::u16string_view password) { return password.size() > 6; }
void NetGameClientAccountCreate(std::u16string_view address, std::u16string_view password);
void NetGameClientAccountChangeName(std::u16string_view newName, std::u16string_view password);
void NetGameClientAccountResendEmail();
void NetGameClientAcceptLicence(uint8_t version);

enum ENetLoginProvider { NET_LOGIN_DIRECT = 1, NET_LOGIN_PORTAL };
ENetLoginProvider NetGameClientGetLoginProvider();
std::u16string_view NetGameClientGetAccountName();
uint32_t NetGameClientGetAccountType();
ENetTerritory NetGameClientGetTerritory();
NetGuid NetGameClientGetSessionGuid();  // identifies the session; not secret
uint64_t NetGameClientGetAccountAccess();
uint64_t NetGameClientGetAccountFeatures();
uint32_t NetGameClientGetAccountItemCount(uint32_t kind);
uint32_t NetGameClientGetPaidRenamesUsed();
void NetGameClientAddPaidRenameUsed();
// The account's preferences.
std::span<const std::byte> NetGameClientGetAuthData();
void NetGameClientSetAuthData(std::span<const std::byte> data);

// Characters

// Nothing past the end of the list. Deleted characters stay in it until it is refreshed.
std::optional<NetCharacterInfo> NetGameClientGetCharacter(size_t index);
// Without a name: the character chosen last.
std::optional<NetCharacterInfo> NetGameClientFindCharacter(std::u16string_view name = {});
void NetGameClientCharacterListRefresh();
void NetGameClientCharacterPlay(std::u16string_view name);
void NetGameClientCharacterDelete(std::u16string_view name);
void NetGameClientCharacterRename(std::u16string_view oldName,
                                  std::u16string_view newName);  // if the server requires it
void NetGameClientCharacterPaidRename(std::u16string_view oldName, std::u16string_view newName);
void NetGameClientCharacterSetSummary(const NetGuid& id, std::span<const std::byte> summary);

// Friends

void NetGameClientFriendAdd(std::u16string_view characterName, std::u16string_view friendName,
                            ENetFriendType type);
// NET_FRIEND_NONE removes the friend.
void NetGameClientFriendUpdate(const NetGuid& user, std::u16string_view friendName, ENetFriendType type);
void NetGameClientFriendRename(const NetGuid& user, std::u16string_view newName);
void NetGameClientSendFriendStatus(ENetFriendStatus status);

// The store

void NetGameClientShopInit();
void NetGameClientShopCatalog();
void NetGameClientShopCheckout(std::span<const NetShopLine> lines);
void NetGameClientShopEnd();
void NetGameClientQueryPromotions();

// Games

// The territory of the player's district, or TERRITORY_INTERNATIONAL; at first the account's territory.
// TERRITORY_CURRENT stands for it, and some callers call it the account's language. Setting ignores values
// that aren't a district's territory.
ENetTerritory NetGameClientGetDistrictTerritory();
inline ENetTerritory NetGameClientGetLanguage() { return NetGameClientGetDistrictTerritory(); }
void NetGameClientSetLanguage(int32_t districtTerritory);

void NetGameClientQueryDistrictCounts(uint32_t gameType, uint32_t mission, int32_t key);
void NetGameClientRequestGameServer(const NetGameRequest& request);
void NetGameClientRequestGameServerDefault();  // character creation
// Connects to a game server, and leaves the game before. The handlers of the game's messages must be
// registered (MsgChannel.h).
void NetGameClientMissionQuery(const NetGameTarget& target);
// With `asLost` the player may come back.
void NetGameClientGameDisconnect(bool asLost = false);

// Always the same object. It drops messages that are sent outside a game.
IMsgConn* NetGameClientGetGameConn();
// Messages are collected and sent at most this often; with 0 or less, each is sent at once.
void NetGameClientSetQueueFlushMs(int32_t ms);

struct NetPing {
    uint32_t currentMs = 0;
    uint32_t averageMs = 0;  // of the last ten
};
NetPing NetGameClientGetPing();

// The game server's load, as it reports it.
struct NetServerStats {
    float cpuShare = 0;
    uint32_t tickRate = 0;
};
void NetGameClientSetServerStats(const NetServerStats& stats);
NetServerStats NetGameClientGetServerStats();

// The remembered password, in the desktop's keyring. Without a keyring, reading, writing and deleting fail
// with NET_ERR_NO_KEYRING.

void NetGameClientCredentialRead();
// The password found by the last read. Can be taken only once. A playback returns a substitute.
CSecret NetGameClientCredentialTakePassword();
void NetGameClientCredentialWrite(std::u16string_view account, std::u16string_view password);
void NetGameClientCredentialDelete();

// The Steam platform

bool NetGameClientPlatformIsActive();
bool NetGameClientPlatformIsSteamDeck();
constexpr bool NetGameClientPlatformAllowsCredentials() { return true; }
constexpr bool NetGameClientPlatformHasAccountLink() { return false; }
void NetGameClientPlatformLink();  // always fails
void NetGameClientPlatformRequestTicket();
void NetGameClientPlatformCancelTicket();
// Ends in NET_ERR_BAD_LOGIN if the platform's user has no account.
void NetGameClientPlatformLogin(bool createsAccount, std::u16string_view displayName = {});

enum ENetPlatformText {
    NET_PLATFORM_ICON,  // a picture's file id; the others are text ids
    NET_PLATFORM_TEXT_SIGNING_IN,
    NET_PLATFORM_TEXT_CREATE_ACCOUNT,
    NET_PLATFORM_TEXT_CREATE_WARNING,
    NET_PLATFORM_TEXT_LINKED,
    NET_PLATFORM_TEXT_LINK,
    NET_PLATFORM_TEXT_LINK_DESCRIPTION,
    NET_PLATFORM_TEXT_NO_LINK_WARNING,
    NET_PLATFORM_TEXT_UNLINKED_WARNING,
    NET_PLATFORM_TEXT_CONTINUE,
    NET_PLATFORM_TEXTS,
};
uint32_t NetGameClientPlatformGetText(ENetPlatformText kind);
