// The pages (states) of a wizard or the store: which one is shown, and where Back and Next lead. States are
// numbers below `count`; any other number is fatal.
//
//     UiInterfaceState m_pages{PAGES, PAGE_WELCOME};
//     m_pages.SetForwardOf(PAGE_WELCOME, PAGE_NAME);
//     m_pages.SetBackOf(PAGE_NAME, PAGE_WELCOME);
//     Show(m_pages.GoForward());
#pragma once

#include "Base/Rtl/Array.h"

class UiInterfaceState {
public:
    static constexpr uint32_t NONE = UINT32_MAX;

    // Starts without links, and without a current state until Set.
    explicit UiInterfaceState(uint32_t count);
    UiInterfaceState(uint32_t count, uint32_t start) : UiInterfaceState(count) { Set(start); }

    bool IsValid(uint32_t state) const { return state < m_links.Count(); }
    uint32_t Get() const { return m_current; }
    void Set(uint32_t state);

    uint32_t GetBack() const { return m_links[m_current].back; }
    uint32_t GetForward() const { return m_links[m_current].forward; }
    // A link may lead to NONE, but not to its own state.
    void SetBack(uint32_t to) { SetBackOf(m_current, to); }
    void SetBackOf(uint32_t from, uint32_t to);
    void SetForwardOf(uint32_t from, uint32_t to);

    // Replaces the current state on the way forward. False when `state` is the current one.
    bool Change(uint32_t state);
    // Both return the new state. GoForward after GoBack returns to the former state.
    uint32_t GoForward();
    uint32_t GoBack();

private:
    struct Links {
        uint32_t back = NONE, forward = NONE;
    };

    TArray<Links> m_links;
    uint32_t m_current = NONE;
};
