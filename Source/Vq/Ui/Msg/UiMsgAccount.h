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
inline constexpr TFrameMsg<AccountFeature> UI_MSG_ACCOUNT_FEATURE_ADDED;
inline constexpr TFrameMsg<CodedView> UI_MSG_ACCOUNT_NOTICE;

// A number stands for a template's id.
inline constexpr TFrameMsg<uint32_t> UI_MSG_TEMPLATE_ADDED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_TEMPLATE_REMOVED;
inline constexpr TFrameMsg<EAccountTemplateType> UI_MSG_TEMPLATES_LOADED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_TEMPLATE_CHANGED;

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
inline constexpr TFrameMsg<uint32_t> UI_MSG_PROMOTION_REMOVED;
inline constexpr TFrameMsg<UiPromotion> UI_MSG_PROMOTION_CHANGED;
inline constexpr TFrameMsg<UiPromotionNotice> UI_MSG_PROMOTION_NOTICE;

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
inline constexpr TFrameMsg<uint32_t> UI_MSG_UNLOCKED_HERO_REMOVED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_UNLOCKED_UPGRADE_REMOVED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_UNLOCKED_SKILL_REMOVED;
inline constexpr TFrameMsg<UiHeroUnlocked> UI_MSG_UNLOCKED_HERO_ADDED;
inline constexpr TFrameMsg<> UI_MSG_UNLOCKED_HEROES;
inline constexpr TFrameMsg<UiUpgradeUnlocked> UI_MSG_UNLOCKED_UPGRADE_ADDED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_UNLOCKED_SKILL_ADDED;
inline constexpr TFrameMsg<> UI_MSG_UNLOCKED_SKILLS;
inline constexpr TFrameMsg<> UI_MSG_PVP_UNLOCKS;
