// Heads: a face from a few numbers, and hair to go with any of them.
//
//     const Part stern = HeadMakeFace(body, {.jaw = 1.1f, .browSlant = 0.3f, .smile = 0});
#pragma once

#include "Sandbox/Content/People/Body/Part.h"

// Skin and hair are painted in these, and tinted from them for each person.
constexpr PaintColor HEAD_SKIN = PaintRgb(0xE2A882), HEAD_SKIN_SHADE = PaintRgb(0x9A5648),
                     HEAD_HAIR = PaintRgb(0x8E552E);

// Above the chin.
constexpr float HEAD_MOUTH = 2.05f, HEAD_NOSE = 3.2f, HEAD_EYES = 5.05f, HEAD_TOP = 10.15f;

// Sizes are factors of the usual.
struct FaceDesc {
    float jaw = 1, nose = 1, eyes = 1, lips = 1, brows = 1;
    float eyeSlant = 0.08f;  // how the outer corners rise
    float lids = 0;          // how far they droop
    float browSlant = 0.1f, browArch = 0.15f;
    float smile = 0.12f;
    PaintColor iris = PaintRgb(0x4C86B0);
    float freckles = 0, age = 0;  // from 0 to 1
    float stubble = 0;            // these two only on a man
    bool hasBeard = false;
};

// With the neck. Its heights count from the chin.
Limb HeadGetShape(const Body& body, const FaceDesc& face = {});
Part HeadMakeFace(const Body& body, const FaceDesc& face);
Part HeadMakeHair(const Body& body, EPeopleHair kind);

Finish HeadFinishFace(const Body& body, const FaceDesc& face);
PaintTexel HeadPaintSkin(const SurfacePoint& point);
PaintTexel HeadPaintHair(const SurfacePoint& point);
