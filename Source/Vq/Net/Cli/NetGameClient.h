// The network client as the game uses it: the account, its characters and friends, the store, and the way
// into a game. For the interactive thread, in its event context.
//
//     NetGameClientLogin(name, password);
//     m_onLogin = EventRegister(NET_EVENT_LOGIN, [](const NetLoginResult& login) { ... });
//
// No call waits. A request ends in exactly one of the events of NetEvents.h, also when it is cancelled, times
// out or loses its connection. The accessors say what the events so far have brought. A lost authentication
// server is reconnected by itself; a request that was under way is sent again only where that can do no harm.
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

// The client runs until what this returns goes, which the loop and the event context outlive. In a playback
// it talks to nobody.
[[nodiscard]] std::shared_ptr<void> NetGameClientInitialize(CNetLoop& loop, const NetServers& servers);

// In place of NetGameClientInitialize: requests and the game's messages are kept here, and nothing answers
// but what the test posts. A log-in is kept as its AuthMsgGetChallenge, and a game connection as its
// AuthMsgGetTicket.
class CNetRecording {
public:
    CNetRecording();

    // As if the server had sent them. The next step brings them.
    void PostCharacters(std::span<const NetCharacterInfo> characters);

    CMsgRecorder sent;

private:
    std::shared_ptr<void> m_client;
};

void NetGameClientCancel(ENetTransaction kind);

// The authentication server

// Its territory, once it has answered.
std::optional<ENetTerritory> NetGameClientGetLoginStatus();
// Whether requests that need a log-in can be sent now, and else why not.
ENetError NetGameClientCheckAuth();
void NetGameClientSetTextLanguage(uint32_t language);
// Passes on what a game server has asked to. A text of 256 units or more is cut.
void NetGameClientSendAuthValue(std::u16string_view text);
std::optional<NetServerInfo> NetGameClientFindServerInfo(const NetGuid& id);

// The message of the day and the chat filter's words. There is no such file when the server has neither.
constexpr FileId NET_ANNOUNCEMENTS_FILE = 10;
// Nothing until the file is as the server has it.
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
// Not while the connection is down, though the account's values stay.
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
NetGuid NetGameClientGetSessionGuid();  // names the session, and is no secret
uint64_t NetGameClientGetAccountAccess();
uint64_t NetGameClientGetAccountFeatures();
uint32_t NetGameClientGetAccountItemCount(uint32_t kind);
uint32_t NetGameClientGetPaidRenamesUsed();
void NetGameClientAddPaidRenameUsed();
// The account's preferences.
std::span<const std::byte> NetGameClientGetAuthData();
void NetGameClientSetAuthData(std::span<const std::byte> data);

// Characters

// Nothing past the end. Deleted ones stay until the list is refreshed.
std::optional<NetCharacterInfo> NetGameClientGetCharacter(size_t index);
// Without a name, the one chosen last.
std::optional<NetCharacterInfo> NetGameClientFindCharacter(std::u16string_view name = {});
void NetGameClientCharacterListRefresh();
void NetGameClientCharacterPlay(std::u16string_view name);
void NetGameClientCharacterDelete(std::u16string_view name);
void NetGameClientCharacterRename(std::u16string_view oldName,
                                  std::u16string_view newName);  // a required one
void NetGameClientCharacterPaidRename(std::u16string_view oldName, std::u16string_view newName);
void NetGameClientCharacterSetSummary(const NetGuid& id, std::span<const std::byte> summary);

// Friends

void NetGameClientFriendAdd(std::u16string_view characterName, std::u16string_view friendName,
                            ENetFriendType type);
// NET_FRIEND_NONE removes him.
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

// The territory of the district that the player is in, or TERRITORY_INTERNATIONAL: the account's at first. It
// is what TERRITORY_CURRENT stands for, and what some callers know as the account's language. Setting ignores
// what is no district's.
ENetTerritory NetGameClientGetDistrictTerritory();
inline ENetTerritory NetGameClientGetLanguage() { return NetGameClientGetDistrictTerritory(); }
void NetGameClientSetLanguage(int32_t districtTerritory);

void NetGameClientQueryDistrictCounts(uint32_t gameType, uint32_t mission, int32_t key);
void NetGameClientRequestGameServer(const NetGameRequest& request);
void NetGameClientRequestGameServerDefault();  // character creation
// Connects to a game server, and leaves the one before. The game's handlers are registered by now
// (MsgChannel.h).
void NetGameClientMissionQuery(const NetGameTarget& target);
// As lost, the player may return.
void NetGameClientGameDisconnect(bool asLost = false);

// Always the same. It drops what is sent outside a game.
IMsgConn* NetGameClientGetGameConn();
// Messages leave together, at most so often; with 0 or less, each at once.
void NetGameClientSetQueueFlushMs(int32_t ms);

struct NetPing {
    uint32_t currentMs = 0;
    uint32_t averageMs = 0;  // of the last ten
};
NetPing NetGameClientGetPing();

// What the game server says of its load.
struct NetServerStats {
    float cpuShare = 0;
    uint32_t tickRate = 0;
};
void NetGameClientSetServerStats(const NetServerStats& stats);
NetServerStats NetGameClientGetServerStats();

// The remembered password, in the desktop's keyring. Where there is none, all three fail with
// NET_ERR_NO_KEYRING.

void NetGameClientCredentialRead();
// What the last read found, once. A playback gives a stand-in.
CSecret NetGameClientCredentialTakePassword();
void NetGameClientCredentialWrite(std::u16string_view account, std::u16string_view password);
void NetGameClientCredentialDelete();

// The Steam platform

bool NetGameClientPlatformIsActive();
bool NetGameClientPlatformIsSteamDeck();
constexpr bool NetGameClientPlatformAllowsCredentials() { return true; }
constexpr bool NetGameClientPlatformHasAccountLink() { return false; }
void NetGameClientPlatformLink();  // so this fails
void NetGameClientPlatformRequestTicket();
void NetGameClientPlatformCancelTicket();
// NET_ERR_BAD_LOGIN says that no account belongs to the platform's user.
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
