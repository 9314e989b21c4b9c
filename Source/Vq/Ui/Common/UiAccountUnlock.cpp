#include "Vq/Ui/Common/UiAccountUnlock.h"

#include "Vq/Account/Cli/AccountCli.h"

// The first feature of a type gives it its name.
static constexpr struct Row {
    uint32_t type, feature;
} s_features[] = {{UI_ACCOUNT_UNLOCK_ARMOR, 5},       {UI_ACCOUNT_UNLOCK_ANY_UPGRADE, 36},
                  {UI_ACCOUNT_UNLOCK_WEAPONS, 4},     {UI_ACCOUNT_UNLOCK_SKILL, 2},
                  {UI_ACCOUNT_UNLOCK_SKILL, 44},      {UI_ACCOUNT_UNLOCK_ELITE_SKILL, 3},
                  {UI_ACCOUNT_UNLOCK_ELITE_SKILL, 45}};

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
