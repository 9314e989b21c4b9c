// What the user's locale says. The program's own locale stays the neutral one, so that numbers in files and
// messages look the same everywhere.
#pragma once

#include <cstdint>

// The game language that fits best: 0 English, 1 Korean, 2 French, 3 German, 4 Italian, 5 Spanish,
// 6 traditional Chinese, 7 simplified Chinese, 8 Japanese, 9 Polish, 10 Russian.
int OsGetUserLanguage();
// The territory that the user's country suggests: 0 for North America, 1 for Korea, else −1.
int OsGetUserTerritory();
// Which characters the user's language needs, for texts that come in several forms: 1 Western European, 2
// Korean, 3 traditional Chinese, 4 simplified Chinese, 5 Japanese, 6 Central European, 7 Cyrillic, 0 others.
int OsGetCodePageCharset();

enum ETimeFormat : uint32_t {
    TIME_FORMAT_24_HOURS = 1,
    TIME_FORMAT_AM_PM = 2,
    TIME_FORMAT_LEADING_ZERO = 4,
};
uint32_t OsTimeGetFormatFlags();
