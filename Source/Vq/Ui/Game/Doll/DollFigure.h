// The person that a doll shows: a player, built when first needed, or a given composite. The player's
// settings are kept while a composite is shown.
#pragma once

#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"

class CDollFigure {
public:
    explicit CDollFigure(uint32_t dollStyles = 0) : m_styles(dollStyles) {}

    // Null without a composite or player.
    const HModel& GetModel() const { return m_model; }
    // As CpsIsDressed and CpsIsComplete.
    bool IsDressed() const;
    bool IsComplete() const;
    uint32_t GetAppearance() const { return m_appearance; }
    bool IsHidden() const { return m_hiddenParts == DOLL_HIDE_ALL; }
    bool IsCloseUp() const { return m_isCloseUp; }

    void SetAppearance(uint32_t appearance);
    void SetComposite(const HComposite& composite);
    void SetCloseUp() { m_isCloseUp = true; }
    void SetEquipSlot(const DollEquipSlot& equip);
    void SetCompositeItem(const DollCompositeItem& item);
    void SetHiddenParts(uint32_t mask);
    void SetTabard(const std::optional<GuildTabard>& tabard);
    void SetTeamColor(uint32_t teamColorId);
    void ChangeFlags(const DollFlagChange& change);
    void SetAlpha(uint8_t alpha);

private:
    // Builds the player if nobody is shown. Returns false while a given composite is shown.
    bool EnsurePlayer();
    void CreatePlayerComposite();
    void Show(const HComposite& composite);
    void ApplySlot(uint32_t slot, uint32_t modelFlags = 0) const;
    void ApplyHiddenParts() const;
    void ApplyTeamColors() const;

    uint32_t m_styles;
    HComposite m_composite;
    HModel m_model;
    bool m_isPlayer = false, m_isCloseUp = false;
    uint8_t m_alpha = 255;
    uint32_t m_appearance = 0, m_hiddenParts = 0, m_teamColorId = 0, m_flags = 0;
    std::array<uint32_t, ITEM_EQUIP_SLOTS> m_itemIds = {};
    std::array<uint16_t, ITEM_EQUIP_SLOTS> m_dyes = {};
    std::optional<GuildTabard> m_tabard;
};
