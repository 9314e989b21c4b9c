// Dresses a player as the client does, from the sandbox's files, and gives his model.
//
//     const HModel knight = DresserMake({.sex = CHAR_SEX_FEMALE, .grade = OUTFIT_GRAND});
#pragma once

#include "Sandbox/Content/People/People.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Const/ConstChar.h"

struct DresserLook {
    ECharSex sex = CHAR_SEX_MALE;
    uint32_t profession = CHAR_PROFESSION_MASON;
    std::optional<EOutfitGrade> grade = OUTFIT_STARTER;  // none: bare
    uint16_t dye = 0;
    uint32_t face = 0, hair = 0, hairColor = 2, skinColor = 1;
    bool showsHeadgear = true;
    uint32_t flags = CPS_CREATE_FULL_DETAIL;

    uint32_t GetAppearance() const;
};

// The composite has yet to be updated.
HComposite DresserCreate(const DresserLook& look);
// Does all that is pending, without regard to how much a frame may do.
HModel DresserFinish(const HComposite& composite);
inline HModel DresserMake(const DresserLook& look) { return DresserFinish(DresserCreate(look)); }
