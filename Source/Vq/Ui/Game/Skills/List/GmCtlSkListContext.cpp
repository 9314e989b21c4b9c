#include "Vq/Ui/Game/Skills/List/GmCtlSkListContext.h"

#include <bitset>
#include <map>

#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

struct User {
    std::map<std::tuple<ESkillListPrefType, ESkillListSort, uint32_t>, bool> groups;
    std::bitset<CHAR_ATTRIBS> hasRank;
};

// By hero id, since agents change from map to map. The player's character has no such id.
std::map<std::optional<uint32_t>, User> s_users;

User* FindUser(AgentId agent) {
    if (agent && agent == CharCliAgentGetControlled()) return &s_users[std::nullopt];
    const CharHero* hero = CharCliHeroFind(agent);
    return hero ? &s_users[hero->hero] : nullptr;
}

User* FindMemory(const GmSkListGroupKey& key) {
    return key.prefType < GM_CTL_SKILL_LIST_PREF_TYPES ? FindUser(key.user) : nullptr;
}

bool FollowsRank(const GmSkListGroupKey& key) {
    return key.prefType == SKILL_LIST_PREF_DECK_BUILDER && key.sortMethod == SKILL_LIST_SORT_BY_ATTRIBUTE &&
           key.groupCode < CHAR_ATTRIBS;
}

void SetExpanded(const GmSkListGroupKey& key, bool isExpanded) {
    User* user = FindMemory(key);
    if (!user || GmCtlSkListContextQuery(key) == isExpanded) return;
    user->groups[{key.prefType, key.sortMethod, key.groupCode}] = isExpanded;
    FrameBroadcastMsg(UI_MSG_SKILL_LIST_GROUP_EXPANDED, {key, isExpanded});
}

void FollowRank(AgentId agent, ECharAttrib attribute) {
    User* user = FindUser(agent);
    const bool hasRank = CharCliAttribGet(agent, attribute).baseValue != 0;
    if (!user || user->hasRank[attribute] == hasRank) return;
    user->hasRank[attribute] = hasRank;
    SetExpanded({agent, SKILL_LIST_PREF_DECK_BUILDER, SKILL_LIST_SORT_BY_ATTRIBUTE, attribute}, hasRank);
}

void FollowAllRanks() {
    for (uint8_t attribute = 0; attribute < CHAR_ATTRIBS; ++attribute) {
        FollowRank(CharCliAgentGetControlled(), ECharAttrib{attribute});
        for (const CharHero& hero : CharCliGetHeroes()) FollowRank(hero.agent, ECharAttrib{attribute});
    }
}

}  // namespace

bool GmCtlSkListContextQuery(const GmSkListGroupKey& key) {
    const User* user = FindMemory(key);
    if (!user) return true;
    const auto found = user->groups.find({key.prefType, key.sortMethod, key.groupCode});
    return found == user->groups.end() ? !FollowsRank(key) : found->second;
}

void GmCtlSkListContextToggle(const GmSkListGroupKey& key) {
    SetExpanded(key, !GmCtlSkListContextQuery(key));
}

std::shared_ptr<void> GmCtlSkListContextCreate() {
    return {nullptr, [](void*) { s_users.clear(); }};
}

void GmCtlSkListContextFollowRanks(IGmView& view) {
    view.On(UI_MSG_ATTRIB_REMOVED,
            [](const TUiOfAgent<ECharAttrib>& removed) { FollowRank(removed.agent, removed.value); });
    view.On(UI_MSG_ATTRIB_CHANGED, [](const TUiOfAgent<const CharAttrib*>& change) {
        FollowRank(change.agent, change.value->attribute);
    });
    view.On(UI_MSG_PARTY_HERO_ADDED, FollowAllRanks);
    FollowAllRanks();
}
