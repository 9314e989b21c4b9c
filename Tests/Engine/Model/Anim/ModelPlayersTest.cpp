#include "Engine/Model/Anim/ModelPlayers.h"

#include <gtest/gtest.h>

namespace {

using Passages = std::vector<std::pair<int32_t, int32_t>>;

struct Listener final : IModelPassageListener {
    void OnPassage(const ModelSequence&, int32_t from, int32_t to) override {
        passages.emplace_back(from, to);
    }
    Passages passages;
};

ModelSequence Sequence(int32_t start, int32_t end, int32_t loopStart = 0) {
    return {1, 0, start, end, loopStart, 0, {}};
}

TEST(ModelPlayers, AdvanceWrapsHoldsAndTellsEachStretchOnce) {
    const struct {
        const char* name;
        int32_t loopStart;
        uint32_t flags;
        std::vector<int32_t> steps;
        int32_t time;
        bool hasMoved;  // in the last step
        Passages passages;
    } cases[] = {
        {"wraps", 0, 0, {70, 50}, 120, true, {{100, 170}, {170, 200}, {100, 120}}},
        {"wraps to the loop's start", 40, 0, {110}, 150, true, {{100, 200}, {140, 150}}},
        {"wraps many times", 40, 0, {100 + 60 * 50 + 5}, 145, true, {{100, 200}, {140, 145}}},
        {"rests on the end", 0, 0, {100}, 200, true, {{100, 200}}},
        {"goes on from the end", 0, 0, {100, 10}, 110, true, {{100, 200}, {100, 110}}},
        {"goes back silently", 0, 0, {-30}, 170, true, {}},
        {"reaches the end once", 0, MODEL_PLAY_ONCE, {150}, 200, true, {{100, 200}}},
        {"then holds", 0, MODEL_PLAY_ONCE, {150, 10}, 200, false, {{100, 200}}},
        {"holds where the loop has no length", 100, 0, {150, 10}, 200, false, {{100, 200}}},
        {"starts at the end", 0, MODEL_PLAY_ONCE | MODEL_PLAY_FROM_END, {10}, 200, false, {}},
        {"is frozen", 0, MODEL_PLAY_FROZEN, {50}, 100, true, {}},
        {"takes the longest step", 0, 0, {INT32_MAX}, 147, true, {{100, 200}, {100, 147}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const ModelSequence sequence = Sequence(100, 200, c.loopStart);
        CModelPlayers players(sequence);
        players.Play(sequence, c.flags | MODEL_PLAY_CUT);
        Listener listener;
        bool hasMoved = false;
        for (const int32_t step : c.steps) hasMoved = players.Advance(step, &listener);
        EXPECT_EQ(players.GetMain().time, c.time);
        EXPECT_EQ(hasMoved, c.hasMoved);
        EXPECT_EQ(listener.passages, c.passages);
    }
}

const ModelSequence FIRST = Sequence(0, 100'000, 1), SECOND = Sequence(100'000, 200'000, 1),
                    THIRD = Sequence(200'000, 300'000, 1);

TEST(ModelPlayers, TheSequenceThatWeighsMoreFadesOut) {
    CModelPlayers players(FIRST);
    players.Play(SECOND, 0);
    players.Advance(0, nullptr);
    EXPECT_EQ(players.GetSecondWeight(), 1) << "posing alone must not end it";
    players.Advance(5'000, nullptr);
    EXPECT_FLOAT_EQ(players.GetSecondWeight(), 0.75f);

    players.Play(THIRD, 0);
    players.Advance(10'000, nullptr);
    EXPECT_EQ(players.GetSecond().sequence, &FIRST);
    EXPECT_EQ(players.GetSecond().time, 15'000);
    EXPECT_FLOAT_EQ(players.GetSecondWeight(), 0.25f);

    players.Play(SECOND, 0);
    players.Advance(2'000, nullptr);
    EXPECT_EQ(players.GetSecond().sequence, &THIRD);
    EXPECT_FLOAT_EQ(players.GetSecondWeight(), 0.9f);

    EXPECT_FALSE(players.Play(SECOND, MODEL_PLAY_CONTINUE | MODEL_PLAY_ONCE));
    players.Advance(18'000, nullptr);
    EXPECT_EQ(players.GetMain().time, 120'000);
    EXPECT_EQ(players.GetSecondWeight(), 0);
}

TEST(ModelPlayers, ABlendRampsInAndOutAndOnlyACutEndsItEarly) {
    CModelPlayers players(FIRST);
    ASSERT_TRUE(players.Blend(SECOND, 30'000, {40'000, 10'000, 20'000}, 0.8f));
    for (const float weight : {0.4f, 0.8f, 0.8f, 0.8f, 0.6f, 0.4f, 0.2f}) {
        EXPECT_FALSE(players.Blend(THIRD, 0, {10'000, 0, 0}, 1));
        players.Advance(5'000, nullptr);
        EXPECT_FLOAT_EQ(players.GetSecondWeight(), weight);
    }
    EXPECT_EQ(players.GetSecond().time, 165'000);
    players.Advance(5'000, nullptr);
    EXPECT_EQ(players.GetSecondWeight(), 0);

    ASSERT_TRUE(players.Blend(THIRD, 0, {40'000, 0, 0}, 1));
    players.Play(SECOND, 0);
    players.Advance(1'000, nullptr);
    EXPECT_EQ(players.GetSecond().sequence, &THIRD);
    players.Play(FIRST, MODEL_PLAY_CUT);
    players.Advance(1'000, nullptr);
    EXPECT_EQ(players.GetSecondWeight(), 0);
}

TEST(ModelPlayers, OnlyLongPlainLoopsAreSmoothedAtTheirSeam) {
    const struct {
        int32_t end, loopStart, time;
        float weight;
        int32_t secondTime;
    } cases[] = {{50'000, 0, 2'000, 0.4f, 50'000},
                 {50'000, 0, 46'000, 0.3f, 0},
                 {50'000, 0, 25'000, 0, 0},
                 {20'000, 0, 2'000, 0, 0},
                 {50'000, 1, 2'000, 0, 0}};
    for (const auto& c : cases) {
        const ModelSequence sequence = Sequence(0, c.end, c.loopStart);
        CModelPlayers players(sequence);
        players.Advance(c.time, nullptr);
        EXPECT_FLOAT_EQ(players.GetSecondWeight(), c.weight) << c.time;
        EXPECT_EQ(players.GetSecond().time, c.secondTime) << c.time;
    }
}

TEST(ModelPlayers, LayersStandByBoneAndGoWhenTheyHaveEnded) {
    CModelPlayers players(FIRST);
    players.AddLayers(SECOND, std::array{5u, 0u, 2u}, 3, MODEL_PLAY_ONCE);
    players.AddLayers(THIRD, std::array{3u}, 0.5f, MODEL_PLAY_FROZEN);
    players.SetLayerTime(THIRD, 0.25f);
    Listener listener;
    players.Advance(100'000, &listener);
    const auto layers = players.GetLayers();
    ASSERT_EQ(layers.size(), 3u);
    EXPECT_EQ(std::tuple(layers[0].bone, layers[1].bone, layers[2].bone), std::tuple(1u, 2u, 4u));
    EXPECT_EQ(layers[0].weight, 1);
    EXPECT_EQ(listener.passages, (Passages{{0, 100'000}, {100'000, 200'000}})) << "once for both bones";

    players.Advance(1, nullptr);
    ASSERT_EQ(players.GetLayers().size(), 1u);
    EXPECT_EQ(players.GetLayers()[0].time, 225'000);
}

}  // namespace
