// The coordinates of maps. Their unit is a terrain tile, as in the world's tables, and y grows southward.
// Models have y up instead: a point (x, y) of the map lies at (x, −y), as GmMapToModel returns it.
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

// The part of the map that a frame shows.
struct GmMapChart {
    Coord2f center = {};
    float scale = 1;    // UI units to a unit of the map
    Coord2f size = {};  // of the frame's client area, in UI units

    RectF GetArea() const;
    // Converts points as frames with FRAME_STYLE_RENDER_3D get them, from −1 to 1 with y up.
    Coord2f FromFrame(Coord2f point) const;
    // Converts to and from UI units, from the client area's lower left corner.
    Coord2f ToLocal(Coord2f point) const;
    Coord2f FromLocal(Coord2f point) const;
    // The area of the map in the viewport, which ends at the screen's edge even if the frame doesn't.
    RectF GetVisibleArea(FrameId frame, const RectF& viewport) const;
};

constexpr Coord3f GmMapToModel(Coord2f point) { return {point.x, -point.y, 0}; }
constexpr RectF GmMapToModel(const RectF& area) { return {area.x0, -area.y1, area.x1, -area.y0}; }
// Makes the current projection and view show that area of the map.
void GmMapSetCamera(const RectF& area);

// Convert between the ground of the player's map, in world units, and its place on the chart. In an empty
// place all points lie at its corner.
Coord2f GmMapWorldToMap(const WorldMapRect& place, Coord2f worldPoint);
Coord2f GmMapMapToWorld(const WorldMapRect& place, Coord2f mapPoint);

// Moves `center` as little as needed for a view of length `seen` to stay within the range, on one axis. A
// view longer than the range is centred on it.
float GmMapClampCenter(float center, float seen, float low, float high);

// The index of the nearest point within reach; of equally near ones the first.
std::optional<size_t> GmMapFindNearest(std::span<const Coord2f> points, Coord2f point, float reach);
