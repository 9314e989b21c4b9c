#include "Sandbox/Content/Path/PathShape.h"

namespace {

Coord2f GetXy(const Coord3f& point) { return {point.x, point.y}; }
Coord3f Shift(const Coord3f& point, Coord2f by) { return {point.x + by.x, point.y + by.y, point.z}; }
Coord2f GetOutwardNormal(Coord2f edge) { return MathNormalize(Coord2f{edge.y, -edge.x}); }

std::array<Coord2f, 4> GetPolygon(const RectF& rect) {
    return {{{rect.x0, rect.y0}, {rect.x1, rect.y0}, {rect.x1, rect.y1}, {rect.x0, rect.y1}}};
}

// Ear clipping. The shortest cut comes first, so that an arch becomes a strip of quads.
TArray<uint16_t> Triangulate(std::span<const Coord3f> positions) {
    TArray<uint16_t> rest, indices;
    for (uint16_t i = 0; i < positions.size(); ++i) rest.Add(i);
    const auto getEar = [&](size_t at) {
        return std::array{rest[(at + 1) % rest.Count()], rest[at],
                          rest[(at + rest.Count() - 1) % rest.Count()]};
    };
    const auto getCutLength = [&](size_t at) {
        const std::array<uint16_t, 3> ear = getEar(at);
        const Coord2f a = GetXy(positions[ear[0]]), b = GetXy(positions[ear[1]]),
                      c = GetXy(positions[ear[2]]);
        const auto isInside = [&](uint16_t other) {
            const Coord2f p = GetXy(positions[other]);
            return !std::ranges::count(ear, other) && MathCross(b - a, p - a) <= 0 &&
                   MathCross(c - b, p - b) <= 0 && MathCross(a - c, p - c) <= 0;
        };
        const bool isEar = MathCross(b - a, c - b) < 0 && std::ranges::none_of(rest, isInside);
        return isEar ? MathLength(c - a) : std::numeric_limits<float>::infinity();
    };
    while (rest.Count() > 2) {
        size_t best = 0;
        for (size_t at = 1; at < rest.Count(); ++at)
            if (getCutLength(at) < getCutLength(best)) best = at;
        ASSERT(std::isfinite(getCutLength(best)));  // fails if the polygon is clockwise, or crosses itself
        indices.Append(getEar(best));               // clockwise, which faces up
        rest.RemoveAt(best);
    }
    return indices;
}

Coord3f GetMiddleOfLargestTriangle(const ModelCollisionMesh& mesh) {
    Coord3f middle{};
    float largest = 0;
    for (size_t i = 0; i < mesh.indices.Count(); i += 3) {
        const Coord3f &a = mesh.positions[mesh.indices[i]], &b = mesh.positions[mesh.indices[i + 1]],
                      &c = mesh.positions[mesh.indices[i + 2]];
        if (const float area = -MathCross(b - a, c - a).z; area > largest)
            largest = area, middle = (a + b + c) * (1.0f / 3);
    }
    return middle;
}

}  // namespace

void CPathShape::AddFootprint(std::span<const Coord2f> polygon) {
    TArray<Corner> corners;
    for (const Coord2f point : polygon) corners.Add({{point.x, point.y, 0}});
    AddOutline(0, corners, PATH_HALF_BODY);
}

void CPathShape::AddSolid(std::span<const Coord2f> polygon, float topZ, float bottomZ, EPathSolidKind kind) {
    ModelSightSolid solid = {MDLEXP_SIGHT_FLAGS[kind], {{{0, 0, -1}, topZ}, {{0, 0, 1}, -bottomZ}}};
    for (size_t i = 0; i < polygon.size(); ++i) {
        const Coord2f normal = GetOutwardNormal(polygon[(i + 1) % polygon.size()] - polygon[i]);
        solid.planes.Add({{normal.x, normal.y, 0}, -MathDot(normal, polygon[i])});
    }
    m_solids.Add(std::move(solid));
}

void CPathShape::AddSolid(const RectF& rect, float topZ, float bottomZ, EPathSolidKind kind) {
    AddSolid(GetPolygon(rect), topZ, bottomZ, kind);
}

void CPathShape::AddBox(const RectF& rect, float height) {
    AddFootprint(GetPolygon(rect));
    AddSolid(rect, -height, PATH_HEADROOM);  // extends into the ground, which may slope
}

void CPathShape::AddFloor(const TArray<PathFloorCorner>& floor, EPathUnderneath underneath) {
    TArray<Corner> corners;
    ModelCollisionMesh& mesh = m_meshes.Emplace();
    for (size_t i = 0; i < floor.Count(); ++i) {
        const auto& [position, opening] = floor[i];
        const uint8_t portal =
            opening == PATH_CLOSED ? 0 : NumberPortal(position, floor[(i + 1) % floor.Count()].position);
        corners.Add({position, portal, opening == PATH_OPEN_TO_GROUND});
        mesh.positions.Add(position);
    }
    mesh.indices = Triangulate(mesh.positions);

    const auto layer = uint8_t(m_meshes.Count());
    AddOutline(layer, corners, -PATH_HALF_BODY);
    m_outlines.Add({layer, MODEL_FLAG_COLLISION_SINGLE, 0, 0, GetMiddleOfLargestTriangle(mesh)});
    CloseGround(std::move(corners), underneath);
}

uint8_t CPathShape::NumberPortal(const Coord3f& from, const Coord3f& to) {
    const size_t index = std::ranges::find(m_portalEdges, std::array{to, from}) - m_portalEdges.begin();
    if (index == m_portalEdges.Count()) m_portalEdges.Add({from, to});
    return uint8_t(index + 1);
}

// Moves walls outwards by `outward`. A portal stays on its edge and gets shorter, by the same amount on both
// of its layers.
void CPathShape::AddOutline(uint8_t layer, std::span<const Corner> corners, float outward) {
    const size_t first = m_outlines.Count();
    for (size_t i = 0; i < corners.size(); ++i) {
        const Corner &before = corners[(i + corners.size() - 1) % corners.size()], &corner = corners[i];
        const Coord2f in = MathNormalize(GetXy(corner.position - before.position));
        const Coord2f out =
            MathNormalize(GetXy(corners[(i + 1) % corners.size()].position - corner.position));
        const Coord2f normalIn = GetOutwardNormal(in), normalOut = GetOutwardNormal(out);
        if (!before.portal && !corner.portal) {
            const Coord2f mitre = (normalIn + normalOut) * (outward / (1 + MathDot(normalIn, normalOut)));
            m_outlines.Add({layer, 0, 0, 0, Shift(corner.position, mitre)});
            continue;
        }
        const Coord3f end = Shift(corner.position, before.portal ? in * -PATH_HALF_BODY : normalIn * outward);
        const Coord3f start =
            Shift(corner.position, corner.portal ? out * PATH_HALF_BODY : normalOut * outward);
        // If the map rounds two points to the same position, it keeps only the first, so this mustn't remove
        // the portal.
        const bool areApart = MathLength(start - end) > PATH_HALF_BODY / 2;
        if (areApart || !corner.portal) m_outlines.Add({layer, 0, 0, 0, end});
        if (corner.portal)
            m_outlines.Add({layer, MODEL_FLAG_COLLISION_PORTAL, corner.portal, 0, start});
        else if (areApart)
            m_outlines.Add({layer, 0, 0, 0, start});
    }
    m_outlines.Add({layer, MODEL_FLAG_COLLISION_END, 0, 0, m_outlines[first].position});
}

// Adds an outline for each sequence of corners that are too low to pass below. Otherwise the ground would be
// walkable on both sides of a portal.
void CPathShape::CloseGround(TArray<Corner> corners, EPathUnderneath underneath) {
    for (Corner& corner : corners)
        if (!corner.isToGround) corner.portal = 0;
    const auto isHigh = [&](const Corner& corner) {
        return underneath == PATH_HOLLOW && corner.position.z < -PATH_HEADROOM;
    };
    std::ranges::rotate(corners, std::ranges::find_if(corners, isHigh));
    for (auto first = corners.begin(); first != corners.end();) {
        const auto end = std::find_if(first, corners.end(), isHigh);
        if (end - first >= 3) AddOutline(0, {first, end}, PATH_HALF_BODY);
        first = std::find_if_not(end, corners.end(), isHigh);
    }
}

TArray<ModelOutlinePoint> CPathShape::GetOutlines() const {
    TArray<ModelOutlinePoint> outlines = m_outlines;
    for (ModelOutlinePoint& point : outlines) {
        if (!point.portal) continue;
        const auto partner = std::ranges::find_if(m_outlines, [&](const ModelOutlinePoint& other) {
            return other.portal == point.portal && other.layer != point.layer;
        });
        ASSERT(partner != m_outlines.end());  // fails if an edge is open to a floor that doesn't exist
        point.portalLayer = partner->layer;
    }
    std::ranges::stable_sort(outlines, {}, &ModelOutlinePoint::layer);
    return outlines;
}
