// Which districts the players of a territory can enter, and their languages. Stateless: any thread may call.
#pragma once

#include "Net/Auth/NetTypes.h"

// Only Europe has districts by language. All other territories have only language 0, whatever is spoken
// there.
std::span<const uint32_t> NetTerritoryGetLanguages(int32_t territory);
// Returns the language if the territory has districts in it, or else 0.
uint32_t NetTerritoryFilterLanguage(int32_t territory, uint32_t language);
// Whether the players of one territory may enter the districts of the other. Both may be
// TERRITORY_INTERNATIONAL.
bool NetTerritorySameRegion(int32_t a, int32_t b);
