// Features and promotions of accounts. Features are counted, promotions run for a time.
//
//     CtlTextSetCodedText(label, TextEncodeId(ConstAccountGetPromotionNameText(promotion, code)));
#pragma once

#include "Base/File/FilePath.h"
#include "Engine/Text/CodedString.h"

constexpr uint32_t ACCOUNT_FEATURES = 132;
constexpr uint32_t ACCOUNT_PROMOTIONS = 10;  // also stands for none

// Features that each unlock one thing which would otherwise have to be paid for.
enum EAccountGrant : uint32_t {
    ACCOUNT_GRANT_SKILL = 2,
    ACCOUNT_GRANT_ELITE_SKILL = 3,
    ACCOUNT_GRANT_WEAPON_UPGRADE = 4,
    ACCOUNT_GRANT_ARMOR_UPGRADE = 5,
    ACCOUNT_GRANT_ANY_UPGRADE = 36,
    ACCOUNT_GRANT_SKILL_TOO = 44,  // the first two again, from another offer
    ACCOUNT_GRANT_ELITE_SKILL_TOO = 45,
};

// TEXT_ID_NONE for most.
TextId ConstAccountGetFeatureText(uint32_t feature);

FileId ConstAccountGetPromotionPicture(uint32_t promotion);
// `code` comes with the account's data, and identifies the offer behind a promotion.
TextId ConstAccountGetPromotionNameText(uint32_t promotion, uint32_t code);
TextId ConstAccountGetPromotionDetailText(uint32_t promotion, uint32_t code);
TextId ConstAccountGetPromoLinkText(uint32_t code);
TextId ConstAccountGetPromoTitleText(uint32_t code);
TextId ConstAccountGetPromoBodyText(uint32_t code);
// 0 if the promotion's own picture is used.
FileId ConstAccountGetPromoFileId(uint32_t code);
