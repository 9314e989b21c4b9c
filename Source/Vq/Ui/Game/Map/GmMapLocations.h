// The places on the world map, each as a child of the map's frame. Only places that the player may know of
// have a child and, while the map is open, only those near the visible area.
#pragma once

#include "Engine/Frame/Msg/FrameId.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"

class CGmMapLocations {
public:
    // A place's child code is `firstCode` and its mission's number together.
    CGmMapLocations(FrameId frame, uint32_t world, uint32_t firstCode)
        : m_frame(frame), m_world(world), m_firstCode(firstCode) {}

    // Creates missing children, and destroys those that are no longer needed. In the overview `onlySeen` is
    // false.
    void Rebuild(const GmMapChart& chart, bool onlySeen);
    void Place(const GmMapChart& chart) const;
    // Small places have no name. Disabled ones, while the map zooms, can't be clicked.
    void SetLooks(bool areSmall, bool areEnabled);
    void Fade(float source, float target, float seconds) const;

    // Whether the child code is that of a place.
    bool Owns(uint32_t code) const { return code >= m_firstCode && code < m_firstCode + MISSIONS; }

private:
    template <class Function>
    void ForEach(Function&& function) const;
    void Place(FrameId location, uint32_t mission, const GmMapChart& chart) const;

    const FrameId m_frame;
    const uint32_t m_world, m_firstCode;
    bool m_areSmall = false, m_areEnabled = true;
};
