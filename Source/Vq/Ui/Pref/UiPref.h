// Preferences for the interface: broadcasts of their changes, and windows' places. On the interactive thread.
//
//     msg.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) { if (flag.pref == PREF_FLAG_…) Refresh(); });
//     FrameSetPlacement(m_frame, UiPrefToPlacement(PrefGetWindow(m_pref)));
#pragma once

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Pref/Pref.h"

template <class Pref, class Value>
struct TUiPrefChange {
    Pref pref;
    Value value;
};
using UiPrefEnum = TUiPrefChange<EPrefEnum, int32_t>;
using UiPrefFlag = TUiPrefChange<EPrefFlag, bool>;
using UiPrefValue = TUiPrefChange<EPrefValue, uint32_t>;
using UiPrefWindow = TUiPrefChange<EPrefWindow, PrefWindow>;

inline constexpr TFrameMsg<UiPrefEnum> UI_MSG_PREF_ENUM_CHANGED;
inline constexpr TFrameMsg<UiPrefFlag> UI_MSG_PREF_CHANGED;
inline constexpr TFrameMsg<UiPrefValue> UI_MSG_PREF_VALUE_CHANGED;
inline constexpr TFrameMsg<UiPrefWindow> UI_MSG_WINDOW_PREF_CHANGED;

// Changes are broadcast while an object of this class exists.
class CUiPrefBroadcasts {
public:
    CUiPrefBroadcasts();
    ~CUiPrefBroadcasts();
    CUiPrefBroadcasts(const CUiPrefBroadcasts&) = delete;
    CUiPrefBroadcasts& operator=(const CUiPrefBroadcasts&) = delete;
};

// PrefWindow and FramePlacement have different flags, and their edges in a different order.
FramePlacement UiPrefToPlacement(const PrefWindow& window);
PrefWindow UiPrefFromPlacement(const FramePlacement& placement, bool isVisible);
