// Table files other than those of skills: the tiles of the world map, and the licence agreement.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"

void AgreementList(CCatalog& catalog);
