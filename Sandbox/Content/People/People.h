// The descriptions for the files of PeopleFiles.h.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/People/PeopleFiles.h"
#include "Vq/Composite/Data/CpsData.h"

ModelDesc PeopleDescribeSkeleton(ECharSex sex);
ModelDesc PeopleDescribeMotions(ECharSex sex);

// Parts that both sexes share are listed once, with the male sex.
TArray<PeoplePartId> PeopleListParts();
ModelDesc PeopleDescribePart(const PeoplePartId& id);
// The component whose texture area a part uses. A helm that covers the hair uses the area of the hair.
ECompositeComponent PeopleGetPlace(const PeoplePartId& id);

// The faces, hair and outfits of each race and profession, and the parts for each piece of armour.
CpsData PeopleDescribeComposites();

void PeopleListTownsfolk(CCatalog& catalog);
