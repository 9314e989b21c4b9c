#include "Vq/Ui/Game/Skills/Image/GmSkRequirements.h"

#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Protocol/CharEventMsg.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"

namespace {

// The images of the combo states, which count from 1.
constexpr uint32_t COMBO_IMAGES[] = {0, 1, 3};

std::optional<uint32_t> GetProvided(const SkillData& skill) {
    if (skill.comboState) return COMBO_IMAGES[skill.comboState - 1];
    if (skill.type == SKILL_TYPE_BOON) return 2;
    if (skill.type == SKILL_TYPE_BURDEN) return 4;
    if (skill.type == SKILL_TYPE_EDGE) return 5;
    return std::nullopt;
}

// The needs in the order of their importance: only the first is marked.
constexpr std::pair<ESkillNeeds, uint32_t> NEED_IMAGES[] = {
    {SKILL_NEEDS_COMBO_START, 0}, {SKILL_NEEDS_COMBO_MIDDLE, 1}, {SKILL_NEEDS_COMBO_END, 3},
    {SKILL_NEEDS_BOON, 2},        {SKILL_NEEDS_BURDEN, 4},
};

// The needs that the player's target meets, out of all that a skill may have.
uint32_t GetMetNeeds() {
    constexpr ESkillNeeds BY_COMBO_STATE[] = {SKILL_NEEDS_COMBO_START, SKILL_NEEDS_COMBO_MIDDLE,
                                              SKILL_NEEDS_COMBO_END};
    const AgentId target = AvGetTarget();
    if (!AvFilterTest(target, AV_FILTER_FOE | AV_FILTER_ANIMAL)) return 0;
    const uint32_t combo = AvCharGetMarker(target), status = AvCharGetFlags(target);
    uint32_t met = 0;
    if (combo && combo <= std::size(BY_COMBO_STATE)) met |= BY_COMBO_STATE[combo - 1];
    if (status & CHAR_STATUS_BLESSED) met |= SKILL_NEEDS_BOON;
    if (status & CHAR_STATUS_CURSED) met |= SKILL_NEEDS_BURDEN;
    return met;
}

std::optional<uint32_t> GetWeaponImage(uint8_t weapons) {
    constexpr std::pair<uint8_t, uint32_t> IMAGES[] = {
        {GM_SKILL_WEAPONS_CLOSE, 5}, {GM_SKILL_WEAPONS_FAR, 7}, {SKILL_WEAPON_HAMMER, 3},
        {SKILL_WEAPON_BOW, 0},       {SKILL_WEAPON_KNIVES, 4},  {SKILL_WEAPON_GLAIVE, 2},
        {SKILL_WEAPON_FLAIL, 8},     {SKILL_WEAPON_JAVELIN, 6}, {SKILL_WEAPON_SWORD, 1},
    };
    for (const auto& [mask, image] : IMAGES)
        if ((weapons & mask) == mask) return image;
    return std::nullopt;
}

uint8_t GetHeldWeapon(AgentId agent) {
    const ItemId item =
        ItemCliInventoryGetEquipped(GmItemGetAgentInventory(agent), ITEM_EQUIP_PRIMARY_HAND).item;
    if (!item) return 0;
    switch (ItemCliGetData(item).type) {
        case ITEM_TYPE_HAMMER: return SKILL_WEAPON_HAMMER;
        case ITEM_TYPE_BOW: return SKILL_WEAPON_BOW;
        case ITEM_TYPE_GLAIVE: return SKILL_WEAPON_GLAIVE;
        case ITEM_TYPE_ROD:
        case ITEM_TYPE_STAFF: return SKILL_WEAPON_STAFF;
        case ITEM_TYPE_SWORD: return SKILL_WEAPON_SWORD;
        case ITEM_TYPE_KNIVES: return SKILL_WEAPON_KNIVES;
        case ITEM_TYPE_FLAIL: return SKILL_WEAPON_FLAIL;
        case ITEM_TYPE_JAVELIN: return SKILL_WEAPON_JAVELIN;
        default: return 0;
    }
}

}  // namespace

GmSkMarks GmSkGetMarks(uint32_t skillId, AgentId agent, bool warns) {
    if (skillId == SKILL_EMPTY) return {};
    const SkillData& skill = ConstSkillGetData(skillId);
    GmSkMarks marks = {.provided = GetProvided(skill)};
    if (!agent) return marks;

    const bool isShown = agent == CharCliAgentGetControlled() && (!warns || skill.needs & ~GetMetNeeds());
    for (const auto& [need, image] : NEED_IMAGES)
        if (isShown && !marks.required && (skill.needs & need)) marks.required = image;
    if (!warns) return marks;
    if (!MissionCliIsObserver() && !(skill.attackCompat & GetHeldWeapon(agent)))
        marks.weapon = GetWeaponImage(skill.attackCompat);
    marks.hasFailed = marks.required || marks.weapon;
    return marks;
}
