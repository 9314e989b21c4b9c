// The desktop's own message box, which needs neither a window nor the graphics device. First thread only.
#pragma once

#include <optional>
#include <span>
#include <string>

enum EMessageBoxIcon { MESSAGE_BOX_ERROR, MESSAGE_BOX_WARNING, MESSAGE_BOX_INFORMATION };

// Waits for the player, and returns the index of the button. Enter presses the first; Escape and closing the
// box count as the last. Without a desktop there is no answer.
std::optional<size_t> WindowShowMessageBox(const std::string& caption, std::string text, EMessageBoxIcon icon,
                                           std::span<const char* const> buttons);

// The box that is open, if any, ends without an answer. For signal handlers: nobody else looks, while the
// player is asked, whether the program must end.
void WindowCloseMessageBox();
