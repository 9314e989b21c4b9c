// Broadcasts of the character client about merchants and trainers: a vendor in the messages' names is either
// of them. Lists and texts are borrowed. Skills exist in the skills' table, but items are unchecked: ask
// ItemCliValidate.
#pragma once

#include "Vq/Protocol/CharMerchantMsg.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

struct VnSkillOffer {
    uint32_t skill;
    bool flag;
};

// One page of a merchant's window. Each service uses only its own members.
struct VnServiceParam {
    ECharTransaction service;
    AgentId merchant = 0;
    bool isNewMerchant = false;  // true for the first service after the player has turned to another merchant

    uint32_t fee = 0;
    float priceFactor = 1;
    std::span<const uint32_t> items = {};
    // For collectors.
    uint32_t trophyItem = 0;
    CodedView description = {};
    // For trainers.
    std::span<const VnSkillOffer> skills = {};
    // For traders.
    uint32_t traderKind = 0, unitsPerTrade = 0;
    // For guild services.
    uint32_t offeredBits = 0, ownedBits = 0;
    uint32_t faction = 0;
};
struct UiMerchantFailure {
    ECharTransaction service;
    uint32_t error;
};
struct UiMerchantHeroes {
    ECharTransaction service;
    std::span<const CharHeroOffer> heroes;
};
struct UiMerchantItems {
    ECharTransaction service;
    std::span<const uint32_t> items;
    std::span<const uint32_t> prices = {};  // for UI_MSG_VENDOR_PRICES; one for each item
};
struct UiMerchantSkills {
    ECharTransaction service;
    std::span<const uint32_t> unlocked, locked;
};
struct UiMerchantItemUnlocked {
    uint32_t oldItem, newItem;
};
struct UiMerchantQuote {
    uint32_t item, price;
};
inline constexpr TFrameMsg<VnServiceParam> UI_MSG_VENDOR_SERVICE;
inline constexpr TFrameMsg<UiMerchantFailure> UI_MSG_VENDOR_TRANSACT_FAILED;
inline constexpr TFrameMsg<UiMerchantHeroes> UI_MSG_VENDOR_HERO_LIST;
inline constexpr TFrameMsg<UiMerchantItems> UI_MSG_VENDOR_UNLOCK_ITEMS;
inline constexpr TFrameMsg<UiMerchantItems> UI_MSG_VENDOR_PRICES;
inline constexpr TFrameMsg<UiMerchantSkills> UI_MSG_VENDOR_UNLOCK_SKILLS;
inline constexpr TFrameMsg<ECharTransaction> UI_MSG_VENDOR_TRANSACT_DONE;
inline constexpr TFrameMsg<UiMerchantItemUnlocked> UI_MSG_VENDOR_ITEM_UNLOCKED;
inline constexpr TFrameMsg<UiMerchantQuote> UI_MSG_VENDOR_QUOTE;

struct UiSkillCapture {
    std::span<const AgentId> bosses;  // at least one
    std::span<const uint32_t> skills;
};
struct UiSkillOffer {
    uint32_t skill;
    AgentId agent;
    bool isOwned;
};
inline constexpr TFrameMsg<UiSkillCapture> UI_MSG_OPEN_SKILL_CAPTURE;
inline constexpr TFrameMsg<> UI_MSG_SKILL_CAPTURE_END;
inline constexpr TFrameMsg<UiSkillOffer> UI_MSG_SKILL_PLACE_OPEN;
