// Graphs of the network in the graphics driver's performance overlay.
#pragma once

#include "Engine/Event/Event.h"
#include "Engine/Gr/Device/GrPerf.h"

class CUiNetGraphs {
public:
    // Shows or hides the overlay.
    void Toggle();

private:
    void Sample();

    HGrPerfGraph m_traffic, m_ping, m_server;
    EventTimer m_timer;
};
