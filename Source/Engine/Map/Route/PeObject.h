// The layer of a map that carries a navigation mesh. When it is loaded, it answers for walks, routes and
// altitudes in place of the path layer. Its points have whole coordinates and lie on the ground plane.
//
// Only one thread at a time may use a mesh.
//
//     PeObject mesh = TRY(PeLoad(chunk));
//     if (PeIsLoaded(mesh)) altitude = PeQueryAltitude(mesh, point).value_or(0);
#pragma once

#include "Engine/Map/Path/Path.h"
#include "Platform/NavMesh/NavMesh.h"

struct PeObject {
    std::optional<CNavMesh> mesh;
    std::optional<PathState> paths;  // over the room that the mesh leaves for the agent's centre
};

inline PeObject PeCreateDefault() { return {}; }
// No bytes, or a mesh in a format that we can't read, leave it empty. A damaged one is logged and fails.
Result<PeObject> PeLoad(std::span<const std::byte> chunk);
inline bool PeIsLoaded(const PeObject& object) { return object.mesh.has_value(); }

// The functions below need a loaded mesh, and find nothing from a point outside it. Walks and paths write the
// corners after the start, as many as fit, and return their count.
size_t PeWalk(const PeObject& object, const AgentPoint& start, Coord2f motion, EPathWalk mode,
              std::span<AgentPoint> points);
size_t PeFindPath(PeObject& object, const AgentPoint& start, const AgentPoint& goal,
                  std::span<AgentPoint> points);
std::optional<float> PeQueryAltitude(const PeObject& object, const AgentPoint& point);
