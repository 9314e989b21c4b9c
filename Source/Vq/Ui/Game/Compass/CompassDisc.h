// The places on the compass: converts points between the world and the frame.
//
//     if (disc.Holds(mouse.point)) Ping(disc.ToWorld(mouse.point));
//     quads.Add({disc.ToFrame(position, CompassDisc::RADIUS), color, uv});
#pragma once

#include <cmath>

#include "Base/Rtl/Coord.h"

struct CompassDisc {
    // In sides of the disc's square.
    static constexpr float RADIUS = 0.40625f;
    static constexpr float WORLD_RADIUS = 4500;

    Coord2f corner = {};  // the square's lower left corner, in the frame
    float side = 1;
    Coord2f center = {};  // in the world
    Coord2f up = {0, 1};  // the direction in the world that is up here

    // The distance from the disc's middle, in sides of its square.
    Coord2f GetOffset(Coord2f worldPoint) const {
        const Coord2f way = (worldPoint - center) * (RADIUS / WORLD_RADIUS);
        return {way.x * up.y - way.y * up.x, way.x * up.x + way.y * up.y};
    }
    Coord2f FromOffset(Coord2f offset) const { return corner + (offset + Coord2f{0.5f, 0.5f}) * side; }
    Coord2f ToFrame(Coord2f worldPoint) const { return FromOffset(GetOffset(worldPoint)); }
    // Points beyond `radius` are moved to it, in the same direction.
    Coord2f ToFrame(Coord2f worldPoint, float radius) const {
        const Coord2f offset = GetOffset(worldPoint);
        const float length = std::hypot(offset.x, offset.y);
        return FromOffset(length > radius ? offset * (radius / length) : offset);
    }
    Coord2f GetOffsetOf(Coord2f framePoint) const {
        return (framePoint - corner) * (1 / side) - Coord2f{0.5f, 0.5f};
    }
    Coord2f ToWorld(Coord2f framePoint) const {
        const Coord2f way = GetOffsetOf(framePoint) * (WORLD_RADIUS / RADIUS);
        return center + Coord2f{up.y * way.x + up.x * way.y, up.y * way.y - up.x * way.x};
    }
    bool Holds(Coord2f framePoint) const {
        const Coord2f offset = GetOffsetOf(framePoint);
        return std::hypot(offset.x, offset.y) < RADIUS;
    }
};
