// Messages of the authentication server that the whole client can receive. A message's code is the number of
// its event (see Vq/Net/Cli/NetEvents.h). None contains a secret.
//
// A message with a `transaction` answers the request of AuthRequests.h with the same one. If no answer comes,
// the client makes one, with the reason as its `result`, and the address that it tried as `server`.
#pragma once

#include "Net/Auth/NetTypes.h"

// The first message on a connection.
MSG_TO_CLIENT(AUTH, 10, NetServerTerritory) { NetAccountTerritory territory = {}; };

// Accounts

MSG_TO_CLIENT(AUTH, 13, NetAccountCreateResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    NetAccountName accountName = {};
    NetAddress server = {};
};

// After a successful log-in, the messages with the account's contents come before this one.
MSG_TO_CLIENT(AUTH, 14, NetLoginResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    NetAccountName accountName = {};
    NetAddress server = {};
    NetAccountTerritory territory = {};

    NetGuid accountId = {};
    NetGuid sessionId = {};
    NetGuid characterId = {};  // the requested one, or else the last one chosen
    uint32_t accountType = 0;
    uint32_t paidRenamesUsed = 0;
    uint8_t acceptedLicence = 0;
    bool isByPortal = false;

    // Set with NET_ERR_ACCOUNT_SUSPENDED.
    uint32_t suspensionMinutes = 0;
    uint32_t suspensionReason = 0;
    // For the operator's support. Only valid if `code` isn't 0.
    struct Diagnostic {
        int16_t code = 0;
        uint16_t server = 0;
        uint16_t module = 0;
        int16_t line = 0;
    } diagnostic = {};
};

MSG_TO_CLIENT(AUTH, 15, NetMailStatus) { ENetMailValidation status = {}; };

MSG_TO_CLIENT(AUTH, 16, NetChangeNameResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    NetAccountName oldName = {};
    NetAccountName newName = {};
};

MSG_TO_CLIENT(AUTH, 17, NetResendMailResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
};

MSG_TO_CLIENT(AUTH, 20, NetAccountRights) {
    uint64_t access = 0;
    uint64_t features = 0;
};

MSG_TO_CLIENT(AUTH, 26, NetAccountItems) {
    struct Item {
        uint32_t kind = 0;
        uint32_t count = 0;
    };
    TMsgRecords<Item, 255> items = {};

    uint32_t GetCount(uint32_t kind) const {
        for (const Item& item : items)
            if (item.kind == kind) return item.count;
        return 0;
    }
};

// Games

MSG_TO_CLIENT(AUTH, 27, NetDistrictCounts) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    uint32_t mission = 0;
    int32_t key = 0;
    std::array<uint32_t, NET_LANGUAGES> counts = {};
};

MSG_TO_CLIENT(AUTH, 29, NetGameServerResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    uint32_t gameType = 0;
    uint32_t mission = 0;
    uint32_t detail = 0;  // further information about an error
    NetAddress server = {};
    uint32_t seat = 0;
};

// Characters. If the list has changed, the new one comes before the answer.

MSG_TO_CLIENT(AUTH, 33, NetCharacterDeleteResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    NetCharacterName name = {};
};

MSG_TO_CLIENT(AUTH, 35, NetCharacterPlayResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    NetGuid id = {};
    NetAddress server = {};
};

MSG_TO_CLIENT(AUTH, 36, NetCharacterListResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
};

// Also answers a paid rename, though the client reports that as another event.
MSG_TO_CLIENT(AUTH, 37, NetCharacterRenameResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    NetCharacterName newName = {};
    NetCharacterName oldName = {};
};

// Friends. The friend name is the player's name for the friend; the character name is that of the friend's
// character.

MSG_TO_CLIENT(AUTH, 38, NetFriendResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    ENetFriendType type = NET_FRIEND_NONE;
    NetGuid user = {};
    NetCharacterName characterName = {};
    NetCharacterName friendName = {};
};

MSG_TO_CLIENT(AUTH, 39, NetFriendRenameResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    NetGuid user = {};
    NetCharacterName newName = {};
};

MSG_TO_CLIENT(AUTH, 40, NetFriendMap) {
    NetCharacterName friendName = {};
    uint32_t mission = 0;
};

MSG_TO_CLIENT(AUTH, 44, NetFriendStatus) {
    NetGuid user = {};
    NetCharacterName friendName = {};
    NetCharacterName characterName = {};
    ENetFriendStatus status = NET_FRIEND_OFFLINE;
};

// Chat lines. The codes are those of the chat's texts.

MSG_TO_CLIENT(AUTH, 45, NetWhisper) {
    uint32_t senderId = 0;
    NetCharacterName sender = {};
    TMsgText<256> text = {};
};

MSG_TO_CLIENT(AUTH, 46, NetChatNotice) {
    uint32_t code = 0;
    uint32_t number = 0;
    TMsgText<512> name = {};
    TMsgText<256> text = {};
};

MSG_TO_CLIENT(AUTH, 47, NetChatStatus) { uint32_t code = 0; };

MSG_TO_CLIENT(AUTH, 48, NetChatServer) { NetGuid server = {}; };

MSG_TO_CLIENT(AUTH, 49, NetChatReply) {
    uint32_t code = 0;
    NetCharacterName name = {};
    TMsgText<256> text = {};
};

MSG_TO_CLIENT(AUTH, 50, NetChatCount) { uint32_t count = 0; };

// The name of a server that a NetChatServer can refer to.
MSG_TO_CLIENT(AUTH, 52, NetServerInfo) {
    NetGuid id = {};
    TMsgText<64> name = {};
};

// The store

MSG_TO_CLIENT(AUTH, 55, NetShopInitResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    uint32_t subCode = 0;
};

MSG_TO_CLIENT(AUTH, 56, NetShopCatalog) {
    struct Item {
        uint32_t product = 0;
        std::array<float, NET_SHOP_CURRENCIES> prices = {};
    };
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    TMsgBelow<uint8_t, NET_SHOP_CURRENCIES> currency = {};
    TMsgBelow<uint8_t, NET_SHOP_DISCOUNTS> discount = {};
    TMsgRecords<Item, NET_SHOP_ITEMS> items = {};
};

// The values aren't checked, so that a completed purchase is never reported as failed.
MSG_TO_CLIENT(AUTH, 59, NetShopCheckoutResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    uint32_t subCode = 0;
    uint32_t currency = 0;
    uint32_t orderNumber = 0;
    std::array<MsgAnyFloat, 5> amounts = {};  // the receipt's rows; the third is the amount charged
};

MSG_TO_CLIENT(AUTH, 62, NetShopEndResult) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
};

MSG_TO_CLIENT(AUTH, 193, NetPromotions) {
    uint32_t transaction = 0;
    ENetError result = NET_SUCCESS;
    uint32_t bits = 0;
};
