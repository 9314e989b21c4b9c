// The character window: an agent's portrait, professions and attributes, and pages about the player's
// character. In the touch layout it has parts of the deck builder too, and shows the same agent as that. On
// the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

extern const TFrameProc<> AttribFrameProc;
inline constexpr GmDialog<> DLG_ATTRIBUTES({
    .name = u"Attributes",
    .title = TEXT_DLG_ATTRIBUTES,
    .place = {4, 240, 384, 424, FRAME_FORM_LEFT | FRAME_FORM_TOP, {300, 230}},
    .options = DLG_OPTION_REMEMBERED | DLG_OPTION_PAGE,
    .key = CONST_KEY_PANEL_ATTRIBUTES,
    .menu = {.place = 45,
             .name = TEXT_START_ATTRIBUTES,
             .icon = 0,
             .pref = PREF_WINDOW_ICON_ATTRIBUTES,
             .rules = GM_MENU_NEEDS_CHARACTER | GM_MENU_NEEDS_OWN_GEAR},
    .pref = PREF_WINDOW_ATTRIBUTES,
});
