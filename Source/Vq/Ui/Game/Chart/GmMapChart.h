// The measures of maps. Their unit is a terrain tile, as in the world's tables, and y grows southward. What
// is drawn has y up instead: a point (x, y) of the map lies at (x, −y), which GmMapToModel gives.
//
//     const GmMapChart chart = {center, zoom, FrameGetClientSize(m_frame)};
//     view.SetVisibleArea(chart.GetArea());
//     const uint32_t marker = FindMarker(chart.FromFrame(mouse.point), REACH / chart.scale);
//
//     GmMapSetCamera(chart.GetVisibleArea(m_frame, render.viewport));              when the frame renders
//     GrModelListSetCamera(models);
#pragma once

#include <optional>
#include <span>

#include "Engine/Frame/Msg/FrameId.h"
#include "Vq/Const/ConstMission.h"

// What a frame shows of the map.
struct GmMapChart {
    Coord2f center = {};
    float scale = 1;    // UI units to a unit of the map
    Coord2f size = {};  // of the frame's client area, in UI units

    RectF GetArea() const;
    // Points as a frame with FRAME_STYLE_RENDER_3D gets them, from −1 to 1 with y up.
    Coord2f FromFrame(Coord2f point) const;
    // In UI units from the client area's lower left corner, and back.
    Coord2f ToLocal(Coord2f point) const;
    Coord2f FromLocal(Coord2f point) const;
    // A window may reach beyond the screen, and its viewport doesn't: the part that is seen through that.
    RectF GetVisibleArea(FrameId frame, const RectF& viewport) const;
};

constexpr Coord3f GmMapToModel(Coord2f point) { return {point.x, -point.y, 0}; }
constexpr RectF GmMapToModel(const RectF& area) { return {area.x0, -area.y1, area.x1, -area.y0}; }
// Makes the current projection and view show that area of the map.
void GmMapSetCamera(const RectF& area);

// Between the map that the player is on, whose ground has world units, and its place on the chart. Where that
// is empty, all points lie at its corner.
Coord2f GmMapWorldToMap(const WorldMapRect& place, Coord2f worldPoint);
Coord2f GmMapMapToWorld(const WorldMapRect& place, Coord2f mapPoint);

// The nearest place to look at on one axis, for a view that is so long and doesn't leave the range. One that
// is longer than that shows its middle.
float GmMapClampCenter(float center, float seen, float low, float high);

// The index of the nearest point within reach; of equal ones the first.
std::optional<size_t> GmMapFindNearest(std::span<const Coord2f> points, Coord2f point, float reach);
