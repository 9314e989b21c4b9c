#include "Engine/Map/Zones/Data/ZnBsp.h"

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Random.h"

namespace {

using Segment = CZnBsp::Segment;

constexpr float SPLIT_MIN = 0.0001f, SPLIT_MAX = 0.9999f;

// How far along the segment it meets the other's line.
std::optional<float> FindCrossing(const Segment& segment, const Segment& line) {
    float alongSegment, alongLine;
    if (!MathLineIntersect2d(segment.start, segment.way, line.start, line.way, alongSegment, alongLine))
        return {};
    return alongSegment;
}

std::pair<Segment, Segment> Split(const Segment& segment, float at) {
    const Coord2f head = segment.way * at;
    return {{segment.start, head}, {segment.start + head, segment.way - head}};
}

}  // namespace

float CZnBsp::Node::GetSide(Coord2f point) const {
    const Coord2f from = point - start;
    return float(double(from.x) * way.y - double(from.y) * way.x);
}

bool CZnBsp::Node::IsNear(Coord2f point, float radius) const {
    const Coord2f from = point - start;
    const float lengthSq = float(double(way.x) * way.x + double(way.y) * way.y);
    const double along = float((double(from.x) * way.x + double(from.y) * way.y) * MathReciprocal(lengthSq));
    const double x = float(from.x - way.x * along), y = float(from.y - way.y * along);
    return x * x + y * y < double(radius) * radius;
}

CZnBsp::CZnBsp(std::span<const Coord2f> corners) {
    ASSERT(corners.size() > 2);
    TArray<Segment> edges;
    for (size_t i = 0; i < corners.size(); ++i)
        edges.Add({corners[i], corners[(i + 1) % corners.size()] - corners[i]});

    // In their own order they would make a list of a convex polygon. The closing edge stays the last.
    CRandom random;
    const size_t shuffled = edges.Count() - 1;
    for (size_t i = 0; i < shuffled; ++i) std::swap(edges[i], edges[random.GetUnsigned() % shuffled]);

    for (const Segment& edge : edges)
        if (edge.way != Coord2f{}) Insert(m_nodes.IsEmpty() ? LEAF : 0, edge);
}

// Returns the subtree's root. Adding nodes moves them, so none is held across a call.
int32_t CZnBsp::Insert(int32_t index, const Segment& edge) {
    if (index == LEAF) return int32_t(m_nodes.Add({edge}));
    const Node node = m_nodes[index];
    const auto descend = [&](bool isFront, const Segment& piece) {
        const int32_t child = Insert(isFront ? node.front : node.back, piece);
        (isFront ? m_nodes[index].front : m_nodes[index].back) = child;
    };

    if (const auto at = FindCrossing(edge, node); at && *at > SPLIT_MIN && *at < SPLIT_MAX) {
        const auto [head, tail] = Split(edge, *at);
        const bool startsInFront = node.GetSide(edge.start) >= 0;
        descend(startsInFront, head);
        descend(!startsInFront, tail);
    } else {
        descend(node.GetSide(edge.start + edge.way * 0.5f) > 0, edge);
    }
    return index;
}

bool CZnBsp::ContainsCircle(Coord2f center, float radius) const {
    return !m_nodes.IsEmpty() && Contains(0, center, radius);
}

bool CZnBsp::Contains(int32_t index, Coord2f center, float radius) const {
    for (;;) {
        const Node& node = m_nodes[index];
        if (node.IsNear(center, radius))
            return node.front != LEAF && node.back != LEAF && Contains(node.back, center, radius) &&
                   Contains(node.front, center, radius);
        const bool isFront = node.GetSide(center) > 0;
        index = isFront ? node.front : node.back;
        if (index == LEAF) return isFront;
    }
}

CZnBsp::Sides CZnBsp::ClipSegment(const Segment& segment) const {
    Sides sides = {.outside = m_nodes.IsEmpty()};
    if (!m_nodes.IsEmpty()) Clip(m_nodes[0], segment, sides);
    return sides;
}

void CZnBsp::Clip(const Node& node, const Segment& segment, Sides& sides) const {
    const auto descend = [&](bool isFront, const Segment& piece) {
        if (const int32_t child = isFront ? node.front : node.back; child != LEAF)
            Clip(m_nodes[child], piece, sides);
        else
            (isFront ? sides.inside : sides.outside) = true;
    };

    const float first = node.GetSide(segment.start), last = node.GetSide(segment.start + segment.way);
    const bool straddles = (first < 0 && last > 0) || (first > 0 && last < 0);
    const std::optional<float> at = straddles ? FindCrossing(segment, node) : std::nullopt;
    if (!at) return descend(first > 0, segment);
    const auto [head, tail] = Split(segment, *at);
    descend(first > 0, head);
    descend(first < 0, tail);
}
