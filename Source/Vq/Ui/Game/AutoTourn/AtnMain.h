// The tournaments' window: a page that lists all tournaments, and one with the parties of a tournament. The
// parameter is the agent who offers them; his name is the title. On the interactive thread.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

extern const TFrameProc<AgentId> AtnMainProc;
inline constexpr GmDialog<AgentId> DLG_AUTO_TOURN(
    {
        .name = u"AutoTourn",
        .place = {.width = 620, .height = 540, .least = {330, 0}},
        .pref = PREF_WINDOW_AUTO_TOURN,
    },
    &UI_MSG_OPEN_AUTO_TOURNAMENTS);

class IGmView;

// Opens the window for the player, on the page of a tournament if he has chosen one.
void AtnJoin(IGmView& view);
