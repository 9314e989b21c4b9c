#include "Vq/Const/ConstAccount.h"

#include "Base/Rtl/Assert.h"
#include "Vq/Const/Assets.h"

// Codes of offers with texts of their own. The remaining codes up to CODE_LAST share a text.
enum : uint32_t { CODE_TRIAL = 78, CODE_BUNDLE, CODE_CHAPTER, CODE_FEAST, CODE_RETURN, CODE_LAST = 97 };

TextId ConstAccountGetFeatureText(uint32_t feature) {
    static constexpr std::pair<uint32_t, TextId> NAMES[] = {
        {1, TEXT_ACCOUNT_CHARACTER_SLOT},
        {ACCOUNT_GRANT_SKILL, TEXT_ACCOUNT_SKILL_UNLOCK},
        {ACCOUNT_GRANT_ELITE_SKILL, TEXT_ACCOUNT_ELITE_SKILL_UNLOCK},
        {ACCOUNT_GRANT_WEAPON_UPGRADE, TEXT_ACCOUNT_WEAPON_UNLOCK},
        {ACCOUNT_GRANT_ARMOR_UPGRADE, TEXT_ACCOUNT_ARMOR_UNLOCK},
        {ACCOUNT_GRANT_ANY_UPGRADE, TEXT_ACCOUNT_UPGRADE_UNLOCK},
        {ACCOUNT_GRANT_SKILL_TOO, TEXT_ACCOUNT_SKILL_UNLOCK},
        {ACCOUNT_GRANT_ELITE_SKILL_TOO, TEXT_ACCOUNT_ELITE_SKILL_UNLOCK}};
    ASSERT(feature < ACCOUNT_FEATURES);
    for (const auto& [named, text] : NAMES)
        if (named == feature) return text;
    return TEXT_ID_NONE;
}

// The text for the promotion's detail has the next id.
static TextId GetName(uint32_t promotion) {
    ASSERT(promotion < ACCOUNT_PROMOTIONS);
    return TEXT_PROMOTION_FIRST.id + 2 * promotion;
}

FileId ConstAccountGetPromotionPicture(uint32_t promotion) {
    ASSERT(promotion < ACCOUNT_PROMOTIONS);
    return PICTURE_PROMOTION.fileId;
}

TextId ConstAccountGetPromotionNameText(uint32_t promotion, uint32_t code) {
    return code == CODE_BUNDLE ? TEXT_PROMO_NAME_OF_BUNDLE.id : GetName(promotion);
}

TextId ConstAccountGetPromotionDetailText(uint32_t promotion, uint32_t code) {
    switch (code) {
        case CODE_BUNDLE: return TEXT_PROMO_DETAIL_OF_BUNDLE;
        case CODE_FEAST: return TEXT_PROMO_DETAIL_OF_FEAST;
        case CODE_RETURN: return TEXT_PROMO_DETAIL_OF_RETURN;
        default: return GetName(promotion) + 1;
    }
}

TextId ConstAccountGetPromoLinkText(uint32_t code) {
    if (code == CODE_TRIAL) return TEXT_PROMO_LINK_OF_TRIAL.id;
    return code > CODE_TRIAL && code <= CODE_LAST ? TEXT_PROMO_LINK_OF_OFFER.id : TEXT_PROMO_LINK.id;
}

TextId ConstAccountGetPromoTitleText(uint32_t code) {
    return code == CODE_TRIAL ? TEXT_PROMO_TITLE_OF_TRIAL.id : TEXT_PROMO_TITLE.id;
}

TextId ConstAccountGetPromoBodyText(uint32_t code) {
    return code == CODE_TRIAL ? TEXT_PROMO_BODY_OF_TRIAL.id : TEXT_PROMO_BODY.id;
}

FileId ConstAccountGetPromoFileId(uint32_t code) {
    switch (code) {
        case CODE_BUNDLE: return PICTURE_PROMO_OF_BUNDLE.fileId;
        case CODE_CHAPTER: return PICTURE_PROMO_OF_CHAPTER.fileId;
        case CODE_FEAST: return PICTURE_PROMO_OF_FEAST.fileId;
        case CODE_RETURN: return PICTURE_PROMO_OF_RETURN.fileId;
        default: return 0;
    }
}
