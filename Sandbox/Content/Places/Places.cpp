#include "Engine/Map/MapFile.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Places/Layout.h"
#include "Sandbox/Content/Places/PlaceMaps.h"

namespace {

Result<ByteArray> ConvertPaths(const CCatalog& catalog, FileId map) {
    MapBloatState state = {MapModelsOfCatalog(catalog)};
    MsProgress progress;
    const ByteArray bloated = TRY(MapDataBloat(map, TRY(catalog.Read(map)), state, progress));
    const CRiffReader whole = TRY(CRiffReader::Open(bloated));
    CRiffWriter paths(RIFF_TYPE_MAP_BLOATED);
    for (const EMapChunk chunk : {MAP_CHUNK_PARAMS, MAP_CHUNK_PATH})
        paths.Set(MapChunkId(chunk, MAP_STAGE_BLOAT),
                  ByteArray(whole.Find(MapChunkId(chunk, MAP_STAGE_BLOAT))));
    return paths.Save();
}

}  // namespace

const MapDesc& PlaceGetMap(EPlace place) {
    switch (place) {
        case PLACE_TOWN: {
            static const MapDesc s_town = TownDescribe();
            return s_town;
        }
        case PLACE_COUNTRY: {
            static const MapDesc s_country = CountryDescribe();
            return s_country;
        }
        case PLACE_CAMP: {
            static const MapDesc s_camp = CampDescribe();
            return s_camp;
        }
        case PLACE_HARBOUR: {
            static const MapDesc s_harbour = HarbourDescribe();
            return s_harbour;
        }
        default: {
            static const MapDesc s_arena = ArenaDescribe();
            return s_arena;
        }
    }
}

void PlacesListFiles(CCatalog& catalog) {
    const auto add = [&](EPlace place, const char* name) {
        catalog.Add(PLACES[place].fileId, name,
                    [&catalog, place] { return *MapWrite(PlaceGetMap(place), MapModelsOfCatalog(catalog)); });
        catalog.Add(
            PLACES[place].GetPathsFileId(), StrPrintf("%sPaths", name),
            [&catalog, place] { return *ConvertPaths(catalog, PLACES[place].fileId); }, CATALOG_FOR_SERVERS);
    };
    add(PLACE_TOWN, "Places/Town");
    add(PLACE_COUNTRY, "Places/Country");
    add(PLACE_ARENA, "Places/Arena");
    add(PLACE_CAMP, "Places/Camp");
    add(PLACE_HARBOUR, "Places/Harbour");
}
