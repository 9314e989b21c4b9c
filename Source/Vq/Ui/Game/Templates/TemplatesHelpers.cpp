#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"

#include "Engine/Text/Text.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Templates/Assets.h"

namespace {

constexpr uint8_t PVP_OPTION_NONE = 255;

bool IsOwn(AgentId agent) { return agent == CharCliAgentGetControlled(); }

uint32_t GetPlaceErrors() { return MissionCliIsInOutpost() ? 0 : uint32_t{TEMPLATES_APPLY_ERROR_STATE}; }

void Normalize(AccountTemplateDataSkill& data) {
    for (uint32_t& skill : data.skills) skill = GmSkGetStored(skill);
    AccountTemplateNormalizeSkill(data);
}

// The row of the catalogue to make the item from; none if the slot keeps what it has.
std::optional<uint32_t> ChooseRow(AgentId target, const AccountTemplateItem& item) {
    const ItemId worn = ItemCliInventoryGetEquipped(GmItemGetAgentInventory(target), item.slot).item;
    if (worn && !(ItemCliGetData(worn).flags & ITEM_FLAG_PVP)) return std::nullopt;
    if (item.pvpItemIndex || !IsOwn(target)) return item.pvpItemIndex;
    // Makes the worn item again, with the template's upgrades and dye.
    const uint32_t wornRow = worn ? ItemCliGetPvpItemIndex(worn) : 0;
    return wornRow ? std::optional(wornRow) : std::nullopt;
}

}  // namespace

AccountTemplateData TemplatesMakeEmpty(EAccountTemplateType type) {
    if (type == ACCOUNT_TEMPLATE_TYPE_SKILL) return AccountTemplateDataSkill();
    return AccountTemplateDataEquip();
}

AccountTemplateDataSkill TemplatesSkillDataFromAgent(AgentId agent) {
    AccountTemplateDataSkill data;
    data.profPrimary = CharCliAgentGetPrimaryProfession(agent);
    data.profSecondary = CharCliAgentGetSecondaryProfession(agent);
    for (const CharAttrib& each : CharCliAttribGetListed(agent))
        if (each.baseValue > 0) data.attribs.Add({each.attribute, static_cast<uint32_t>(each.baseValue)});
    for (uint32_t slot = 0; slot < data.skills.size(); ++slot)
        data.skills[slot] = CharCliSkillbarGetSlot(agent, slot).skill.skill;
    Normalize(data);
    return data;
}

AccountTemplateDataEquip TemplatesEquipDataFromSpec(const ItemEquipSpec& spec) {
    AccountTemplateDataEquip data;
    for (const ItemEquipSpec::Entry& entry : std::span(spec.entries).first(spec.count)) {
        if (entry.equipSlot >= ITEM_EQUIP_COSTUME) continue;
        AccountTemplateItem item = {entry.equipSlot, entry.pvpItemIndex, entry.color, {}};
        for (uint32_t i = 0; i < entry.unlockCount; ++i) item.unlocks.Add(entry.unlockIds[i]);
        data.items.Add(std::move(item));
    }
    return data;
}

AccountTemplateData TemplatesNormalize(AccountTemplateData build) {
    if (auto* skills = std::get_if<AccountTemplateDataSkill>(&build)) Normalize(*skills);
    return build;
}

std::optional<std::u16string> TemplatesEncode(const AccountTemplateData& build) {
    return std::visit([](const auto& data) { return AccountTemplateEncode(data); }, build);
}

std::optional<AccountTemplateData> TemplatesDecode(EAccountTemplateType type, std::u16string_view code) {
    if (type == ACCOUNT_TEMPLATE_TYPE_SKILL) return AccountTemplateDecodeSkill(code);
    return AccountTemplateDecodeEquip(code);
}

Result<AccountTemplateData> TemplatesRead(uint32_t templateId) {
    if (AccountCliTemplateGetType(templateId) == ACCOUNT_TEMPLATE_TYPE_SKILL)
        return AccountTemplateData(TRY(AccountCliTemplateGetSkill(templateId)));
    return AccountTemplateData(TRY(AccountCliTemplateGetEquip(templateId)));
}

std::u16string TemplatesMakePath(std::u16string_view folder, std::u16string_view typed) {
    const std::u16string name = AccountCliTemplateCleanName(typed);
    return name.empty() ? name : AccountCliTemplateCleanName(std::u16string(folder) + name);
}

TemplatesVerdict TemplatesSkillsCanApply(AgentId target, const AccountTemplateDataSkill& data) {
    if (MissionCliIsObserver() || !target) return {TEMPLATES_APPLY_ERROR_STATE};
    TemplatesVerdict verdict = {GetPlaceErrors(), data.profPrimary, data.profSecondary};
    if (CharCliAgentGetPrimaryProfession(target) != data.profPrimary)
        verdict.errors |= TEMPLATES_APPLY_ERROR_PROFESSION;
    if (AccountTemplateUsesSecondary(data) && IsOwn(target) &&
        !(CharCliAgentGetSecondaryChoices(target) >> data.profSecondary & 1))
        verdict.errors |= TEMPLATES_APPLY_ERROR_SECONDARY;
    return verdict;
}

TemplatesVerdict TemplatesEquipmentCanApply(AgentId target, const AccountTemplateDataEquip& data) {
    if (MissionCliIsObserver() || !target) return {TEMPLATES_APPLY_ERROR_STATE};
    if ((IsOwn(target) && !CharCliIsPvpCharacter()) ||
        !ItemCliInventoryValidate(GmItemGetAgentInventory(target)))
        return {TEMPLATES_APPLY_ERROR_CHARACTER};

    TemplatesVerdict verdict = {GetPlaceErrors()};
    // The verdict names the first profession that doesn't fit.
    const auto require = [&](uint32_t profession) {
        if (profession == CHAR_PROFESSION_ANY || verdict.errors & TEMPLATES_APPLY_ERROR_PROFESSION) return;
        verdict.primary = profession;
        if (profession != CharCliAgentGetPrimaryProfession(target))
            verdict.errors |= TEMPLATES_APPLY_ERROR_PROFESSION;
    };
    for (const AccountTemplateItem& item : data.items) {
        if (!GmItemIsArmorMask(1u << item.slot)) continue;
        if (item.pvpItemIndex)
            require(ConstItemPvpGetItem(item.pvpItemIndex).profession);
        else
            for (const uint32_t unlock : item.unlocks) require(ConstItemPvpGetUnlock(unlock).profession);
    }
    return verdict;
}

TemplatesVerdict TemplatesCanApply(AgentId target, const AccountTemplateData& build) {
    if (const auto* skills = std::get_if<AccountTemplateDataSkill>(&build))
        return TemplatesSkillsCanApply(target, *skills);
    return TemplatesEquipmentCanApply(target, std::get<AccountTemplateDataEquip>(build));
}

bool TemplatesCanLoad(AgentId target, const AccountTemplateData& build) {
    const bool isLocked =
        TemplatesGetType(build) == ACCOUNT_TEMPLATE_TYPE_SKILL && PartyCliIsMembershipLocked();
    return !isLocked && TemplatesCanApply(target, build);
}

void TemplatesSkillsApply(AgentId target, const AccountTemplateDataSkill& data) {
    ASSERT(TemplatesSkillsCanApply(target, data));
    if (AccountTemplateUsesSecondary(data))
        CharCliProfessionSetSecondary(target, ECharProfession(data.profSecondary));
    TArray<std::pair<ECharAttrib, uint32_t>> ranks;
    for (const auto [attrib, rank] : data.attribs) ranks.Add({ECharAttrib(attrib), rank});
    CharCliAttribSend(target, ranks);
    CharCliSkillbarLoad(target, data.skills);
}

void TemplatesEquipmentApply(AgentId target, const AccountTemplateDataEquip& data) {
    ASSERT(TemplatesEquipmentCanApply(target, data));
    for (const AccountTemplateItem& item : data.items)
        if (const std::optional<uint32_t> row = ChooseRow(target, item))
            ItemCliPvpItemCreate(GmItemGetAgentInventory(target), *row, item.unlocks, item.color, item.slot,
                                 PVP_OPTION_NONE);
}

bool TemplatesLoad(AgentId target, const AccountTemplateData& build) {
    if (!TemplatesCanLoad(target, build)) return false;
    if (const auto* skills = std::get_if<AccountTemplateDataSkill>(&build))
        TemplatesSkillsApply(target, *skills);
    else
        TemplatesEquipmentApply(target, std::get<AccountTemplateDataEquip>(build));
    return true;
}

CodedView TemplatesGetApplyErrorText(AgentId target, const TemplatesVerdict& verdict) {
    ASSERT(verdict.errors);
    if (verdict.errors & TEMPLATES_APPLY_ERROR_PROFESSION)
        return TextEncodeId(TEXT_TEMPLATES_NEEDS_PRIMARY, TemplatesGetProfessionText(verdict.primary),
                            TemplatesGetProfessionText(CharCliAgentGetPrimaryProfession(target)),
                            CharCliAgentGetName(target));
    if (verdict.errors & TEMPLATES_APPLY_ERROR_SECONDARY)
        return TextEncodeId(TEXT_TEMPLATES_NEEDS_SECONDARY, TemplatesGetProfessionText(verdict.secondary));
    return TextEncodeId(verdict.errors & TEMPLATES_APPLY_ERROR_CHARACTER ? TEXT_TEMPLATES_NEEDS_CHARACTER
                                                                         : TEXT_TEMPLATES_NEEDS_OUTPOST);
}

CodedView TemplatesGetTypeText(EAccountTemplateType type) {
    return TextEncodeId(type == ACCOUNT_TEMPLATE_TYPE_SKILL ? TEXT_TEMPLATES_TYPE_SKILL
                                                            : TEXT_TEMPLATES_TYPE_EQUIP);
}

CodedView TemplatesGetProfessionText(uint32_t profession) {
    const bool isKnown = profession != CHAR_PROFESSION_NONE && profession < CHAR_PROFESSIONS;
    return TextEncodeId(isKnown ? ConstCharGetProfessionName(profession) : TEXT_ID_UNKNOWN);
}
