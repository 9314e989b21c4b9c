// The monsters and a bird, each one plain model. Their sequences have the ids that people's have: see Gait.h.
#pragma once

#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Shape/Sculpture.h"
#include "Sandbox/Rules/Creatures.h"

// Each is followed by its texture, which lies in the slot for a skin so that the game can shift its hue.
constexpr FileId BEASTS_WOLF = MonsterGetModelFile(MONSTER_WOLF), BEASTS_BIRD = 0x218100;

// Geometry classes: what a blow on them sounds like. Others are of flesh.
constexpr uint32_t BEASTS_OF_STONE = 0x80, BEASTS_OF_SHELL = 0x400, BEASTS_OF_SPIRIT = 0x2000;

// A beast is a sculpture, and a description that lacks only its mesh.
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

// For all beasts: the left one of a pair of limbs, whose bones follow those of the right one at a distance.
Mesh BeastsMirror(const Mesh& right, uint32_t firstBone, uint32_t boneCount);
// A smooth, open tube.
LoftStyle BeastsRound(uint32_t sides, uint32_t steps = 1);
// Its chest, its head, and the two places where spells gather and missiles leave.
TArray<ModelPointDesc> BeastsListPoints(const ModelSpot& chest, const ModelSpot& head, const ModelSpot& right,
                                        const ModelSpot& left);
