// The gamepad's cursor: a frame above all others, which the left stick moves and the right one scrolls with.
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/IFrameGamepad.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

constexpr uint32_t DOUBLE_CLICK_MS = 400;
constexpr float SCROLL_PER_MS = 1.2f;
// A dialog has the gamepad focus while the cursor is that near.
constexpr float FOCUS_RADIUS = 20;

struct Cursor {
    FrameId frame;
    Coord2f size = {};
    Coord2f offset = {};  // from the point to the frame's lower left corner
    HGrTexture overlay;

    float topSpeed = 1, acceleration = 0;
    Coord2f deadZone = {0.05f, 0.05f};
    float largestSnapArea = 10'000;
    CFlickGesture gesture;

    bool isOn = false, isWished = false, isToggled = false;
    Coord2f point = {};
    Coord2f moveStick = {}, scrollStick = {};
    float speed = 0;
    bool owesMove = false;  // the mouse is to hear of its point at the next update
    FrameId awaitedFrame;   // on which it is placed when that has a rectangle

    bool isPressed = false, hasJumpedWhilePressed = false, mayDoubleClick = true;
    CIdleClock sincePress;
} s_cursor;

struct CursorLook {
    FilePath art;
    float overlaySize;
};

class CCursorFrame final : public CFrameClass {
public:
    void OnFrameCreate(const CursorLook& look) {
        m_art = IFrameCursorCreateMaterial(GrTextureCreateFromFile(look.art, GR_TEXTURE_FULL_DETAIL));
        m_overlaySize = look.overlaySize;
        FrameIgnoreMouse(m_frame);
        FrameSetLayer(m_frame, INT32_MAX);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const auto [width, height] = update.size;
        if (update.HasLayer(FRAME_CONTENT_CLIENT)) Add(update.clientRect, m_art, FRAME_CONTENT_CLIENT);
        if (update.HasLayer(FRAME_CONTENT_IMAGE) && s_cursor.overlay)
            Add({width - m_overlaySize, height - m_overlaySize, width, height},
                IFrameCursorCreateMaterial(s_cursor.overlay), FRAME_CONTENT_IMAGE);
    }

private:
    // A pixel shows what lies at its corner, so half a pixel more is its middle.
    void Add(const RectF& rect, const HGrMaterial& material, uint32_t layer) const {
        const float half = FrameGetPixelSize() / 2;
        FrameAddMaterial(m_frame, rect, material, {1, 1}, {half / rect.Width(), half / rect.Height()}, layer);
    }

    HGrMaterial m_art;
    float m_overlaySize = 0;
};
constinit const TFrameProc<CursorLook> CursorProc = FrameProcOf<CCursorFrame>("GamepadCursor");

Coord2f GetPosition() { return FrameNormalizePoint(s_cursor.point); }

void SetPoint(Coord2f point) {
    const Coord2f screen = FrameGetScreenSize();
    s_cursor.point = {std::clamp(point.x, 0.0f, screen.x), std::clamp(point.y, 0.0f, screen.y)};
    if (IFrameFind(s_cursor.frame))
        FrameSetPosSize(s_cursor.frame, s_cursor.point + s_cursor.offset, s_cursor.size);
}

void ShowFrame() {
    if (IFrameFind(s_cursor.frame)) FrameShow(s_cursor.frame, s_cursor.isOn);
}

// Whether the cursor has jumped.
bool FollowGesture(float seconds) {
    const auto [flick, hasEndedElsewhere] =
        s_cursor.gesture.Update(s_cursor.moveStick, seconds, IFrameGetId(IFrameGamepadCursorGetTarget()));
    if (flick && IFrameGamepadFlick(*flick)) return true;
    Frame* target = hasEndedElsewhere ? IFrameGamepadCursorGetTarget() : nullptr;
    if (!target || !IFrameIsVisible(*target) || !(target->input.gamepadFlags & FRAME_GAMEPAD_FLAG_SNAP) ||
        !IFrameGamepadTakesMouse(*target) ||
        target->rects.frame.Width() * target->rects.frame.Height() > s_cursor.largestSnapArea)
        return false;
    IFrameGamepadCursorPlace(*target);
    return true;
}

float LeaveDeadZone(float value, float zone) {
    return std::abs(value) <= zone ? 0 : std::copysign((std::abs(value) - zone) / (1 - zone), value);
}

void Glide(float elapsedMs) {
    constexpr float leastTilt = 0.01f;
    const Coord2f stick = {LeaveDeadZone(s_cursor.moveStick.x, s_cursor.deadZone.x),
                           LeaveDeadZone(s_cursor.moveStick.y, s_cursor.deadZone.y)};
    const float tilt = MathLength(stick);
    // The cube leaves most of the stick's way for fine movements.
    const float wanted = tilt > leastTilt ? s_cursor.topSpeed * tilt * tilt * tilt : 0;
    const float reachable = s_cursor.speed + s_cursor.acceleration * elapsedMs / 1000;
    s_cursor.speed = s_cursor.acceleration > 0 ? std::min(wanted, reachable) : wanted;
    if (!s_cursor.speed) return;
    SetPoint(s_cursor.point + MathNormalize(stick) * (s_cursor.speed * elapsedMs));
    s_cursor.owesMove = true;
}

Frame* FindDialogUnderCursor() {
    Frame* frame = IFrameHitTestNearest(s_cursor.point, FOCUS_RADIUS, FRAME_MOUSE_FLAG_HOVER).frame;
    while (frame && !(frame->input.gamepadFlags & FRAME_GAMEPAD_FLAG_DIALOG))
        frame = frame->HasStyle(FRAME_STYLE_MODAL) ? nullptr : frame->parent;
    return frame && !frame->isDead ? frame : nullptr;
}

void UpdateOverlay() {
    const FrameCursorArt& art = IFrameCursorGetActive();
    const HGrTexture overlay = art.isArrow ? nullptr : art.texture;
    if (std::exchange(s_cursor.overlay, overlay) != overlay && IFrameFind(s_cursor.frame))
        FrameClearContent(s_cursor.frame);
}

}  // namespace

bool IFrameGamepadCursorIsOn() { return s_cursor.isOn; }
Coord2f IFrameGamepadCursorGetPoint() { return s_cursor.point; }
float IFrameGamepadCursorGetRadius() { return std::min(s_cursor.size.x, s_cursor.size.y) / 2; }

RectF IFrameGamepadCursorGetRect() { return RectF::At(s_cursor.point + s_cursor.offset, s_cursor.size); }

Frame* IFrameGamepadCursorGetTarget() {
    return IFrameMouseIsDragging() ? IFrameMouseGetDragTarget() : IFrameFind(FrameGetMouseFocus());
}

void IFrameGamepadCursorSetWish(bool wish) {
    s_cursor.isWished = wish;
    IFrameGamepadCursorEvaluate();
}

void IFrameGamepadCursorEvaluate() {
    const bool isOn = IFrameFind(s_cursor.frame) && s_cursor.isWished && FrameIsGamepadActive() &&
                      (s_cursor.isToggled || !IFrameGamepadGetDialogs().empty());
    if (std::exchange(s_cursor.isOn, isOn) == isOn) return;
    s_cursor.moveStick = s_cursor.scrollStick = {};
    s_cursor.isPressed = s_cursor.hasJumpedWhilePressed = false;
    s_cursor.owesMove = isOn;
    SetPoint(s_cursor.point);
    if (!isOn) IFrameGamepadSetFocus(nullptr);
    ShowFrame();
    IFrameMouseFollowGamepadCursor();
    // A handler that has switched it back has also told everybody.
    if (s_cursor.isOn == isOn) IFrameBroadcast(FRAME_MSG_GAMEPAD_CURSOR, isOn);
    IFrameGamepadTakeUpDialog();
}

void IFrameGamepadCursorSetStick(uint32_t axis, Coord2f value) {
    (axis == GAMEPAD_AXIS_LEFT_STICK ? s_cursor.moveStick : s_cursor.scrollStick) = value;
}

void IFrameGamepadCursorPress() {
    if (std::exchange(s_cursor.isPressed, true)) return;
    const bool isDoubleClick = s_cursor.mayDoubleClick && s_cursor.sincePress.GetIdleMs() < DOUBLE_CLICK_MS;
    s_cursor.mayDoubleClick = !isDoubleClick;
    s_cursor.sincePress.Touch();
    IFrameMousePress(FRAME_INPUT_GAMEPAD, GetPosition(), isDoubleClick ? INPUT_MOUSE_DOUBLE_CLICK : 0);
}

void IFrameGamepadCursorRelease(bool isCancelled) {
    s_cursor.isPressed = false;
    s_cursor.owesMove |= std::exchange(s_cursor.hasJumpedWhilePressed, false);
    IFrameMouseRelease(FRAME_INPUT_GAMEPAD, GetPosition(), isCancelled);
}

void IFrameGamepadCursorPlace(Frame& frame) {
    if (!s_cursor.isOn) return;
    const bool isPlaced = frame.HasState(FRAME_STATE_PLACED);
    s_cursor.awaitedFrame = isPlaced ? FrameId() : frame.id;
    if (!isPlaced) return;
    if (const std::optional<Coord2f> point = IFrameGamepadFindLanding(frame))
        FrameSetGamepadCursorPos(*point);
}

void IFrameGamepadCursorOnStateChange(Frame& frame, uint32_t changed) {
    if (!s_cursor.isOn) return;
    if (IFrameStateHidingChanged(frame.state, changed)) s_cursor.owesMove = true;
    // A dialog inside the awaited screen is where the cursor belongs in the end, also when all are placed
    // anew.
    const Frame* awaited = IFrameFind(s_cursor.awaitedFrame);
    if (changed & frame.state & FRAME_STATE_PLACED && &frame == IFrameGamepadGetFocus() &&
        (!awaited || awaited->HasState(FRAME_STATE_PLACED)))
        s_cursor.awaitedFrame = frame.id;
}

void IFrameGamepadCursorOnDestroy(const Frame& frame) {
    if (frame.id == s_cursor.frame) IFrameGamepadCursorEvaluate();
}

void IFrameGamepadCursorUpdate(uint32_t elapsedMs) {
    if (!s_cursor.isOn) return;
    // Only now, after the layout, do the frames have their rectangles to which it may send the cursor on.
    if (Frame* awaited = IFrameFind(s_cursor.awaitedFrame)) IFrameGamepadCursorPlace(*awaited);
    // The screen may have shrunk.
    if (const Coord2f position = GetPosition(); position.x > 1 || position.y > 1)
        FrameSetGamepadCursorPos(s_cursor.point);
    const auto ms = static_cast<float>(elapsedMs);
    if (FollowGesture(ms / 1000)) return;
    Glide(ms);
    if (std::exchange(s_cursor.owesMove, false)) IFrameMouseMove(FRAME_INPUT_GAMEPAD, GetPosition());
    IFrameMouseGamepadScroll(s_cursor.scrollStick * (SCROLL_PER_MS * ms));
    if (Frame* dialog = FindDialogUnderCursor(); s_cursor.isOn) IFrameGamepadSetFocus(dialog);
    UpdateOverlay();
}

void IFrameGamepadCursorReset() { s_cursor = {}; }

void FrameSetGamepadCursorArt(const FilePath& art, Coord2f artSize, Coord2f hotSpot, float overlaySize) {
    ASSERT(overlaySize > 0);
    if (!IFrameGamepadIsEnabled()) return;
    const FrameId last = s_cursor.frame;
    if (!last) s_cursor.point = FrameGetScreenSize() * 0.5f;
    s_cursor.frame = {};
    if (!art.IsEmpty()) {
        s_cursor.frame = FrameCreate({}, FRAME_STYLE_OVERLAY | FRAME_STYLE_HIDDEN, FRAME_CODE_GAMEPAD_CURSOR,
                                     CursorProc(art, overlaySize));
        s_cursor.size = artSize;
        s_cursor.offset = {-hotSpot.x, hotSpot.y - artSize.y};
    }
    FrameDestroy(last);
    SetPoint(s_cursor.point);
    ShowFrame();
    IFrameGamepadCursorEvaluate();
}

void FrameSetGamepadCursorSpeed(float speed, float acceleration) {
    s_cursor.topSpeed = std::max(speed, 0.0f);
    s_cursor.acceleration = std::max(acceleration, 0.0f);
}

void FrameSetGamepadCursorTuning(float flickThreshold, float longestFlickSeconds, float largestSnapArea) {
    s_cursor.gesture.threshold = std::max(flickThreshold, 0.0f);
    s_cursor.gesture.longestSeconds = std::max(longestFlickSeconds, 0.0f);
    s_cursor.largestSnapArea = largestSnapArea;
}

void FrameSetGamepadCursorDeadZone(Coord2f deadZone) { s_cursor.deadZone = deadZone; }

void FrameSetGamepadCursorPos(Coord2f point) {
    if (!s_cursor.isOn) return;
    SetPoint(point);
    s_cursor.owesMove = true;
    s_cursor.hasJumpedWhilePressed |= s_cursor.isPressed;
}

void FrameToggleGamepadCursor() {
    if (!IFrameGamepadIsEnabled()) return;
    s_cursor.isToggled = !s_cursor.isToggled;
    IFrameGamepadCursorEvaluate();
}
