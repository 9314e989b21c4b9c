// The places on the world map, each a child of its frame. Only those that the player may know of and, while
// the map is open, that are near what he sees, have one.
#pragma once

#include "Engine/Frame/Msg/FrameId.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"

class CGmMapLocations {
public:
    // Their child codes are that and the mission.
    CGmMapLocations(FrameId frame, uint32_t world, uint32_t firstCode)
        : m_frame(frame), m_world(world), m_firstCode(firstCode) {}

    // Makes those that are missing, and drops the others. All of them in the overview.
    void Rebuild(const GmMapChart& chart, bool onlySeen);
    void Place(const GmMapChart& chart) const;
    // Small ones have no name. While the map zooms nobody can click them.
    void SetLooks(bool areSmall, bool areEnabled);
    void Fade(float source, float target, float seconds) const;

    // Whether the code is that of a place.
    bool Owns(uint32_t code) const { return code >= m_firstCode && code < m_firstCode + MISSIONS; }

private:
    template <class Function>
    void ForEach(Function&& function) const;
    void Place(FrameId location, uint32_t mission, const GmMapChart& chart) const;

    const FrameId m_frame;
    const uint32_t m_world, m_firstCode;
    bool m_areSmall = false, m_areEnabled = true;
};
