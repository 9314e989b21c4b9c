// Ids of texts that belong to rows of tables. Each column has a run of consecutive ids, which the makers of
// the string files use too. Add new runs at the end, since stored coded strings contain these ids.
#pragma once

#include "Base/Rtl/Assert.h"
#include "Engine/Text/CodedString.h"

struct ConstTextRun {
    TextId first;
    uint32_t count;

    constexpr TextId operator[](uint32_t index) const {
        ASSERT(index < count);
        return first + index;
    }
    // The run that follows this one.
    constexpr ConstTextRun Then(uint32_t nextCount) const { return {first + count, nextCount}; }
};

constexpr ConstTextRun CONST_TEXTS_PROFESSION = {11'100, 11};
constexpr ConstTextRun CONST_TEXTS_PROFESSION_DESCRIPTION = CONST_TEXTS_PROFESSION.Then(11);
constexpr ConstTextRun CONST_TEXTS_ATTRIB = CONST_TEXTS_PROFESSION_DESCRIPTION.Then(51);
constexpr ConstTextRun CONST_TEXTS_ATTRIB_DESCRIPTION = CONST_TEXTS_ATTRIB.Then(51);
constexpr ConstTextRun CONST_TEXTS_CONDITION = CONST_TEXTS_ATTRIB_DESCRIPTION.Then(9);
constexpr ConstTextRun CONST_TEXTS_DAMAGE = CONST_TEXTS_CONDITION.Then(14);
constexpr ConstTextRun CONST_TEXTS_DAMAGE_IN_SENTENCE = CONST_TEXTS_DAMAGE.Then(14);
constexpr ConstTextRun CONST_TEXTS_FACTION = CONST_TEXTS_DAMAGE_IN_SENTENCE.Then(4);
constexpr ConstTextRun CONST_TEXTS_KIND = CONST_TEXTS_FACTION.Then(12);
constexpr ConstTextRun CONST_TEXTS_KIND_SLAYING = CONST_TEXTS_KIND.Then(12);
constexpr ConstTextRun CONST_TEXTS_MEDAL = CONST_TEXTS_KIND_SLAYING.Then(3);
constexpr ConstTextRun CONST_TEXTS_TITLE = CONST_TEXTS_MEDAL.Then(48);
// From hero 1.
constexpr ConstTextRun CONST_TEXTS_HERO = CONST_TEXTS_TITLE.Then(37);
constexpr ConstTextRun CONST_TEXTS_HERO_EPITHET = CONST_TEXTS_HERO.Then(37);
constexpr ConstTextRun CONST_TEXTS_HERO_DESCRIPTION = CONST_TEXTS_HERO_EPITHET.Then(37);
constexpr ConstTextRun CONST_TEXTS_COUNTRY = CONST_TEXTS_HERO_DESCRIPTION.Then(196);
constexpr ConstTextRun CONST_TEXTS_STATE = CONST_TEXTS_COUNTRY.Then(61);

constexpr ConstTextRun CONST_TEXTS_KEY = CONST_TEXTS_STATE.Then(117);
// The names and descriptions of commands: see Keys/Assets.txt.
constexpr ConstTextRun CONST_TEXTS_COMMAND = CONST_TEXTS_KEY.Then(340);

// Indexed by skill id, up to the last profession's skills. Descriptions are indexed by ESkillDeed.
constexpr ConstTextRun CONST_TEXTS_SKILL = CONST_TEXTS_COMMAND.Then(1800);
constexpr ConstTextRun CONST_TEXTS_DEED = CONST_TEXTS_SKILL.Then(32);
constexpr ConstTextRun CONST_TEXTS_DEED_CONCISE = CONST_TEXTS_DEED.Then(32);

// From colour 1.
constexpr ConstTextRun CONST_TEXTS_AGENT_COLOR = CONST_TEXTS_DEED_CONCISE.Then(7);
constexpr ConstTextRun CONST_TEXTS_ITEM_COLOR = CONST_TEXTS_AGENT_COLOR.Then(14);

constexpr ConstTextRun CONST_TEXTS_CHAPTER = CONST_TEXTS_ITEM_COLOR.Then(6);
constexpr ConstTextRun CONST_TEXTS_CHAPTER_SHORT = CONST_TEXTS_CHAPTER.Then(6);
constexpr ConstTextRun CONST_TEXTS_CHAPTER_LONG = CONST_TEXTS_CHAPTER_SHORT.Then(6);
// Indexed by mission. Missions beyond the end share the texts of mission 0.
constexpr ConstTextRun CONST_TEXTS_MISSION = CONST_TEXTS_CHAPTER_LONG.Then(32);
constexpr ConstTextRun CONST_TEXTS_MISSION_DESCRIPTION = CONST_TEXTS_MISSION.Then(32);

constexpr ConstTextRun CONST_TEXTS_OBSERVE_CATEGORY = CONST_TEXTS_MISSION_DESCRIPTION.Then(10);
constexpr ConstTextRun CONST_TEXTS_MATCH_EVENT = CONST_TEXTS_OBSERVE_CATEGORY.Then(24);
constexpr ConstTextRun CONST_TEXTS_MATCH_SPECIAL = CONST_TEXTS_MATCH_EVENT.Then(3);
constexpr ConstTextRun CONST_TEXTS_TICKET = CONST_TEXTS_MATCH_SPECIAL.Then(32);
