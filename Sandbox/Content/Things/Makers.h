// The functions that register the files of this area.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Shape/Finishes.h"
#include "Sandbox/Content/Things/Things.h"

ModelDesc DescribePlain(const Mesh& mesh, FileId texture);
// Has a streak between two heights, which is visible while its owner attacks.
ModelDesc DescribeSwung(const Mesh& mesh, FileId texture, float from, float to);

// Poses. Long things lie on their side, and are shown diagonally in their picture.
inline const Turn POSE_ON_SIDE = TurnAbout(AXIS_FORWARD, MATH_PI / 2),
                  POSE_ON_BACK = TurnAbout(AXIS_X, -MATH_PI / 2);
inline const Turn POSE_ACROSS = TurnAbout(AXIS_FORWARD, MATH_PI / 4) * TurnAbout(AXIS_UP, 1.35f);
inline const Turn POSE_FROM_ABOVE = TurnAbout(AXIS_X, 0.55f) * TurnAbout(AXIS_UP, 0.5f);

// An item that is held or found. Its model's first mesh is that of the sculpture. The texture's id follows
// that of the model.
struct HeldThing {
    FileId fileId;
    std::string name;
    std::function<CSculpture()> sculpt;
    ModelDesc (*describe)(const Mesh& mesh, FileId texture) = DescribePlain;
    Turn pose = POSE_FROM_ABOVE;  // for its interface image
    Turn lying = {};
    float shownAbove = -1000;  // the image of a long item shows only the part above this height
};
extern const HeldThing SWORD, SHIELD, STAFF, TORCH;
TArray<HeldThing> ListArms();
TArray<HeldThing> ListGoods();
TArray<HeldThing> ListMaterials();

// A ring or band around the vertical axis, with rounded edges.
Mesh ThingBand(float radius, float from, float to);
// A round rod along a smooth path.
Mesh ThingBent(const TArray<LoftRing>& rings, uint32_t sides = 6);
Mesh ThingPost(float radius, float from, float to);
// Removes the shine.
Finish ThingMatte(Finish finish);

void SpritesListFiles(CCatalog& catalog);
void TreeListFiles(CCatalog& catalog);
ByteArray MakeBlessing();
ByteArray MakeBlessingSound();
ByteArray MakeFireSound();
