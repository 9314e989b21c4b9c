// What every composite has: a model, nine slots for items, and the models of those that are held or worn as
// they are. A monster's composite is no more than this.
#pragma once

#include "Vq/Composite/CpsApi.h"
#include "Vq/Item/ItemData.h"

// None when the item looks as it was painted.
std::optional<GrColorAdjust> CpsGetDye(const ItemData& item);

class CIComposite : public CHandleObject {
public:
    explicit CIComposite(HModel model);
    ~CIComposite() override;

    static std::span<CIComposite* const> GetAll();
    // Updates those that have work left, as many as a frame has time for.
    static void UpdatePending();

    const HModel& GetModel() const { return m_model; }

    void SetSlotItem(EItemEquipSlot slot, ItemId item, const ItemData& data, uint16_t dye);
    void SetItemData(ItemId item, const ItemData& data);
    ItemId GetSlotItem(EItemEquipSlot slot) const { return m_slots[slot].item; }
    HModel GetSlotModel(EItemEquipSlot slot, bool second) const;
    virtual uint32_t GetItemClassFlags(EItemEquipSlot slot) const;
    virtual bool IsDressed() const { return true; }

protected:
    enum EProgress { FINISHED, WAITING };

    // As the slot is shown: in the dye that it was given, or as a piece of the costume. No file id when
    // empty.
    const ItemData& GetShown(EItemEquipSlot slot) const { return m_slots[slot].shown; }
    void Queue();

    // Both show or hide what GetShown says. Applying an item again gives it its new dye.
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
        uint16_t dye = 0;  // in place of the item's own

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
