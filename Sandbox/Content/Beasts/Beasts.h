// The monsters and a bird, each a single model. Their sequences have the same ids as those of people: see
// Gait.h.
#pragma once

#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Shape/Sculpture.h"
#include "Sandbox/Rules/Creatures.h"

// The texture's id follows the model's. The texture uses the slot for skins, so that the game can shift its
// hue.
constexpr FileId BEASTS_WOLF = MonsterGetModelFile(MONSTER_WOLF), BEASTS_BIRD = 0x218100;

// Geometry classes, which decide the sound of a blow. All other beasts are of flesh.
constexpr uint32_t BEASTS_OF_STONE = 0x80, BEASTS_OF_SHELL = 0x400, BEASTS_OF_SPIRIT = 0x2000;

// A beast consists of a sculpture, and a description without its mesh.
CSculpture WolfSculpt();
ModelDesc WolfDescribe();
CSculpture PackLeaderSculpt();
CSculpture BoarSculpt();
ModelDesc BoarDescribe();
CSculpture CrabSculpt();
ModelDesc CrabDescribe();
CSculpture GiantSculpt();
ModelDesc GiantDescribe();
CSculpture WispSculpt();
ModelDesc WispDescribe();
CSculpture BirdSculpt();
ModelDesc BirdDescribe();

// For all beasts: mirrors the right one of a pair of limbs. The left one's bones follow those of the right
// one at a fixed distance.
Mesh BeastsMirror(const Mesh& right, uint32_t firstBone, uint32_t boneCount);
// A smooth, open tube.
LoftStyle BeastsRound(uint32_t sides, uint32_t steps = 1);
// Lists the chest, the head, and the two points where spells gather and projectiles start.
TArray<ModelPointDesc> BeastsListPoints(const ModelSpot& chest, const ModelSpot& head, const ModelSpot& right,
                                        const ModelSpot& left);
