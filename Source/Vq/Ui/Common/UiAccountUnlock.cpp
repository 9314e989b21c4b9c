#include "Vq/Ui/Common/UiAccountUnlock.h"

#include "Vq/Account/Cli/AccountCli.h"

// The first feature of a type gives it its name.
static constexpr struct Row {
    uint32_t type, feature;
} s_features[] = {{0, 5}, {1, 36}, {2, 4}, {3, 2}, {3, 44}, {4, 3}, {4, 45}};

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
