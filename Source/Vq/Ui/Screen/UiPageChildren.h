// The children of a screen with several pages, as a table. Each child is created when it is first needed, and
// afterwards only shown and hidden, so that it keeps what the player has entered.
//
//     constexpr UiPageChild CHILDREN[] = {
//         {NAME, u"Name", UiPages(PAGE_NAME), [] { return NamePageProc(); }, 0, UI_PAGE_CHILD_FOCUS},
//     };
//     UiPageChildrenShow(m_frame, CHILDREN, m_pages);
//
// Data that several children need, such as a model, is passed to each recipe:
//
//     constexpr TUiPageChild<CWizard*> CHILDREN[] = {{NAME, …, [](CWizard* wizard) { return NameProc(wizard); }}};
//     UiPageChildrenShow(m_frame, CHILDREN, m_pages, &m_wizard);
#pragma once

#include <functional>

#include "Engine/Frame/Frame.h"
#include "Vq/Ui/Screen/UiInterfaceState.h"

enum EUiPageChildFlags : uint32_t {
    UI_PAGE_CHILD_FOCUS = 0x1,  // takes the keyboard focus, unless a child of it has that
    UI_PAGE_CHILD_NEXT = 0x2,   // enabled only while the page has a next one
    UI_PAGE_CHILD_FADE = 0x4,   // fades in and out; disabled while it is hidden
};

template <class... Pages>
constexpr uint32_t UiPages(Pages... pages) {
    return ((1u << pages) | ...);
}
constexpr uint32_t UI_PAGES_ALL = ~0u;

template <class... Common>
struct TUiPageChild {
    uint32_t code;
    std::u16string_view name;
    uint32_t pages;  // the pages that show the child, one bit each
    FrameRecipe (*getRecipe)(Common...);
    uint32_t styles = 0;
    uint32_t flags = 0;  // EUiPageChildFlags
    int32_t layer = 0;
};
using UiPageChild = TUiPageChild<>;

// Shows or hides a single child. `getRecipe` replaces the row's.
void UiPageChildShow(FrameId screen, const UiPageChild& row, const UiInterfaceState& pages,
                     const std::function<FrameRecipe()>& getRecipe);

template <class Children, class... Common>
void UiPageChildrenShow(FrameId screen, const Children& children, const UiInterfaceState& pages,
                        Common... common) {
    for (const auto& row : children)
        UiPageChildShow(screen, {row.code, row.name, row.pages, nullptr, row.styles, row.flags, row.layer},
                        pages, [&] { return row.getRecipe(common...); });
}
