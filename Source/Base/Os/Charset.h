// Which ideographs the national character sets hold, as the system's converters (iconv) know them. Any thread
// may ask; the first question about a set takes a few milliseconds.
#pragma once

enum ECharset {
    CHARSET_GB2312,    // simplified Chinese
    CHARSET_BIG5,      // traditional Chinese
    CHARSET_JIS_0208,  // Japanese
};

constexpr char16_t CHARSET_IDEOGRAPH_FIRST = 0x4E00, CHARSET_IDEOGRAPH_LAST = 0x9FA5;

// False for all but the unified ideographs. A set that the system lacks holds all of them.
bool OsCharsetHasIdeograph(ECharset charset, char16_t c);
