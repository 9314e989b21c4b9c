// Merchants, trainers and other services. A server answers the player's CharMsgTalk with CharMsgMerchant, and
// one message for each page of the window. Items must be known to the client before they appear in a list.
// Each transaction is answered with CharMsgTransactDone or CharMsgTransactFailed.
#pragma once

#include "Vq/Protocol/GameFields.h"

enum ECharTransaction : uint8_t {
    CHAR_TRANSACTION_ACCT_NAME_SET,
    CHAR_TRANSACTION_BUY,
    CHAR_TRANSACTION_COLLECT,
    CHAR_TRANSACTION_CRAFT,
    CHAR_TRANSACTION_CUSTOMIZE,
    CHAR_TRANSACTION_GUILD_ADD_SERVICE,
    CHAR_TRANSACTION_GUILD_ADJUST_FACTION,
    CHAR_TRANSACTION_RETIRED,  // has no page
    CHAR_TRANSACTION_GUILD_REGISTER,
    CHAR_TRANSACTION_GUILD_TABARD,
    CHAR_TRANSACTION_LEARN_SKILL,
    CHAR_TRANSACTION_SELL,
    CHAR_TRANSACTION_TRADE_BUY,
    CHAR_TRANSACTION_TRADE_SELL,
    CHAR_TRANSACTION_UNLOCK_HERO,
    CHAR_TRANSACTION_UNLOCK_ITEM,
    CHAR_TRANSACTION_UNLOCK_SKILL,
    CHAR_TRANSACTIONS,
};
constexpr bool CharMsgIsService(uint8_t service) {
    return service < CHAR_TRANSACTIONS && service != CHAR_TRANSACTION_RETIRED;
}
using CharMsgService = TMsgChecked<uint8_t, CharMsgIsService, ECharTransaction>;
constexpr uint32_t CHAR_MAX_TRANSACT_ITEM_COUNT = 16, CHAR_GUILD_SERVICE_ITEMS = 4;

// Long lists are first collected in two lists, which merchants and skills share. The message that uses the
// lists empties them.
MSG_TO_CLIENT(GAME, 0x84, CharMsgListItems) { TMsgList<uint32_t, 16> values; };   // to the first list
MSG_TO_CLIENT(GAME, 0xd7, CharMsgListSkills) { TMsgList<uint32_t, 8> values; };   // to the first list
MSG_TO_CLIENT(GAME, 0xf9, CharMsgListPrices) { TMsgList<uint32_t, 16> values; };  // to the second list
MSG_TO_CLIENT(GAME, 0xd8, CharMsgListBosses) { TMsgList<uint32_t, 4> values; };   // to the second list
MSG_TO_CLIENT(GAME, 0xe0, CharMsgListUnlocks) {
    static constexpr uint8_t LOCKED = 2;  // to the second list; all other kinds to the first

    uint8_t kind;
    TMsgList<uint32_t, 16> values;
};

MSG_TO_CLIENT(GAME, 0xc4, CharMsgMerchant) { AgentId agent; };
// For selling, customizing, registering a guild, its tabard, the unlocks, and the account's name.
MSG_TO_CLIENT(GAME, 0xc3, CharMsgServicePlain) {
    CharMsgService service;
    uint32_t fee;
};
// For buying and crafting the items of the first list.
MSG_TO_CLIENT(GAME, 0xca, CharMsgServiceItems) {
    CharMsgService service;
    GameMsgSeconds priceFactor;
};
// The first list has the trophy, and then the items that the player gets for it.
MSG_TO_CLIENT(GAME, 0xc5, CharMsgServiceCollect) {
    CharMsgService service;
    TGameMsgCoded<122> description;
};
MSG_TO_CLIENT(GAME, 0xc7, CharMsgServiceFeeItems) {
    CharMsgService service;
    uint32_t fee;
    TMsgList<uint32_t, 16> items;
};
// A bit for each service of a guild hall.
MSG_TO_CLIENT(GAME, 0xc8, CharMsgServiceGuild) {
    CharMsgService service;
    uint32_t offeredBits, ownedBits;
};
MSG_TO_CLIENT(GAME, 0xc9, CharMsgServiceFaction) {
    CharMsgService service;
    TMsgBelow<uint8_t, 2, uint32_t> faction;
};
// The first list has the skills, some with SKILL_FLAG.
MSG_TO_CLIENT(GAME, 0xcb, CharMsgServiceSkills) {
    static constexpr uint32_t SKILL_FLAG = 0x8000'0000;

    CharMsgService service;
};
MSG_TO_CLIENT(GAME, 0xcd, CharMsgServiceTrader) {
    CharMsgService service;
    uint32_t traderKind;
    uint8_t unitsPerTrade;
    bool flag;
};

// Answers to later requests of the pages. The first list has items, and for CharMsgPrices the second has
// their prices.
MSG_TO_CLIENT(GAME, 0x85, CharMsgUnlockItems) { CharMsgService service; };
MSG_TO_CLIENT(GAME, 0x86, CharMsgPrices) { CharMsgService service; };
MSG_TO_CLIENT(GAME, 0xe1, CharMsgUnlockSkills) { CharMsgService service; };
struct CharHeroOffer {
    GameMsgHero hero;
    GameMsgProfession profession;
    std::array<uint32_t, 2> composites;
    bool isUnlocked;
};
MSG_TO_CLIENT(GAME, 0x78, CharMsgUnlockHeroes) {
    CharMsgService service;
    TMsgRecords<CharHeroOffer, 32> heroes;
};
MSG_TO_CLIENT(GAME, 0xce, CharMsgItemUnlocked) { uint32_t oldItem, newItem; };
MSG_TO_CLIENT(GAME, 0xf7, CharMsgQuote) { uint32_t item, price; };

MSG_TO_CLIENT(GAME, 0xcc, CharMsgTransactDone) { CharMsgService service; };
MSG_TO_CLIENT(GAME, 0xc6, CharMsgTransactFailed) {
    CharMsgService service;
    uint32_t error;
};

struct CharMsgGoods {
    uint32_t gold;
    TMsgList<uint32_t, CHAR_MAX_TRANSACT_ITEM_COUNT> items;
};
// Without quantities, the player gives whole stacks, and receives one of each item.
struct CharMsgCountedGoods {
    CharMsgGoods goods;
    TMsgList<uint8_t, CHAR_MAX_TRANSACT_ITEM_COUNT> quantities;

    bool IsValid() const { return quantities.IsEmpty() || quantities.Count() == goods.items.Count(); }
};
MSG_TO_SERVER(GAME, 0x4d, CharMsgTransact) {
    CharMsgService service;
    CharMsgCountedGoods given, received;
};
// A trader answers with CharMsgQuote, or with CharMsgPrices if `isInquiry` is set.
MSG_TO_SERVER(GAME, 0x4c, CharMsgQuoteRequest) {
    CharMsgService service;
    bool isInquiry;
    CharMsgGoods given, received;
};
MSG_TO_SERVER(GAME, 0x4b, CharMsgQuoteDrop) { CharMsgService service; };
MSG_TO_SERVER(GAME, 0x34, CharMsgGuildAddService) {
    uint32_t gold;
    uint8_t guildService;
    TMsgList<uint32_t, CHAR_GUILD_SERVICE_ITEMS> items;
};
MSG_TO_SERVER(GAME, 0x35, CharMsgGuildDonate) {
    uint32_t gold;
    uint8_t faction;
    uint32_t points;
};
MSG_TO_SERVER(GAME, 0x36, CharMsgGuildRegister) {
    uint32_t gold;
    TMsgText<32> name;
    TMsgText<6> tag;
};
MSG_TO_SERVER(GAME, 0x38, CharMsgGuildTabard) {
    uint32_t gold;
    uint8_t backgroundColor, patternColor, emblemColor, shape, pattern;
    uint16_t emblem;
    uint8_t style;
};
MSG_TO_SERVER(GAME, 0x4e, CharMsgAcctNameChoose) {
    uint8_t fee;
    TMsgText<122> name;
};

// Capturing a skill: the first list has the skills, and the second the bosses.
MSG_TO_CLIENT(GAME, 0xd4, CharMsgCaptureOpen){};
MSG_TO_CLIENT(GAME, 0xd5, CharMsgCaptureEnd){};
MSG_TO_SERVER(GAME, 0x5a, CharMsgCaptureCancel){};
MSG_TO_SERVER(GAME, 0x5b, CharMsgCaptureChoose) { TGameMsgSkill<uint32_t> skill; };
// A character offers a skill, which the player can place on the bar.
MSG_TO_CLIENT(GAME, 0x82, CharMsgSkillOffer) {
    AgentId agent;
    TGameMsgSkill<> skill;
};
MSG_TO_SERVER(GAME, 0x3c, CharMsgSkillOfferReply) {
    static constexpr uint32_t DECLINED = UINT32_MAX;

    uint32_t hotKey;

    bool IsValid() const { return hotKey < CHAR_SKILL_HOTKEYS || hotKey == DECLINED; }
};
