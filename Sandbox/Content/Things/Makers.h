// How the files of this area list themselves.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Shape/Finishes.h"
#include "Sandbox/Content/Things/Things.h"

// A thing that is held. Its model gets the sculpture's mesh first, with the texture after its own id.
struct HeldThing {
    FileId fileId;
    const char* name;
    CSculpture (*sculpt)();
    ModelDesc (*describe)(const Mesh& mesh, FileId texture);
    Turn pose;  // for its interface image
};
extern const HeldThing SWORD, SHIELD, STAFF, TORCH;

void SpritesListFiles(CCatalog& catalog);
void TreeListFiles(CCatalog& catalog);
ByteArray MakeBlessing();
ByteArray MakeBlessingSound();
ByteArray MakeFireSound();
