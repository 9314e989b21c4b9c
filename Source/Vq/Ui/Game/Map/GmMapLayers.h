// What the map window is made of, from the bottom up. Each layer draws a part, and may take the pointer.
//
//     m_layers.Add(GmMapCreateLandLayer(m_view));
//
// They hold on to the view, which must stay where it is.
#pragma once

#include "Engine/Frame/FrameEngineMsg.h"
#include "Engine/Frame/Input/FrameInputMsg.h"
#include "Engine/Text/CodedString.h"

class CGmMapWindowView;

struct GmMapTip {
    uint32_t id = 0;  // of what it is about; 0 for none
    CodedView text = {};
};

class IGmMapLayer {
public:
    virtual ~IGmMapLayer() = default;

    // Before each frame is drawn.
    virtual void Update(float /*seconds*/) {}
    // That area of the map is seen, and the camera shows it.
    virtual void Render(const RectF& /*area*/) {}
    virtual void RenderAfterAll() {}
    // What is broadcast to the window.
    virtual void OnMessage(FrameMsg&) {}

    // Under a point of the map. The first returns whether it has taken the press.
    virtual bool Click(Coord2f /*point*/, const FrameMsgMouse&) { return false; }
    virtual GmMapTip FindTip(Coord2f /*point*/) const { return {}; }
};

// The land as far as it is explored, with the quest's marker; or the mission's own picture.
std::unique_ptr<IGmMapLayer> GmMapCreateLandLayer(const CGmMapWindowView& view);
std::unique_ptr<IGmMapLayer> GmMapCreatePictureLayer(const CGmMapWindowView& view);
// Where the player's companions are sent.
std::unique_ptr<IGmMapLayer> GmMapCreateFlagsLayer(const CGmMapWindowView& view);
std::unique_ptr<IGmMapLayer> GmMapCreateMarkersLayer(const CGmMapWindowView& view);
// For observers, who choose whom to watch.
std::unique_ptr<IGmMapLayer> GmMapCreatePeopleLayer(CGmMapWindowView& view);
