// Heads: a face from a few numbers, and hair that fits any face.
//
//     const Part stern = HeadMakeFace(body, {.jaw = 1.1f, .browSlant = 0.3f, .smile = 0});
#pragma once

#include "Sandbox/Content/People/Body/Part.h"

// Skin and hair are painted in these colours, which are then tinted for each person.
constexpr PaintColor HEAD_SKIN = PaintRgb(0xE2A882), HEAD_SKIN_SHADE = PaintRgb(0x9A5648),
                     HEAD_HAIR = PaintRgb(0x8E552E);

// Heights above the chin.
constexpr float HEAD_MOUTH = 2.05f, HEAD_NOSE = 3.2f, HEAD_EYES = 5.05f, HEAD_TOP = 10.15f;
constexpr Coord3f HeadAt(float x, float y, float aboveChin) { return At(x, y, BODY_CHIN + aboveChin); }

enum EHeadBeard {
    BEARD_NONE,
    BEARD_FULL,
    BEARD_LONG,
    BEARD_GOATEE,
    BEARD_MOUSTACHE,
    BEARD_CHOPS,
    BEARD_CHIN
};
enum EHeadMark {
    MARK_NONE,
    MARK_MOLE,
    MARK_SCAR,
    MARK_STRIPES,
    MARK_DOTS,
    MARK_TILE,
    MARK_BAND,
    MARK_CHIN_LINE
};

// Sizes are relative to the average.
struct FaceDesc {
    float jaw = 1, chin = 1, cheeks = 1;
    float nose = 1, noseWidth = 1, hook = 0;
    float eyes = 1, eyeGap = 1;
    float eyeSlant = 0.08f;  // rise of the outer corners
    float lids = 0;          // how far they cover the eyes
    float lips = 1, mouth = 1, smile = 0.12f;
    float brows = 1, browSlant = 0.1f, browArch = 0.15f;
    PaintColor iris = PaintRgb(0x4C86B0), lipColor = PaintRgb(0xC8504F);
    float freckles = 0, age = 0, stubble = 0, kohl = 0;  // from 0 to 1
    EHeadBeard beard = BEARD_NONE;
    EHeadMark mark = MARK_NONE;
    PaintColor paint = {};  // colour of a painted mark
};

// The ranges of faces and hair styles of a people. Faces are numbered separately for each sex.
struct HeadKinds {
    uint32_t first, end;
};
constexpr uint32_t HEAD_HAIRS = 47;
HeadKinds HeadGetFaces(ECharSex sex, uint32_t race);
HeadKinds HeadGetHairs(ECharSex sex, uint32_t race);
FaceDesc HeadDescribeFace(ECharSex sex, uint32_t kind);

Part HeadMakeFace(const Body& body, const FaceDesc& face);
Part HeadMakeHair(const Body& body, uint32_t kind);

// The head with the neck. Heights are relative to the chin.
Limb HeadGetShape(const Body& body, const FaceDesc& face = {});
// A bare head, used as an occluder for headgear.
Mesh HeadMakeDummy(const Body& body);
// The centre of a brow as seen from the front, and half its thickness, at `along` from 0 at the nose to 1.
struct HeadBrow {
    Coord2f at;
    float half;
};
HeadBrow HeadGetBrow(const FaceDesc& face, float feminine, float along);

Finish HeadFinishFace(const Body& body, const FaceDesc& face);
PaintTexel HeadPaintSkin(const SurfacePoint& point);
PaintTexel HeadPaintHair(const SurfacePoint& point);
