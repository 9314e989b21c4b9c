// What the interface keeps for the account that is logged in. The root owns it; on the interactive thread.
#pragma once

#include "Vq/Ui/Common/DistrictCounts.h"

class UiContext {
public:
    UiContext();
    ~UiContext();

    // Drops what was kept for another account.
    void SetAccount(const NetGuid& key);
    // Drops the state of the game's panels if the character is another. No panel may exist then.
    void SetCharacter(const NetGuid& id);
    const NetGuid& GetAccount() const { return m_account; }

    // In minutes of TimeGetMinutes.
    uint32_t loginMinute = 0, reminderMinute = 0;

private:
    void Start();
    void StartPanels();

    NetGuid m_account = {}, m_character = {};
    CDistrictCounts m_districtCounts;
    std::shared_ptr<void> m_gameContext;
};

// Only while the root keeps a context.
UiContext& UiContextGet();
