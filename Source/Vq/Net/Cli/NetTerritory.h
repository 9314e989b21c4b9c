// Which districts the players of a territory can go to, and in which languages those are held. Any thread may
// call.
#pragma once

#include "Net/Auth/NetTypes.h"

// Only Europe has districts by language. Every other territory has those of language 0, whatever is spoken
// there.
std::span<const uint32_t> NetTerritoryGetLanguages(int32_t territory);
// The language if the territory has districts in it, else 0.
uint32_t NetTerritoryFilterLanguage(int32_t territory, uint32_t language);
// Whether the players of one may enter the districts of the other. Either may be TERRITORY_INTERNATIONAL.
bool NetTerritorySameRegion(int32_t a, int32_t b);
