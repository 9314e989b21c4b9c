#include "Base/Spatial/Partition.h"

#include <gtest/gtest.h>

#include <random>
#include <set>

#include "Base/Rtl/Math.h"

namespace {

struct Lamp {
    explicit Lamp(int n) : number(n) {}

    int number;
    RectF rect{};
    PartitionEntry entry;
};

class Partition : public testing::Test {
protected:
    Partition() { m_partition.Create({-3072, 0, 3072, 6144}, 16); }
    std::multiset<int> Find(const RectF& rect) {
        std::multiset<int> found;
        m_partition.Visit(rect, [&](Lamp& lamp) { found.insert(lamp.number); });
        return found;
    }

    TPartition<Lamp, &Lamp::entry> m_partition;
};

}  // namespace

TEST_F(Partition, CellsCountFromTheTop) {
    EXPECT_EQ(m_partition.GetDims(), (Coord2u{4, 4}));
    EXPECT_EQ(m_partition.GetCells({-3072, 0, -3071, 1}), (TRect<uint32_t>{0, 3, 1, 4}));
    EXPECT_EQ(m_partition.GetCells({3072, 0, 4000, 1}), (TRect<uint32_t>{}));  // only touches the map
    EXPECT_EQ(m_partition.GetCells({-1e9f, -1e9f, 1e9f, 1e9f}), (TRect<uint32_t>{0, 0, 4, 4}));
}

TEST_F(Partition, FindsWhatStandsInTheCells) {
    std::mt19937 random(3);
    std::uniform_real_distribution<float> place(-4000, 7000), size(1, 2500);
    std::vector<std::unique_ptr<Lamp>> lamps;
    for (int i = 0; i < 50; ++i) lamps.push_back(std::make_unique<Lamp>(i));
    for (int round = 0; round < 400; ++round) {
        Lamp& lamp = *lamps[random() % lamps.size()];
        const float x = place(random), y = place(random);
        lamp.rect = {x, y, x + size(random), y + size(random)};
        m_partition.UpdateRect(lamp, lamp.rect);
        if (random() % 10 == 0) {
            lamps.erase(lamps.begin() + static_cast<long>(random() % lamps.size()));
            lamps.push_back(std::make_unique<Lamp>(100 + round));
        }
        const float qx = place(random), qy = place(random);
        const RectF query = {qx, qy, qx + size(random), qy + size(random)};
        const auto cells = m_partition.GetCells(query);
        std::multiset<int> expected;
        for (const auto& other : lamps)
            if (MathRectOverlap(m_partition.GetCells(other->rect), cells)) expected.insert(other->number);
        ASSERT_EQ(Find(query), expected) << round;
    }
    m_partition.Create({0, 0, 192, 192}, 2);
    EXPECT_TRUE(Find({0, 0, 192, 192}).empty());
}

TEST_F(Partition, CollectsEachObjectOnceForEachViewThatSeesIt) {
    Lamp everywhere(1), hidden(2), far(3);
    m_partition.UpdateRect(everywhere, m_partition.GetMap());
    m_partition.UpdateCircle(hidden, {-2000, 4000}, 10);
    m_partition.UpdateCircle(far, {1000, 6000}, 10);
    const auto getViews = [](Coord2i cell) { return cell == Coord2i{0, 1} ? 0u : cell.y ? 3u : 1u; };
    for (const Coord2f point : {Coord2f{-3000, 6000}, {-1e9f, 1e9f}}) {
        std::vector<std::pair<int, uint32_t>> seen;
        m_partition.CollectVisible(
            point, 2, getViews, [&](Lamp& lamp, uint32_t views) { seen.emplace_back(lamp.number, views); });
        EXPECT_EQ(seen, (decltype(seen){{1, 1}, {1, 2}}));
    }
}
