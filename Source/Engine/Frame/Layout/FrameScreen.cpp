#include "Engine/Frame/Layout/FrameScreen.h"

#include "Base/Rtl/Math.h"
#include "Engine/Event/EventInput.h"
#include "Engine/Frame/IFrameHooks.h"
#include "Engine/Frame/Text/FrameFont.h"

namespace {

constexpr Coord2u WINDOW_DEFAULT = {1024, 768};
constexpr float DPI_NORMAL = 96;
// Windows are drawn for screens of at least this size, and so a smaller one shows them shrunk.
constexpr Coord2f SCREEN_MIN = {792, 536};
constexpr float DIAGONAL_MIN = 956;
// Below this diagonal everything is a little smaller.
constexpr float DIAGONAL_ROOMY = 1280, CRAMPED_SCALE = 0.9f;
// The share of a pixel by which a sum of lengths may miss its edge.
constexpr float SNAP_SLACK = 0.01f;

struct Screen {
    Coord2f size = {};
    float pixelSize = 1;
    Coord2u window = {};  // the last size that it had
    Coord2u dpi = {};
    bool hasSize = false;
    bool isChanged = false;

    bool scalesWithDpi = false;
    uint32_t chosenDpi = 0;
    int32_t uiScale = 0;

    EventHandler onSize, onDpi;
};
Screen s_screen;

float GetDisplayScale() {
    if (!s_screen.scalesWithDpi) return 1;
    const uint32_t dpi = s_screen.chosenDpi ? s_screen.chosenDpi : std::min(s_screen.dpi.x, s_screen.dpi.y);
    return std::max(static_cast<float>(dpi) / DPI_NORMAL, 1.0f);
}

void ComputeSize() {
    IFrameChooseDpiFontStep(GetDisplayScale());
    float scale = FrameGetFontScale();
    Coord2f size = {static_cast<float>(s_screen.window.x), static_cast<float>(s_screen.window.y)};
    const float diagonalSq = MathLengthSq(size);
    if (size.x < SCREEN_MIN.x || size.y < SCREEN_MIN.y) {
        const float shrunk = std::min(size.x / SCREEN_MIN.x, size.y / SCREEN_MIN.y);
        size = {size.x / shrunk, size.y / shrunk};
    } else if (diagonalSq < DIAGONAL_ROOMY * DIAGONAL_ROOMY) {
        if (diagonalSq < DIAGONAL_MIN * DIAGONAL_MIN)
            size *= MathSqrt(DIAGONAL_MIN * DIAGONAL_MIN / diagonalSq);
        scale *= CRAMPED_SCALE;
    }
    s_screen.pixelSize = 1 / scale;
    s_screen.size = size * s_screen.pixelSize;
}

// Settings may be made before the engine starts.
void Apply() {
    if (!s_screen.onSize) return;
    ComputeSize();
    IFrameRelayoutAll();
    IFrameCursorOnScreenChange();
}

void OnSize(Coord2u window) {
    s_screen.hasSize = window.x && window.y;
    if (!s_screen.hasSize) return;
    const bool isResized = std::exchange(s_screen.window, window) != window;
    s_screen.isChanged = true;
    Apply();
    if (isResized) IFrameBroadcast(FRAME_MSG_SCREEN_CHANGED);
}

void OnDpi(Coord2u dpi) {
    s_screen.dpi = dpi;
    if (s_screen.hasSize) OnSize(s_screen.window);
}

float SnapDown(float length) {
    return std::floor(length / s_screen.pixelSize + SNAP_SLACK) * s_screen.pixelSize;
}

RectF SnapOut(const RectF& rect) {
    return MathRectIntersect(
        {SnapDown(rect.x0), SnapDown(rect.y0), FrameSnapToPixel(rect.x1), FrameSnapToPixel(rect.y1)},
        RectF::At({}, s_screen.size));
}

Coord2f LocalToNdc(const Frame& frame, Coord2f point) {
    const Coord2f size = frame.rects.client.Size();
    return IFrameSizeHasGap(size) ? Coord2f{} : Coord2f{point.x / size.x * 2 - 1, point.y / size.y * 2 - 1};
}

}  // namespace

Coord2f FrameGetScreenSize() { return s_screen.size; }
float FrameGetPixelSize() { return s_screen.pixelSize; }

float FrameSnapToPixel(float length) {
    return std::ceil(length / s_screen.pixelSize - SNAP_SLACK) * s_screen.pixelSize;
}

RectF FrameSnapRectToPixels(const RectF& rect) {
    return {FrameSnapToPixel(rect.x0), FrameSnapToPixel(rect.y0), FrameSnapToPixel(rect.x1),
            FrameSnapToPixel(rect.y1)};
}

Coord2f FrameSnapPointToPixel(Coord2f point) {
    const float pixel = s_screen.pixelSize;
    return {MathRound(point.x / pixel) * pixel, MathRound(point.y / pixel) * pixel};
}

Coord2f FrameNormalizePoint(Coord2f point) { return {point.x / s_screen.size.x, point.y / s_screen.size.y}; }

Coord2f FrameDenormalizePoint(Coord2f fractions) {
    return {fractions.x * s_screen.size.x, fractions.y * s_screen.size.y};
}

Coord2f FrameConvertPoint(FrameId fromId, Coord2f point, FrameId toId) {
    const Frame *from = IFrameGetOrRoot(fromId), *to = IFrameGetOrRoot(toId);
    if (!from || !to) return {};
    return point + IFrameRectGetCorner(from->rects.client) - IFrameRectGetCorner(to->rects.client);
}

Coord2f FrameNdcToLocal(FrameId frame, Coord2f point) {
    const Coord2f size = FrameGetClientSize(frame);
    return {(point.x + 1) * 0.5f * size.x, (point.y + 1) * 0.5f * size.y};
}

Coord2f FrameLocalToNdc(FrameId frameId, Coord2f point) {
    const Frame* frame = IFrameGet(frameId);
    return frame ? LocalToNdc(*frame, point) : Coord2f{};
}

void FrameSetProjection(FrameId frame, float fovRadians, float farDistance, EGrPerspectiveType type) {
    ASSERT(fovRadians > 0 && farDistance > 0);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    const RectF clip = FrameGetClipRect(frame);
    if (MathRectIsEmpty(clip)) return;
    GrTransformPerspective(GR_TRANSFORM_PROJECTION,
                           GrTransformConvertFov(fovRadians, 4.0f / 3, GR_PERSPECTIVE_DIAGONAL, type),
                           farDistance, clip.Width() / clip.Height(), type);
}

void FrameSetDpiScaling(bool enable, uint32_t dpi) {
    if (enable == s_screen.scalesWithDpi && dpi == s_screen.chosenDpi) return;
    s_screen.scalesWithDpi = enable;
    s_screen.chosenDpi = dpi;
    Apply();
}

void FrameSetUiScale(int32_t steps) {
    s_screen.uiScale = steps;
    IFrameFontSetUiScaleStep(steps);
    Apply();
}

int32_t FrameGetUiScale() { return s_screen.uiScale; }

Coord2f FrameGetScreenSizeAt(int32_t uiScale) {
    return s_screen.size * (FrameGetFontScale() / IFrameFontGetScale(uiScale));
}

void FrameSetLanguage(uint32_t language, uint32_t flags) {
    if (!(flags & FRAME_LANGUAGE_KEEP_FONTS)) {
        IFrameFontSetSet(language);
        Apply();
    }
    if (s_screen.onSize) IFrameNonclientOnLanguageChange();
    IFrameBroadcast(FRAME_MSG_LANGUAGE, {language, (flags & FRAME_LANGUAGE_TEMPORARY) != 0});
}

RectF IFrameRectVisibleArea(const Frame& frame) {
    return frame.parent && !frame.IsFloating() ? IFrameClipRectSnapped(*frame.parent)
                                               : RectF::At({}, s_screen.size);
}

RectF IFrameClipRectSnapped(const Frame& frame) {
    // Nearly all frames are clipped by nothing else.
    const RectF screen = RectF::At({}, s_screen.size);
    return frame.rects.clip == screen ? screen : SnapOut(frame.rects.clip);
}

Coord2f IFrameScreenToHandler(const Frame& frame, Coord2f point) {
    const Coord2f local = point - IFrameRectGetCorner(frame.rects.client);
    return frame.HasStyle(FRAME_STYLE_RENDER_3D) ? LocalToNdc(frame, local) : local;
}

void IFrameScreenStart() {
    const Coord2u window = EventGetLastWindowSize();
    s_screen.hasSize = window.x && window.y;
    s_screen.window = s_screen.hasSize ? window : WINDOW_DEFAULT;
    s_screen.dpi = EventGetLastDpi();
    s_screen.isChanged = true;
    s_screen.onSize = EventRegister(INPUT_WINDOW_SIZE, OnSize);
    s_screen.onDpi = EventRegister(INPUT_WINDOW_DPI, OnDpi);
    ComputeSize();
}

void IFrameScreenStop() { s_screen = {}; }
bool IFrameScreenHasSize() { return s_screen.hasSize; }
bool IFrameScreenTakeChange() { return std::exchange(s_screen.isChanged, false); }
