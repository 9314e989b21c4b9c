// The view of an item that lies on the ground. It may be hidden until its source drops it, and it outlasts
// its agent until the hand that picks it up has reached it.
#pragma once

#include "Vq/AgentView/Core/AvAgent.h"
#include "Vq/Item/ItemData.h"

class CAvItem final : public CAvAgent {
public:
    // The item client knows the item.
    CAvItem(AvScene& scene, AgentId agent, uint32_t item);

    void Update(float seconds) override;
    void CollectModels(bool isVisible, float seconds, TArray<HGrModel>& models) override;
    std::optional<float> FilterTest(uint32_t filter) const override;

    uint32_t GetItemId() const { return m_item; }
    void Rebuild();
    // For whom it is kept; 0 for anyone.
    void SetOwner(AgentId owner);
    // After that, or who is controlled, has changed.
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
    bool m_isAwaited = false;  // its file is on the way
    HModel m_carrier;          // while it is being thrown
    HModel m_groundMarker;
};
