#include "Base/Services/Url.h"

#include <algorithm>

#include "Base/Os/Exe.h"
#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"

namespace {

constexpr const char* LANGUAGES[] = {"en",      "ko",      "fr", "de", "it", "es",
                                     "zh-hant", "zh-hans", "ja", "pl", "ru"};
// For whoever runs the game's servers to change. The wiki's host must start with "wiki.".
constexpr const char* LINK_ADDRESS = "https://www.tessarine.example/%s/link/%u";
constexpr const char* WIKI_ADDRESS = "https://wiki.tessarine.example/%s/";

const char* s_language = LANGUAGES[0];

}  // namespace

void UrlSetLanguage(int language) {
    s_language = LANGUAGES[language > 0 && language < static_cast<int>(std::size(LANGUAGES)) ? language : 0];
}

std::string UrlGet(uint32_t urlId) {
    ASSERT(urlId < URL_IDS);
    if (urlId == URL_ID_NONE) return {};
    return urlId == URL_ID_WIKI ? StrPrintf(WIKI_ADDRESS, s_language)
                                : StrPrintf(LINK_ADDRESS, s_language, urlId);
}

std::string UrlGetPage(uint32_t urlId, std::string_view page) {
    ASSERT(urlId != URL_ID_NONE);
    return UrlGet(urlId).append(page);
}

std::string UrlGetSearch(std::u16string_view searchText) {
    ASSERT(!searchText.empty());
    return UrlGet(URL_ID_WIKI) + "?search=" + UrlEncode(StrToUtf8(searchText));
}

std::string UrlEncode(std::string_view text) {
    std::string encoded;
    for (const char c : text) {
        if ((c >= '0' && c <= '9') || (StrCharToUpper(c) >= 'A' && StrCharToUpper(c) <= 'Z') || c == '_')
            encoded += c;
        else if (c == ' ')
            encoded += '+';
        else
            StrAppendf(encoded, "%%%02X", static_cast<uint8_t>(c));
    }
    return encoded;
}

bool UrlOpenText(std::string_view address) {
    const bool isWeb = address.starts_with("http://") || address.starts_with("https://");
    const bool isClean =
        std::all_of(address.begin(), address.end(), [](char c) { return c > ' ' && c < 127; });
    if (!isWeb || !isClean) {
        LogPrintf(LOG_ERROR, "\"%s\" is no web address to open", address);
        return false;
    }
    return ExeStart({"xdg-open", std::string(address)});
}
