// The descriptions from which the files of PeopleFiles.h are written.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/People/PeopleFiles.h"
#include "Vq/Composite/Data/CpsData.h"

ModelDesc PeopleDescribeSkeleton(ECharSex sex);
ModelDesc PeopleDescribeMotions(ECharSex sex);

// Those that both sexes share stand once, as the man's.
TArray<PeoplePartId> PeopleListParts();
ModelDesc PeopleDescribePart(const PeoplePartId& id);
// Where its pictures are painted: a helm that covers the hair takes the hair's place.
ECompositeComponent PeopleGetPlace(const PeoplePartId& id);

// Which of them each race and profession has, and what each piece of armour shows.
CpsData PeopleDescribeComposites();

void PeopleListTownsfolk(CCatalog& catalog);
