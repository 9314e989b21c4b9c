// A player's composite: a body of eight components. A piece of armour can replace or cover each.
#pragma once

#include "Vq/Composite/CpsAppearance.h"
#include "Vq/Composite/CpsBase.h"
#include "Vq/Composite/CpsComponent.h"

class CICompositePlayer final : public CIComposite {
public:
    CICompositePlayer(const CpsBody& body, uint32_t flags, ECpsResolution resolution, uint32_t appearance,
                      const Coord3f& position);

    // The model file of a piece of armour for a wearer of this sex.
    static FileId GetCompositeGeometry(uint32_t compositeId, ECharSex sex);
    static HModel CreateItemModel(const ItemData& item, ECharSex sex, const Coord3f& position);

    ECharSex GetSex() const { return m_body.sex; }
    CpsSummary GetSummary() const;
    uint32_t GetItemClassFlags(EItemEquipSlot slot) const override;
    bool IsDressed() const override;

    bool SetAppearance(uint32_t appearance);
    void SetItem(const ItemData& item);
    void ClearItems();
    void SetVisibility(uint32_t showBase, uint32_t hideBase, uint32_t showItem, uint32_t hideItem);
    void SetEmblem(uint32_t teamColorId, const GuildTabard* tabard);
    void ClearEmblem();

private:
    using Components = std::array<CCompositeComponent, COMPOSITE_COMPONENTS>;

    void ApplyItem(EItemEquipSlot slot) override;
    void RemoveItem(EItemEquipSlot slot) override;
    EProgress Update() override;
    bool HasHeavyWork() const override { return m_retextureMask; }
    bool AcceptLinkModel(const HModel& model) const override;
    uint32_t GetProfession() const override { return m_body.profession; }

    void BuildBase();
    void SetComponent(Components& components, ECompositeComponent component, uint32_t compositeId);
    void Invalidate(uint32_t components);
    uint32_t GetHiddenByCostume() const;
    // Null if the component is empty or hidden.
    const CpsRecord* FindShown(const Components& components, uint32_t visible, uint32_t component) const;
    void Paint();
    void Combine();

    const CpsBody m_body;
    const uint32_t m_flags;
    const ECpsResolution m_resolution;
    uint32_t m_appearance;

    Components m_componentBase, m_componentItem;
    std::array<uint32_t, COMPOSITE_COMPONENTS> m_itemClassFlags = {};
    // Masks with a bit for each component.
    uint32_t m_baseVisible = ~0u, m_itemVisible = ~0u, m_hiddenByCostume = 0;
    uint32_t m_retextureMask = 0;
    bool m_mustCombine = true;
    TArray<FileId> m_parts;  // that the model consists of
};
