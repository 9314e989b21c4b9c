// The children of a screen with several pages, as a table. Each is made when it is first needed, and then
// only shown and hidden, so that it keeps what the player has entered.
//
//     constexpr UiPageChild CHILDREN[] = {
//         {NAME, u"Name", UiPages(PAGE_NAME), [] { return NamePageProc(); }, 0, UI_PAGE_CHILD_FOCUS},
//     };
//     UiPageChildrenShow(m_frame, CHILDREN, m_pages);
#pragma once

#include "Engine/Frame/Frame.h"
#include "Vq/Ui/Screen/UiInterfaceState.h"

enum EUiPageChildFlags : uint32_t {
    UI_PAGE_CHILD_FOCUS = 0x1,  // takes the keyboard, unless that is inside it already
    UI_PAGE_CHILD_NEXT = 0x2,   // is enabled only while the page leads somewhere
    UI_PAGE_CHILD_FADE = 0x4,   // fades in and out, and is disabled while it is out
};

template <class... Pages>
constexpr uint32_t UiPages(Pages... pages) {
    return ((1u << pages) | ...);
}
constexpr uint32_t UI_PAGES_ALL = ~0u;

struct UiPageChild {
    uint32_t code;
    std::u16string_view name;
    uint32_t pages;  // that show it, one bit each
    FrameRecipe (*getRecipe)();
    uint32_t styles = 0;
    uint32_t flags = 0;  // EUiPageChildFlags
    int32_t layer = 0;
};

void UiPageChildrenShow(FrameId screen, std::span<const UiPageChild> children, const UiInterfaceState& pages);
