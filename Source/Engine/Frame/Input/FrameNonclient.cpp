#include "Engine/Frame/Input/FrameNonclient.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/IFrameInput.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

// A hand that presses a button moves a little.
constexpr float DRAG_THRESHOLD = 4;
constexpr float SMALLEST_SIDE = 10;

struct Nonclient {
    FrameId focus;
    uint32_t click = FRAME_HIT_NONE;
    uint32_t track = FRAME_HIT_NONE;
    // At the press
    Coord2f pointer = {};
    Coord2f corner = {};  // the frame's top left, from its parent's, with y down
    Coord2f size = {};
} s_nonclient;

// Which edges the element moves: −1 the left or the top one, 1 the right or the bottom one.
Coord2i GetSides(uint32_t element) {
    switch (element) {
        case FRAME_HIT_TOP_LEFT: return {-1, -1};
        case FRAME_HIT_TOP: return {0, -1};
        case FRAME_HIT_TOP_RIGHT: return {1, -1};
        case FRAME_HIT_LEFT: return {-1, 0};
        case FRAME_HIT_RIGHT: return {1, 0};
        case FRAME_HIT_BOTTOM_LEFT: return {-1, 1};
        case FRAME_HIT_BOTTOM: return {0, 1};
        case FRAME_HIT_BOTTOM_RIGHT: return {1, 1};
        default: return {};
    }
}

bool IsEdge(uint32_t element) { return GetSides(element) != Coord2i{}; }

void ShowCursorOf(uint32_t element) {
    const auto [x, y] = GetSides(element);
    if (x && y) return IFrameCursorSetDefault(x == y ? FRAME_CURSOR_SIZE_FALLING : FRAME_CURSOR_SIZE_RISING);
    IFrameCursorSetDefault(x   ? FRAME_CURSOR_SIZE_HORIZONTAL
                           : y ? FRAME_CURSOR_SIZE_VERTICAL
                               : FRAME_CURSOR_ARROW);
}

void SetElements(Frame& frame, uint32_t click, uint32_t track) {
    uint32_t changed = 0;
    const auto set = [&](uint32_t& element, uint32_t next) {
        const auto bit = [](uint32_t code) { return code < 32 ? 1u << code : 0; };
        if (element != next) changed |= bit(element) | bit(next);
        element = next;
    };
    set(s_nonclient.click, click);
    set(s_nonclient.track, track);
    if (changed)
        IFrameSend(frame, FRAME_MSG_NONCLIENT_STATE, {IFrameMouseGetPointer().flags, changed, click, track});
}

void EndDragging(Frame& frame) {
    const bool wasMoving = frame.HasState(FRAME_STATE_MOVING), wasSizing = frame.HasState(FRAME_STATE_SIZING);
    IFrameStateChange(frame, 0, FRAME_STATE_MOVING | FRAME_STATE_SIZING);
    if (wasMoving) IFrameSend(frame, FRAME_MSG_MOVE_END);
    if (wasSizing) IFrameSend(frame, FRAME_MSG_RESIZE_END);
}

// How far the pointer has gone since the press, with y down; nothing as long as that is no drag.
std::optional<Coord2f> DragWindow(Frame& frame, uint32_t state, const TFrameMsg<>& begin) {
    const Coord2f position = IFrameMouseGetPointer().position;
    const Coord2f onScreen = {std::clamp(position.x, 0.0f, 1.0f), std::clamp(position.y, 0.0f, 1.0f)};
    const Coord2f way = FrameDenormalizePoint(onScreen - s_nonclient.pointer);
    if (!frame.HasState(state)) {
        if (MathLengthSq(way) <= DRAG_THRESHOLD * DRAG_THRESHOLD) return {};
        IFrameStateSet(frame, state, true);
        IFrameSend(frame, begin);
        if (frame.isDead || !frame.HasState(state)) return {};
    }
    return Coord2f{way.x, -way.y};
}

void Resize(Frame& frame, Coord2f way) {
    const Coord2i sides = GetSides(s_nonclient.click);
    const Coord2f least = IFrameRectGetDefaultSize(frame), most = IFrameRectGetMaxSize(frame);
    Coord2f corner = s_nonclient.corner, size = s_nonclient.size;
    const auto stretch = [](float& start, float& length, int32_t side, float by, float least, float most) {
        if (!side) return;
        const float before = length;
        length = std::max({length + static_cast<float>(side) * by, SMALLEST_SIDE, least});
        if (most) length = std::min(length, most);
        if (side < 0) start -= length - before;
    };
    stretch(corner.x, size.x, sides.x, way.x, least.x, most.x);
    stretch(corner.y, size.y, sides.y, way.y, least.y, most.y);
    IFrameRectSetPosLeftTop(frame, corner);
    FrameSetSize(frame.id, size);
}

void RememberStart(const Frame& frame, uint32_t element) {
    const RectF& rect = frame.rects.frame;
    s_nonclient.pointer = IFrameMouseGetPointer().position;
    s_nonclient.corner = IFrameRectGetPosLeftTop(frame);
    // A side that the frame finds by itself, and that isn't dragged, goes on doing so.
    const Coord2i sides = GetSides(element);
    const Coord2f placed = IFrameRectFromPlacement(frame).Size();
    s_nonclient.size = {sides.x || placed.x ? rect.Width() : 0, sides.y || placed.y ? rect.Height() : 0};
}

void Toggle(Frame& frame) {
    FramePlacement placement = FrameGetPlacement(frame.id);
    placement.flags ^= FRAME_PLACE_TOGGLED;
    FrameSetPlacement(frame.id, placement);
    IFrameSend(frame, FRAME_MSG_NONCLIENT_TOGGLE, {frame.id, (placement.flags & FRAME_PLACE_TOGGLED) != 0});
}

void Decode(const Frame& frame, FrameCaption& caption) {
    caption.text.clear();
    FrameClearContent(frame.id);
    if (caption.coded.IsEmpty()) return caption.decoding.Cancel();
    caption.decoding.Decode(caption.coded, [id = frame.id, &caption](std::u16string_view text) {
        caption.text = text;
        FrameClearContent(id);
    });
}

void SetCaption(FrameId frameId, FrameCaption FrameExtras::*which, CodedView coded) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    FrameCaption& caption = frame->input.NeedExtras().*which;
    caption.coded = coded;
    Decode(*frame, caption);
}

std::u16string_view GetCaption(FrameId frameId, FrameCaption FrameExtras::*which) {
    const Frame* frame = IFrameGet(frameId);
    return frame && frame->input.extras ? (*frame->input.extras.*which).text : std::u16string_view();
}

void DecodeTitles(const Frame& frame) {
    if (FrameExtras* extras = frame.input.extras.get(); extras && !extras->title.coded.IsEmpty())
        Decode(frame, extras->title);
    for (const Frame& child : CFrameWalk(frame.children)) DecodeTitles(child);
}

}  // namespace

FrameId IFrameNonclientGetFocus() { return s_nonclient.focus; }

void IFrameNonclientSetFocus(Frame* frame) {
    if (s_nonclient.focus == IFrameGetId(frame)) return;
    ShowCursorOf(FRAME_HIT_NONE);
    if (Frame* last = IFrameFind(std::exchange(s_nonclient.focus, {}))) {
        SetElements(*last, FRAME_HIT_NONE, FRAME_HIT_NONE);
        EndDragging(*last);
    }
    if (!s_nonclient.focus) s_nonclient = {.focus = frame && !frame->isDead ? frame->id : FrameId()};
}

void IFrameNonclientGetElements(const Frame& frame, uint32_t& clickElement, uint32_t& trackElement) {
    const bool isFocus = frame.id == s_nonclient.focus;
    clickElement = isFocus ? s_nonclient.click : FRAME_HIT_NONE;
    trackElement = isFocus ? s_nonclient.track : FRAME_HIT_NONE;
}

void IFrameNonclientOnPress(uint32_t element) {
    Frame* frame = IFrameFind(s_nonclient.focus);
    if (!frame) return;
    if (element == FRAME_HIT_TITLE || IsEdge(element))
        RememberStart(*frame, element);
    else if (element != FRAME_HIT_CLOSE && element != FRAME_HIT_TOGGLE)
        return;
    ShowCursorOf(element);
    SetElements(*frame, element, element);
}

void IFrameNonclientOnMove(uint32_t element) {
    Frame* frame = IFrameFind(s_nonclient.focus);
    if (!frame) return;
    const uint32_t click = s_nonclient.click;
    if (click == FRAME_HIT_TITLE) {
        if (const auto way = DragWindow(*frame, FRAME_STATE_MOVING, FRAME_MSG_MOVE_BEGIN))
            IFrameRectSetPosLeftTop(*frame, s_nonclient.corner + *way);
    } else if (IsEdge(click)) {
        if (const auto way = DragWindow(*frame, FRAME_STATE_SIZING, FRAME_MSG_RESIZE_BEGIN))
            Resize(*frame, *way);
    } else {
        if (click != FRAME_HIT_CLOSE) ShowCursorOf(element);
        SetElements(*frame, click, element);
    }
}

void IFrameNonclientOnRelease(uint32_t element, bool isCancelled) {
    Frame* frame = IFrameFind(s_nonclient.focus);
    if (!frame) return;
    const uint32_t click = s_nonclient.click;
    EndDragging(*frame);
    if (click == FRAME_HIT_TOGGLE && !isCancelled) Toggle(*frame);
    if (click == FRAME_HIT_CLOSE && element == FRAME_HIT_CLOSE) IFrameCloseRecord(*frame);
    if (s_nonclient.focus != frame->id) return;
    ShowCursorOf(element);
    SetElements(*frame, FRAME_HIT_NONE, element);
}

void IFrameNonclientOnLanguageChange() { DecodeTitles(IFrameGetRoot()); }

void FrameSetTitle(FrameId frame, CodedView title) { SetCaption(frame, &FrameExtras::title, title); }
void FrameSetHotkeyText(FrameId frame, CodedView text) { SetCaption(frame, &FrameExtras::hotkeyText, text); }
CodedString FrameGetTitle(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame && frame->input.extras ? frame->input.extras->title.coded : CodedString();
}

std::u16string_view FrameGetTitleText(FrameId frame) { return GetCaption(frame, &FrameExtras::title); }
std::u16string_view FrameGetHotkeyText(FrameId frame) { return GetCaption(frame, &FrameExtras::hotkeyText); }
