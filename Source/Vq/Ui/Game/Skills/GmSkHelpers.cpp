#include "Vq/Ui/Game/Skills/GmSkHelpers.h"

#include "Base/Rtl/Math.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Const/ConstSealedDeck.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Skills/Assets.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

constexpr uint32_t RANK_MAX = 15, RANK_USUAL_MAX = 12;

bool HasTitle(const SkillData& skill) { return skill.title < CHAR_TITLES; }
bool WantsConcise() { return PrefGetFlag(PREF_FLAG_CONCISE_SKILL_TEXT); }

// The value is green if it grows with the rank.
CodedView FormatScaledValue(SkillRange range, uint32_t rankLow, uint32_t rankHigh) {
    const uint32_t low = ConstSkillGetProgression(rankLow, range.low, range.high);
    const uint32_t high = ConstSkillGetProgression(rankHigh, range.low, range.high);
    const CodedView value =
        low == high ? TextEncodeId(TEXT_ID_NUMBER, low) : TextEncodeId(TEXT_SKILL_RANGE, low, high);
    return range.low == range.high ? value : TextEncodeId(TEXT_SKILL_GROWING_VALUE, value);
}

CodedView GetGrowthText(const SkillData& skill) {
    if (HasTitle(skill))
        return TextEncodeId(TEXT_SKILL_TITLE, TextEncodeId(ConstTitleGetClientData(skill.title).name));
    if (skill.attribute == ATTRIB_NONE || skill.type == SKILL_TYPE_CONDITION)
        return TextEncodeId(TEXT_ID_EMPTY);
    return TextEncodeId(TEXT_SKILL_ATTRIBUTE, GmSkGetAttributeText(skill.id));
}

uint32_t GetLinked(uint32_t skillId) {
    const SkillData& skill = ConstSkillGetData(skillId);
    const bool isLinked = (skill.flags & SKILLFLAG_STANDS_FOR_LINKED) && skill.linkedSkill != SKILL_NONE;
    return isLinked ? skill.linkedSkill : skillId;
}

// If no target suits the skill, this is the player's own choice, and the server says what is wrong with it.
AgentId ChooseTarget(ESkillTarget targetType, AgentId user) {
    if (targetType == SKILL_TARGET_SELF) return 0;
    const auto seen = [](AgentId agent) { return AvValidate(agent) ? agent : 0; };
    const auto suits = [&](AgentId agent) { return agent && CharCliSkillTargetIsValid(targetType, agent); };
    const AgentId manual = seen(AvGetManualTarget()), automatic = seen(AvGetAutoTarget());
    const bool prefersAutomatic = automatic && AvIsAutoTargetAimed();
    const AgentId first = prefersAutomatic ? automatic : manual,
                  second = prefersAutomatic ? manual : automatic;

    if (suits(first)) return first;
    if (suits(user)) return user;
    if (!suits(second)) return manual;
    AvSetTarget(second);
    return second;
}

}  // namespace

CodedView GmSkBuildDescription(uint32_t skillId, uint32_t rankLow, uint32_t rankHigh, bool isConcise) {
    const SkillData& skill = ConstSkillGetData(skillId);
    const auto value = [&](size_t index) {
        return FormatScaledValue(skill.values[index], rankLow, rankHigh);
    };
    const CodedView body =
        TextEncodeId(isConcise ? skill.conciseDescription : skill.description, value(0), value(1), value(2));
    const TextId type = GmSkGetTypeTextId(skillId, false);
    if (type == TEXT_ID_EMPTY) return TextEncodeId(TEXT_SKILL_BLOCK_UNTYPED, body, GetGrowthText(skill));
    return TextEncodeId(TEXT_SKILL_BLOCK, TextEncodeId(type), body, GetGrowthText(skill));
}

CodedView GmSkGetDescription(uint32_t skill) { return GmSkGetDescriptionInForm(skill, WantsConcise()); }

CodedView GmSkGetDescriptionAtRank(uint32_t skill, uint32_t rank) {
    return GmSkBuildDescription(skill, rank, rank, WantsConcise());
}

CodedView GmSkGetDescriptionInForm(uint32_t skill, bool isConcise) {
    return GmSkBuildDescription(skill, 0, HasTitle(ConstSkillGetData(skill)) ? RANK_MAX : RANK_USUAL_MAX,
                                isConcise);
}

CodedView GmSkGetDescriptionFor(uint32_t skill, AgentId agent) {
    return agent ? GmSkGetDescriptionAtRank(skill, GmSkGetRank(skill, agent)) : GmSkGetDescription(skill);
}

bool GmSkChangesDescription(const FrameMsg& msg, uint32_t skillId, AgentId agent) {
    const SkillData& skill = ConstSkillGetData(skillId);
    bool changes = false;
    msg.On(UI_MSG_PREF_CHANGED,
           [&](const UiPrefFlag& flag) { changes = flag.pref == PREF_FLAG_CONCISE_SKILL_TEXT; });
    msg.On(UI_MSG_TITLE_CHANGED, [&](uint32_t title) { changes = agent && title == skill.title; });
    msg.On(UI_MSG_ATTRIB_CHANGED, [&](const TUiOfAgent<const CharAttrib*>& change) {
        changes = change.agent == agent && change.value->attribute == skill.attribute;
    });
    return changes;
}

CodedView GmSkGetAttributeText(uint32_t skill) {
    const ECharAttrib attribute = ConstSkillGetData(skill).attribute;
    return TextEncodeId(attribute == ATTRIB_NONE ? TEXT_ID_EMPTY : ConstAttribGetName(attribute));
}

CodedView GmSkFormatQuarters(float seconds) {
    constexpr std::u16string_view FRACTION_WCHAR_LUT[] = {u"", u"¼", u"½", u"¾"};
    const uint32_t quarters = seconds > 0 ? std::max(MathRoundToUnsigned(seconds * 4), 1u) : 0;
    const CodedView whole =
        quarters >= 4 ? TextEncodeId(TEXT_ID_NUMBER, quarters / 4) : TextEncodeId(TEXT_ID_EMPTY);
    return quarters % 4 ? TextConcatId(whole, TEXT_ID_LITERAL, FRACTION_WCHAR_LUT[quarters % 4]) : whole;
}

uint32_t GmSkGetRank(uint32_t skillId, AgentId agent) {
    const SkillData& skill = ConstSkillGetData(skillId);
    if (!HasTitle(skill))
        return skill.attribute == ATTRIB_NONE ? 0
                                              : std::max(CharCliAttribGet(agent, skill.attribute).value, 0);

    const CharTitleProgress& title = CharCliTitleGet(skill.title).progress;
    if (agent != CharCliAgentGetControlled() || !title.value) return 0;
    return ConstSkillGetTitleRank(CharCliTitleGetTier(title.tier).value, title.tierCount);
}

uint32_t GmSkGetStored(uint32_t skill) {
    const uint32_t linked = GetLinked(skill);
    return linked == SKILL_SEALED_TWIN ? uint32_t{SKILL_WITH_SEALED_TWIN} : linked;
}

uint32_t GmSkGetVariant(uint32_t skillId) {
    const SkillData& skill = ConstSkillGetData(skillId);
    const bool hasVariant = skill.linkedSkill != SKILL_NONE && !(skill.flags & SKILLFLAG_STANDS_FOR_LINKED);
    return hasVariant ? skill.linkedSkill : skillId;
}

uint32_t GmSkGetShown(uint32_t skill) {
    const MissionClientData& mission = ConstMissionGetClientData(MissionCliGetMissionId());
    const bool showsVariants =
        (mission.flags & MISSION_FLAG_MATCH) || mission.type == MISSION_TYPE_GUILD_HALL;
    return showsVariants ? GmSkGetVariant(skill) : skill;
}

bool GmSkIsInSealedDeck(uint32_t skillId) {
    const SkillData& skill = ConstSkillGetData(skillId);
    const auto isDealtTo = [&](uint32_t profession) {
        return ConstSealedDeckHasSkill(skillId, PrefGetValue(PREF_VALUE_SEALED_SEED), profession,
                                       skill.flags & SKILLFLAG_ELITE);
    };
    return isDealtTo(skill.profession) || isDealtTo(CHAR_PROFESSION_NONE);
}

bool GmSkIsAllowedInMission(uint32_t skillId) {
    constexpr uint8_t TOP_LEVEL = 20;
    if (skillId == SKILL_EMPTY) return true;
    const uint32_t missionId = MissionCliGetMissionId();
    const MissionClientData& mission = ConstMissionGetClientData(missionId);
    const uint32_t flags = ConstSkillGetData(skillId).flags;
    if ((mission.flags & MISSION_FLAG_MATCH) && (flags & (SKILLFLAG_LIMITED | SKILLFLAG_NOT_IN_MATCHES)))
        return false;
    if ((flags & SKILLFLAG_ELITE) && mission.type == MISSION_TYPE_ARENA && mission.levelMax != TOP_LEVEL)
        return false;
    if (!ConstSealedDeckIsSealedMission(missionId) || !PrefGetValue(PREF_VALUE_SEALED_SEED)) return true;

    const SkillData& dealt = ConstSkillGetData(GetLinked(skillId));
    const bool isOwnProfession =
        dealt.profession == CharCliAgentGetPrimaryProfession(CharCliAgentGetControlled());
    return (isOwnProfession || !(dealt.flags & SKILLFLAG_ELITE)) && GmSkIsInSealedDeck(dealt.id);
}

bool GmSkUseByHotkey(AgentId agent, uint32_t hotKey) {
    const uint32_t skill = CharCliSkillbarGetSlot(agent, hotKey).skill.skill;
    if (skill == SKILL_EMPTY) return false;
    const AgentId target = ChooseTarget(ConstSkillGetData(skill).targetType, agent);
    return CharCliSkillUseOnTarget(agent, hotKey, target, GmChatIsCallKeyDown());
}
