// Graphs of the network in the performance overlay.
#pragma once

#include "Engine/Event/Event.h"
#include "Engine/Gr/Overlay/GrPerfOverlay.h"

class CUiNetGraphs {
public:
    // Shows or hides the overlay.
    void Toggle();

private:
    void Sample();

    std::optional<CGrPerfOverlay> m_overlay;
    HGrPerfGraph m_traffic, m_ping, m_server;
    EventTimer m_timer;
};
