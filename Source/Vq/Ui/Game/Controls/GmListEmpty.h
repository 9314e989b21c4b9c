// Shows a text in a list as long as it has no rows. To be called whenever the rows have changed.
//
//     GmListShowEmpty(Child(INVITES), TEXT_GUILD_INVITES_NONE);
#pragma once

#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Text/CodedString.h"

// `view` is the view whose page is the list.
void GmListShowEmpty(FrameId view, TextId words);
