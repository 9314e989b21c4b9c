// The content pass: it asks frames for their cleared layers, and gives the models their cameras.
#include "Engine/Frame/Draw/FrameContent.h"

#include "Base/Rtl/Log.h"
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/IFrameHooks.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

// Frames that clear each other's layers without end wait for the next pass after this many rounds.
constexpr int ROUNDS_MAX = 16;
constexpr float CARET_PHASE_SECONDS = 0.5f;

using ContentQueue = TList<Frame, &Frame::contentLink>;
ContentQueue s_queue;
const Frame* s_rebuilding = nullptr;
uint32_t s_rebuildingLayers = 0;

struct Caret {
    FrameId frame;
    bool isLit = false;
    float seconds = 0;
} s_caret;

void ShowCaret(const Frame& frame) {
    if (frame.content.layers.Count() <= FRAME_CONTENT_CARET) return;
    for (const HGrModel& model : frame.content.layers[FRAME_CONTENT_CARET].models)
        GrModelSetVisible(model, s_caret.frame == frame.id && s_caret.isLit);
}

void BlinkCaret(float seconds) {
    const Frame* frame = IFrameFind(s_caret.frame);
    s_caret.seconds += seconds;
    if (!frame || s_caret.seconds <= CARET_PHASE_SECONDS) return;
    s_caret = {frame->id, !s_caret.isLit};
    ShowCaret(*frame);
}

// The camera for the layer, as the frame lies now.
const HGrCamera& GetCamera(Frame& frame, uint32_t layer) {
    const bool isClient = IFrameContentIsClientLayer(layer);
    FrameView& view = isClient ? frame.content.clipView : frame.content.visibleView;
    const FrameView& other = isClient ? frame.content.visibleView : frame.content.clipView;
    const RectF area = isClient ? IFrameClipRectSnapped(frame) : IFrameRectVisibleArea(frame);
    const Coord2f origin = FrameSnapPointToPixel(IFrameRectGetCorner(frame.rects.client));
    const auto fits = [&](const FrameView& it) {
        return it.camera && it.area == area && it.origin == origin;
    };
    if (!fits(view))
        view = fits(other) ? other : FrameView{area, origin, IFrameContentMakeCamera(area, origin)};
    return view.camera;
}

void Release(Frame& frame, uint32_t layerMask) {
    for (uint32_t layer = 0; layer < frame.content.layers.Count(); ++layer)
        if (layerMask & FrameContentMask(layer)) frame.content.layers[layer].models.Clear();
}

void AskForLayers(Frame& frame, uint32_t layers) {
    const RectF frameRect = IFrameRectGetLocal(frame.rects);
    const Coord2f size = frame.rects.client.Size();
    s_rebuilding = &frame;
    s_rebuildingLayers = layers;
    if (layers & FrameContentMask(FRAME_CONTENT_BACKGROUND)) {
        if (frame.HasStyle(FRAME_STYLE_MODAL)) IFrameDimBuild(frame);
        IFrameSend(frame, FRAME_MSG_DRAW_ELEMENT,
                   {FRAME_ELEMENT_BACKGROUND, 0, frameRect, FRAME_CONTENT_BACKGROUND});
    }
    FrameMsgUpdateContent update = {layers, size, RectF::At({}, size), frameRect, 0, 0};
    IFrameNonclientGetElements(frame, update.clickElement, update.trackElement);
    IFrameSend(frame, FRAME_MSG_UPDATE_CONTENT, update);
    s_rebuilding = nullptr;
    s_rebuildingLayers = 0;
    if (!frame.isDead && frame.content.invalidLayers)
        LogPrintfThrottled(LOG_PERF, "Frame: Cyclical model invalidation detected (layers:%u)",
                           frame.content.invalidLayers);
}

void Rebuild(Frame& frame) {
    FrameContent& content = frame.content;
    if (!IFrameIsVisible(frame) || MathRectIsEmpty(frame.rects.frame)) {
        Release(frame, FRAME_CONTENT_ALL);
        content.invalidLayers = FRAME_CONTENT_ALL;
        content.dim = nullptr;
        return IFrameDrawOnModelsChange(frame);
    }
    const uint32_t layers = std::exchange(content.invalidLayers, 0);
    Release(frame, layers);
    for (uint32_t layer = 0; layer < content.layers.Count(); ++layer)
        if (const TArray<HGrModel>& kept = content.layers[layer].models; !kept.IsEmpty())
            GrModelListSetCamera(kept, GetCamera(frame, layer));
    if (!layers) return;
    AskForLayers(frame, layers);
    IFrameDrawOnModelsChange(frame);
}

void RebuildAll() {
    ContentQueue current;
    for (int round = 0; round < ROUNDS_MAX && !s_queue.IsEmpty(); ++round) {
        current.TakeAll(s_queue);
        while (Frame* frame = current.Head()) {
            frame->contentLink.Unlink();
            Rebuild(*frame);
        }
    }
    if (const Frame* restless = s_queue.Head())
        LogPrintfThrottled(LOG_ERROR, "Frame: The content of '%s' never settles", FrameGetPath(restless->id));
}

}  // namespace

HGrCamera IFrameContentMakeCamera(const RectF& area, Coord2f origin) {
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    if (!MathRectIsEmpty(area)) GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, area, 1);
    GrTransformTranslate(GR_TRANSFORM_VIEW, {origin.x, origin.y, 0});
    return GrCameraGet();
}

void IFrameContentOnCreate(Frame& frame) {
    IFrameContentInvalidate(frame, FRAME_CONTENT_ALL);
    if (frame.HasStyle(FRAME_STYLE_MODAL)) IFrameDimStart(frame);
}

void IFrameContentOnStateChange(Frame& frame, uint32_t changed) {
    if (changed & FRAME_STATE_FOCUS) {
        if (frame.HasState(FRAME_STATE_FOCUS))
            s_caret = {frame.id, true};
        else if (s_caret.frame == frame.id)
            s_caret = {};
        ShowCaret(frame);
    }
    if (IFrameStateHidingChanged(frame.state, changed)) IFrameContentInvalidateTree(frame);
}

void IFrameContentOnMove(Frame& frame) {
    if (frame.content.layers.IsEmpty() || frame.contentLink.IsLinked()) return;
    if (!frame.HasState(FRAME_STATE_HIDING_MASK)) s_queue.LinkTail(frame);
}

void IFrameContentOnDestroy(Frame& frame) {
    frame.contentLink.Unlink();
    frame.fadeLink.Unlink();
    frame.content = {};
}

void IFrameContentInvalidate(Frame& frame, uint32_t layerMask) {
    if (frame.isDead) return;
    frame.content.invalidLayers |= layerMask & FRAME_CONTENT_ALL;
    s_queue.LinkTail(frame);
}

void IFrameContentInvalidateTree(Frame& frame) {
    IFrameContentInvalidate(frame, FRAME_CONTENT_ALL);
    for (Frame& child : frame.children) IFrameContentInvalidateTree(child);
}

void IFrameContentPass(float seconds) {
    RebuildAll();
    IFrameOpacityDestroyFaded();
    BlinkCaret(seconds);
    IFrameOpacityAdvance(seconds);
}

void FrameClearContent(FrameId frame) { FrameClearContentLayers(frame, FRAME_CONTENT_ALL); }

void FrameClearContentLayers(FrameId frameId, uint32_t layerMask) {
    ASSERT(layerMask);
    if (Frame* frame = IFrameGet(frameId)) IFrameContentInvalidate(*frame, layerMask);
}

void FrameAddModels(FrameId frameId, std::span<const HGrModel> models, uint32_t layer) {
    ASSERT(layer < FRAME_CONTENT_LAYERS);
    Frame* frame = IFrameGet(frameId);
    if (!frame || models.empty()) return;
    ASSERT(s_rebuildingLayers & FrameContentMask(layer));
    TArray<FrameLayer>& layers = frame->content.layers;
    if (layers.Count() <= layer) layers.SetCount(layer + 1);
    layers[layer].models.Append(models);

    GrModelListSetCamera(models, GetCamera(*frame, layer));
    if (!frame->HasState(FRAME_STATE_MANUAL_OPACITY))
        if (const uint8_t alpha = IFrameOpacityGetAlpha(*frame); alpha != UINT8_MAX)
            for (const HGrModel& model : models) GrModelSetAlpha(model, alpha);
    if (layer == FRAME_CONTENT_CARET) ShowCaret(*frame);
    if (frame != s_rebuilding) IFrameDrawOnModelsChange(*frame);
}

HGrModel FrameDrawElement(FrameId frameId, uint32_t element, uint32_t state, const RectF& rect,
                          uint32_t layer) {
    ASSERT(layer < FRAME_CONTENT_LAYERS);
    Frame* frame = IFrameGet(frameId);
    return frame ? IFrameSend(*frame, FRAME_MSG_DRAW_ELEMENT, {element, state, rect, layer}) : nullptr;
}

void FrameEnableRender3d(FrameId frameId, bool enable) {
    if (Frame* frame = IFrameGet(frameId)) IFrameStateSet(*frame, FRAME_STATE_NO_RENDER_3D, !enable);
}
