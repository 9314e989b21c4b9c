// Puts a person together from the sandbox's files: combines the parts on the skeleton, and paints their
// pictures into the model's slots.
//
//     const HModel knight = DresserMake({PEOPLE_WOMAN, PEOPLE_PLATE}, {.hasCape = true});
#pragma once

#include "Engine/Gr/Texture/GrTexture.h"
#include "Engine/Model/Model.h"
#include "Sandbox/Content/People/People.h"

struct DresserStyle {
    GrColorAdjust skin = {}, hair = {}, dye = {};
    bool hasCape = false;
    uint32_t flags = MODEL_CREATE_FULL_DETAIL;
};
HModel DresserMake(const PeopleLook& look, const DresserStyle& style = {});
