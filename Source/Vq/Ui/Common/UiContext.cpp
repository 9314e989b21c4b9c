#include "Vq/Ui/Common/UiContext.h"

#include "Base/Rtl/Time.h"
#include "Vq/Ui/Screen/UiScreens.h"

static UiContext* s_context;

UiContext::UiContext() {
    ASSERT(!s_context);
    s_context = this;
    Start();
}

UiContext::~UiContext() {
    m_gameContext.reset();
    s_context = nullptr;
}

void UiContext::SetAccount(const NetGuid& key) {
    // The time before the log-in doesn't count as playing time.
    loginMinute = reminderMinute = TimeGetMinutes();
    if (std::exchange(m_account, key) != key) Start();
}

void UiContext::SetCharacter(const NetGuid& id) {
    if (std::exchange(m_character, id) != id) StartPanels();
}

void UiContext::Start() {
    DistrictCountsClear();
    StartPanels();
}

void UiContext::StartPanels() {
    m_gameContext.reset();
    if (UiScreensGet().createGameContext) m_gameContext = UiScreensGet().createGameContext();
}

UiContext& UiContextGet() {
    ASSERT(s_context);
    return *s_context;
}
