// Every event by its id, with the record that its handlers get. The ids stand in event files, so they stay.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

// Names an event and the type of its record.
template <class T>
struct TEvent {
    using Record = T;
    uint8_t id;
};

constexpr size_t EVENTS = 46;

struct EventNothing {};

// One turn of the loop.
struct EventStep {
    uint32_t number;     // counts the context's steps from 0
    uint32_t elapsedMs;  // since the step before, at most 600,000
};

// Once, in the context's first step.
inline constexpr TEvent<EventNothing> EVENT_START{0};
// Each step: first the state moves on, then, after messages and timers, it is drawn.
inline constexpr TEvent<EventStep> EVENT_TICK{1};
inline constexpr TEvent<EventStep> EVENT_RENDER{2};
// Once, as the context's last event. Handlers of a low priority run last.
inline constexpr TEvent<EventNothing> EVENT_QUIT{6};

// The graphics driver is beyond help, or has made its device anew.
inline constexpr TEvent<EventNothing> EVENT_DEVICE_ERROR{8};
inline constexpr TEvent<EventNothing> EVENT_DEVICE_RESET{9};
// Another display mode was applied.
inline constexpr TEvent<EventNothing> EVENT_DISPLAY_MODE{35};

// The window's drawable size in pixels, 0 × 0 while it is minimised, and its dots per inch. Each comes once
// when the window opens and then whenever it changes.
inline constexpr TEvent<Coord2u> EVENT_WINDOW_SIZE{39};
inline constexpr TEvent<Coord2u> EVENT_WINDOW_DPI{10};
