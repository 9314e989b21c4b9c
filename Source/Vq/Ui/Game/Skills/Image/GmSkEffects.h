// The frames that a skill's image lays over its icon. For GmCtlSkImage.cpp alone.
#pragma once

#include "Base/File/Asset.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Game/Skills/Image/GmSkRequirements.h"

// One image of a picture, over the whole icon.
struct GmSkOverlay {
    const PictureAsset* picture;
    uint32_t side;  // of its images, in texels
    uint32_t image = 0;
    EGrTexOp op = GR_TEXOP_BLEND;
    bool isAnimated = false;  // through all of its cells
    float opacity = 1;
};
extern const TFrameProc<GmSkOverlay> GmSkOverlayProc;

// What those with a value are told.
template <class Value>
inline constexpr TFrameMsg<Value> GM_SK_EFFECT_MSG_SET{84};

extern const TFrameProc<> GmSkChargeProc;  // a fraction
inline constexpr TFrameMsg<float> GM_SK_CHARGE_MSG_SET_TIMER{85};
extern const TFrameProc<> GmSkBarTimerProc;  // a GmSkillTime
inline constexpr TFrameMsg<uint32_t> GM_SK_BAR_TIMER_MSG_SET_COLOR{85};
extern const TFrameProc<> GmSkWipeProc;  // a GmSkillTime
inline constexpr TFrameNotify<> GM_SK_WIPE_NOTIFY_DONE{FRAME_NOTIFY_EX};
extern const TFrameProc<> GmSkKeyProc;    // a command
extern const TFrameProc<> GmSkMarksProc;  // GmSkMarks
// These two end by themselves.
extern const TFrameProc<FileId> GmSkWaitingProc;
extern const TFrameProc<> GmSkBurstProc;

struct GmSkVertex {
    Coord3f position;
    Coord2f uv;
};
constexpr uint16_t GM_SK_QUAD[] = {0, 2, 1, 1, 2, 3};
// Stretches a model of the unit square over the frame, and adds it.
void GmSkAddStretched(FrameId frame, const HGrModel& model, Coord2f size, uint32_t layer);
