// The guild's window: invitations for whoever has no guild, and else the guild's four pages. On the
// interactive thread.
//
//     panels.whileLoggedIn.Add(GuildContextCreate);
//     panels.dialogs[DLG_GUILD] = &GuildContextProc;
#pragma once

#include <memory>

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> GuildContextProc;

// What the window remembers while it is closed. One at a time; without it, it remembers nothing.
[[nodiscard]] std::shared_ptr<void> GuildContextCreate();
