#include "Vq/Ui/Game/Doll/DollFigure.h"

#include "Vq/Char/CharData.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Figure/UiCharModel.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"

namespace {

constexpr struct {
    EDollFlags dollFlag;
    EUiCharModelFlags modelFlag;
    EItemEquipSlot slot;
} HIDEABLE_SLOTS[] = {
    {DOLL_FLAG_HIDE_HELM, UI_CHAR_MODEL_HIDE_HELM, ITEM_EQUIP_HELM},
    {DOLL_FLAG_HIDE_COSTUME, UI_CHAR_MODEL_HIDE_COSTUME, ITEM_EQUIP_COSTUME},
    {DOLL_FLAG_HIDE_COSTUME_HAT, UI_CHAR_MODEL_HIDE_COSTUME_HAT, ITEM_EQUIP_COSTUME_HAT},
};

}  // namespace

bool CDollFigure::IsDressed() const { return m_composite && CpsIsDressed(m_composite); }
bool CDollFigure::IsComplete() const { return m_composite && CpsIsComplete(m_composite); }

void CDollFigure::SetAppearance(uint32_t appearance) {
    m_appearance = appearance;
    if (!m_composite || (m_isPlayer && !CpsSetAppearance(m_composite, appearance))) CreatePlayerComposite();
}

void CDollFigure::SetComposite(const HComposite& composite) {
    const bool showedGiven = m_composite && !m_isPlayer;
    m_isPlayer = false;
    m_composite = nullptr;
    m_model = nullptr;
    if (composite)
        Show(composite);
    else if (showedGiven)
        CreatePlayerComposite();
}

void CDollFigure::SetEquipSlot(const DollEquipSlot& equip) {
    ASSERT(equip.slot < ITEM_EQUIP_SLOTS);
    if (m_styles & DOLL_STYLE_NO_EQUIP_SLOTS) return;
    m_itemIds[equip.slot] = equip.itemId;
    m_dyes[equip.slot] = equip.dye;
    ApplySlot(equip.slot);
}

void CDollFigure::SetCompositeItem(const DollCompositeItem& item) {
    if (EnsurePlayer() && CpsIsItemComposite(item.compositeId))
        CpsSetItem(m_composite, item.compositeId, item.dye, item.material);
}

void CDollFigure::SetHiddenParts(uint32_t mask) {
    m_hiddenParts = mask;
    if (EnsurePlayer()) ApplyHiddenParts();
}

void CDollFigure::SetTabard(const std::optional<GuildTabard>& tabard) {
    m_tabard = tabard;
    if (EnsurePlayer()) ApplyTeamColors();
}

void CDollFigure::SetTeamColor(uint32_t teamColorId) {
    const bool isNew = std::exchange(m_teamColorId, teamColorId) != teamColorId;
    if (EnsurePlayer() && isNew) ApplyTeamColors();
}

void CDollFigure::ChangeFlags(const DollFlagChange& change) {
    const uint32_t before = std::exchange(m_flags, (m_flags & ~change.clear) | change.set);
    const uint32_t changed = before ^ m_flags;
    if (m_isPlayer && changed & DOLL_FLAG_NO_TEAM_COLORS) ApplyTeamColors();
    for (const auto& hideable : HIDEABLE_SLOTS)
        if (changed & hideable.dollFlag) ApplySlot(hideable.slot);
}

void CDollFigure::SetAlpha(uint8_t alpha) {
    m_alpha = alpha;
    if (m_model) ModelSetAlpha(m_model, alpha);
}

bool CDollFigure::EnsurePlayer() {
    if (!m_composite) CreatePlayerComposite();
    return m_isPlayer;
}

void CDollFigure::CreatePlayerComposite() {
    const uint32_t flags = CPS_CREATE_FULL_DETAIL | CPS_CREATE_LOADED_LINKS |
                           (m_styles & DOLL_STYLE_ALT_COMPOSITE ? uint32_t{CPS_CREATE_ALT_SKELETON} : 0);
    const uint32_t anybody = CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, CHAR_PROFESSION_MASON);
    m_isPlayer = true;
    Show(CpsCreatePlayer(flags, m_styles & DOLL_STYLE_TEXTURE_RES ? CPS_RESOLUTION_HALF : CPS_RESOLUTION_FULL,
                         m_appearance ? m_appearance : anybody, {}));
    ApplyTeamColors();
    if (m_hiddenParts) ApplyHiddenParts();
}

void CDollFigure::Show(const HComposite& composite) {
    m_composite = composite;
    m_model = CpsGetModel(composite);
    ModelSetAlpha(m_model, m_alpha);
    for (uint32_t& itemId : m_itemIds)
        if (!ItemCliValidate(itemId)) itemId = 0;
    for (uint32_t slot = 0; slot < ITEM_EQUIP_SLOTS; ++slot) ApplySlot(slot);
    if (m_styles & DOLL_STYLE_NORMALIZE_HEIGHT) {
        constexpr float NORMAL_HEIGHT = 72;
        const ModelBounds bounds = ModelGetBoundingCylinder(m_model, m_isCloseUp);
        if (const float scale = NORMAL_HEIGHT / (bounds.upper - bounds.lower); ModelIsScale(scale))
            ModelSetScale(m_model, scale);
    }
    ApplySlot(ITEM_EQUIP_PRIMARY_HAND, UI_CHAR_MODEL_CUT);
}

void CDollFigure::ApplySlot(uint32_t slot, uint32_t modelFlags) const {
    if (!m_composite || (!m_isPlayer && !GmItemIsHandMask(1u << slot))) return;
    for (const auto& hideable : HIDEABLE_SLOTS)
        if (m_flags & hideable.dollFlag) modelFlags |= hideable.modelFlag;
    UiCharModelSetEquipSlot(m_composite, m_itemIds, m_dyes, slot, modelFlags);
}

void CDollFigure::ApplyHiddenParts() const {
    CpsSetVisibility(m_composite, ~m_hiddenParts, m_hiddenParts, ~m_hiddenParts, m_hiddenParts);
}

void CDollFigure::ApplyTeamColors() const {
    if (m_flags & DOLL_FLAG_NO_TEAM_COLORS || (!m_tabard && !m_teamColorId))
        CpsClearEmblem(m_composite);
    else if (m_tabard)
        CpsSetTabard(m_composite, *m_tabard, m_teamColorId);
    else
        CpsSetTeamColor(m_composite, m_teamColorId);
}
