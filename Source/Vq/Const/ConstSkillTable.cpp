// Composes the skill table at compile time.
#include <algorithm>

#include "Vq/Const/ConstEffect.h"
#include "Vq/Const/ConstSkillOriginals.h"
#include "Vq/Const/ConstTextIds.h"

namespace {

constexpr int32_t s_energyTable[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 15, 25, 40, 60, 90, 135, 200, -1};

constexpr struct {
    ESkillType type;
    ESkillTarget target;
    float activationSeconds;
    uint32_t amountMax = UINT32_MAX;
} DEEDS[SKILL_DEEDS] = {
    {SKILL_TYPE_PASSIVE, SKILL_TARGET_SELF, 0},    {SKILL_TYPE_ATTACK, SKILL_TARGET_FOE, 0},
    {SKILL_TYPE_ATTACK, SKILL_TARGET_FOE, 0},      {SKILL_TYPE_CRAFT, SKILL_TARGET_FOE, 1},
    {SKILL_TYPE_CRAFT, SKILL_TARGET_FOE, 2},       {SKILL_TYPE_BURDEN, SKILL_TARGET_FOE, 1},
    {SKILL_TYPE_BURDEN, SKILL_TARGET_FOE, 1, 75},  {SKILL_TYPE_CRAFT, SKILL_TARGET_ALLY, 1},
    {SKILL_TYPE_BOON, SKILL_TARGET_ALLY, 1},       {SKILL_TYPE_BOON, SKILL_TARGET_ALLY, 0.5f},
    {SKILL_TYPE_GUARD, SKILL_TARGET_SELF, 0},      {SKILL_TYPE_GUARD, SKILL_TARGET_SELF, 0, 50},
    {SKILL_TYPE_CALL, SKILL_TARGET_SELF, 0},       {SKILL_TYPE_PLAIN, SKILL_TARGET_SELF, 2},
    {SKILL_TYPE_GLOBAL, SKILL_TARGET_SELF, 3, 75}, {SKILL_TYPE_CRAFT, SKILL_TARGET_DEAD_PARTY_MEMBER, 4, 100},
    {SKILL_TYPE_CONDITION, SKILL_TARGET_SELF, 0},
};

// Each manner's percentages of the original skill's values, except for `healthSacrifice`. A chapter other
// than 0 introduced the manner for all professions.
constexpr struct {
    uint32_t amount, seconds, cost, recharge, activation;
    uint8_t healthSacrifice = 0, chapter = 0;
} MANNERS[SKILL_MANNERS] = {
    {100, 100, 100, 100, 100},         // original
    {80, 100, 100, 100, 50},           // quick
    {135, 100, 150, 100, 125},         // heavy
    {80, 90, 50, 100, 100},            // thrifty
    {130, 130, 100, 150, 150},         // patient
    {75, 75, 100, 50, 100},            // restless
    {150, 125, 200, 100, 100},         // lavish
    {60, 80, 40, 70, 100, 0, 1},       // humble
    {145, 100, 100, 100, 100, 10, 2},  // reckless
    {90, 160, 100, 115, 100, 0, 3},    // steady
    {105, 60, 125, 125, 25, 0, 4},     // sudden
    {145, 120, 100, 100, 100, 0, 1},   // masterful
    {120, 100, 60, 60, 75},            // peerless
    {190, 140, 150, 150, 125, 0, 4},   // fabled
};

constexpr uint32_t Scale(uint32_t value, uint32_t percent) {
    return value ? std::max((value * percent + 50) / 100, 1u) : 0;
}

// The index of the nearest existing cost.
constexpr uint8_t FindEnergyIndex(uint32_t energy) {
    const auto distance = [&](int32_t cost) {
        return std::max(cost - int32_t(energy), int32_t(energy) - cost);
    };
    return static_cast<uint8_t>(std::ranges::min_element(s_energyTable, {}, distance) - s_energyTable);
}

constexpr uint8_t GetWeapons(ECharAttrib attribute) {
    switch (attribute) {
        case ATTRIB_SWORDPLAY: return SKILL_WEAPON_SWORD;
        case ATTRIB_HAMMERFALL: return SKILL_WEAPON_HAMMER;
        case ATTRIB_GLAIVEWORK: return SKILL_WEAPON_GLAIVE;
        case ATTRIB_FLETCHING: return SKILL_WEAPON_BOW;
        case ATTRIB_KNIFEWORK: return SKILL_WEAPON_KNIVES;
        case ATTRIB_FLAILWORK: return SKILL_WEAPON_FLAIL;
        default: return SKILL_WEAPON_ANY;
    }
}

constexpr std::optional<SkillRecipe> FindRecipe(uint32_t skill, ECharProfession profession) {
    const SkillPools pools = ConstSkillGetPools(profession);
    if (skill < pools.fixed.first || skill >= pools.elite.GetEnd()) return std::nullopt;
    if (skill < pools.elite.first) {
        const uint32_t index = skill - pools.fixed.first;
        return SkillRecipe{profession, index % SKILL_PLAIN_ORIGINALS,
                           ESkillManner(index / SKILL_PLAIN_ORIGINALS)};
    }
    // Elite skills: the two elite originals, followed by all twelve originals in each elite manner.
    const uint32_t index = skill - pools.elite.first + SKILL_PLAIN_ORIGINALS, round = index / SKILL_ORIGINALS;
    return SkillRecipe{profession, index % SKILL_ORIGINALS,
                       round ? ESkillManner(SKILL_MANNER_MASTERFUL + round - 1) : SKILL_MANNER_ORIGINAL};
}

constexpr SkillData MakeRow(uint32_t id, ESkillDeed deed) {
    return {.id = id,
            .type = DEEDS[deed].type,
            .deed = deed,
            .targetType = DEEDS[deed].target,
            .activationSeconds = DEEDS[deed].activationSeconds,
            .icon = ConstSkillGetIconFile(deed ? id : SKILL_EMPTY),
            .name = CONST_TEXTS_SKILL[deed ? id : SKILL_EMPTY],
            .conciseDescription = CONST_TEXTS_DEED_CONCISE[deed],
            .description = CONST_TEXTS_DEED[deed]};
}

constexpr void ChooseEffects(SkillData& row) {
    const auto set = [&](ESkillEffect purpose, EEffectShape shape) {
        row.effects[purpose] = ConstEffectCompose(shape, row.profession);
    };
    if (row.type == SKILL_TYPE_ATTACK) row.streakClass = STREAK_SKILL;
    if (row.activationSeconds > 0) set(SKILL_EFFECT_USER, EFFECT_SHAPE_CAST);
    switch (row.deed) {
        case SKILL_DEED_BOLT: set(SKILL_EFFECT_MISSILE, EFFECT_SHAPE_BOLT); [[fallthrough]];
        case SKILL_DEED_STRIKE:
        case SKILL_DEED_WOUND: return set(SKILL_EFFECT_TARGET, EFFECT_SHAPE_HIT);
        case SKILL_DEED_BLAST:
        case SKILL_DEED_WEATHER: return set(SKILL_EFFECT_GROUND, EFFECT_SHAPE_BLAST);
        case SKILL_DEED_SAP: return set(SKILL_EFFECT_TARGET, EFFECT_SHAPE_BEAM);
        case SKILL_DEED_HINDER: return set(SKILL_EFFECT_TARGET, EFFECT_SHAPE_BURDEN);
        case SKILL_DEED_HEAL: return set(SKILL_EFFECT_TARGET, EFFECT_SHAPE_HEAL);
        case SKILL_DEED_RALLY: return set(SKILL_EFFECT_USER, EFFECT_SHAPE_CALL);
        case SKILL_DEED_REVIVE: row.effects[SKILL_EFFECT_TARGET] = EFFECT_REVIVAL; return;
        default: return set(SKILL_EFFECT_TARGET, EFFECT_SHAPE_BOON);
    }
}

constexpr SkillData Compose(uint32_t id, const SkillRecipe& recipe) {
    const SkillOriginal& original = SKILL_ORIGINAL_ROWS[recipe.profession - 1][recipe.original];
    const auto& manner = MANNERS[recipe.manner];
    const auto amount = [&](uint32_t value) {
        return std::min(Scale(value, manner.amount), DEEDS[original.deed].amountMax);
    };

    SkillData row = MakeRow(id, original.deed);
    row.isPlayable = true;
    row.flags = ConstSkillGetPools(recipe.profession).elite.Contains(id) ? uint32_t(SKILLFLAG_ELITE) : 0;
    row.chapter = std::max(CHAR_PROFESSION_CHAPTERS[recipe.profession], manner.chapter);
    row.profession = recipe.profession;
    row.attribute = original.attribute;
    if (row.type == SKILL_TYPE_ATTACK) row.attackCompat = GetWeapons(original.attribute);
    // Knife attacks form combos of three.
    if (row.attackCompat == SKILL_WEAPON_KNIVES) {
        constexpr uint8_t NEEDS[] = {0, 0, SKILL_NEEDS_COMBO_START, SKILL_NEEDS_COMBO_MIDDLE};
        row.comboState = static_cast<uint8_t>(std::min(recipe.original + 1, 3u));
        row.needs = NEEDS[row.comboState];
    }
    // A skill without activation time changes its recharge and adrenaline instead.
    const uint32_t waiting = row.activationSeconds > 0 ? 100 : (100 + manner.activation) / 2;
    row.energyIndex = FindEnergyIndex(Scale(original.energy, manner.cost));
    row.adrenaline = Scale(original.strikes, manner.cost * waiting / 100) * SKILL_ADRENALINE_PER_STRIKE;
    row.healthSacrifice = manner.healthSacrifice;
    // Displayed in quarters of a second, so it is rounded to these.
    row.activationSeconds =
        static_cast<float>(Scale(static_cast<uint32_t>(row.activationSeconds * 4), manner.activation)) / 4;
    row.rechargeSeconds = Scale(original.rechargeSeconds, manner.recharge * waiting / 100);
    row.values[0] = {amount(original.amount.low), amount(original.amount.high)};
    row.values[1] = {Scale(original.seconds.low, manner.seconds),
                     Scale(original.seconds.high, manner.seconds)};
    ChooseEffects(row);
    return row;
}

constexpr SkillData MakeVariant(const SkillData& original, uint32_t id) {
    SkillData variant = original;
    variant.id = id;
    variant.isPlayable = false;
    variant.flags |= SKILLFLAG_STANDS_FOR_LINKED;
    variant.linkedSkill = original.id;
    return variant;
}

constexpr void AddCommons(std::array<SkillData, SKILLS>& rows) {
    const auto add = [&](uint32_t id, ESkillDeed deed, uint32_t energy, uint32_t rechargeSeconds,
                         SkillRange amount) -> SkillData& {
        SkillData& row = rows[id] = MakeRow(id, deed);
        row.isPlayable = true;
        row.energyIndex = FindEnergyIndex(energy);
        row.rechargeSeconds = rechargeSeconds;
        row.values[0] = amount;
        ChooseEffects(row);
        return row;
    };
    const auto describe = [](SkillData& row, uint32_t description) {
        row.description = CONST_TEXTS_DEED[description];
        row.conciseDescription = CONST_TEXTS_DEED_CONCISE[description];
    };
    add(SKILL_REVIVE, SKILL_DEED_REVIVE, 0, 180, {50, 50});

    SkillData& cry = add(SKILL_HUNTERS_CRY, SKILL_DEED_BOLT, 5, 8, {18, 60});
    cry.title = SKILL_TITLE_HUNTER;
    cry.flags = SKILLFLAG_LIMITED;

    SkillData& flame = add(SKILL_TENDED_FLAME, SKILL_DEED_MEND, 5, 4, {3, 3});
    flame.values[2] = {SKILL_VALUE_UPKEEP, SKILL_VALUE_UPKEEP};
    describe(flame, SKILL_DESCRIPTION_KEPT_UP);

    SkillData& fire = add(SKILL_BORROWED_FIRE, SKILL_DEED_BLAST, 5, 6, {45, 45});
    fire.flags = SKILLFLAG_EXTRA_COST;
    fire.extraCost = 10;

    SkillData& gift = add(SKILL_GIFT, SKILL_DEED_HEAL, 1, 5, {70, 70});
    gift.targetType = SKILL_TARGET_OTHER_ALLY;
    gift.healthSacrifice = 15;
    gift.linkedSkill = SKILL_GIFT_SWORN;
    rows[SKILL_GIFT_SWORN] = MakeVariant(gift, SKILL_GIFT_SWORN);
    rows[SKILL_GIFT_SWORN].name = CONST_TEXTS_SKILL[SKILL_GIFT_SWORN];

    SkillData& straw = add(SKILL_LAST_STRAW, SKILL_DEED_SAP, 5, 10, {10, 10});
    straw.values[1] = {6, 6};
    straw.needs = SKILL_NEEDS_BURDEN;
    describe(straw, SKILL_DESCRIPTION_LAST_STRAW);
}

constexpr auto s_skill = [] {
    std::array<SkillData, SKILLS> rows;
    rows.fill(MakeRow(SKILL_EMPTY, SKILL_DEED_NONE));
    for (uint32_t id = 0; id < SKILLS; ++id) rows[id].id = id;

    for (uint8_t profession = 1; profession < CHAR_PROFESSIONS; ++profession)
        for (uint32_t id = ConstSkillGetPools(profession).fixed.first;
             const auto recipe = FindRecipe(id, ECharProfession(profession)); ++id)
            rows[id] = Compose(id, *recipe);

    AddCommons(rows);

    for (uint32_t condition = 0; condition < CHAR_CONDITIONS; ++condition) {
        const uint32_t id = SKILL_FIRST_CONDITION + condition;
        rows[id] = MakeRow(id, SKILL_DEED_SUFFER);
        rows[id].name = CONST_TEXTS_CONDITION[condition];
    }

    rows[SKILL_SEALED_TWIN] = MakeVariant(rows[SKILL_WITH_SEALED_TWIN], SKILL_SEALED_TWIN);
    return rows;
}();

}  // namespace

const SkillData& ConstSkillGetData(uint32_t skill) {
    ASSERT(skill < SKILLS);
    return s_skill[skill];
}

int32_t ConstSkillGetEnergy(uint32_t index) {
    ASSERT(index < std::size(s_energyTable));
    return s_energyTable[index];
}

std::optional<SkillRecipe> ConstSkillGetRecipe(uint32_t skill) {
    const ECharProfession profession = ConstSkillGetData(skill).profession;
    return profession ? FindRecipe(skill, profession) : std::nullopt;
}
