#include "Vq/Ui/Pref/UiPref.h"

#include "Engine/Frame/Input/FrameKey.h"

namespace {

constexpr struct {
    uint32_t pref, place;
} FLAGS[] = {
    {PREF_WINDOW_UNPLACED, FRAME_PLACE_FORM}, {PREF_WINDOW_LEFT, FRAME_PLACE_LEFT},
    {PREF_WINDOW_TOP, FRAME_PLACE_TOP},       {PREF_WINDOW_RIGHT, FRAME_PLACE_RIGHT},
    {PREF_WINDOW_BOTTOM, FRAME_PLACE_BOTTOM}, {PREF_WINDOW_PINNED, FRAME_PLACE_TOGGLED},
};

template <class Pref, class Value, class Get>
void Broadcast(const TFrameMsg<TUiPrefChange<Pref, Value>>& message, uint32_t number, Get get) {
    const auto pref = static_cast<Pref>(number);
    FrameBroadcastMsg(message, {pref, get(pref)});
}

void OnChange(EPrefKind kind, uint32_t pref) {
    switch (kind) {
        case PREF_KIND_ENUM: return Broadcast(UI_MSG_PREF_ENUM_CHANGED, pref, PrefGetEnum);
        case PREF_KIND_FLAG: return Broadcast(UI_MSG_PREF_CHANGED, pref, PrefGetFlag);
        case PREF_KIND_VALUE: return Broadcast(UI_MSG_PREF_VALUE_CHANGED, pref, PrefGetValue);
        case PREF_KIND_WINDOW: return Broadcast(UI_MSG_WINDOW_PREF_CHANGED, pref, PrefGetWindow);
        case PREF_KIND_KEYS: return FrameSetKeyRemap(PrefGetKeys());
        case PREF_KIND_STRING: return;
    }
}

}  // namespace

CUiPrefBroadcasts::CUiPrefBroadcasts() { PrefSetObserver(OnChange); }
CUiPrefBroadcasts::~CUiPrefBroadcasts() { PrefSetObserver({}); }

FramePlacement UiPrefToPlacement(const PrefWindow& window) {
    const auto [left, top, right, bottom] = window.offsets;
    FramePlacement placement = {0, left, bottom, right, top};
    for (const auto& [pref, place] : FLAGS)
        if (window.flags & pref) placement.flags |= place;
    return placement;
}

PrefWindow UiPrefFromPlacement(const FramePlacement& placement, bool isVisible) {
    PrefWindow window = {0, {placement.left, placement.top, placement.right, placement.bottom}};
    if (isVisible) window.flags |= PREF_WINDOW_VISIBLE;
    for (const auto& [pref, place] : FLAGS)
        if (placement.flags & place) window.flags |= pref;
    return window;
}
