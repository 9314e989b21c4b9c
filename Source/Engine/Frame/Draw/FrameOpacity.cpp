// Opacity and its fades, and the dimming behind modal frames.
#include "Engine/Frame/Draw/IFrameModel.h"
#include "Engine/Frame/IFrameHooks.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

constexpr float DIM_SECONDS = 0.25f, DIM_OPACITY = 0.2f;
constexpr uint32_t DIM_COLOR = 0xFF000000;

TList<Frame, &Frame::fadeLink> s_fading, s_faded;
TArray<FrameId> s_dimming;

uint8_t ToAlpha(float opacity) { return static_cast<uint8_t>(MathRoundToUnsigned(opacity * UINT8_MAX)); }
bool IsOpacity(float value) { return value >= 0 && value <= 1; }

float GetEffective(const Frame& frame) {
    float opacity = 1;
    for (const Frame* at = &frame; at; at = at->IsFloating() ? nullptr : at->parent)
        opacity *= at->content.opacity;
    return opacity;
}

// Each frame asks anew, since the handlers of those before it may have changed an ancestor's.
void Apply(Frame& frame) {
    IFrameStateSet(frame, FRAME_STATE_TRANSPARENT, IFrameOpacityGetAlpha(frame) == 0);
    if (frame.HasState(FRAME_STATE_MANUAL_OPACITY)) {
        IFrameSend(frame, FRAME_MSG_OPACITY, GetEffective(frame));
    } else {
        const uint8_t alpha = IFrameOpacityGetAlpha(frame);
        for (const FrameLayer& layer : frame.content.layers)
            for (const HGrModel& model : layer.models) GrModelSetAlpha(model, alpha);
    }
    for (Frame& child : CFrameWalk(frame.children))
        if (!child.IsFloating()) Apply(child);
}

void GoOnFromOpacity(FrameContent& content) {
    FrameFade& fade = content.fade;
    const bool takesTime = fade.seconds > 0 && fade.target != fade.source;
    fade.elapsed =
        fade.seconds * (takesTime ? (content.opacity - fade.source) / (fade.target - fade.source) : 1);
}

void AdvanceFade(Frame& frame, float seconds) {
    FrameFade& fade = frame.content.fade;
    fade.elapsed += seconds;
    const bool isOver = fade.elapsed >= fade.seconds;
    const bool takesFocus = isOver && fade.flags & FRAME_FADE_FOCUS;
    frame.content.opacity =
        isOver ? fade.target
               : std::clamp(std::lerp(fade.source, fade.target, fade.elapsed / fade.seconds), 0.0f, 1.0f);
    // Before any handler runs, since that may begin the next fade.
    if (isOver) fade.flags& FRAME_FADE_DESTROY ? s_faded.LinkTail(frame) : frame.fadeLink.Unlink();
    Apply(frame);
    if (takesFocus && !frame.isDead) IFrameKeySetFocus(frame);
}

// The dimming eases out.
void SetDimAlpha(const FrameContent& content) {
    const float left = std::max(0.0f, 1 - content.dimSeconds / DIM_SECONDS);
    if (content.dim) GrModelSetAlpha(content.dim, ToAlpha(DIM_OPACITY * (1 - left * left)));
}

}  // namespace

uint8_t IFrameOpacityGetAlpha(const Frame& frame) { return ToAlpha(GetEffective(frame)); }

void IFrameOpacityDestroyFaded() {
    for (Frame& frame : CFrameWalk(s_faded)) {
        frame.fadeLink.Unlink();
        FrameDestroy(frame.id);
    }
}

void IFrameOpacityAdvance(float seconds) {
    for (Frame& frame : CFrameWalk(s_fading)) AdvanceFade(frame, seconds);
    s_dimming.RemoveIf([&](FrameId frameId) {
        Frame* frame = IFrameFind(frameId);
        if (!frame) return true;
        frame->content.dimSeconds += seconds;
        SetDimAlpha(frame->content);
        return frame->content.dimSeconds >= DIM_SECONDS;
    });
}

void IFrameDimStart(Frame& frame) { s_dimming.Add(frame.id); }

// The dimming fills whatever viewport it is drawn in, so no change of the screen touches it.
void IFrameDimBuild(Frame& frame) {
    if (frame.content.dim) return;
    constexpr RectF all = {0, 0, 1, 1};
    frame.content.dim = IFrameModelBuildColor(all, DIM_COLOR);
    GrModelListSetCamera({&frame.content.dim, 1}, IFrameContentMakeCamera(all, {}));
    SetDimAlpha(frame.content);
}

void FrameSetOpacity(FrameId frameId, float opacity) {
    ASSERT(IsOpacity(opacity));
    Frame* frame = IFrameGet(frameId);
    if (!frame || std::exchange(frame->content.opacity, opacity) == opacity) return;
    if (frame->fadeLink.IsLinked()) GoOnFromOpacity(frame->content);
    Apply(*frame);
}

float FrameGetOpacity(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame ? frame->content.opacity : 0;
}

void FrameFadeOpacity(FrameId frameId, float source, float target, float seconds, uint32_t flags) {
    ASSERT(IsOpacity(source) && IsOpacity(target) && seconds >= 0);
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    if (flags & FRAME_FADE_FROM_SOURCE) frame->content.opacity = source;
    frame->content.fade = {source, target, seconds, 0, flags};
    GoOnFromOpacity(frame->content);
    s_fading.LinkTail(*frame);
}

void FrameSetManualOpacity(FrameId frameId, bool isManual) {
    if (Frame* frame = IFrameGet(frameId)) IFrameStateSet(*frame, FRAME_STATE_MANUAL_OPACITY, isManual);
}
