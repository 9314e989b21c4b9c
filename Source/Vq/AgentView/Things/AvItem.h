// The view of an item on the ground. It may be hidden until its source drops it. When the item is picked up,
// the view outlasts the agent until the hand has reached it.
#pragma once

#include "Vq/AgentView/Core/AvAgent.h"
#include "Vq/Item/ItemData.h"

class CAvItem final : public CAvAgent {
public:
    // The item client must know the item.
    CAvItem(AvScene& scene, AgentId agent, uint32_t item);

    void Update(float seconds) override;
    void CollectModels(bool isVisible, float seconds, TArray<HGrModel>& models) override;
    std::optional<float> FilterTest(uint32_t filter) const override;

    uint32_t GetItemId() const { return m_item; }
    void Rebuild();
    // The character for whom the item is reserved; 0 for anyone.
    void SetOwner(AgentId owner);
    // Call it when the item's owner or the controlled character has changed.
    void ApplyOwnerState();

    void ShowDrop();
    void StartPickUp(AgentId picker);
    bool IsBeingPickedUp() const { return m_state == STATE_PICKED_UP; }
    void AnnouncePickUp() const;

private:
    AvNameTag GetNameTag(bool withDetail) override;
    AvCylinder GetPickCylinder() const override;
    void OnTrigger(AvTrigger&) override { Land(); }

    void Land();
    bool IsKeptForAnother() const;

    const uint32_t m_item;
    ItemData m_data;
    AgentId m_owner = 0;
    enum { STATE_HIDDEN, STATE_LYING, STATE_PICKED_UP } m_state = STATE_HIDDEN;
    bool m_isAwaited = false;  // its file is being downloaded
    HModel m_carrier;          // throws the item; null once it has landed
    HModel m_groundMarker;
};
