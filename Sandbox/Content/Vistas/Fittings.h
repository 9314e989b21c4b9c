// What several of the scenes before the game have, and the lists of each one's files.
#pragma once

#include "Sandbox/Content/Vistas/Set.h"
#include "Vq/Ui/Pregame/Chapters/PreChapters.h"

// The court round the dais lies this high.
constexpr float FITTING_COURT_HEIGHT = VISTA_SPOT_HEIGHT - 36, FITTING_COURT_RADIUS = 320;
// The flames of the two braziers, in both scenes that have them.
inline const Coord3f FITTING_FLAMES[] = {VistaPlace(-42, 290, 104), VistaPlace(42, 290, 104)};
constexpr PaintColor FITTING_FIRELIGHT = {1, 0.6f, 0.28f};

// A mosaic on round steps. Its top is at the origin.
ModelDesc FittingMakeDais();
void FittingAddCourt(CSet& set);
// With their lights.
void FittingAddBraziers(CSet& set);
// A cloth on a pole, which the wind moves.
void FittingAddBanner(CSet& set, float bearing, float distance, float groundHeight);
// Sparks that wander round a place.
ModelCloudDesc FittingMakeMotes(const Coord3f& at, GrRange radii, float period, float size, uint32_t color);
// Paper lanterns that rock where they are, in the air or on water.
void FittingAddLanterns(CSet& set, uint32_t count, float size,
                        const std::function<Coord3f(const Coord3f& chance)>& place);

void PastureListFiles(CCatalog& catalog);
void LagoonListFiles(CCatalog& catalog);
void HarbourListFiles(CCatalog& catalog);
void TerraceListFiles(CCatalog& catalog);
