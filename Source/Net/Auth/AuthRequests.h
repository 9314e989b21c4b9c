// Requests to the authentication server, and the answers that only the network client itself receives. A
// request has exactly one answer, of its type `Answer` and with the same `transaction`. See also
// AuthNotices.h.
//
// Logging in has two steps. First a challenge and a proof, or else the portal, give a session token. Then
// AuthMsgEnter uses the token, again on each new connection.
#pragma once

#include "Net/Auth/AuthNotices.h"
#include "Net/Auth/Scram.h"

// The answer to requests that only store something.
MSG_TO_CLIENT(AUTH, 0x100, AuthMsgDone) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
};

// Without a session

MSG_TO_SERVER(AUTH, 1, AuthMsgCreateAccount) {
    using Answer = NetAccountCreateResult;
    uint32_t transaction = 0;
    NetAccountName name = {};
    ScramVerifier verifier = {};
};

MSG_TO_CLIENT(AUTH, 0x101, AuthMsgChallenge) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    ScramNonce nonce = {};
    ScramSalt salt = {};
    uint32_t iterations = SCRAM_MIN_ITERATIONS;

    bool IsValid() const { return ScramAreIterationsValid(iterations); }
};
MSG_TO_SERVER(AUTH, 2, AuthMsgGetChallenge) {
    using Answer = AuthMsgChallenge;
    uint32_t transaction = 0;
    NetAccountName name = {};
    ScramNonce nonce = {};
};
inline ScramExchange AuthGetExchange(const AuthMsgGetChallenge& request, const AuthMsgChallenge& challenge) {
    return {StrToUtf8(request.name), CptToBase64(request.nonce), CptToBase64(challenge.nonce), challenge.salt,
            challenge.iterations};
}

MSG_TO_CLIENT(AUTH, 0x102, AuthMsgSession) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    TMsgSecret<32> signature = {};
    NetToken token = {};
};
// Answers the last challenge, which can be used only once.
MSG_TO_SERVER(AUTH, 3, AuthMsgProve) {
    using Answer = AuthMsgSession;
    uint32_t transaction = 0;
    TMsgSecret<32> proof = {};
};

MSG_TO_SERVER(AUTH, 4, AuthMsgEnter) {
    using Answer = NetLoginResult;
    uint32_t transaction = 0;
    NetToken token = {};
    NetCharacterName character = {};
};

MSG_TO_SERVER(AUTH, 5, AuthMsgSetLanguage) { TMsgBelow<uint8_t, NET_LANGUAGES> language = {}; };

// The message of the day and the chat filter's words, as one packed file; empty if there is none.
constexpr size_t AUTH_ANNOUNCEMENTS_MAX_BYTES = 1 << 20;
constexpr size_t AUTH_ANNOUNCEMENTS_MAX_PACKED_BYTES = 60'000;
MSG_TO_CLIENT(AUTH, 0x103, AuthMsgAnnouncements) {
    TMsgBelow<uint32_t, AUTH_ANNOUNCEMENTS_MAX_BYTES + 1> size = {};
    uint32_t crc = 0;
    TMsgBytes<AUTH_ANNOUNCEMENTS_MAX_PACKED_BYTES> packed = {};
};

// The account

MSG_TO_SERVER(AUTH, 10, AuthMsgLogout){};
// The account has logged in somewhere else.
MSG_TO_CLIENT(AUTH, 0x104, AuthMsgSessionEnded){};

// The proof answers a challenge for the old name.
MSG_TO_SERVER(AUTH, 11, AuthMsgChangeName) {
    using Answer = NetChangeNameResult;
    uint32_t transaction = 0;
    NetAccountName newName = {};
    TMsgSecret<32> proof = {};
};

MSG_TO_SERVER(AUTH, 12, AuthMsgResendMail) {
    using Answer = NetResendMailResult;
    uint32_t transaction = 0;
};

MSG_TO_SERVER(AUTH, 13, AuthMsgAcceptLicence) {
    using Answer = AuthMsgDone;
    uint32_t transaction = 0;
    uint8_t version = 0;
};

MSG_TO_CLIENT(AUTH, 0x105, AuthMsgAccountData) { NetAccountData data = {}; };
MSG_TO_SERVER(AUTH, 14, AuthMsgSetAccountData) {
    using Answer = AuthMsgDone;
    uint32_t transaction = 0;
    NetAccountData data = {};
};

// Text that a game server has asked the client to pass on.
MSG_TO_SERVER(AUTH, 17, AuthMsgRelayText) { TMsgText<256> text = {}; };

// Characters

MSG_TO_CLIENT(AUTH, 0x106, AuthMsgCharacters) { TMsgRecords<NetCharacterInfo, NET_CHARACTERS_MAX> all = {}; };

MSG_TO_SERVER(AUTH, 53, AuthMsgListCharacters) {
    using Answer = NetCharacterListResult;
    uint32_t transaction = 0;
};

MSG_TO_SERVER(AUTH, 20, AuthMsgPlayCharacter) {
    using Answer = NetCharacterPlayResult;
    uint32_t transaction = 0;
    NetCharacterName name = {};
};

MSG_TO_SERVER(AUTH, 21, AuthMsgDeleteCharacter) {
    using Answer = NetCharacterDeleteResult;
    uint32_t transaction = 0;
    NetCharacterName name = {};
};

MSG_TO_SERVER(AUTH, 22, AuthMsgRenameCharacter) {
    using Answer = NetCharacterRenameResult;
    uint32_t transaction = 0;
    NetCharacterName oldName = {};
    NetCharacterName newName = {};
    bool isPaid = false;
};

MSG_TO_SERVER(AUTH, 23, AuthMsgSetSummary) {
    using Answer = AuthMsgDone;
    uint32_t transaction = 0;
    NetGuid id = {};
    NetCharacterSummary summary = {};
};

// Friends

// An entry of the friend list, which is sent at each log-in.
MSG_TO_CLIENT(AUTH, 0x107, AuthMsgFriend) { NetFriendResult entry = {}; };

// Without a user, the character's name identifies the friend. NET_FRIEND_NONE removes the entry.
MSG_TO_SERVER(AUTH, 25, AuthMsgSetFriend) {
    using Answer = NetFriendResult;
    uint32_t transaction = 0;
    NetGuid user = {};
    NetCharacterName characterName = {};
    NetCharacterName friendName = {};
    ENetFriendType type = NET_FRIEND_NONE;
};

MSG_TO_SERVER(AUTH, 24, AuthMsgRenameFriend) {
    using Answer = NetFriendRenameResult;
    uint32_t transaction = 0;
    NetGuid user = {};
    NetCharacterName newName = {};
};

MSG_TO_SERVER(AUTH, 26, AuthMsgSetStatus) {
    TMsgBelow<uint8_t, NET_FRIEND_STATUSES, ENetFriendStatus> status = {};
};

// Games

MSG_TO_SERVER(AUTH, 30, AuthMsgRequestGame) {
    using Answer = NetGameServerResult;
    uint32_t transaction = 0;
    NetGameRequest game = {};
};

MSG_TO_CLIENT(AUTH, 0x108, AuthMsgTicket) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    NetToken ticket = {};
};
// A game server admits a client with this ticket, once.
MSG_TO_SERVER(AUTH, 31, AuthMsgGetTicket) {
    using Answer = AuthMsgTicket;
    uint32_t transaction = 0;
    uint32_t seat = 0;
};

MSG_TO_SERVER(AUTH, 32, AuthMsgCountDistricts) {
    using Answer = NetDistrictCounts;
    uint32_t transaction = 0;
    uint32_t gameType = 0;
    uint32_t mission = 0;
    int32_t key = 0;
};

// The store

MSG_TO_SERVER(AUTH, 40, AuthMsgShopInit) {
    using Answer = NetShopInitResult;
    uint32_t transaction = 0;
};

MSG_TO_SERVER(AUTH, 41, AuthMsgShopCatalog) {
    using Answer = NetShopCatalog;
    uint32_t transaction = 0;
};

MSG_TO_SERVER(AUTH, 42, AuthMsgShopCheckout) {
    using Answer = NetShopCheckoutResult;
    uint32_t transaction = 0;
    TMsgRecords<NetShopLine, 128> lines = {};
};

MSG_TO_SERVER(AUTH, 43, AuthMsgShopEnd) {
    using Answer = NetShopEndResult;
    uint32_t transaction = 0;
};

MSG_TO_SERVER(AUTH, 44, AuthMsgGetPromotions) {
    using Answer = NetPromotions;
    uint32_t transaction = 0;
};
