// How the skill table is laid out and composed. Each profession has a dozen skills that were made by hand;
// its others are those, done in another manner. Sealed decks draw from the runs, and whoever names and paints
// the skills follows the same recipes.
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
    // These make a skill elite.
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
// None for skills of no profession.
std::optional<SkillRecipe> ConstSkillGetRecipe(uint32_t skill);

struct SkillRun {
    uint32_t first, count;

    constexpr uint32_t GetEnd() const { return first + count; }
    constexpr bool Contains(uint32_t skill) const { return skill - first < count; }
};
// One behind the other, and together all of a profession's skills.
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

// Made by hand too, and for every profession. Each works in a way that no other does.
enum : uint32_t {
    SKILL_HUNTERS_CRY = 20,  // grows with a title
    SKILL_TENDED_FLAME,      // is kept up
    SKILL_BORROWED_FIRE,     // exhausts
    SKILL_GIFT,              // takes health, and has a variant for matches
    SKILL_LAST_STRAW,        // needs a burden on its target
    SKILL_GIFT_SWORN,        // the gift's variant
};
constexpr SkillRun SKILL_COMMONS = {SKILL_HUNTERS_CRY,
                                    SKILL_GIFT_SWORN - SKILL_HUNTERS_CRY};  // to be learned
constexpr uint8_t SKILL_TITLE_HUNTER = 12;
// Half of a title's tiers give the full rank.
constexpr uint32_t ConstSkillGetTitleRank(uint64_t tierValue, uint64_t tierCount) {
    constexpr uint64_t RANK_MAX = 15;
    return tierCount ? static_cast<uint32_t>(std::min(tierValue * 2 * RANK_MAX / tierCount, RANK_MAX)) : 0;
}

// Among the descriptions, those of the skill that is kept up and of the last straw follow those of the deeds.
enum : uint32_t { SKILL_DESCRIPTION_KEPT_UP = SKILL_DEEDS, SKILL_DESCRIPTION_LAST_STRAW, SKILL_DESCRIPTIONS };

// Skills without a picture of their own show that of the empty slot.
constexpr FileId ConstSkillGetIconFile(uint32_t skill) { return 0x400000 + skill; }
