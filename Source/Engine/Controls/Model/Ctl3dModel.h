// Models in the interface. The view shows an animated one with a camera and a light of its own, and nothing
// until it has all three. It doesn't call ModelUpdate: the screen does that, once for all its views.
//
//     const FrameId view = Create(PREVIEW, Ctl3dModelProc());
//     Ctl3dModelSetModel(view, item.modelFileId);
//     Ctl3dModelSetEye(view, {0, 200, -40});
//     Ctl3dModelSetLight(view, {.direction = {0, -1, 0}, .color = 0xFFFFFFFF, .intensity = 1});
#pragma once

#include "Base/File/FilePath.h"
#include "Engine/Controls/Ctl.h"

extern const TFrameProc<> Ctl3dModelProc;

// With both intensities at 0 it is none.
struct Ctl3dModelLight {
    Coord3f direction = {};
    uint32_t color = 0;
    float intensity = 0;
    uint32_t ambientColor = 0;
    float ambientIntensity = 0;
};
struct Ctl3dModelSequence {
    uint32_t id;
    uint32_t flags;  // EModelPlayFlags
};
inline constexpr TFrameMsg<Coord3f> CTL_3DMODEL_MSG_SET_EYE;
inline constexpr TFrameMsg<Ctl3dModelLight> CTL_3DMODEL_MSG_SET_LIGHT;
inline constexpr TFrameMsg<FilePath> CTL_3DMODEL_MSG_SET_MODEL;
inline constexpr TFrameMsg<Ctl3dModelSequence> CTL_3DMODEL_MSG_PLAY_SEQUENCE;
inline constexpr TFrameMsg<Coord3f> CTL_3DMODEL_MSG_SET_TARGET;

inline void Ctl3dModelSetEye(FrameId view, const Coord3f& eye) {
    FrameSendMsg(view, CTL_3DMODEL_MSG_SET_EYE, eye);
}
inline void Ctl3dModelSetLight(FrameId view, const Ctl3dModelLight& light) {
    FrameSendMsg(view, CTL_3DMODEL_MSG_SET_LIGHT, light);
}
// The model stands at the origin, as soon as its file is there.
inline void Ctl3dModelSetModel(FrameId view, const FilePath& file) {
    FrameSendMsg(view, CTL_3DMODEL_MSG_SET_MODEL, file);
}
inline void Ctl3dModelPlaySequence(FrameId view, uint32_t id, uint32_t flags = 0) {
    FrameSendMsg(view, CTL_3DMODEL_MSG_PLAY_SEQUENCE, {id, flags});
}
inline void Ctl3dModelSetTarget(FrameId view, const Coord3f& target) {
    FrameSendMsg(view, CTL_3DMODEL_MSG_SET_TARGET, target);
}

// Shows a graphics model in the frame's own coordinates, such as what is being dragged, or nothing. The mouse
// goes through it.
extern const TFrameProc<HGrModel> CtlDragModelProc;

inline constexpr TFrameMsg<HGrModel> CTL_DRAGMODEL_MSG_SET_MODEL;
inline void CtlDragModelSetModel(FrameId frame, const HGrModel& model) {
    FrameSendMsg(frame, CTL_DRAGMODEL_MSG_SET_MODEL, model);
}
