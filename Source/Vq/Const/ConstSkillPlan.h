// The layout of the skill table. Each profession has a dozen original skills; its other skills are variations
// (manners) of these. Sealed decks are drawn from the runs, and the makers of names and icons use the same
// recipes.
#pragma once

#include <algorithm>
#include <optional>

#include "Vq/Const/ConstSkill.h"

constexpr uint32_t SKILL_PLAIN_ORIGINALS = 10, SKILL_ORIGINALS = 12;  // the last two are elite

enum ESkillManner : uint8_t {
    SKILL_MANNER_ORIGINAL,
    SKILL_MANNER_QUICK,
    SKILL_MANNER_HEAVY,
    SKILL_MANNER_THRIFTY,
    SKILL_MANNER_PATIENT,
    SKILL_MANNER_RESTLESS,
    SKILL_MANNER_LAVISH,
    SKILL_MANNER_HUMBLE,
    SKILL_MANNER_RECKLESS,
    SKILL_MANNER_STEADY,
    SKILL_MANNER_SUDDEN,
    // These manners make a skill elite.
    SKILL_MANNER_MASTERFUL,
    SKILL_MANNER_PEERLESS,
    SKILL_MANNER_FABLED,
    SKILL_MANNERS,
};

struct SkillRecipe {
    ECharProfession profession;
    uint32_t original;
    ESkillManner manner;
};
// Nothing for skills that belong to no profession.
std::optional<SkillRecipe> ConstSkillGetRecipe(uint32_t skill);

struct SkillRun {
    uint32_t first, count;

    constexpr uint32_t GetEnd() const { return first + count; }
    constexpr bool Contains(uint32_t skill) const { return skill - first < count; }
};
// Consecutive runs, which together contain all of a profession's skills.
struct SkillPools {
    SkillRun fixed, main, extraA, extraB, elite;
};

constexpr SkillPools ConstSkillGetPools(uint32_t profession) {
    constexpr uint32_t FIRST = 300, ROOM = 150;
    constexpr struct {
        uint32_t fixed, main, extraA, extraB, elite;
    } SIZES[CHAR_PROFESSIONS - 1] = {
        {1, 102, 0, 0, 36}, {2, 102, 0, 0, 35}, {1, 104, 0, 0, 35}, {1, 100, 5, 0, 34}, {1, 101, 0, 0, 32},
        {1, 107, 0, 0, 35}, {1, 69, 9, 5, 24},  {1, 65, 19, 0, 25}, {1, 68, 0, 0, 15},  {1, 67, 0, 0, 15},
    };
    const auto& sizes = SIZES[profession - 1];
    uint32_t next = FIRST + (profession - 1) * ROOM;
    const auto take = [&](uint32_t count) { return SkillRun{(next += count) - count, count}; };
    return {take(sizes.fixed), take(sizes.main), take(sizes.extraA), take(sizes.extraB), take(sizes.elite)};
}

// Original skills for every profession. Each uses a rule that no other skill needs.
enum : uint32_t {
    SKILL_HUNTERS_CRY = 20,  // grows with a title
    SKILL_TENDED_FLAME,      // is maintained
    SKILL_BORROWED_FIRE,     // causes exhaustion
    SKILL_GIFT,              // costs health; has a variant for matches
    SKILL_LAST_STRAW,        // needs a burden on the target
    SKILL_GIFT_SWORN,        // the variant of SKILL_GIFT
};
constexpr SkillRun SKILL_COMMONS = {SKILL_HUNTERS_CRY,
                                    SKILL_GIFT_SWORN - SKILL_HUNTERS_CRY};  // to be learned
constexpr uint8_t SKILL_TITLE_HUNTER = 12;
// The full rank is reached at half of a title's tiers.
constexpr uint32_t ConstSkillGetTitleRank(uint64_t tierValue, uint64_t tierCount) {
    constexpr uint64_t RANK_MAX = 15;
    return tierCount ? static_cast<uint32_t>(std::min(tierValue * 2 * RANK_MAX / tierCount, RANK_MAX)) : 0;
}

// Indices of descriptions: those of the deeds, followed by those of the maintained skill and the last straw.
enum : uint32_t { SKILL_DESCRIPTION_KEPT_UP = SKILL_DEEDS, SKILL_DESCRIPTION_LAST_STRAW, SKILL_DESCRIPTIONS };

// Skills without an icon of their own show that of the empty slot.
constexpr FileId ConstSkillGetIconFile(uint32_t skill) { return 0x400000 + skill; }
