// What an account can hold: features, which are counted, and promotions, which run for a time.
//
//     CtlTextSetCodedText(label, TextEncodeId(ConstAccountGetPromotionNameText(promotion, code)));
#pragma once

#include "Base/File/FilePath.h"
#include "Engine/Text/CodedString.h"

constexpr uint32_t ACCOUNT_FEATURES = 132;
constexpr uint32_t ACCOUNT_PROMOTIONS = 10;  // also: none

// Features of which each unlocks one thing that would have to be paid for.
enum EAccountGrant : uint32_t {
    ACCOUNT_GRANT_SKILL = 2,
    ACCOUNT_GRANT_ELITE_SKILL = 3,
    ACCOUNT_GRANT_WEAPON_UPGRADE = 4,
    ACCOUNT_GRANT_ARMOR_UPGRADE = 5,
    ACCOUNT_GRANT_ANY_UPGRADE = 36,
    ACCOUNT_GRANT_SKILL_TOO = 44,  // as the first two, from another offer
    ACCOUNT_GRANT_ELITE_SKILL_TOO = 45,
};

// TEXT_ID_NONE for most.
TextId ConstAccountGetFeatureText(uint32_t feature);

FileId ConstAccountGetPromotionPicture(uint32_t promotion);
// A code is a number that comes with the account's data, and tells which offer a promotion belongs to.
TextId ConstAccountGetPromotionNameText(uint32_t promotion, uint32_t code);
TextId ConstAccountGetPromotionDetailText(uint32_t promotion, uint32_t code);
TextId ConstAccountGetPromoLinkText(uint32_t code);
TextId ConstAccountGetPromoTitleText(uint32_t code);
TextId ConstAccountGetPromoBodyText(uint32_t code);
// 0 where the promotion's own picture serves.
FileId ConstAccountGetPromoFileId(uint32_t code);
