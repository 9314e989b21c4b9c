// The descriptions from which the files of PeopleFiles.h are written.
#pragma once

#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/People/PeopleFiles.h"

TArray<PeoplePartId> PeopleListParts();
ModelDesc PeopleDescribePart(const PeoplePartId& id);
ModelDesc PeopleDescribeMotions(EPeopleSex sex);

// What somebody looks like.
struct PeopleLook {
    EPeopleSex sex = PEOPLE_MAN;
    EPeopleOutfit outfit = PEOPLE_BARE;
    uint32_t face = 0;
    EPeopleHair hair = PEOPLE_TOUSLED;

    TArray<PeoplePartId> GetParts() const;
};
