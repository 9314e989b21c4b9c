// Parents and children, and the order of popups.
#include "Base/Rtl/Str.h"
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/IFrameHooks.h"

namespace {

FrameFloatingList s_popups, s_overlays;

// As the last of its layer.
void LinkByDepth(Frame& frame) {
    auto& siblings = frame.parent->childrenByDepth;
    frame.depthLink.Unlink();
    Frame* below = siblings.Tail();
    while (below && below->layer > frame.layer) below = siblings.Prev(*below);
    below ? siblings.LinkAfter(frame, *below) : siblings.LinkHead(frame);
}

// What is dragged stays in front of all windows, and the tip in front of that.
int GetRank(const Frame& popup) {
    if (popup.parent->parent) return 0;
    return popup.childCode == FRAME_CODE_TIP ? 2 : popup.childCode == FRAME_CODE_DRAG ? 1 : 0;
}

Frame* GetFront(int highestRank) {
    Frame* front = s_popups.Tail();
    while (front && GetRank(*front) > highestRank) front = s_popups.Prev(*front);
    return front;
}

void BringToFront(Frame& popup) {
    Frame* behind = s_popups.Tail();
    while (behind && (behind == &popup || GetRank(*behind) > GetRank(popup))) behind = s_popups.Prev(*behind);
    if (behind == s_popups.Prev(popup)) return;
    behind ? s_popups.LinkAfter(popup, *behind) : s_popups.LinkHead(popup);
    IFrameDrawInvalidateOrder();
}

}  // namespace

void IFrameTreeEnter(Frame& frame, Frame& parent) {
    frame.parent = &parent;
    parent.children.LinkTail(frame);
    LinkByDepth(frame);
    frame.codeEntry = parent.childrenByCode.emplace(frame.childCode, &frame);
}

void IFrameTreeLeave(Frame& frame) {
    if (!frame.parent) return;
    frame.childLink.Unlink();
    frame.depthLink.Unlink();
    frame.parent->childrenByCode.erase(frame.codeEntry);
}

Frame* IFrameFindChild(const Frame& parent, uint32_t childCode) {
    const auto found = parent.childrenByCode.lower_bound(childCode);
    return found != parent.childrenByCode.end() && found->first == childCode ? found->second : nullptr;
}

Frame* IFrameFindChild(const Frame& parent, std::u16string_view name) {
    Frame* oldest = nullptr;
    for (Frame& child : parent.children)
        if (!child.name.empty() && !StrCmpI(child.name, name) && (!oldest || child.number < oldest->number))
            oldest = &child;
    return oldest;
}

bool IFrameContains(const Frame& ancestor, const Frame* frame) {
    while (frame && frame != &ancestor) frame = frame->parent;
    return frame != nullptr;
}

const Frame& IFrameGetWindow(const Frame& frame) {
    const Frame* window = &frame;
    while (window->parent && !window->IsFloating()) window = window->parent;
    return *window;
}

const FrameFloatingList& IFrameGetPopups() { return s_popups; }
const FrameFloatingList& IFrameGetOverlays() { return s_overlays; }

void IFrameFloatingEnter(Frame& frame) {
    if (!frame.IsFloating()) return;
    IFrameDrawInvalidateOrder();
    if (frame.HasStyle(FRAME_STYLE_OVERLAY)) return s_overlays.LinkTail(frame);
    s_popups.LinkTail(frame);
    IFrameActivate(frame);
}

void IFrameFloatingLeave(Frame& frame) {
    if (!frame.IsFloating()) return;
    // A window is in front though a tip stands above it.
    const int rank = GetRank(frame);
    const bool wasFront = GetFront(rank) == &frame;
    frame.floatingLink.Unlink();
    if (!wasFront) return;
    IFrameSend(frame, FRAME_MSG_ACTIVATE, false);
    if (Frame* front = GetFront(rank)) IFrameKeyActivate(*front, frame.hadFocus);
}

void IFrameActivate(Frame& frame) {
    Frame* popup = &frame;
    while (popup && !popup->HasStyle(FRAME_STYLE_POPUP)) popup = popup->parent;
    if (Frame* front = s_popups.Tail()) IFrameSend(*front, FRAME_MSG_ACTIVATE, false);
    if (!popup || !popup->floatingLink.IsLinked()) return;
    BringToFront(*popup);
    IFrameKeyActivate(*popup, true);
}

FrameId FrameGetRoot() { return IFrameGetRoot().id; }

FrameId FrameGetParent(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame ? IFrameGetId(frame->parent) : IFrameGetInertId();
}

FrameId FrameGetChild(FrameId parentId, uint32_t childCode) {
    const Frame* parent = IFrameGetOrRoot(parentId);
    const Frame* child = parent ? IFrameFindChild(*parent, childCode) : nullptr;
    if (child) return child->id;
    // While a frame is destroyed, its children go first, and its handlers may still ask for them.
    return !parent || parent->HasState(FRAME_STATE_DESTROYING) ? IFrameGetInertId() : FrameId();
}

FrameId FrameFindChild(FrameId parentId, std::u16string_view name) {
    const Frame* parent = IFrameGetOrRoot(parentId);
    return parent ? IFrameGetId(IFrameFindChild(*parent, name)) : IFrameGetInertId();
}

FrameId FrameGetRelative(FrameId parentId, EFrameRelation relation, FrameId otherChild) {
    const Frame* parent = IFrameGet(parentId);
    if (!parent) return IFrameGetInertId();
    switch (relation) {
        case FRAME_REL_BOTTOM: return IFrameGetId(parent->childrenByDepth.Head());
        case FRAME_REL_TOP: return IFrameGetId(parent->childrenByDepth.Tail());
        case FRAME_REL_FIRST_CHILD: return IFrameGetId(parent->children.Head());
        case FRAME_REL_LAST_CHILD: return IFrameGetId(parent->children.Tail());
        default: break;
    }
    const Frame* other = IFrameGet(otherChild);
    if (!other) return IFrameGetInertId();
    ASSERT(other->parent == parent);
    switch (relation) {
        case FRAME_REL_ABOVE: return IFrameGetId(parent->childrenByDepth.Next(*other));
        case FRAME_REL_BELOW: return IFrameGetId(parent->childrenByDepth.Prev(*other));
        case FRAME_REL_NEXT_SIBLING: return IFrameGetId(parent->children.Next(*other));
        case FRAME_REL_PREV_SIBLING: return IFrameGetId(parent->children.Prev(*other));
        default: ASSERT_NO_CASE(relation);
    }
}

bool FrameContains(FrameId ancestorId, FrameId frame) {
    const Frame* ancestor = IFrameGet(ancestorId);
    return ancestor && frame && IFrameContains(*ancestor, IFrameGet(frame));
}

void FrameSetLayer(FrameId frameId, int32_t layer) {
    Frame* frame = IFrameGet(frameId);
    if (!frame || frame->layer == layer) return;
    frame->layer = layer;
    if (frame->parent) LinkByDepth(*frame);
    IFrameDrawInvalidateOrder();
}

void FrameSetOrder(FrameId frameId, EFrameOrder order, FrameId siblingId) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    ASSERT(frame->parent);
    auto& siblings = frame->parent->children;
    const bool isAfter = order == FRAME_ORDER_AFTER;
    if (siblingId == FrameId()) return isAfter ? siblings.LinkHead(*frame) : siblings.LinkTail(*frame);
    Frame* sibling = IFrameGet(siblingId);
    if (!sibling || sibling == frame) return;
    ASSERT(sibling->parent == frame->parent);
    isAfter ? siblings.LinkAfter(*frame, *sibling) : siblings.LinkBefore(*frame, *sibling);
}

void FrameActivate(FrameId frameId) {
    if (Frame* frame = IFrameGet(frameId)) IFrameActivate(*frame);
}
