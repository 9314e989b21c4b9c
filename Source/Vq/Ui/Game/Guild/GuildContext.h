// The guild's window: four pages or, for a player without a guild, the invitations to one. On the interactive
// thread.
//
//     panels.whileLoggedIn.Add(GuildContextCreate);
//     panels.dialogs[DLG_GUILD] = &GuildContextProc;
#pragma once

#include <memory>

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> GuildContextProc;

// Keeps what the window remembers while it is closed. Only one may exist; without it the window remembers
// nothing.
[[nodiscard]] std::shared_ptr<void> GuildContextCreate();
