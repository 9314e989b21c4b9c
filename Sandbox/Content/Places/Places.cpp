#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Places/Layout.h"

void PlacesListFiles(CCatalog& catalog) {
    const auto add = [&](EPlace place, const char* name, MapDesc (*describe)()) {
        catalog.Add(PLACES[place].fileId, name,
                    [&catalog, describe] { return *MapWrite(describe(), MapModelsOfCatalog(catalog)); });
    };
    add(PLACE_TOWN, "Places/Town", TownDescribe);
    add(PLACE_COUNTRY, "Places/Country", CountryDescribe);
    add(PLACE_ARENA, "Places/Arena", ArenaDescribe);
}
