#include "Vq/Ui/Game/Skills/Deck/GmDeckChoice.h"

#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstSealedDeck.h"
#include "Vq/Mission/Cli/MissionCli.h"

namespace {

using Skills = TArray<uint32_t>;

bool IsOfProfessions(const SkillData& skill, AgentId agent, bool secondaryCounts) {
    return !skill.profession || skill.profession == CharCliAgentGetPrimaryProfession(agent) ||
           (secondaryCounts && skill.profession == CharCliAgentGetSecondaryProfession(agent));
}

Skills GetBar(AgentId agent) {
    Skills skills;
    for (uint32_t slot = CHAR_SKILL_HOTKEYS; slot--;)
        if (const uint32_t skill = CharCliSkillbarGetSlot(agent, slot).skill.skill) skills.Add(skill);
    return skills;
}

Skills Deal(AgentId agent, const UiSealedDeckSettings& sealed) {
    constexpr size_t WHOLE_DEAL_MAX = 1000;
    Skills deck = ConstSealedDeckBuild(sealed.seed, sealed.count, CHAR_PROFESSION_ANY);
    deck.Append(ConstSealedDeckBuild(sealed.seed, sealed.count, CHAR_PROFESSION_NONE));
    const bool showsAll = sealed.showsAllProfessions && deck.Count() <= WHOLE_DEAL_MAX;
    deck.RemoveIf([&](uint32_t id) {
        const SkillData& skill = ConstSkillGetData(id);
        return !id || (!showsAll && !IsOfProfessions(skill, agent, !(skill.flags & SKILLFLAG_ELITE)));
    });
    return deck;
}

Skills GetOwned() {
    Skills skills;
    for (const uint32_t skill : CharCliSkillGetOwned())
        for (uint32_t copy = CharCliSkillGetCopyCount(skill); copy--;) skills.Add(skill);
    return skills;
}

Skills GetUnlocked(AgentId hero) {
    Skills skills;
    const CBitArray& unlocked = AccountCliUnlockGetSkillBits();
    for (uint32_t id = SKILL_EMPTY + 1; id < SKILLS; ++id) {
        const SkillData& skill = ConstSkillGetData(id);
        if (unlocked.Test(id) && IsOfProfessions(skill, hero, true) && skill.title == CHAR_TITLES &&
            !(skill.flags & (SKILLFLAG_LIMITED | SKILLFLAG_NOT_IN_MATCHES)))
            skills.Add(id);
    }
    return skills;
}

}  // namespace

Skills GmDeckGetChoice(AgentId agent, const UiSealedDeckSettings& sealed) {
    if (!agent) return {};
    if (MissionCliIsChapter5Mission()) return GetBar(agent);
    if (agent == CharCliAgentGetControlled()) return sealed.seed ? Deal(agent, sealed) : GetOwned();
    return CharCliHeroFind(agent) ? GetUnlocked(agent) : Skills();
}
