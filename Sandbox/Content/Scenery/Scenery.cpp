#include "Sandbox/Content/Scenery/Scenery.h"

#include "Sandbox/Content/Catalog/Catalog.h"

SceneryPlan SceneryPlanOf(const LandPlan&) { return {}; }

void SceneryAdd(MapDesc&, const SceneryPlan&) {}

void SceneryListFiles(CCatalog&) {}
