// The files of the tables beside the skills': the world map's tiles and the licence agreement.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"

void AgreementList(CCatalog& catalog);
