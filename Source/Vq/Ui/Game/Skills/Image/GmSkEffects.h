// The overlays of a skill's icon. For this folder alone.
#pragma once

#include "Base/File/Asset.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Game/Skills/Image/GmSkRequirements.h"

// One cell of a picture, over the whole icon.
struct GmSkOverlay {
    const PictureAsset* picture;
    uint32_t side;  // of a cell, in texels
    uint32_t image = 0;
    EGrTexOp op = GR_TEXOP_BLEND;
    bool isAnimated = false;  // shows all cells in turn
    float opacity = 1;
};
extern const TFrameProc<GmSkOverlay> GmSkOverlayProc;

// Sets an overlay's value. Each overlay below names its type.
template <class Value>
inline constexpr TFrameMsg<Value> GM_SK_EFFECT_MSG_SET;

extern const TFrameProc<> GmSkChargeProc;  // takes a fraction
inline constexpr TFrameMsg<float> GM_SK_CHARGE_MSG_SET_TIMER;
extern const TFrameProc<> GmSkBarTimerProc;  // takes a GmSkillTime
inline constexpr TFrameMsg<uint32_t> GM_SK_BAR_TIMER_MSG_SET_COLOR;
extern const TFrameProc<> GmSkWipeProc;  // takes a GmSkillTime
inline constexpr TFrameNotify<> GM_SK_WIPE_NOTIFY_DONE;
extern const TFrameProc<> GmSkKeyProc;    // takes a command
extern const TFrameProc<> GmSkMarksProc;  // takes GmSkMarks
// GmSkWaitingProc and GmSkBurstProc destroy themselves when they are done.
extern const TFrameProc<FileId> GmSkWaitingProc;
extern const TFrameProc<> GmSkBurstProc;

struct GmSkVertex {
    Coord3f position;
    Coord2f uv;
};
constexpr uint16_t GM_SK_QUAD[] = {0, 2, 1, 1, 2, 3};
// Adds a model of the unit square, stretched over the frame.
void GmSkAddStretched(FrameId frame, const HGrModel& model, Coord2f size, uint32_t layer);
