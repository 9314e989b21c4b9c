// The rules of templates: what a character's build is, whether another may take its place, and putting it
// there. They take any agent and any record that a code can hold. On the interactive thread.
//
//     if (const auto build = TemplatesRead(id)) FrameEnable(load, bool(TemplatesCanLoad(agent, *build)));
//     TemplatesLoadOrRefuse(agent, *build);                                               at the click
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Item/ItemData.h"

// Builds

inline EAccountTemplateType TemplatesGetType(const AccountTemplateData& build) {
    return EAccountTemplateType(build.index());
}
AccountTemplateData TemplatesMakeEmpty(EAccountTemplateType type);
AccountTemplateDataSkill TemplatesSkillDataFromAgent(AgentId agent);
// Without costumes.
AccountTemplateDataEquip TemplatesEquipDataFromSpec(const ItemEquipSpec& spec);
// As it is kept and passed on: each skill in its stored variant, and no secondary profession that isn't used.
AccountTemplateData TemplatesNormalize(AccountTemplateData build);

std::optional<std::u16string> TemplatesEncode(const AccountTemplateData& build);
std::optional<AccountTemplateData> TemplatesDecode(EAccountTemplateType type, std::u16string_view code);
// A stored one. A failure's code is an EAccountTemplateError.
Result<AccountTemplateData> TemplatesRead(uint32_t templateId);
// The name that the store will give what is typed in a folder. Empty where nothing of that is left: the
// folder must not become the name.
std::u16string TemplatesMakePath(std::u16string_view folder, std::u16string_view typed);

// Applying them

enum ETemplatesApplyError : uint32_t {
    TEMPLATES_APPLY_ERROR_STATE = 0x1,        // the player observes, or isn't in an outpost
    TEMPLATES_APPLY_ERROR_SECONDARY = 0x2,    // which he hasn't unlocked
    TEMPLATES_APPLY_ERROR_CHARACTER = 0x4,    // who may not use equipment templates
    TEMPLATES_APPLY_ERROR_LOCKED = 0x8,       // the party is about to leave
    TEMPLATES_APPLY_ERROR_PROFESSION = 0x10,  // the template's, or its armour's, isn't the character's
};
struct TemplatesVerdict {
    uint32_t errors = 0;
    // The template's. Equipment has those of its armour, if that is for one.
    uint32_t primary = CHAR_PROFESSION_ANY, secondary = CHAR_PROFESSION_NONE;

    explicit operator bool() const { return !errors; }
};
TemplatesVerdict TemplatesSkillsCanApply(AgentId target, const AccountTemplateDataSkill& data);
TemplatesVerdict TemplatesEquipmentCanApply(AgentId target, const AccountTemplateDataEquip& data);
TemplatesVerdict TemplatesCanApply(AgentId target, const AccountTemplateData& build);
// At this moment: the same, and the party's lock.
TemplatesVerdict TemplatesCanLoad(AgentId target, const AccountTemplateData& build);

// Only what can be applied. Items that weren't made for matches stay where they are.
void TemplatesSkillsApply(AgentId target, const AccountTemplateDataSkill& data);
void TemplatesEquipmentApply(AgentId target, const AccountTemplateDataEquip& data);
// Applies it if it can be loaded, and otherwise tells the player why not. Returns which.
bool TemplatesLoadOrRefuse(AgentId target, const AccountTemplateData& build);

// Words

// For a verdict with errors.
CodedView TemplatesGetApplyErrorText(AgentId target, const TemplatesVerdict& verdict);
CodedView TemplatesGetTypeText(EAccountTemplateType type);
// Takes any number.
CodedView TemplatesGetProfessionText(uint32_t profession);
