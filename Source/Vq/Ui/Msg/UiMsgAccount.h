// Broadcasts of the account client. Each comes after the change.
#pragma once

#include <array>

#include "Base/File/FilePath.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Engine/Text/CodedString.h"

enum EAccountTemplateType : uint8_t;

struct AccountFeature {
    uint32_t feature, total, used;
};
inline constexpr TFrameMsg<AccountFeature> UI_MSG_ACCOUNT_FEATURE_ADDED{UI_MSG_FIRST + 0x01};
inline constexpr TFrameMsg<CodedView> UI_MSG_ACCOUNT_NOTICE{UI_MSG_FIRST + 0xC6};

// A number stands for a template's id.
inline constexpr TFrameMsg<uint32_t> UI_MSG_TEMPLATE_ADDED{UI_MSG_FIRST + 0x02};
inline constexpr TFrameMsg<uint32_t> UI_MSG_TEMPLATE_REMOVED{UI_MSG_FIRST + 0x03};
inline constexpr TFrameMsg<EAccountTemplateType> UI_MSG_TEMPLATES_LOADED{UI_MSG_FIRST + 0x04};
inline constexpr TFrameMsg<uint32_t> UI_MSG_TEMPLATE_CHANGED{UI_MSG_FIRST + 0x05};

// Promotions
struct UiPromotion {
    uint32_t promotion;
    uint32_t secondsLeft;  // of its countdown
    uint32_t secondsToEnd;
    uint32_t endTime;  // as TimeGetSeconds counts
};
struct UiPromotionNotice {
    uint32_t promotion, secondsLeft;
    bool isBarred;  // the account doesn't allow what the player tried; the other two members are 0
};
inline constexpr TFrameMsg<uint32_t> UI_MSG_PROMOTION_REMOVED{UI_MSG_FIRST + 0x149};
inline constexpr TFrameMsg<UiPromotion> UI_MSG_PROMOTION_CHANGED{UI_MSG_FIRST + 0x14A};
inline constexpr TFrameMsg<UiPromotionNotice> UI_MSG_PROMOTION_NOTICE{UI_MSG_FIRST + 0x14B};

// Unlocks. A number stands for the hero, upgrade or skill.
struct UiHeroUnlocked {
    uint32_t hero, profession;
    std::array<uint32_t, 2> composites;
};
struct UiUpgradeUnlocked {
    uint32_t unlock;
    CodedView name, detail;
    FileId picture;
};
inline constexpr TFrameMsg<uint32_t> UI_MSG_UNLOCKED_HERO_REMOVED{UI_MSG_FIRST + 0xA7};
inline constexpr TFrameMsg<uint32_t> UI_MSG_UNLOCKED_UPGRADE_REMOVED{UI_MSG_FIRST + 0xA8};
inline constexpr TFrameMsg<uint32_t> UI_MSG_UNLOCKED_SKILL_REMOVED{UI_MSG_FIRST + 0xA9};
inline constexpr TFrameMsg<UiHeroUnlocked> UI_MSG_UNLOCKED_HERO_ADDED{UI_MSG_FIRST + 0xBE};
inline constexpr TFrameMsg<> UI_MSG_UNLOCKED_HEROES{UI_MSG_FIRST + 0xBF};
inline constexpr TFrameMsg<UiUpgradeUnlocked> UI_MSG_UNLOCKED_UPGRADE_ADDED{UI_MSG_FIRST + 0xC0};
inline constexpr TFrameMsg<uint32_t> UI_MSG_UNLOCKED_SKILL_ADDED{UI_MSG_FIRST + 0xC3};
inline constexpr TFrameMsg<> UI_MSG_UNLOCKED_SKILLS{UI_MSG_FIRST + 0xC4};
inline constexpr TFrameMsg<> UI_MSG_PVP_UNLOCKS{UI_MSG_FIRST + 0xFC};
