// The list of faces. Each combines a character, which both sexes and all peoples share, with the features of
// a people.
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/People/Body/Head.h"

namespace {

constexpr FaceDesc CHARACTERS[] = {
    {},
    // Open and merry.
    {.jaw = 0.95f,
     .chin = 0.8f,
     .cheeks = 1.5f,
     .nose = 0.85f,
     .hook = -0.4f,
     .eyes = 1.08f,
     .eyeSlant = 0.03f,
     .smile = 0.24f,
     .browSlant = 0.02f,
     .browArch = 0.2f,
     .freckles = 1},
    // Stern.
    {.jaw = 1.08f,
     .chin = 1.4f,
     .nose = 1.05f,
     .eyes = 0.95f,
     .eyeSlant = 0.14f,
     .lids = 0.18f,
     .lips = 1.1f,
     .smile = 0.02f,
     .brows = 1.25f,
     .browSlant = 0.2f,
     .stubble = 0.9f,
     .kohl = 0.3f},
    // Old.
    {.cheeks = 0.2f,
     .nose = 1.2f,
     .hook = 0.5f,
     .eyes = 0.92f,
     .eyeSlant = 0,
     .lids = 0.22f,
     .lips = 0.8f,
     .brows = 1.3f,
     .browSlant = 0.04f,
     .age = 1,
     .beard = BEARD_LONG},
    // Sly.
    {.jaw = 0.9f,
     .chin = 1.5f,
     .nose = 1.05f,
     .noseWidth = 0.85f,
     .eyeGap = 0.95f,
     .eyeSlant = 0.19f,
     .lids = 0.25f,
     .lips = 0.85f,
     .mouth = 1.1f,
     .smile = 0.26f,
     .brows = 0.85f,
     .browSlant = 0.2f,
     .browArch = 0.25f,
     .kohl = 0.6f,
     .beard = BEARD_GOATEE},
    // Has been in fights.
    {.jaw = 1.1f,
     .cheeks = 0.5f,
     .noseWidth = 1.2f,
     .hook = 0.6f,
     .eyes = 0.92f,
     .lids = 0.1f,
     .smile = -0.02f,
     .brows = 1.15f,
     .browSlant = 0.16f,
     .browArch = 0.05f,
     .age = 0.35f,
     .stubble = 0.6f,
     .mark = MARK_SCAR},
    // Round and content.
    {.jaw = 1.13f,
     .chin = 0.5f,
     .cheeks = 2.4f,
     .nose = 0.95f,
     .noseWidth = 1.25f,
     .eyes = 0.96f,
     .eyeGap = 1.04f,
     .eyeSlant = 0,
     .mouth = 1.08f,
     .smile = 0.28f,
     .browSlant = -0.03f,
     .browArch = 0.24f,
     .beard = BEARD_MOUSTACHE},
    // Proud.
    {.jaw = 0.96f,
     .chin = 1.3f,
     .cheeks = 1.3f,
     .nose = 1.15f,
     .noseWidth = 0.85f,
     .hook = 0.8f,
     .eyeSlant = 0.1f,
     .lids = 0.3f,
     .lips = 1.15f,
     .mouth = 0.9f,
     .smile = 0.04f,
     .brows = 0.8f,
     .browArch = 0.32f,
     .kohl = 1,
     .mark = MARK_MOLE},
    // Young and grave.
    {.jaw = 0.9f,
     .chin = 0.6f,
     .nose = 0.8f,
     .noseWidth = 0.95f,
     .eyes = 1.15f,
     .eyeGap = 1.05f,
     .eyeSlant = -0.03f,
     .lips = 1.1f,
     .mouth = 0.85f,
     .smile = 0.03f,
     .brows = 0.9f,
     .browSlant = -0.07f,
     .browArch = 0.1f},
    // Weathered.
    {.jaw = 1.04f,
     .cheeks = 0.6f,
     .nose = 1.1f,
     .noseWidth = 1.1f,
     .eyes = 0.9f,
     .lids = 0.2f,
     .lips = 0.9f,
     .smile = 0.18f,
     .brows = 1.35f,
     .browArch = 0.08f,
     .freckles = 0.5f,
     .age = 0.55f,
     .beard = BEARD_FULL},
    // Fierce.
    {.jaw = 1.02f,
     .chin = 1.2f,
     .cheeks = 1.6f,
     .eyeSlant = 0.2f,
     .mouth = 1.05f,
     .smile = 0,
     .browSlant = 0.28f,
     .browArch = 0.08f,
     .stubble = 0.4f,
     .kohl = 0.7f,
     .beard = BEARD_CHOPS,
     .mark = MARK_STRIPES},
    // Dreamy.
    {.jaw = 0.94f,
     .cheeks = 0.8f,
     .hook = -0.3f,
     .eyes = 1.06f,
     .eyeGap = 1.07f,
     .eyeSlant = 0.02f,
     .lids = 0.32f,
     .lips = 1.25f,
     .smile = 0.16f,
     .browSlant = 0,
     .beard = BEARD_CHIN},
};

constexpr struct People {
    uint32_t faces[CHAR_APPEARANCE_SEXES];
    uint32_t characterStep;  // gives each people a different selection of characters
    float cheeks, nose, noseWidth, eyeSlant, lips;
    std::array<uint32_t, 5> irises;
    uint32_t paint;
    std::array<EHeadMark, 2> marks;
} PEOPLES[CHAR_APPEARANCE_CHAPTERS] = {
    {{12, 16},
     1,
     0,
     1,
     1,
     0,
     1,
     {0x4C86B0, 0x56983E, 0x8A5420, 0x708890, 0x3C9C94},
     0x3058A0,
     {MARK_DOTS, MARK_BAND}},
    {{7, 8},
     7,
     0.7f,
     0.88f,
     1.04f,
     0.05f,
     0.98f,
     {0x5C3818, 0x687C84, 0x946C28, 0x3C2C24, 0x4C7858},
     0xB42C28,
     {MARK_TILE, MARK_DOTS}},
    {{10, 9},
     5,
     0.3f,
     0.98f,
     1.16f,
     0,
     1.2f,
     {0x6C3C14, 0xB88020, 0x402818, 0x787830, 0x8C4C28},
     0xE8DCC0,
     {MARK_CHIN_LINE, MARK_DOTS}},
};
constexpr uint32_t LIP_COLORS[] = {0xC8504F, 0xD0706C, 0xA83040, 0xB8645C, 0x8C3450, 0xD0604C, 0xBC5C64};

}  // namespace

HeadKinds HeadGetFaces(ECharSex sex, uint32_t race) {
    const uint32_t first = race ? HeadGetFaces(sex, race - 1).end : 0;
    return {first, first + PEOPLES[race].faces[sex]};
}

FaceDesc HeadDescribeFace(ECharSex sex, uint32_t kind) {
    uint32_t race = 0;
    while (kind >= HeadGetFaces(sex, race).end) ++race;
    const People& people = PEOPLES[race];
    const uint32_t local = kind - HeadGetFaces(sex, race).first;
    const auto cast = [&](int32_t feature, float range) {
        return 1 + range * (2 * NoiseHash(int32_t(kind), feature, 1 + sex) - 1);
    };

    FaceDesc face = CHARACTERS[local * people.characterStep % std::size(CHARACTERS)];
    face.jaw *= cast(0, 0.02f);
    face.cheeks += people.cheeks;
    face.nose *= people.nose * cast(1, 0.06f);
    face.noseWidth *= people.noseWidth;
    face.eyes *= cast(2, 0.03f);
    face.eyeSlant += people.eyeSlant;
    face.lips *= people.lips * cast(3, 0.08f);
    face.brows *= cast(4, 0.12f);
    face.iris = PaintRgb(people.irises[local % people.irises.size()]);
    face.paint = PaintRgb(people.paint);
    const bool isPainted = local >= std::size(CHARACTERS) || (race && local % 3 == 2);
    if (isPainted && !face.mark) face.mark = people.marks[local % 2];
    if (sex == CHAR_SEX_FEMALE) {
        face.lipColor = PaintRgb(LIP_COLORS[kind % std::size(LIP_COLORS)]);
        face.beard = BEARD_NONE, face.stubble = 0;
        // Women have higher and finer brows. With the same slant they would look evil.
        face.browSlant *= 0.55f, face.browArch *= 0.8f, face.eyeSlant *= 0.8f;
    } else {
        face.kohl = 0;
    }
    return face;
}
