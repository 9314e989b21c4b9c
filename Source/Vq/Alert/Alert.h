// Alerts: messages in the desktop's message box, for when the game's own interface can't show them. Texts are
// UTF-8. The functions wait for the player. On the interactive thread.
//
//     AlertShow(ConstTxtEmbGet(TEXTEMB_VIDEO_REVERT_FAILED));
//     if (!AlertShowWithCheck(ConstTxtEmbGet(TEXTEMB_VIDEO_UNSUPPORTED), "Graphics")) EventQuit();
#pragma once

#include "Base/Os/Window/MessageBox.h"

// For unattended runs: alerts go only to the terminal, and every question is answered with no.
void AlertSetUnattended();

void AlertShow(std::string_view text, EMessageBoxIcon style = MESSAGE_BOX_ERROR);
// Asks whether to continue.
bool AlertShowWithCheck(std::string_view text, const std::string& caption,
                        EMessageBoxIcon style = MESSAGE_BOX_WARNING);
