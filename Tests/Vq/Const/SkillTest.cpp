#include <gtest/gtest.h>

#include <set>

#include "Base/Rtl/Random.h"
#include "Vq/Const/ConstSealedDeck.h"
#include "Vq/Const/ConstSkillPlan.h"

TEST(ConstSkill, ValuesGrowWithTheRankAndNeverFallBelowZero) {
    const uint32_t cases[][4] = {{8, 5, 20, 13},  {0, 5, 20, 5}, {15, 5, 20, 20},
                                 {20, 5, 20, 25}, {7, 10, 3, 7}, {30, 10, 3, 0}};
    for (const auto& [rank, low, high, value] : cases)
        EXPECT_EQ(ConstSkillGetProgression(rank, low, high), value) << rank;
}

TEST(ConstSkill, ABarNamesTheSlotsThatConflict) {
    const SkillData empty, plain = {.id = 1}, repeats = {.id = 2, .flags = SKILLFLAG_MAY_REPEAT};
    const SkillData elite = {.id = 3, .flags = SKILLFLAG_ELITE},
                    otherElite = {.id = 4, .flags = SKILLFLAG_ELITE};
    const SkillData limited = {.id = 5, .flags = SKILLFLAG_LIMITED},
                    otherLimited = {.id = 6, .flags = SKILLFLAG_LIMITED};
    const SkillData ours = {.id = 7, .title = 5}, theirs = {.id = 8, .title = 6};
    const std::array bar = {&plain,        &repeats,      &otherElite, &otherLimited,
                            &otherLimited, &otherLimited, &theirs,     &empty};
    const struct {
        const SkillData& skill;
        uint32_t slot, conflicts;
    } cases[] = {{plain, 7, 0b1},      {repeats, 7, 0}, {elite, 7, 0b100},   {elite, 2, 0},
                 {limited, 7, 0b1000}, {limited, 4, 0}, {ours, 6, 0b1000000}};
    for (const auto& [skill, slot, conflicts] : cases)
        EXPECT_EQ(ConstSkillCanEquipInBar(skill, slot, bar), conflicts) << skill.id << " into " << slot;
}

TEST(ConstSkill, EveryProfessionsSkillsAreItsOwnAndDiffer) {
    for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession) {
        const SkillPools pools = ConstSkillGetPools(profession);
        std::set<std::pair<uint32_t, ESkillManner>> recipes;
        for (uint32_t id = pools.fixed.first; id < pools.elite.GetEnd(); ++id) {
            const SkillData& skill = ConstSkillGetData(id);
            ASSERT_TRUE(skill.isPlayable && skill.id == id) << id;
            EXPECT_EQ(ConstAttribGetProfession(skill.attribute), profession) << id;
            EXPECT_TRUE(skill.adrenaline || ConstSkillGetEnergy(skill.energyIndex) > 0) << id;
            const SkillRecipe recipe = ConstSkillGetRecipe(id).value();
            EXPECT_LT(recipe.manner, SKILL_MANNERS) << id;
            EXPECT_EQ(recipe.manner >= SKILL_MANNER_MASTERFUL || recipe.original >= SKILL_PLAIN_ORIGINALS,
                      (skill.flags & SKILLFLAG_ELITE) != 0)
                << id;
            EXPECT_TRUE(recipes.emplace(recipe.original, recipe.manner).second) << id;
        }
    }
}

namespace {

// The draws as a server would write them down, for one profession.
std::vector<uint32_t> DealFowlersDeck(uint32_t seed) {
    CRandom seeds(seed);
    std::array<uint32_t, 20> poolSeeds;
    for (uint32_t& poolSeed : poolSeeds) poolSeed = seeds.GetUnsigned();
    const auto list = [](SkillRun run) {
        std::vector<uint32_t> skills;
        while (skills.size() < run.count) skills.push_back(run.first++);
        return skills;
    };
    const SkillPools pools = ConstSkillGetPools(CHAR_PROFESSION_FOWLER);
    std::vector<uint32_t> deck = list(pools.fixed), a = list(pools.extraA), b = list(pools.extraB),
                          elite = list(pools.elite);
    CRandom random(poolSeeds[0]);
    const auto take = [&](std::vector<uint32_t>& from, int count) {
        while (count--) {
            const auto drawn = from.begin() + random.GetUnsigned() % static_cast<uint32_t>(from.size());
            deck.push_back(*drawn);
            from.erase(drawn);
        }
    };
    take(a, 1);
    take(b, 1);
    for (const auto& rest : {b, list(pools.main)}) a.insert(a.end(), rest.begin(), rest.end());
    take(a, 14);
    random.Init(poolSeeds[10]);
    take(elite, 3);
    return deck;
}

}  // namespace

TEST(ConstSealedDeck, IsDealtAsTheServerDealsIt) {
    for (const uint32_t seed : {1u, 77u, 0xDEADBEEFu}) {
        const TArray<uint32_t> deck = ConstSealedDeckBuild(seed, SEALED_DECK_SIZE, CHAR_PROFESSION_FOWLER);
        EXPECT_EQ(std::vector(deck.begin(), deck.end()), DealFowlersDeck(seed));

        const TArray<uint32_t> all = ConstSealedDeckBuild(seed, SEALED_DECK_SIZE, CHAR_PROFESSION_ANY);
        ASSERT_EQ(all.Count(), 218u);
        for (uint32_t id = 0; id < SKILLS; ++id) {
            const SkillData& skill = ConstSkillGetData(id);
            if (!skill.profession) continue;
            EXPECT_EQ(ConstSealedDeckHasSkill(id, seed, skill.profession, skill.flags & SKILLFLAG_ELITE),
                      std::ranges::count(all, id))
                << id;
        }
    }
    EXPECT_EQ(ConstSealedDeckBuild(0, SEALED_DECK_SIZE, CHAR_PROFESSION_MASON).Count(), 0u);
    EXPECT_EQ(ConstSealedDeckBuild(5, 1000, CHAR_PROFESSION_CUTLER).Count(), 84u);
    // Fewer than what is fixed and certain: the count mustn't wrap.
    EXPECT_EQ(ConstSealedDeckBuild(5, 1, CHAR_PROFESSION_FOWLER).Count(), 3u);
}
