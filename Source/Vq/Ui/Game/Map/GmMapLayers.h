// The layers of the map window, from the bottom up. Each draws a part of it, and may take the pointer.
//
//     m_layers.Add(GmMapCreateLandLayer(m_view));
//
// A layer keeps a reference to the view, which must outlive it.
#pragma once

#include "Engine/Frame/FrameEngineMsg.h"
#include "Engine/Frame/Input/FrameInputMsg.h"
#include "Engine/Text/CodedString.h"

class CGmMapWindowView;

struct GmMapTip {
    uint32_t id = 0;  // tells one tip from another; 0 for none
    CodedView text = {};
};

class IGmMapLayer {
public:
    virtual ~IGmMapLayer() = default;

    // Called before each frame is drawn.
    virtual void Update(float /*seconds*/) {}
    // Called while the camera shows this visible area of the map.
    virtual void Render(const RectF& /*area*/) {}
    virtual void RenderAfterAll() {}
    // Gets all broadcasts that the window hears.
    virtual void OnMessage(FrameMsg&) {}

    // Click and FindTip take a point of the map. Click returns whether the layer has taken the press.
    virtual bool Click(Coord2f /*point*/, const FrameMsgMouse&) { return false; }
    virtual GmMapTip FindTip(Coord2f /*point*/) const { return {}; }
};

// The land as far as it is explored, with the quest's marker; or the mission's own picture.
std::unique_ptr<IGmMapLayer> GmMapCreateLandLayer(const CGmMapWindowView& view);
std::unique_ptr<IGmMapLayer> GmMapCreatePictureLayer(const CGmMapWindowView& view);
// Flags where the player's companions are sent.
std::unique_ptr<IGmMapLayer> GmMapCreateFlagsLayer(const CGmMapWindowView& view);
std::unique_ptr<IGmMapLayer> GmMapCreateMarkersLayer(const CGmMapWindowView& view);
// Everybody on the map, for observers, who choose whom to watch.
std::unique_ptr<IGmMapLayer> GmMapCreatePeopleLayer(CGmMapWindowView& view);
