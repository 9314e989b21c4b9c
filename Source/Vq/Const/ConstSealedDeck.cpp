#include "Vq/Const/ConstSealedDeck.h"

#include <algorithm>

#include "Base/Rtl/Random.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Const/ConstSkillPlan.h"

namespace {

using Deck = TArray<uint32_t>;

constexpr uint8_t DEALING_ORDER[] = {7, 5, 4, 6, 3, 1, 2, 10, 8, 9};

struct Shares {
    uint32_t main, elite;  // `main` includes the fixed skills
};
constexpr Shares USUAL_SHARES[CHAR_PROFESSIONS - 1] = {{17, 3}, {19, 4}, {16, 4}, {20, 5}, {20, 5},
                                                       {20, 5}, {17, 3}, {16, 4}, {17, 3}, {17, 3}};

Shares GetShares(uint32_t size, uint32_t profession) {
    return size == SEALED_DECK_SIZE ? USUAL_SHARES[profession - 1] : Shares{size - size / 4, size / 4};
}

// The deck's seed generates a seed for each profession's main pool, and then for each elite pool.
CRandom GetPoolRandom(uint32_t seed, uint32_t profession, bool elite) {
    CRandom seeds(seed);
    const size_t earlier = static_cast<size_t>(std::ranges::find(DEALING_ORDER, profession) - DEALING_ORDER) +
                           elite * std::size(DEALING_ORDER);
    for (size_t i = 0; i < earlier; ++i) seeds.GetUnsigned();
    return CRandom(seeds.GetUnsigned());
}

// Draws one skill from each extra pool, and the rest from all remaining ones.
void Draw(Deck& deck, CRandom random, SkillRun main, std::initializer_list<SkillRun> extras,
          size_t deckSize) {
    Deck left;
    for (const SkillRun& extra : extras) {
        if (!extra.count) continue;
        const uint32_t certain = extra.first + random.GetUnsigned() % extra.count;
        for (uint32_t skill = extra.first; skill < extra.GetEnd(); ++skill)
            (skill == certain ? deck : left).Add(skill);
    }
    for (uint32_t skill = main.first; skill < main.GetEnd(); ++skill) left.Add(skill);
    while (deck.Count() < deckSize && left.Count()) {
        const size_t drawn = random.GetUnsigned() % left.Count();
        deck.Add(left[drawn]);
        left.RemoveAt(drawn);
    }
}

void DealPart(Deck& deck, uint32_t seed, uint32_t size, uint32_t profession, bool elite) {
    ASSERT(profession < CHAR_PROFESSIONS);
    const SkillPools pools = ConstSkillGetPools(profession);
    const Shares shares = GetShares(size, profession);
    const CRandom random = GetPoolRandom(seed, profession, elite);
    if (elite) return Draw(deck, random, pools.elite, {}, deck.Count() + shares.elite);
    const size_t deckSize = deck.Count() + shares.main;
    for (uint32_t skill = pools.fixed.first; skill < pools.fixed.GetEnd(); ++skill) deck.Add(skill);
    Draw(deck, random, pools.main, {pools.extraA, pools.extraB}, deckSize);
}

}  // namespace

TArray<uint32_t> ConstSealedDeckBuild(uint32_t seed, uint32_t size, uint32_t profession, bool noElites) {
    ASSERT(profession <= CHAR_PROFESSION_ANY);
    if (!seed) return {};
    if (profession == CHAR_PROFESSION_NONE) return {SKILL_EMPTY, SKILL_REVIVE};
    Deck deck;
    for (const uint32_t dealt : DEALING_ORDER) {
        if (profession != CHAR_PROFESSION_ANY && profession != dealt) continue;
        DealPart(deck, seed, size, dealt, false);
        if (!noElites) DealPart(deck, seed, size, dealt, true);
    }
    return deck;
}

bool ConstSealedDeckHasSkill(uint32_t skill, uint32_t seed, uint32_t profession, bool elite) {
    if (!seed) return true;
    if (profession == CHAR_PROFESSION_NONE) return skill == SKILL_EMPTY || skill == SKILL_REVIVE;
    Deck part;
    DealPart(part, seed, SEALED_DECK_SIZE, profession, elite);
    return std::ranges::count(part, skill) != 0;
}

bool ConstSealedDeckIsSealedMission(uint32_t mission) {
    return mission == MISSION_SEALED ||
           (mission >= MISSION_SEALED_GAME_FIRST && mission <= MISSION_SEALED_GAME_LAST);
}
bool ConstSealedDeckIsAllSkillsMission(uint32_t mission) {
    return mission >= MISSION_ALL_SKILLS_FIRST && mission <= MISSION_ALL_SKILLS_LAST;
}
