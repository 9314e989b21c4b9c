// What the interface keeps for the account that is logged in. The root owns it; on the interactive thread.
#pragma once

#include "Vq/Ui/Common/DistrictCounts.h"

class UiContext {
public:
    UiContext();
    ~UiContext();

    // Another account starts everything anew.
    void SetAccount(const NetGuid& key);
    // Another character starts the game's panels anew, of which none is there yet.
    void SetCharacter(const NetGuid& id);
    const NetGuid& GetAccount() const { return m_account; }

    // By TimeGetMinutes.
    uint32_t loginMinute = 0, reminderMinute = 0;

private:
    void Start();
    void StartPanels();

    NetGuid m_account = {}, m_character = {};
    CDistrictCounts m_districtCounts;
    std::shared_ptr<void> m_gameContext;
};

// While there is one.
UiContext& UiContextGet();
