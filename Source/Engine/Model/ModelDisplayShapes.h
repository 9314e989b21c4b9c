// The geometry that makes visible what a model's files say of it. Each is null when there is nothing to show.
#pragma once

#include "Engine/Gr/Scene/GrGeoset.h"
#include "Engine/Model/Format/ModelGeometry.h"
#include "Engine/Model/Format/ModelInfo.h"

// The faces of what lies behind all planes.
HGrGeoset ModelShapeHull(std::span<const Plane> planes);

// Along the edges of outlines: those that are portals to another layer, or all others.
HGrGeoset ModelShapeWalls(std::span<const ModelOutlinePoint> points, bool ofPortals);
HGrGeoset ModelShapeStrips(std::span<const ModelOutlinePoint> points, bool ofPortals);
HGrGeoset ModelShapeSinglePoints(std::span<const ModelOutlinePoint> points);

// Normals and skin weights move with the geoset's bones. Lines are triangles without an area, for a wireframe
// material.
HGrGeoset ModelShapeNormals(const ModelGeoset& geoset);
// White, red, green or blue, where one to four bones move a vertex.
HGrGeoset ModelShapeSkinWeights(const ModelGeoset& geoset);
