// What the network client tells the interactive thread: posted messages, which frames get as FRAME_MSG_NET.
// When a handler runs, the accessors of NetGameClient.h already return the new values.
//
//     m_onLogin = EventRegister(NET_EVENT_LOGIN, [this](const NetLoginResult& login) { Show(login.result); });
#pragma once

#include "Engine/Event/Event.h"
#include "Net/Auth/AuthNotices.h"

struct NetResult {
    ENetError result = NET_SUCCESS;
};
enum ENetStored : uint32_t { NET_STORED_ACCOUNT_DATA, NET_STORED_LICENCE, NET_STORED_SUMMARY };
struct NetStoredResult {
    ENetError result = NET_SUCCESS;
    ENetStored what = NET_STORED_ACCOUNT_DATA;
};
struct NetGameConnectResult {
    uint32_t connection = 0;  // increases with each connection
    ENetError result = NET_SUCCESS;
    NetAddress server = {};
};
struct NetGameClosed {
    // NET_ERR_CANCELED when the client has left, NET_ERR_CONNECTION_LOST when the player may return.
    ENetError reason = NET_SUCCESS;
};
struct NetLoginState {
    bool isLoggedIn = false;
};
struct NetSecondFactor {
    ENetSecondFactor kind = NET_SECOND_FACTOR_NONE;
};
struct NetGameAccounts {
    TMsgList<NetAccountName, 64> names = {};
};
// Without the password, since events are recorded: see NetGameClientCredentialTakePassword.
struct NetCredential {
    ENetError result = NET_SUCCESS;
    NetAccountName accountName = {};
};

// Results of requests: exactly one for each call.
inline constexpr TEventMessage<NetAccountCreateResult> NET_EVENT_ACCOUNT_CREATE{13};
inline constexpr TEventMessage<NetLoginResult> NET_EVENT_LOGIN{14};
inline constexpr TEventMessage<NetChangeNameResult> NET_EVENT_CHANGE_NAME{16};
inline constexpr TEventMessage<NetResendMailResult> NET_EVENT_RESEND_MAIL{17};
inline constexpr TEventMessage<NetDistrictCounts> NET_EVENT_DISTRICT_COUNTS{27};
inline constexpr TEventMessage<NetGameServerResult> NET_EVENT_GAME_SERVER{29};
inline constexpr TEventMessage<NetGameConnectResult> NET_EVENT_GAME_CONNECT{30};
inline constexpr TEventMessage<NetCharacterDeleteResult> NET_EVENT_CHARACTER_DELETE{33};
inline constexpr TEventMessage<NetCharacterPlayResult> NET_EVENT_CHARACTER_PLAY{35};
inline constexpr TEventMessage<NetCharacterListResult> NET_EVENT_CHARACTER_LIST{36};
inline constexpr TEventMessage<NetCharacterRenameResult> NET_EVENT_CHARACTER_RENAME{37};
inline constexpr TEventMessage<NetFriendResult> NET_EVENT_FRIEND{38};  // also for each friend at a log-in
inline constexpr TEventMessage<NetFriendRenameResult> NET_EVENT_FRIEND_RENAME{39};
inline constexpr TEventMessage<NetShopInitResult> NET_EVENT_SHOP_INIT{55};
inline constexpr TEventMessage<NetShopCatalog> NET_EVENT_SHOP_CATALOG{56};
inline constexpr TEventMessage<NetShopCheckoutResult> NET_EVENT_SHOP_CHECKOUT{59};
inline constexpr TEventMessage<NetShopEndResult> NET_EVENT_SHOP_END{62};
inline constexpr TEventMessage<NetPromotions> NET_EVENT_PROMOTIONS{193};
inline constexpr TEventMessage<NetCharacterRenameResult> NET_EVENT_CHARACTER_PAID_RENAME{203};
inline constexpr TEventMessage<NetResult> NET_EVENT_PLATFORM_LINK{209};
inline constexpr TEventMessage<NetCredential> NET_EVENT_CREDENTIAL_READ{210};
inline constexpr TEventMessage<NetResult> NET_EVENT_CREDENTIAL_WRITE{211};
inline constexpr TEventMessage<NetResult> NET_EVENT_CREDENTIAL_DELETE{212};
inline constexpr TEventMessage<NetResult> NET_EVENT_PLATFORM_TICKET{213};
inline constexpr TEventMessage<NetStoredResult> NET_EVENT_STORED{214};

// A log-in through the portal waits for the player.
inline constexpr TEventMessage<NetGameAccounts> NET_EVENT_CHOOSE_GAME_ACCOUNT{204};
inline constexpr TEventMessage<NetSecondFactor> NET_EVENT_SECOND_FACTOR{205};

// Events without a request.
inline constexpr TEventMessage<NetServerTerritory> NET_EVENT_TERRITORY{10};
inline constexpr TEventMessage<NetMailStatus> NET_EVENT_MAIL_STATUS{15};  // before the log-in's result
inline constexpr TEventMessage<NetAccountRights> NET_EVENT_ACCOUNT_RIGHTS{20};
inline constexpr TEventMessage<NetAccountItems> NET_EVENT_ACCOUNT_ITEMS{26};
// Once for each successful connection, and before the next NET_EVENT_GAME_CONNECT.
inline constexpr TEventMessage<NetGameClosed> NET_EVENT_GAME_CLOSED{31};
inline constexpr TEventMessage<NetFriendMap> NET_EVENT_FRIEND_MAP{40};
inline constexpr TEventMessage<NetLoginState> NET_EVENT_LOGIN_STATE{43};
inline constexpr TEventMessage<NetFriendStatus> NET_EVENT_FRIEND_STATUS{44};
inline constexpr TEventMessage<NetWhisper> NET_EVENT_WHISPER{45};
inline constexpr TEventMessage<NetChatNotice> NET_EVENT_CHAT_NOTICE{46};
inline constexpr TEventMessage<NetChatStatus> NET_EVENT_CHAT_STATUS{47};
inline constexpr TEventMessage<NetChatServer> NET_EVENT_CHAT_SERVER{48};
inline constexpr TEventMessage<NetChatReply> NET_EVENT_CHAT_REPLY{49};
inline constexpr TEventMessage<NetChatCount> NET_EVENT_CHAT_COUNT{50};
inline constexpr TEventMessage<InputNothing> NET_EVENT_ANNOUNCEMENTS{51};  // NET_ANNOUNCEMENTS_FILE is new
inline constexpr TEventMessage<NetServerInfo> NET_EVENT_SERVER_INFO{52};
