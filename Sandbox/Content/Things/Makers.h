// How the files of this area list themselves.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Shape/Finishes.h"
#include "Sandbox/Content/Things/Things.h"

ModelDesc DescribePlain(const Mesh& mesh, FileId texture);
// With a streak between two heights, which shows while its bearer attacks.
ModelDesc DescribeSwung(const Mesh& mesh, FileId texture, float from, float to);

// Poses. What is long lies on its side, and is shown across its picture.
inline const Turn POSE_ON_SIDE = TurnAbout(AXIS_FORWARD, MATH_PI / 2),
                  POSE_ON_BACK = TurnAbout(AXIS_X, -MATH_PI / 2);
inline const Turn POSE_ACROSS = TurnAbout(AXIS_FORWARD, MATH_PI / 4) * TurnAbout(AXIS_UP, 1.35f);
inline const Turn POSE_FROM_ABOVE = TurnAbout(AXIS_X, 0.55f) * TurnAbout(AXIS_UP, 0.5f);

// A thing that is held or found. Its model gets the sculpture's mesh first, with the texture after its own
// id.
struct HeldThing {
    FileId fileId;
    std::string name;
    std::function<CSculpture()> sculpt;
    ModelDesc (*describe)(const Mesh& mesh, FileId texture) = DescribePlain;
    Turn pose = POSE_FROM_ABOVE;  // for its interface image
    Turn lying = {};
    float shownAbove = -1000;  // the image of something long shows only its head
};
extern const HeldThing SWORD, SHIELD, STAFF, TORCH;
TArray<HeldThing> ListArms();
TArray<HeldThing> ListGoods();
TArray<HeldThing> ListMaterials();

// A ring or band round the vertical, with rounded edges.
Mesh ThingBand(float radius, float from, float to);
// A round rod along a smooth path.
Mesh ThingBent(const TArray<LoftRing>& rings, uint32_t sides = 6);
Mesh ThingPost(float radius, float from, float to);
// What doesn't shine.
Finish ThingMatte(Finish finish);

void SpritesListFiles(CCatalog& catalog);
void TreeListFiles(CCatalog& catalog);
ByteArray MakeBlessing();
ByteArray MakeBlessingSound();
ByteArray MakeFireSound();
