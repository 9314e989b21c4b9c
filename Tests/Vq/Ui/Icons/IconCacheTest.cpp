#include "Vq/Ui/Icons/IconCache.h"

#include <gtest/gtest.h>

TEST(IconCache, ForgetsTheOldestUntouchedAndOnlyWhenFull) {
    CIconCache cache(3);
    std::vector<uint64_t> made;
    const auto ask = [&](std::initializer_list<uint64_t> keys) {
        for (const uint64_t key : keys)
            cache.Get(key, [&] {
                made.push_back(key);
                return HGrTexture();
            });
        return std::exchange(made, {});
    };
    EXPECT_EQ(ask({1, 2, 3, 1, 4, 1, 3, 2}), (std::vector<uint64_t>{1, 2, 3, 4, 2}));
    cache.Drop(3);
    cache.Drop(9);
    EXPECT_EQ(ask({3, 1, 2}), std::vector<uint64_t>{3});
}
