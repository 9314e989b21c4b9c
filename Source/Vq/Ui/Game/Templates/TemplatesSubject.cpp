#include "Vq/Ui/Game/Templates/TemplatesSubject.h"

#include "Engine/Text/Text.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

CTemplatesSubject::CTemplatesSubject(std::function<void()> onChange)
    : m_onChange(std::move(onChange)),
      m_onEquipment(
          FrameSubscribe(UI_MSG_PVP_LOADOUT, [this](InventoryId inventory) { OnEquipment(inventory); })),
      m_onHeroRemoved(FrameSubscribe(UI_MSG_HERO_REMOVED,
                                     [this](const CharHero* hero) { OnHeroRemoved(hero->agent); })) {}

void CTemplatesSubject::SetCharacter(AgentId agent) {
    m_agent = agent;
    m_name = agent ? CharCliAgentGetName(agent) : CodedView();
}

void CTemplatesSubject::FetchBuild(EAccountTemplateType type) {
    if (type == ACCOUNT_TEMPLATE_TYPE_SKILL) return SetBuild(TemplatesSkillDataFromAgent(m_agent));
    const InventoryId inventory = GmItemGetAgentInventory(m_agent);
    if (!ItemCliInventoryValidate(inventory)) return;
    m_awaitedInventory = inventory;
    ItemCliRequestEquipSpec(inventory);
}

void CTemplatesSubject::SetBuild(std::optional<AccountTemplateData> build) {
    m_build = std::move(build);
    m_awaitedInventory = 0;
}

CodedView CTemplatesSubject::GetTitle(EAccountTemplateType type) const {
    if (m_name.IsEmpty()) return {};
    return TextEncodeId(
        type == ACCOUNT_TEMPLATE_TYPE_SKILL ? TEXT_TEMPLATES_TITLE_SKILL : TEXT_TEMPLATES_TITLE_EQUIP,
        m_name);
}

void CTemplatesSubject::OnEquipment(uint32_t inventory) {
    const ItemEquipSpec* spec = ItemCliInventoryGetEquipSpec(inventory);
    if (!spec || inventory != m_awaitedInventory) return;
    SetBuild(TemplatesEquipDataFromSpec(*spec));
    m_onChange();
}

void CTemplatesSubject::OnHeroRemoved(AgentId agent) {
    if (!m_agent || agent != m_agent) return;
    m_agent = 0;
    m_awaitedInventory = 0;
    m_onChange();
}
