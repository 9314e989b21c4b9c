// Parts that several scenes before the game share, and the functions that list each scene's files.
#pragma once

#include "Sandbox/Content/Vistas/Set.h"
#include "Vq/Ui/Pregame/Chapters/PreChapters.h"

// The height of the court around the dais.
constexpr float FITTING_COURT_HEIGHT = VISTA_SPOT_HEIGHT - 36, FITTING_COURT_RADIUS = 320;
// The flames of the two braziers, which are in the same places in each scene that has them.
inline const Coord3f FITTING_FLAMES[] = {VistaPlace(-42, 290, 104), VistaPlace(42, 290, 104)};
constexpr PaintColor FITTING_FIRELIGHT = {1, 0.6f, 0.28f};

// A mosaic on round steps, whose top is at the origin.
ModelDesc FittingMakeDais();
void FittingAddCourt(CSet& set);
// Adds the braziers and their lights.
void FittingAddBraziers(CSet& set);
// A cloth on a pole, which moves in the wind.
void FittingAddBanner(CSet& set, float bearing, float distance, float groundHeight);
// Sparks that wander around a point.
ModelCloudDesc FittingMakeMotes(const Coord3f& at, GrRange radii, float period, float size, uint32_t color);
// Paper lanterns that rock in place, in the air or on water.
void FittingAddLanterns(CSet& set, uint32_t count, float size,
                        const std::function<Coord3f(const Coord3f& chance)>& place);

void PastureListFiles(CCatalog& catalog);
void LagoonListFiles(CCatalog& catalog);
void HarbourListFiles(CCatalog& catalog);
void TerraceListFiles(CCatalog& catalog);
