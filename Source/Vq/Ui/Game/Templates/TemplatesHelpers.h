// The rules of templates: reading a character's build, checking whether another build can replace it, and
// applying that. The functions take any agent, and any record that a code can hold. On the interactive
// thread.
//
//     if (const auto build = TemplatesRead(id)) FrameEnable(load, TemplatesCanLoad(agent, *build));
//     TemplatesLoad(agent, *build);                                                       at the click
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
// Leaves costumes out.
AccountTemplateDataEquip TemplatesEquipDataFromSpec(const ItemEquipSpec& spec);
// The build as it is saved and linked: each skill in its stored variant, and no unused secondary profession.
AccountTemplateData TemplatesNormalize(AccountTemplateData build);

std::optional<std::u16string> TemplatesEncode(const AccountTemplateData& build);
std::optional<AccountTemplateData> TemplatesDecode(EAccountTemplateType type, std::u16string_view code);
// Reads a stored template. A failure's code is an EAccountTemplateError.
Result<AccountTemplateData> TemplatesRead(uint32_t templateId);
// The name under which the store will save what was typed, in a folder. Empty if nothing of the typed name
// can be used: the folder mustn't become the name.
std::u16string TemplatesMakePath(std::u16string_view folder, std::u16string_view typed);

// Applying builds

enum ETemplatesApplyError : uint32_t {
    TEMPLATES_APPLY_ERROR_STATE = 0x1,        // the player observes, or isn't in an outpost
    TEMPLATES_APPLY_ERROR_SECONDARY = 0x2,    // the character hasn't unlocked the secondary profession
    TEMPLATES_APPLY_ERROR_CHARACTER = 0x4,    // the character may not use equipment templates
    TEMPLATES_APPLY_ERROR_PROFESSION = 0x10,  // the template or its armour is for another profession
};
struct TemplatesVerdict {
    uint32_t errors = 0;
    // The template's professions. For equipment, `primary` is that of its armour.
    uint32_t primary = CHAR_PROFESSION_ANY, secondary = CHAR_PROFESSION_NONE;

    explicit operator bool() const { return !errors; }
};
TemplatesVerdict TemplatesSkillsCanApply(AgentId target, const AccountTemplateDataSkill& data);
TemplatesVerdict TemplatesEquipmentCanApply(AgentId target, const AccountTemplateDataEquip& data);
TemplatesVerdict TemplatesCanApply(AgentId target, const AccountTemplateData& build);
// Like TemplatesCanApply, but also refuses skills while the party is about to leave.
bool TemplatesCanLoad(AgentId target, const AccountTemplateData& build);

// The build must be one that can be applied. Worn items that weren't made for matches are kept.
void TemplatesSkillsApply(AgentId target, const AccountTemplateDataSkill& data);
void TemplatesEquipmentApply(AgentId target, const AccountTemplateDataEquip& data);
// Applies the build if it can be loaded. Returns whether it can.
bool TemplatesLoad(AgentId target, const AccountTemplateData& build);

// Texts

// The verdict must have errors.
CodedView TemplatesGetApplyErrorText(AgentId target, const TemplatesVerdict& verdict);
CodedView TemplatesGetTypeText(EAccountTemplateType type);
// Takes any number, also one that isn't a profession.
CodedView TemplatesGetProfessionText(uint32_t profession);
