#include <gtest/gtest.h>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Scene/IGrRender.h"

namespace {

struct Item {
    uint32_t group;
    uint32_t shaderId, materialId;
    float depth;
    const HGrLightZone* lightZone = nullptr;  // lights it
};

class GrRenderTest : public testing::Test {
protected:
    GrRenderTest() {
        PropContextSetDefault(&context);
        DdiDriverRegister(GR_INTERFACE_GLES3, &driver);
        device = GrDeviceCreate();
    }
    ~GrRenderTest() override {
        device.Close();
        DdiDriverRegister(GR_INTERFACE_GLES3, nullptr);
    }

    // Returns what the driver gets, each draw with the item's number as its tag.
    TArray<const DdiDraw*> Render(std::span<const Item> items, uint32_t flags = 0) {
        CDdiQueue& queue = DdiQueueGet(IGrDeviceGetId(device));
        GrSortGroups groups;
        for (uint32_t i = 0; i < items.size(); ++i) {
            DdiDraw& draw = queue.Alloc<DdiDraw>(1)[0];
            draw = {};
            draw.shaderId = items[i].shaderId;
            draw.materialId = items[i].materialId;
            draw.depth = items[i].depth;
            draw.modelTag = i;
            if (items[i].lightZone) draw.shaderFlags = DDI_SHADER_LIT;
            groups[items[i].group].Add({&draw, &bound, items[i].lightZone});
        }
        driver.Clear();
        IGrRenderGroups(queue, groups, flags);
        queue.Flush();
        TArray<const DdiDraw*> draws;
        for (const DdiCmdDrawBatch& batch : driver.Get<DdiCmdDrawBatch>()) draws.Append(batch.draws);
        return draws;
    }

    PropContext context{true};
    CDdiRecorder driver;
    HGrDevice device;
    const GrBound bound = GrBoundFromBox({-1, -1, -1}, {1, 1, 1});
};

TArray<uint32_t> GetTags(std::span<const DdiDraw* const> draws) {
    TArray<uint32_t> tags;
    for (const DdiDraw* draw : draws) tags.Add(draw->modelTag);
    return tags;
}

}  // namespace

TEST_F(GrRenderTest, EachGroupHasItsOrder) {
    const struct {
        const char* name;
        TArray<Item> items;
        TArray<uint32_t> order;
    } cases[] = {
        // The shader and the material with the nearest draw come first, each as a whole.
        {"opaque", {{1, 5, 1, 50}, {1, 4, 1, 20}, {1, 5, 1, 10}, {1, 5, 2, 30}}, {0, 2, 3, 1}},
        {"opaque at one depth", {{2, 9, 1, 0}, {2, 3, 8, 0}, {2, 3, 7, 0}}, {2, 1, 0}},
        {"translucent", {{11, 5, 2, 9}, {11, 5, 1, 1}, {11, 4, 9, 5}, {11, 5, 1, 7}}, {2, 1, 3, 0}},
        {"stencil", {{12, 7, 1, 5}, {12, 7, 1, 30}, {12, 3, 1, 30}}, {2, 1, 0}},
        {"groups", {{16, 1, 1, 0}, {11, 1, 1, 0}, {1, 1, 1, 0}, {3, 1, 1, 0}}, {2, 3, 1, 0}},
        // A distance in another group counts too.
        {"shared shader", {{2, 1, 1, 50}, {2, 2, 2, 20}, {9, 1, 3, 10}}, {0, 1, 2}},
    };
    for (const auto& c : cases) EXPECT_EQ(GetTags(Render(c.items)), c.order) << c.name;
    EXPECT_TRUE(Render({}).IsEmpty());
    EXPECT_TRUE(driver.GetCommands().IsEmpty());
}

// Long groups are sorted in another way than short ones.
TEST_F(GrRenderTest, LongGroupsKeepEqualDrawsInOrder) {
    TArray<Item> items;
    for (uint32_t i = 0; i < 3000; ++i)
        items.Add({1, 1 + i * 7919 % 300, 1 + i * 104729 % 1000, static_cast<float>(i * 31 % 500)});
    const TArray<const DdiDraw*> draws = Render(items);
    ASSERT_EQ(draws.Count(), items.Count());

    std::array<float, 301> nearest;
    nearest.fill(1e9f);
    for (const Item& item : items) nearest[item.shaderId] = std::min(nearest[item.shaderId], item.depth);
    const auto getKey = [&](const DdiDraw* draw) {
        return std::tuple(nearest[draw->shaderId], draw->shaderId, draw->materialDepth, draw->materialId,
                          draw->modelTag);
    };
    EXPECT_TRUE(std::ranges::is_sorted(draws, {}, getKey));
}

// Only neighbours with one number may change places.
TEST_F(GrRenderTest, DrawGroupsSayWhatMayChangePlaces) {
    const auto draws =
        Render(TArray<Item>{{1, 1, 1, 0}, {1, 1, 1, 0}, {2, 1, 1, 0}, {11, 1, 1, 0}, {11, 1, 1, 0}});
    const auto group = [&](size_t i) { return draws[i]->drawGroup; };
    EXPECT_EQ(group(0), group(1));
    EXPECT_NE(group(1), group(2));
    EXPECT_NE(group(2), group(3));
    EXPECT_NE(group(3), group(4));
}

TEST_F(GrRenderTest, MaterialsHaveTheDepthOfTheirNearestDraw) {
    const TArray<Item> items{{1, 1, 1, 30}, {1, 1, 1, 20}, {11, 1, 2, 40}};
    const auto draws = Render(items);
    EXPECT_EQ(draws[0]->materialDepth, 20);
    EXPECT_EQ(draws[2]->materialDepth, 40);
    // Without depths, states alone give the order, whatever calls came before.
    EXPECT_EQ(Render(items, GR_RENDER_ANY_ORDER)[0]->materialDepth, 0);
}

TEST_F(GrRenderTest, ABatchEndsWhereTheLightSlotsDo) {
    TArray<HGrLight> lights;
    const auto createZone = [&](uint32_t lightCount, uint32_t color) {
        HGrLightZone zone = GrLightZoneCreate(true);
        for (uint32_t i = 0; i < lightCount; ++i)
            lights.Add(GrLightCreate(GR_LIGHT_DIRECTIONAL, color, 1, zone));
        return zone;
    };
    const HGrLightZone one = createZone(20, 0xFF0000), other = createZone(20, 0x00FF00),
                       crowded = createZone(GR_LIGHT_SLOTS + 8, 0x0000FF);

    Render(TArray<Item>{{11, 1, 1, 0, &one}, {11, 2, 1, 0, &one}, {11, 3, 1, 0, &other}, {11, 4, 1, 0}});
    const auto batches = driver.Get<DdiCmdDrawBatch>();
    ASSERT_EQ(batches.Count(), 2u);
    EXPECT_EQ(GetTags(batches[0].draws), (TArray<uint32_t>{0, 1}));
    EXPECT_EQ(GetTags(batches[1].draws), (TArray<uint32_t>{2, 3}));
    EXPECT_EQ(std::popcount(batches[0].draws[0]->lightMask), 20);
    EXPECT_EQ(batches[0].draws[1]->lightMask, batches[0].draws[0]->lightMask);
    EXPECT_EQ(std::popcount(batches[1].draws[0]->lightMask), 20);
    EXPECT_EQ(batches[1].draws[1]->lightMask, 0u);
    // When the driver comes to a batch, its slots hold the lights of that batch.
    std::array<DdiLight, GR_LIGHT_SLOTS> slots;
    for (const DdiCommand& command : driver.GetCommands()) {
        if (const auto* light = std::get_if<DdiCmdSetLight>(&command)) slots[light->slot] = light->light;
        const auto* batch = std::get_if<DdiCmdDrawBatch>(&command);
        if (!batch) continue;
        const Coord3f color = batch->draws[0]->modelTag == 0 ? Coord3f{1, 0, 0} : Coord3f{0, 1, 0};
        for (uint32_t slot = 0; slot < GR_LIGHT_SLOTS; ++slot) {
            const bool isUsed = batch->draws[0]->lightMask >> slot & 1;
            EXPECT_TRUE(!isUsed || slots[slot].color == color) << slot;
        }
    }

    // Too many for any batch: some are left out, and what follows is drawn.
    Render(TArray<Item>{{11, 1, 1, 0, &crowded}, {11, 2, 1, 0}});
    const auto crowdedBatches = driver.Get<DdiCmdDrawBatch>();
    ASSERT_EQ(crowdedBatches.Count(), 1u);
    EXPECT_EQ(crowdedBatches[0].draws[0]->lightMask, ~0u);
    EXPECT_EQ(crowdedBatches[0].draws.size(), 2u);
}
