// Alerts: what the player must read although the game's own interface can't show it, in the desktop's message
// box. Texts are UTF-8. They wait for the player, and belong to the interactive thread.
//
//     AlertShow(ConstTxtEmbGet(TEXTEMB_VIDEO_REVERT_FAILED));
//     if (!AlertShowWithCheck(ConstTxtEmbGet(TEXTEMB_VIDEO_UNSUPPORTED), "Graphics")) EventQuit();
#pragma once

#include "Base/Os/Window/MessageBox.h"

// For runs that nobody watches: from now on alerts only go to the terminal, and every question is answered
// with no.
void AlertSetUnattended();

void AlertShow(std::string_view text, EMessageBoxIcon style = MESSAGE_BOX_ERROR);
// Also asks whether to continue.
bool AlertShowWithCheck(std::string_view text, const std::string& caption,
                        EMessageBoxIcon style = MESSAGE_BOX_WARNING);
