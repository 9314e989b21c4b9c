#include "Vq/Ui/Game/Skills/List/GmSkGrouping.h"

#include "Base/Rtl/Math.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Skills/List/Assets.h"
#include "Vq/Ui/Icons/Assets.h"

namespace {

struct Group {
    uint32_t code, sortCode;
    CodedView title;
};

Group InOrder(uint32_t code, CodedView title) { return {code, code, title}; }

Group ByAttribute(const SkillData& skill, AgentId) {
    if (skill.attribute != ATTRIB_NONE) return {skill.attribute, 0, GmSkGetAttributeText(skill.id)};
    if (skill.title < CHAR_TITLES)
        return {ATTRIB_NONE + 1u + skill.title, 1, TextEncodeId(ConstTitleGetClientData(skill.title).name)};
    return {ATTRIB_NONE, 2, TextEncodeId(TEXT_GROUP_NO_ATTRIBUTE)};
}

Group ByChapter(const SkillData& skill, AgentId) {
    return InOrder(skill.chapter,
                   TextEncodeId(skill.chapter ? ConstChapterGetText2(skill.chapter) : TEXT_GROUP_NO_CHAPTER));
}

Group ByCost(const SkillData& skill, AgentId) {
    constexpr uint32_t FIRST_ADRENALINE = 0x10000, FIRST_ENERGY = 0x20000;
    if (const int32_t energy = ConstSkillGetEnergy(skill.energyIndex); energy > 0)
        return InOrder(FIRST_ENERGY + energy, TextEncodeId(TEXT_GROUP_ENERGY, energy));
    if (const uint32_t strikes = GmSkGetStrikes(skill))
        return InOrder(FIRST_ADRENALINE + strikes, TextEncodeId(TEXT_GROUP_ADRENALINE, strikes));
    return InOrder(0, TextEncodeId(TEXT_GROUP_NO_COST));
}

Group ByElite(const SkillData& skill, AgentId) {
    return skill.flags & SKILLFLAG_ELITE ? InOrder(0, TextEncodeId(TEXT_GROUP_ELITE))
                                         : InOrder(1, TextEncodeId(TEXT_GROUP_NOT_ELITE));
}

Group ByProfession(const SkillData& skill, AgentId user) {
    const ECharProfession profession = skill.profession;
    if (!profession) return {profession, 0, TextEncodeId(TEXT_SKILLS_OF_ALL)};
    const auto named = [&](uint32_t sortCode, auto title) {
        return Group{profession, sortCode,
                     TextEncodeId(title, TextEncodeId(ConstCharGetProfessionName(profession)))};
    };
    if (!user) return named(4, TEXT_GROUP_PROFESSION);
    if (profession == CharCliAgentGetPrimaryProfession(user)) return named(1, TEXT_GROUP_PRIMARY);
    if (profession == CharCliAgentGetSecondaryProfession(user)) return named(2, TEXT_GROUP_SECONDARY);
    return named(3, TEXT_GROUP_OTHER_PROFESSION);
}

Group ByRecharge(const SkillData& skill, AgentId) {
    const uint32_t seconds = skill.rechargeSeconds;
    if (seconds == SKILL_RECHARGE_NEVER) return InOrder(seconds, TextEncodeId(TEXT_GROUP_NEVER_RECHARGES));
    return InOrder(
        seconds, seconds ? TextEncodeId(TEXT_GROUP_RECHARGE, seconds) : TextEncodeId(TEXT_GROUP_NO_RECHARGE));
}

// Some types have several type lines. Each of these is a group.
Group ByType(const SkillData& skill, AgentId) {
    constexpr uint32_t NO_COMBO = 4;
    const uint32_t type = skill.type == SKILL_TYPE_KNACK ? SKILL_TYPE_PLAIN : skill.type;
    const uint32_t combo = type == SKILL_TYPE_ATTACK ? skill.comboState : NO_COMBO;
    const uint32_t manner = type == SKILL_TYPE_ATTACK
                                ? skill.attackCompat
                                : type == SKILL_TYPE_BOON && (skill.flags & SKILLFLAG_WHILE_MOVING);
    const uint32_t profession = type == SKILL_TYPE_GLOBAL ? skill.profession : CHAR_PROFESSION_ANY;
    return {combo << 28 | manner << 16 | type << 8 | profession, 0, GmSkGetTypeText(skill.id)};
}

Group ByActivation(const SkillData& skill, AgentId) {
    const uint32_t ms = MathRoundToUnsigned(skill.activationSeconds * 1000);
    return InOrder(ms, ms ? TextEncodeId(TEXT_GROUP_ACTIVATION, GmSkFormatQuarters(skill.activationSeconds))
                          : TextEncodeId(TEXT_GROUP_NO_ACTIVATION));
}

Group Find(ESkillListSort method, uint32_t skill, AgentId user) {
    constexpr Group (*STRATEGIES[])(const SkillData&, AgentId) = {
        ByAttribute, ByChapter, ByCost, ByElite, ByProfession, ByRecharge, ByType, ByActivation};
    ASSERT(method < std::size(STRATEGIES));
    return STRATEGIES[method](ConstSkillGetData(skill), user);
}

}  // namespace

GmSkGroup GmSkGetGroup(ESkillListSort method, uint32_t skill, AgentId user) {
    const Group group = Find(method, skill, user);
    return {group.code, group.sortCode};
}

CodedView GmSkGetGroupTitle(ESkillListSort method, uint32_t skill, AgentId user) {
    return Find(method, skill, user).title;
}
