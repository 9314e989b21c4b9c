// What is known about this installation, for all accounts that play here: an INI file in the user's
// configuration folder with a section for each program. Preferences are something else: see Vq/Pref.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Base/Rtl/Result.h"

// Empty when there is no such value.
std::u16string OsRegReadProgramString(std::u16string_view program, std::u16string_view name);

int32_t InGetTerritory();  // −1 when none was chosen
Result<void> InSetTerritory(int32_t territory);
