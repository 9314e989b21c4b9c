// A wolf and a bird, each one plain model. Their sequences have the ids that people's have: see Gait.h.
#pragma once

#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Shape/Sculpture.h"

// Each is followed by its texture, which lies in the slot for a skin so that the game can shift its hue.
constexpr FileId BEASTS_WOLF = 0x218000, BEASTS_BIRD = 0x218002;

// A beast is a sculpture, and a description that lacks only its mesh.
CSculpture WolfSculpt();
ModelDesc WolfDescribe();
CSculpture BirdSculpt();
ModelDesc BirdDescribe();

// For all beasts: the left one of a pair of limbs, whose bones follow those of the right one at a distance.
Mesh BeastsMirror(const Mesh& right, uint32_t firstBone, uint32_t boneCount);
