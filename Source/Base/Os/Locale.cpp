#include "Base/Os/Locale.h"

#include <langinfo.h>
#include <locale.h>

#include <cstdlib>
#include <string>
#include <string_view>

namespace {

// Such as "de_CH.UTF-8"; the first variable that is set decides.
std::string_view UserLocale() {
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(variable); value && *value) return value;
    return {};
}

std::string_view Language() {
    const std::string_view locale = UserLocale();
    return locale.substr(0, locale.find_first_of("_.@"));
}

std::string_view Country() {
    const std::string_view locale = UserLocale();
    const size_t at = locale.find('_');
    return at == locale.npos ? std::string_view() : locale.substr(at + 1, 2);
}

}  // namespace

int OsGetUserLanguage() {
    static constexpr struct {
        std::string_view code;
        int language;
    } languages[] = {{"ko", 1}, {"fr", 2}, {"de", 3}, {"it", 4}, {"es", 5}, {"ca", 5},
                     {"eu", 5}, {"gl", 5}, {"zh", 6}, {"ja", 8}, {"pl", 9}, {"ru", 10}};
    for (const auto& [code, language] : languages) {
        if (Language() != code) continue;
        return code == "zh" && (Country() == "CN" || Country() == "SG") ? 7 : language;
    }
    return 0;
}

int OsGetUserTerritory() {
    const std::string_view country = Country();
    if (country == "US" || country == "CA") return 0;
    return country == "KR" ? 1 : -1;
}

int OsGetCodePageCharset() {
    switch (OsGetUserLanguage()) {
        case 1: return 2;
        case 6: return 3;
        case 7: return 4;
        case 8: return 5;
        default: break;
    }
    static constexpr struct {
        std::string_view languages;
        int charset;
    } groups[] = {{" bs cs hr hu pl ro sk sl sq ", 6},
                  {" be bg kk ky mk mn ru sr tg tt uk ", 7},
                  {" ar az el et fa he hy ka lt lv th tr ur uz vi ", 0}};
    for (const auto& [languages, charset] : groups)
        if (languages.find(" " + std::string(Language()) + " ") != languages.npos) return charset;
    return 1;
}

uint32_t OsTimeGetFormatFlags() {
    const locale_t locale = newlocale(LC_TIME_MASK, "", nullptr);
    if (!locale) return TIME_FORMAT_24_HOURS | TIME_FORMAT_LEADING_ZERO;
    const std::string_view format = nl_langinfo_l(T_FMT, locale);
    const bool twelveHours = format.find_first_of("rIlp") != format.npos;
    const uint32_t flags = twelveHours ? uint32_t(TIME_FORMAT_AM_PM)
                           : format.find('k') != format.npos
                               ? uint32_t(TIME_FORMAT_24_HOURS)
                               : TIME_FORMAT_24_HOURS | TIME_FORMAT_LEADING_ZERO;
    freelocale(locale);
    return flags;
}
