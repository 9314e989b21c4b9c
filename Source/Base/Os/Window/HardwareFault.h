// What the player sees when OsCheckHardware has found a fault (see Base/Os/Hardware.h).
#pragma once

#include <string_view>

// The program's name in the message's title.
void OsSetAppCaption(std::u16string_view caption);

// Says so in a message of the desktop, and ends the process at once: a machine that forgets or miscomputes
// should write nothing more. First thread only.
[[noreturn]] void OsReportHardwareFault();
