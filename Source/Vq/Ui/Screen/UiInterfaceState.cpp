#include "Vq/Ui/Screen/UiInterfaceState.h"

UiInterfaceState::UiInterfaceState(uint32_t count) {
    while (m_links.Count() < count) m_links.Add({});
}

void UiInterfaceState::Set(uint32_t state) {
    ASSERT(IsValid(state));
    m_current = state;
}

void UiInterfaceState::SetBackOf(uint32_t from, uint32_t to) {
    ASSERT(IsValid(from) && from != to);
    m_links[from].back = to;
}

void UiInterfaceState::SetForwardOf(uint32_t from, uint32_t to) {
    ASSERT(IsValid(from) && from != to);
    m_links[from].forward = to;
}

bool UiInterfaceState::Change(uint32_t state) {
    if (state == m_current) return false;
    const uint32_t forward = GetForward();
    if (IsValid(forward)) SetBackOf(forward, state);
    SetForwardOf(state, forward);
    m_current = state;
    return true;
}

uint32_t UiInterfaceState::GoForward() {
    Set(GetForward());
    return m_current;
}

uint32_t UiInterfaceState::GoBack() {
    const uint32_t back = GetBack();
    SetForwardOf(back, m_current);
    m_current = back;
    return m_current;
}
