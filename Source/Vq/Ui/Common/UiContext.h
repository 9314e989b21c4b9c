// What the interface keeps for the account that is logged in. The root owns it; on the interactive thread.
#pragma once

#include "Vq/Ui/Common/DistrictCounts.h"

class UiContext {
public:
    UiContext();
    ~UiContext();

    // Another account starts everything anew.
    void SetAccount(const NetGuid& key);
    const NetGuid& GetAccount() const { return m_account; }

    // By TimeGetMinutes.
    uint32_t loginMinute = 0, reminderMinute = 0;

private:
    void Start();

    NetGuid m_account = {};
    CDistrictCounts m_districtCounts;
    std::shared_ptr<void> m_gameContext;
};

// While there is one.
UiContext& UiContextGet();
