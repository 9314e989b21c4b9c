#include "Vq/Ui/Common/UiAccountUnlock.h"

#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/Const/ConstAccount.h"

// Several features may share a type, which is named after the first of them.
static constexpr struct Row {
    uint32_t type, feature;
} s_features[] = {{UI_ACCOUNT_UNLOCK_ARMOR, ACCOUNT_GRANT_ARMOR_UPGRADE},
                  {UI_ACCOUNT_UNLOCK_ANY_UPGRADE, ACCOUNT_GRANT_ANY_UPGRADE},
                  {UI_ACCOUNT_UNLOCK_WEAPONS, ACCOUNT_GRANT_WEAPON_UPGRADE},
                  {UI_ACCOUNT_UNLOCK_SKILL, ACCOUNT_GRANT_SKILL},
                  {UI_ACCOUNT_UNLOCK_SKILL, ACCOUNT_GRANT_SKILL_TOO},
                  {UI_ACCOUNT_UNLOCK_ELITE_SKILL, ACCOUNT_GRANT_ELITE_SKILL},
                  {UI_ACCOUNT_UNLOCK_ELITE_SKILL, ACCOUNT_GRANT_ELITE_SKILL_TOO}};

uint32_t UiAccountUnlockTypeFromFeature(uint32_t feature) {
    const auto row = std::ranges::find(s_features, feature, &Row::feature);
    return row == std::end(s_features) ? UI_ACCOUNT_UNLOCK_TYPES : row->type;
}

TextId UiAccountUnlockGetText(uint32_t type) {
    ASSERT(type < UI_ACCOUNT_UNLOCK_TYPES);
    return ConstAccountGetFeatureText(std::ranges::find(s_features, type, &Row::type)->feature);
}

uint32_t UiAccountUnlockCount(uint32_t type) {
    ASSERT(type < UI_ACCOUNT_UNLOCK_TYPES);
    uint32_t count = 0;
    for (const Row& row : s_features)
        if (row.type == type) count += AccountCliFeatureGetAvailable(row.feature);
    return count;
}
