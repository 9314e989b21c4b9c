#include "Tests/Sandbox/Content/PeopleFixture/Dresser.h"

#include "Vq/Char/CharData.h"

uint32_t DresserLook::GetAppearance() const {
    const uint32_t chapter = ConstCharGetProfessionChapter(profession);
    return CharDataAppearanceSet(CHAR_APPEARANCE_SEX, sex) |
           CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, profession) |
           CharDataAppearanceSet(CHAR_APPEARANCE_RACE, chapter ? chapter - 1 : 0) |
           CharDataAppearanceSet(CHAR_APPEARANCE_FACE, face) |
           CharDataAppearanceSet(CHAR_APPEARANCE_HAIR, hair) |
           CharDataAppearanceSet(CHAR_APPEARANCE_HAIR_COLOR, hairColor) |
           CharDataAppearanceSet(CHAR_APPEARANCE_SKIN_COLOR, skinColor);
}

HComposite DresserCreate(const DresserLook& look) {
    constexpr uint32_t CLOTH = 1;
    if (!CpsDataGetItem(1)) ASSERT(CpsDataLoad(CPS_DATA_FILE));
    const HComposite composite =
        CpsCreatePlayer(look.flags, CPS_RESOLUTION_FULL, look.GetAppearance(), {0, 0, 0});
    for (uint32_t piece = 0; look.grade && piece < (look.showsHeadgear ? OUTFIT_PIECES : OUTFIT_HEAD);
         ++piece)
        CpsSetItem(composite, ConstOutfitGetPiece(look.profession, *look.grade, EOutfitPiece{piece}),
                   look.dye, CLOTH);
    return composite;
}

HModel DresserFinish(const HComposite& composite) {
    GrTextureLimitUpdates(false);
    CpsUpdatePending();
    GrTextureFinishLoads();

    // Once it has been drawn, it doesn't fade in any more.
    const HModel model = CpsGetModel(composite);
    TArray<HGrModel> unseen;
    ModelSuppressMaterialWait(true);
    ModelAnimate(model, 0, &unseen, MODEL_ANIMATE_KEEP_DETAIL);
    ModelSuppressMaterialWait(false);
    return model;
}
