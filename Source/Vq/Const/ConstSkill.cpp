#include "Vq/Const/ConstSkill.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr uint32_t LIMITED_SKILLS_MAX = 3;

// Whether the skills belong to the titles of two hostile factions.
bool AreRivals(const SkillData& a, const SkillData& b) {
    return std::minmax({a.title, b.title}) == std::pair<uint8_t, uint8_t>(5, 6);
}

}  // namespace

uint32_t ConstSkillGetProgression(uint32_t rank, uint32_t low, uint32_t high) {
    const auto rise = static_cast<int32_t>((high - low) * rank);
    return static_cast<uint32_t>(
        std::max<int64_t>(std::lround(static_cast<float>(rise) / 15) + int64_t(low), 0));
}

uint32_t ConstSkillCanEquipInBar(uint32_t skill, uint32_t slot,
                                 std::span<const uint32_t, CHAR_SKILL_HOTKEYS> barSkills) {
    std::array<const SkillData*, CHAR_SKILL_HOTKEYS> bar;
    std::ranges::transform(barSkills, bar.begin(), [](uint32_t id) { return &ConstSkillGetData(id); });
    return ConstSkillCanEquipInBar(ConstSkillGetData(skill), slot, bar);
}

uint32_t ConstSkillCanEquipInBar(const SkillData& skill, uint32_t slot,
                                 const std::array<const SkillData*, CHAR_SKILL_HOTKEYS>& bar) {
    uint32_t conflicts = 0, limited = 0;
    for (uint32_t i = CHAR_SKILL_HOTKEYS; i--;) {
        const SkillData& other = *bar[i];
        // The skill in `slot` itself is replaced, so it doesn't count.
        const uint32_t shared = i == slot ? 0 : skill.flags & other.flags;
        if ((other.id == skill.id && !(skill.flags & SKILLFLAG_MAY_REPEAT)) || shared & SKILLFLAG_ELITE ||
            (shared & SKILLFLAG_LIMITED && ++limited >= LIMITED_SKILLS_MAX) || AreRivals(skill, other))
            conflicts |= 1u << i;
    }
    return conflicts;
}

bool ConstSkillTypeIsSpecial(uint32_t type) {
    return type == SKILL_TYPE_GUARD || type == SKILL_TYPE_CALL || type == SKILL_TYPE_KNACK ||
           type == SKILL_TYPE_ORDER;
}
