#include "Vq/Net/Cli/NetTerritory.h"

#include "Engine/Text/Text.h"

namespace {

constexpr uint32_t ONE_LANGUAGE[] = {TEXT_LANGUAGE_ENGLISH};
constexpr uint32_t EUROPEAN_LANGUAGES[] = {TEXT_LANGUAGE_ENGLISH, TEXT_LANGUAGE_FRENCH,  TEXT_LANGUAGE_GERMAN,
                                           TEXT_LANGUAGE_ITALIAN, TEXT_LANGUAGE_SPANISH, TEXT_LANGUAGE_POLISH,
                                           TEXT_LANGUAGE_RUSSIAN};

// The two Chinese networks are each a region of their own.
int32_t GetRegion(int32_t territory) {
    const bool isAlone =
        territory == TERRITORY_CHINESE_SIMPLIFIED || territory == TERRITORY_CHINESE_SECOND_NETWORK;
    return isAlone ? territory : TERRITORY_INTERNATIONAL;
}

}  // namespace

std::span<const uint32_t> NetTerritoryGetLanguages(int32_t territory) {
    if (territory == TERRITORY_EUROPE) return EUROPEAN_LANGUAGES;
    return ONE_LANGUAGE;
}

uint32_t NetTerritoryFilterLanguage(int32_t territory, uint32_t language) {
    return std::ranges::count(NetTerritoryGetLanguages(territory), language) ? language : 0;
}

bool NetTerritorySameRegion(int32_t a, int32_t b) {
    return NetIsDistrictTerritory(a) && NetIsDistrictTerritory(b) && GetRegion(a) == GetRegion(b);
}
