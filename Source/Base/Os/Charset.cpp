#include "Base/Os/Charset.h"

#include <iconv.h>

#include <bitset>
#include <mutex>

#include "Base/Rtl/Log.h"

namespace {

constexpr const char* CONVERTERS[] = {"GB2312", "BIG5", "SHIFT_JIS"};  // by ECharset

using Ideographs = std::bitset<CHARSET_IDEOGRAPH_LAST - CHARSET_IDEOGRAPH_FIRST + 1>;

Ideographs FindIdeographs(const char* name) {
    Ideographs found;
    const iconv_t converter = iconv_open(name, "UTF-16LE");
    if (converter == reinterpret_cast<iconv_t>(-1)) {
        LogPrintf(LOG_ERROR, "This system doesn't know the character set %s", name);
        return found.set();
    }
    for (size_t i = 0; i < found.size(); ++i) {
        auto c = static_cast<char16_t>(CHARSET_IDEOGRAPH_FIRST + i);
        char converted[4];
        char *from = reinterpret_cast<char*>(&c), *to = converted;
        size_t fromBytes = sizeof(c), toBytes = sizeof(converted);
        found[i] = iconv(converter, &from, &fromBytes, &to, &toBytes) == 0;
    }
    iconv_close(converter);
    return found;
}

}  // namespace

bool OsCharsetHasIdeograph(ECharset charset, char16_t c) {
    if (c < CHARSET_IDEOGRAPH_FIRST || c > CHARSET_IDEOGRAPH_LAST) return false;
    static std::once_flag s_asked[std::size(CONVERTERS)];
    static Ideographs s_sets[std::size(CONVERTERS)];
    std::call_once(s_asked[charset], [charset] { s_sets[charset] = FindIdeographs(CONVERTERS[charset]); });
    return s_sets[charset][c - CHARSET_IDEOGRAPH_FIRST];
}
