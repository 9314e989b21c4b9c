// The line that names a skill's type.
#include "Vq/Item/Assets.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Skills/Assets.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"

namespace {

// Texts for a type of skill, plain and elite: at full range, at a touch, at half range. 0 where there is no
// such skill.
using Forms = std::array<TextId, 6>;
constexpr size_t FORM_TOUCH = 2, FORM_HALF_RANGE = 4;
struct TypeRow {
    uint32_t key;
    Forms forms;
};

constexpr TypeRow BY_TYPE[] = {
    {1, {TEXT_SKILL_TYPE_REWARD}},
    {2, {TEXT_SKILL_TYPE_PAGE}},
    {3, {TEXT_SKILL_TYPE_GUARD, TEXT_SKILL_TYPE_GUARD_ELITE}},
    {4,
     {TEXT_SKILL_TYPE_BURDEN, TEXT_SKILL_TYPE_BURDEN_ELITE, TEXT_SKILL_TYPE_BURDEN_TOUCH,
      TEXT_SKILL_TYPE_BURDEN_TOUCH_ELITE, TEXT_SKILL_TYPE_BURDEN_NEAR, TEXT_SKILL_TYPE_BURDEN_NEAR_ELITE}},
    {5,
     {TEXT_SKILL_TYPE_CRAFT, TEXT_SKILL_TYPE_CRAFT_ELITE, TEXT_SKILL_TYPE_CRAFT_TOUCH,
      TEXT_SKILL_TYPE_CRAFT_TOUCH_ELITE, TEXT_SKILL_TYPE_CRAFT_NEAR, TEXT_SKILL_TYPE_CRAFT_NEAR_ELITE}},
    {6, {TEXT_SKILL_TYPE_BOON, TEXT_SKILL_TYPE_BOON_ELITE}},
    {7,
     {TEXT_SKILL_TYPE_TOKEN, TEXT_SKILL_TYPE_TOKEN_ELITE, TEXT_SKILL_TYPE_TOKEN_TOUCH,
      TEXT_SKILL_TYPE_TOKEN_TOUCH_ELITE, TEXT_SKILL_TYPE_TOKEN_NEAR, TEXT_SKILL_TYPE_TOKEN_NEAR_ELITE}},
    {8, {TEXT_SKILL_TYPE_CONDITION, TEXT_SKILL_TYPE_CONDITION_ELITE}},
    {9, {TEXT_SKILL_TYPE_SPRING, TEXT_SKILL_TYPE_SPRING_ELITE}},
    {10,
     {TEXT_SKILL_TYPE_SKILL, TEXT_SKILL_TYPE_SKILL_ELITE, TEXT_SKILL_TYPE_SKILL_TOUCH,
      TEXT_SKILL_TYPE_SKILL_TOUCH_ELITE, TEXT_SKILL_TYPE_SKILL_NEAR, TEXT_SKILL_TYPE_SKILL_NEAR_ELITE}},
    {11, {TEXT_SKILL_TYPE_SHELTER, TEXT_SKILL_TYPE_SHELTER_ELITE}},
    {12, {TEXT_SKILL_TYPE_MARK, TEXT_SKILL_TYPE_MARK_ELITE}},
    {13, {TEXT_SKILL_TYPE_TITLE}},
    {15, {TEXT_SKILL_TYPE_CALL, TEXT_SKILL_TYPE_CALL_ELITE}},
    {16, {TEXT_SKILL_TYPE_KNACK, TEXT_SKILL_TYPE_KNACK_ELITE}},
    {19, {TEXT_SKILL_TYPE_PREPARATION, TEXT_SKILL_TYPE_PREPARATION_ELITE}},
    {20, {TEXT_SKILL_TYPE_ORDER, TEXT_SKILL_TYPE_ORDER_ELITE}},
    {21, {TEXT_SKILL_TYPE_SNARE, TEXT_SKILL_TYPE_SNARE_ELITE}},
    {23, {TEXT_SKILL_TYPE_RITE}},
    {24, {TEXT_SKILL_TYPE_LOAD, TEXT_SKILL_TYPE_LOAD_ELITE}},
    {25, {TEXT_SKILL_TYPE_EDGE, TEXT_SKILL_TYPE_EDGE_ELITE}},
    {26, {TEXT_SKILL_TYPE_GUISE, TEXT_SKILL_TYPE_GUISE_ELITE}},
    {27, {TEXT_SKILL_TYPE_ROUND, TEXT_SKILL_TYPE_ROUND_ELITE}},
    {28, {TEXT_SKILL_TYPE_REFRAIN, TEXT_SKILL_TYPE_REFRAIN_ELITE}},
    {29, {TEXT_SKILL_TYPE_DISGUISE}},
};
constexpr TypeRow BY_WEAPON[] = {
    {SKILL_WEAPON_ANY, {TEXT_SKILL_TYPE_ATTACK, TEXT_SKILL_TYPE_ATTACK_ELITE}},
    {SKILL_WEAPON_HAMMER, {TEXT_SKILL_TYPE_HAMMER_ATTACK, TEXT_SKILL_TYPE_HAMMER_ATTACK_ELITE}},
    {SKILL_WEAPON_BOW,
     {TEXT_SKILL_TYPE_BOW_ATTACK, TEXT_SKILL_TYPE_BOW_ATTACK_ELITE, 0, 0, TEXT_SKILL_TYPE_BOW_ATTACK_NEAR,
      TEXT_SKILL_TYPE_BOW_ATTACK_NEAR_ELITE}},
    {SKILL_WEAPON_GLAIVE, {TEXT_SKILL_TYPE_GLAIVE_ATTACK, TEXT_SKILL_TYPE_GLAIVE_ATTACK_ELITE}},
    {GM_SKILL_WEAPONS_CLOSE, {TEXT_SKILL_TYPE_CLOSE_ATTACK, TEXT_SKILL_TYPE_CLOSE_ATTACK_ELITE}},
    {SKILL_WEAPON_SWORD, {TEXT_SKILL_TYPE_SWORD_ATTACK, TEXT_SKILL_TYPE_SWORD_ATTACK_ELITE}},
    {SKILL_WEAPON_FLAIL, {TEXT_SKILL_TYPE_FLAIL_ATTACK, TEXT_SKILL_TYPE_FLAIL_ATTACK_ELITE}},
    {SKILL_WEAPON_JAVELIN,
     {TEXT_SKILL_TYPE_JAVELIN_ATTACK, TEXT_SKILL_TYPE_JAVELIN_ATTACK_ELITE,
      TEXT_SKILL_TYPE_JAVELIN_ATTACK_TOUCH, TEXT_SKILL_TYPE_JAVELIN_ATTACK_TOUCH_ELITE}},
    {GM_SKILL_WEAPONS_FAR, {TEXT_SKILL_TYPE_FAR_ATTACK, TEXT_SKILL_TYPE_FAR_ATTACK_ELITE}},
};
constexpr TypeRow BY_COMBO_STATE[] = {
    {1, {TEXT_SKILL_TYPE_OPENING_CUT, TEXT_SKILL_TYPE_OPENING_CUT_ELITE}},
    {2, {TEXT_SKILL_TYPE_FOLLOWING_CUT, TEXT_SKILL_TYPE_FOLLOWING_CUT_ELITE}},
    {3, {TEXT_SKILL_TYPE_CLOSING_CUT, TEXT_SKILL_TYPE_CLOSING_CUT_ELITE}},
};
constexpr Forms QUICK_BOON = {TEXT_SKILL_TYPE_QUICK_BOON, TEXT_SKILL_TYPE_QUICK_BOON_ELITE};
constexpr Forms OMEN = {TEXT_SKILL_TYPE_OMEN, TEXT_SKILL_TYPE_OMEN_ELITE};
constexpr Forms SEASON = {TEXT_SKILL_TYPE_SEASON, TEXT_SKILL_TYPE_SEASON_ELITE};
constexpr Forms VIGIL = {TEXT_SKILL_TYPE_VIGIL, TEXT_SKILL_TYPE_VIGIL_ELITE};

const Forms* Find(std::span<const TypeRow> rows, uint32_t key) {
    const auto row = std::ranges::find(rows, key, &TypeRow::key);
    return row != rows.end() ? &row->forms : nullptr;
}

const Forms* FindAttack(const SkillData& skill) {
    if (!skill.comboState || skill.attackCompat == GM_SKILL_WEAPONS_CLOSE) {
        if (const Forms* forms = Find(BY_WEAPON, skill.attackCompat)) return forms;
        LogPrintf(
            LOG_ERROR,
            "There is no string to describe an attack skill with attackCompat flags of 0x%04x. (skill %u)",
            skill.attackCompat, skill.id);
        return nullptr;
    }
    if (skill.attackCompat == SKILL_WEAPON_KNIVES) return Find(BY_COMBO_STATE, skill.comboState);
    LogPrintf(
        LOG_ERROR,
        "There is no string to describe an attack skill that provides combo state %u and has attackCompat "
        "flags of 0x%04x. (skill %u)",
        skill.comboState, skill.attackCompat, skill.id);
    return nullptr;
}

const Forms* FindGlobal(const SkillData& skill) {
    constexpr uint32_t OMEN_TITLE = 40;
    const uint32_t profession = skill.profession;
    if (skill.title == OMEN_TITLE) return &OMEN;
    if (profession == CHAR_PROFESSION_DROVER) return &SEASON;
    if (profession == CHAR_PROFESSION_TIDEWARDEN) return &VIGIL;
    LogPrintf(
        LOG_ERROR,
        "There is no string to describe a global skill that is associated with profession %u and title %u. "
        "(skill %u)",
        profession, skill.title, skill.id);
    return nullptr;
}

const Forms* FindForms(const SkillData& skill) {
    if (skill.type == SKILL_TYPE_ATTACK) return FindAttack(skill);
    if (skill.type == SKILL_TYPE_GLOBAL) return FindGlobal(skill);
    if (skill.type == SKILL_TYPE_BOON && (skill.flags & SKILLFLAG_WHILE_MOVING)) return &QUICK_BOON;
    const Forms* forms = Find(BY_TYPE, skill.type);
    if (!forms) LogPrintf(LOG_ERROR, "There is no string to describe skill %u's type.", skill.id);
    return forms;
}

}  // namespace

TextId GmSkGetTypeTextId(uint32_t skillId, bool plainOnly) {
    const SkillData& skill = ConstSkillGetData(skillId);
    if (skill.type == SKILL_TYPE_PASSIVE || skill.type == SKILL_TYPE_UNSEEN) return TEXT_ID_EMPTY;
    if (skill.type == SKILL_TYPE_DISGUISE && MissionCliIsChapter5Mission()) return TEXT_ID_EMPTY;
    const Forms* forms = FindForms(skill);
    if (!forms) return TEXT_ID_UNKNOWN;
    if (plainOnly) return forms->front();

    // A full description names the range itself.
    const uint32_t rangeFlags = PrefGetFlag(PREF_FLAG_CONCISE_SKILL_TEXT) ? skill.flags : 0;
    const size_t range = rangeFlags & SKILLFLAG_TOUCH        ? FORM_TOUCH
                         : rangeFlags & SKILLFLAG_HALF_RANGE ? FORM_HALF_RANGE
                                                             : 0;
    const size_t elite = skill.flags & SKILLFLAG_ELITE ? 1 : 0;
    for (const size_t form : {range + elite, elite})
        if ((*forms)[form]) return (*forms)[form];
    return forms->front();
}
