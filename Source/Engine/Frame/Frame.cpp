// Frames' ids and records, from creation to destruction.
#include "Engine/Frame/Frame.h"

#include "Base/Rtl/Str.h"
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/IFrameHooks.h"
#include "Engine/Frame/Input/FrameKey.h"

// A slot's generation rises whenever its record is freed, which makes the ids of that record expire.
class CFrameTable {
public:
    static constexpr FrameId INERT = {0, 1};

    Frame& Add() {
        if (m_slots.IsEmpty()) m_slots.Emplace();  // slot 0 is no frame
        if (m_free.IsEmpty()) m_free.Add(static_cast<uint32_t>(m_slots.Add({})));
        const uint32_t index = m_free.Pop();
        Slot& slot = m_slots[index];
        slot.record = std::make_unique<Frame>(FrameId(index, slot.generation));
        return *slot.record;
    }
    void Free(FrameId frame) {
        Slot& slot = m_slots[frame.m_slot];
        ++slot.generation;
        m_free.Add(frame.m_slot);
        slot.record.reset();
    }
    // Living or dead.
    Frame* Find(FrameId frame) const {
        if (frame.m_slot >= m_slots.Count()) return nullptr;
        const Slot& slot = m_slots[frame.m_slot];
        return slot.generation == frame.m_generation ? slot.record.get() : nullptr;
    }

private:
    struct Slot {
        std::unique_ptr<Frame> record;
        uint32_t generation = 0;
    };

    TArray<Slot> m_slots;
    TArray<uint32_t> m_free;
};

namespace {

// Handlers that make new children as fast as they go are left with some.
constexpr int DESTROY_CHILDREN_ROUNDS = 8;

CFrameTable s_table;
Frame* s_root = nullptr;
uint64_t s_createdCount = 0;
TArray<FrameId> s_dead;
TArray<TArray<FrameId>> s_spareWalks;
TArray<void (*)()> s_atShutdown;

// The modules learn the styles that the classes have settled on.
void ApplyStyles(Frame& frame) {
    ASSERT((!frame.HasStyle(FRAME_STYLE_POPUP) || !frame.HasStyle(FRAME_STYLE_OVERLAY)) &&
           "A frame cannot be both a popup and an overlay.");
    if (frame.HasStyle(FRAME_STYLE_HIDDEN)) frame.state |= FRAME_STATE_HIDDEN;
    if (frame.HasStyle(FRAME_STYLE_DISABLED)) frame.state |= FRAME_STATE_DISABLED;
    IFrameContentOnCreate(frame);
    IFrameInputOnCreate(frame);
    if (!frame.isDead) IFrameLayoutTellParent(frame);
    if (!frame.HasState(FRAME_STATE_DESTROYING)) IFrameFloatingEnter(frame);
}

// The frame is out of everybody's reach before the modules let go of it, so that the handlers which they call
// can't give it the focus again, or a child.
void Bury(Frame& frame) {
    frame.isDead = true;
    s_dead.Add(frame.id);
    IFrameTreeLeave(frame);
    frame.layoutLink.Unlink();
    frame.timerLink.Unlink();
    frame.timers.Clear();
    frame.subscriptions.Clear();
    IFrameContentOnDestroy(frame);
    IFrameDrawInvalidateOrder();
    frame.chain.Release();
    frame.userData = {};
    IFrameInputOnDestroy(frame);
    IFrameLayoutTellParent(frame);
}

}  // namespace

Frame* IFrameFind(FrameId frame) {
    Frame* record = s_table.Find(frame);
    return record && !record->isDead ? record : nullptr;
}

Frame* IFrameGet(FrameId frameId) {
    if (Frame* record = s_table.Find(frameId)) return record->isDead ? nullptr : record;
    ASSERT(frameId != FrameId());
    const bool hasExpired = frameId != CFrameTable::INERT;
    ASSERT(!hasExpired);
    return nullptr;
}

Frame* IFrameGetOrRoot(FrameId frame) { return IFrameGet(frame == FrameId() ? IFrameGetRoot().id : frame); }

Frame& IFrameGetRoot() {
    ASSERT(s_root);
    return *s_root;
}

FrameId IFrameGetInertId() { return CFrameTable::INERT; }

CFrameWalk::CFrameWalk() {
    if (!s_spareWalks.IsEmpty()) m_ids = s_spareWalks.Pop();
}

CFrameWalk::~CFrameWalk() {
    m_ids.Clear();
    s_spareWalks.Add(std::move(m_ids));
}

Frame* IFrameCreate(Frame& parent, uint32_t styles, uint32_t childCode, const FrameRecipe& recipe,
                    std::u16string_view name) {
    if (parent.HasState(FRAME_STATE_DESTROYING)) return nullptr;
    Frame& frame = s_table.Add();
    frame.number = ++s_createdCount;
    frame.styles = styles;
    frame.childCode = childCode;
    frame.name = name;
    frame.textStyle = parent.textStyle;
    IFrameTreeEnter(frame, parent);
    IFrameLayoutQueue(frame);
    IFrameDrawInvalidateOrder();

    const TArray<FrameRecipe> recipes = frame.chain.Build(recipe, frame.styles, parent.id);
    if (!frame.isDead) ApplyStyles(frame);
    frame.chain.Create(recipes);
    IFrameStateChange(frame, FRAME_STATE_CREATED, 0);
    IFrameNotify(frame, FRAME_NOTIFY_CREATED);
    IFrameSend(frame, FRAME_MSG_POST_CREATE);
    return &frame;
}

// No step does its work twice. So a handler may call this again, for the frame or an ancestor: the inner call
// does what is left, and the outer one finds the frame dead.
void IFrameDestroy(Frame& frame) {
    if (!frame.HasState(FRAME_STATE_DESTROYING)) {
        frame.hadFocus =
            frame.HasStyle(FRAME_STYLE_POPUP) && IFrameContains(frame, IFrameFind(FrameGetFocus()));
        IFrameStateChange(frame, FRAME_STATE_DESTROYING, 0);
        // The parent hears of no end where it heard of no beginning.
        if (frame.HasState(FRAME_STATE_CREATED)) IFrameNotify(frame, FRAME_NOTIFY_DESTROYED);
    }
    while (Frame* child = frame.children.Tail()) IFrameDestroy(*child);
    IFrameFloatingLeave(frame);
    frame.chain.Destroy();
    if (!frame.isDead) Bury(frame);
}

bool IFrameCloseRecord(Frame& frame) {
    bool isRefused = IFrameSend(frame, FRAME_MSG_CLOSE);
    if (!isRefused) isRefused = IFrameNotify(frame, FRAME_NOTIFY_CLOSE);
    if (!isRefused) FrameDestroy(frame.id);
    return frame.isDead;
}

void IFrameCreateRoot() {
    ASSERT(!s_root);
    s_root = &s_table.Add();
    s_root->state |= FRAME_STATE_CREATED;
    IFrameLayoutQueue(*s_root);
    IFrameDrawInvalidateOrder();
}

void IFrameDestroyRoot() {
    ASSERT(!CFrameChain::IsAnyRunning());
    IFrameDestroy(*s_root);
    while (!s_atShutdown.IsEmpty()) s_atShutdown.Pop()();
    IFrameFlushDead();
    s_root = nullptr;
}

void IFrameFlushDead() {
    // A handler that steps the event loop itself has callers that hold records.
    if (CFrameChain::IsAnyRunning()) return;
    for (const FrameId frame : s_dead) s_table.Free(frame);
    s_dead.Clear();
}

void IFrameAtShutdown(void (*function)()) { s_atShutdown.Add(function); }

FrameId FrameCreate(FrameId parentId, uint32_t styles, uint32_t childCode, const FrameRecipe& recipe,
                    std::u16string_view name) {
    Frame* parent = IFrameGetOrRoot(parentId);
    const Frame* frame = parent ? IFrameCreate(*parent, styles, childCode, recipe, name) : nullptr;
    return frame ? frame->id : CFrameTable::INERT;
}

void FrameDestroy(FrameId frameId) {
    Frame* frame = IFrameFind(frameId);
    if (frame == s_root) return FrameDestroyChildren(frameId);
    if (frame) IFrameDestroy(*frame);
}

void FrameDestroyChildren(FrameId frameId) {
    const Frame* frame = IFrameFind(frameId);
    for (int round = 0; frame && !frame->children.IsEmpty() && round < DESTROY_CHILDREN_ROUNDS; ++round) {
        CFrameWalk children(frame->children);
        children.Reverse();
        for (Frame& child : children) IFrameDestroy(child);
    }
}

bool FrameClose(FrameId frameId) {
    Frame* frame = IFrameGet(frameId);
    return !frame || IFrameCloseRecord(*frame);
}

bool FrameIsValid(FrameId frame) { return IFrameFind(frame) != nullptr; }

bool FrameIsDestroying(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame && frame->HasState(FRAME_STATE_DESTROYING);
}

uint32_t FrameTestStyles(FrameId frameId, uint32_t mask) {
    const Frame* frame = IFrameGet(frameId);
    return frame ? frame->styles & mask : 0;
}

uint32_t FrameGetChildCode(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame ? frame->childCode : 0;
}

std::u16string_view FrameGetName(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame ? frame->name : std::u16string_view();
}

std::string FrameGetPath(FrameId frameId) {
    std::string path;
    for (const Frame* frame = IFrameFind(frameId); frame && frame->parent; frame = frame->parent) {
        const TArray<const FrameProc*> procs = frame->chain.GetProcs();
        const bool isWindow = (frame->IsFloating() || frame->parent == s_root) && !procs.IsEmpty();
        const std::string step = !frame->name.empty() ? StrToUtf8(frame->name)
                                 : isWindow           ? procs[0]->name
                                                      : std::to_string(frame->childCode);
        path = path.empty() ? step : step + "/" + path;
    }
    return path;
}

void FrameSetUserData(FrameId frameId, FrameValue value) {
    if (Frame* frame = IFrameGet(frameId)) frame->userData = std::move(value);
}

const FrameValue& FrameGetUserValue(FrameId frameId) {
    static const FrameValue none;
    const Frame* frame = IFrameGet(frameId);
    return frame ? frame->userData : none;
}
