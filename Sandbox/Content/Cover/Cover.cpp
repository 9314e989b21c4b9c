#include "Sandbox/Content/Cover/Cover.h"

#include "Sandbox/Content/Catalog/Catalog.h"

Cover CoverMake(const Land&, const CoverPlan&) { return {}; }

void CoverListFiles(CCatalog&) {}
