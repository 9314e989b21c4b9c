// What a list says as long as it has no rows. To be called whenever these have changed.
//
//     GmListShowEmpty(Child(INVITES), TEXT_GUILD_INVITES_NONE);
#pragma once

#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Text/CodedString.h"

// The list is the page of a view.
void GmListShowEmpty(FrameId view, TextId words);
