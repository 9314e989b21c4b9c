// The guild's window: four pages or, for a player without a guild, the invitations to one. On the interactive
// thread.
//
//     panels.whileLoggedIn.Add(GuildContextCreate);
#pragma once

#include <memory>

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

extern const TFrameProc<> GuildContextProc;
inline constexpr GmDialog<> DLG_GUILD({
    .name = u"Guild",
    .title = TEXT_DLG_GUILD,
    .place = {286, 50, 460, 424, FRAME_FORM_LEFT | FRAME_FORM_TOP, {420, 260}},
    .options = DLG_OPTION_REMEMBERED | DLG_OPTION_PAGE,
    .key = CONST_KEY_PANEL_GUILD,
    .menu = {.place = 24, .name = TEXT_START_GUILD, .icon = 7, .pref = PREF_WINDOW_ICON_GUILD},
    .pref = PREF_WINDOW_GUILD,
});

// Keeps what the window remembers while it is closed. Only one may exist; without it the window remembers
// nothing.
[[nodiscard]] std::shared_ptr<void> GuildContextCreate();
