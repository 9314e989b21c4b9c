// The models of the sandbox's ground cover.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Land/TerrainShadows.h"

enum ECoverModel : FileId {
    // Tufts.
    COVER_GRASS = 0x328000,
    COVER_TALL_GRASS,
    COVER_DRY_GRASS,
    COVER_DAISIES,
    COVER_BUTTERCUPS,
    COVER_POPPIES,
    COVER_BLUEBELLS,
    COVER_REEDS,
    COVER_LILIES,

    COVER_FERN = 0x328040,
    COVER_STONES,
    COVER_BOULDER,
    COVER_CRAG,
    COVER_BUSH,
    COVER_BROOM,  // a bush with yellow flowers
    COVER_BIRCH,
    COVER_YOUNG_OAK,
    COVER_YOUNG_FIR,
    COVER_OAK,
    COVER_FIR,
};
constexpr FileId CoverGetTexture(FileId model) { return model + 0x100; }
constexpr FileId CoverGetBark(FileId model) { return model + 0x200; }

constexpr Coord2u COVER_TUFT_DIMS = {256, 128};
constexpr Coord2u CoverGetTuftDims(FileId tuft) {
    return tuft == COVER_REEDS || tuft == COVER_LILIES ? Coord2u{256, 256} : COVER_TUFT_DIMS;
}

// The shadow casters of a model at the origin.
TArray<TerrainCaster> CoverGetTreeCasters(FileId model);
TArray<TerrainCaster> CoverGetStoneCasters(FileId model);

void CoverListTufts(CCatalog& catalog);
void CoverListTrees(CCatalog& catalog);
void CoverListStones(CCatalog& catalog);
