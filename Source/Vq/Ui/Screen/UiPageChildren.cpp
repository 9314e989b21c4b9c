#include "Vq/Ui/Screen/UiPageChildren.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameKey.h"

void UiPageChildShow(FrameId screen, const UiPageChild& row, const UiInterfaceState& pages,
                     const std::function<FrameRecipe()>& getRecipe) {
    ASSERT(pages.IsValid(pages.Get()));
    const bool isShown = row.pages & UiPages(pages.Get());
    FrameId child = FrameGetChild(screen, row.code);
    if (!child && !isShown) return;
    if (!child) {
        child = FrameCreate(screen, row.styles, row.code, getRecipe(), row.name);
        FrameSetLayer(child, row.layer);
        if (row.flags & UI_PAGE_CHILD_FADE) FrameSetOpacity(child, 0);
    }
    if (row.flags & UI_PAGE_CHILD_FADE) {
        constexpr float fadeSeconds = 0.25f;
        FrameFadeOpacity(child, !isShown, isShown, fadeSeconds);
        FrameEnable(child, isShown);
    } else {
        FrameShow(child, isShown);
    }
    if (row.flags & UI_PAGE_CHILD_NEXT)
        FrameEnable(child, FrameIsEnabled(screen) && pages.GetForward() != UiInterfaceState::NONE);
    if (isShown && row.flags & UI_PAGE_CHILD_FOCUS && !FrameContains(child, FrameGetFocus()))
        FrameSetFocus(child);
}
