// The texts of the game's tables (Vq/Const), in English and German.
//
// The world is the Tessarine: a land that was laid like a mosaic, tile by tile, and whose mortar is failing.
// Its heroes are craftspeople, who fight as they work.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Vq/Const/ConstTextIds.h"

// Adds a wording for each text of the run. `wordings` separates them with |.
void WordRun(CCatalog& catalog, ConstTextRun run, const Wording& wordings);

void WordCharacters(CCatalog& catalog);
void WordCountries(CCatalog& catalog);
void WordCredits(CCatalog& catalog);
void WordItems(CCatalog& catalog);
void WordKeys(CCatalog& catalog);
void WordSkills(CCatalog& catalog);
void WordWorld(CCatalog& catalog);
