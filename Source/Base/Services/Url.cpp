#include "Base/Services/Url.h"

#include <algorithm>

#include "Base/Os/Exe.h"
#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"

namespace {

constexpr const char* LANGUAGES[] = {"en",      "ko",      "fr", "de", "it", "es",
                                     "zh-hant", "zh-hans", "ja", "pl", "ru"};

// For whoever runs the game's servers to change.
std::string s_website = "https://www.tessarine.example", s_wiki = "https://wiki.tessarine.example";
const char* s_language = LANGUAGES[0];

bool IsWebAddress(std::string_view text) {
    const bool isWeb = text.starts_with("http://") || text.starts_with("https://");
    return isWeb && std::ranges::all_of(text, [](char c) { return c > ' ' && c < 127; });
}

}  // namespace

void UrlSetLanguage(int language) {
    s_language = LANGUAGES[language > 0 && language < static_cast<int>(std::size(LANGUAGES)) ? language : 0];
}

bool UrlSetWebsite(std::string_view address) {
    if (!IsWebAddress(address)) return false;
    const size_t hostAt = address.find("//") + 2;
    std::string_view host = address.substr(hostAt);
    if (host.starts_with("www.")) host.remove_prefix(4);
    s_website = address;
    s_wiki = std::string(address.substr(0, hostAt)).append("wiki.").append(host);
    return true;
}

std::string UrlGet(uint32_t urlId) {
    ASSERT(urlId < URL_IDS);
    if (urlId == URL_ID_NONE) return {};
    return urlId == URL_ID_WIKI ? StrPrintf("%s/%s/", s_wiki, s_language)
                                : StrPrintf("%s/%s/link/%u", s_website, s_language, urlId);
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

bool UrlOpenText(std::string_view address, std::function<void()> onFailed) {
    if (!IsWebAddress(address)) {
        LogPrintf(LOG_ERROR, "\"%s\" is no web address to open", address);
        return false;
    }
    return ExeStart({"xdg-open", std::string(address)}, 0, std::move(onFailed));
}
