// The base of all composites: a model, nine slots for items, and the linked models of items that are shown as
// they are. A monster's composite has nothing else.
#pragma once

#include "Vq/Composite/CpsApi.h"
#include "Vq/Item/ItemData.h"

// Nothing if the item isn't dyed.
std::optional<GrColorAdjust> CpsGetDye(const ItemData& item);

class CIComposite : public CHandleObject {
public:
    explicit CIComposite(HModel model);
    ~CIComposite() override;

    static std::span<CIComposite* const> GetAll();
    // Updates composites with waiting work, as many as the frame has time for.
    static void UpdatePending();

    const HModel& GetModel() const { return m_model; }

    void SetSlotItem(EItemEquipSlot slot, ItemId item, const ItemData& data, uint16_t dye);
    void SetItemData(ItemId item, const ItemData& data);
    ItemId GetSlotItem(EItemEquipSlot slot) const { return m_slots[slot].item; }
    HModel GetSlotModel(EItemEquipSlot slot, bool second) const;
    virtual uint32_t GetItemClassFlags(EItemEquipSlot slot) const;
    virtual bool IsDressed() const { return true; }
    bool IsComplete() const { return !m_isQueued; }

protected:
    enum EProgress { FINISHED, WAITING };

    // The item as the slot shows it: with its dye, or as a piece of the costume. File id 0 for an empty slot.
    const ItemData& GetShown(EItemEquipSlot slot) const { return m_slots[slot].shown; }
    void Queue();

    // Both update what GetShown returns. Applying an item again changes its dye.
    virtual void ApplyItem(EItemEquipSlot slot);
    virtual void RemoveItem(EItemEquipSlot slot);
    virtual EProgress Update();
    virtual bool HasHeavyWork() const { return false; }
    virtual bool AcceptLinkModel(const HModel&) const { return true; }
    virtual uint32_t GetProfession() const { return 0; }

private:
    struct Slot {
        ItemId item = 0;
        ItemData data = {}, shown = {};
        uint16_t dye = 0;  // replaces the item's own

        ItemData GetDyed() const;
    };
    struct Link {
        EItemEquipSlot slot = ITEM_EQUIP_NONE;
        HModel model;
        bool isDirty = false;
    };
    static constexpr uint32_t LINKS = 4;

    uint32_t FindCostumePiece(EItemEquipSlot slot) const;
    ItemData Resolve(EItemEquipSlot slot) const;
    void ShowSlots();
    void Relink(uint32_t index);

    const HModel m_model;
    std::array<Slot, ITEM_EQUIP_SLOTS> m_slots;
    std::array<Link, LINKS> m_links;
    bool m_isQueued = false;
};
