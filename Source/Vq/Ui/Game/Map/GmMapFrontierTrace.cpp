// Marching squares over a raster of influences.
#include "Vq/Ui/Game/Map/GmMapFrontierTrace.h"

#include <algorithm>

#include "Base/Rtl/Math.h"

namespace {

constexpr float CELL = 25;
constexpr float FALLOFF = 20;                   // the distance at which an influence is halved
constexpr float LINEAR_FROM = 500, END = 1000;  // between these distances it falls evenly to 0

struct Influence {
    float value = 0;
    Coord2f gradient = {};
};

class CInfluences {
public:
    explicit CInfluences(std::span<const GmMapHolding> holdings) {
        RectF area = MATH_RECT_NONE;
        for (const GmMapHolding& holding : holdings) {
            const auto [x, y] = holding.point;
            area = MathRectUnion(area, {x - END, y - END, x + END, y + END});
        }
        m_corner = {area.x0, area.y0};
        m_dims = {MathCeilToInt(area.Width() / CELL) + 1, MathCeilToInt(area.Height() / CELL) + 1};
        for (TArray<Influence>& influences : m_factions) influences.SetCount(size_t(m_dims.x * m_dims.y));
        for (const GmMapHolding& holding : holdings) Spread(holding);
    }

    Coord2i GetDims() const { return m_dims; }

    // Equal influences count as the first faction's, so a line that runs exactly through nodes is still
    // traced.
    bool IsSecond(Coord2i node) const {
        const size_t index = GetIndex(node);
        return m_factions[0][index].value < m_factions[1][index].value;
    }
    GmMapFrontierPoint Get(Coord2i node) const {
        const size_t index = GetIndex(node);
        const Influence &first = m_factions[0][index], &second = m_factions[1][index];
        return {GetPoint(node),
                first.gradient * (1 / (first.value + 1)) - second.gradient * (1 / (second.value + 1)),
                first.value, second.value};
    }

private:
    size_t GetIndex(Coord2i node) const { return size_t(node.y * m_dims.x + node.x); }
    Coord2f GetPoint(Coord2i node) const { return m_corner + Coord2f{float(node.x), float(node.y)} * CELL; }

    void Spread(const GmMapHolding& holding) {
        constexpr float LINEAR_START = 1 / (LINEAR_FROM / FALLOFF + 1),
                        SLOPE = LINEAR_START / (END - LINEAR_FROM);
        TArray<Influence>& influences = m_factions[holding.isSecond];
        const auto [x, y] = (holding.point - m_corner) * (1 / CELL);
        const auto first = [](float at) { return std::max(0, MathCeilToInt(at - END / CELL)); };
        const auto last = [](float at, int32_t dim) {
            return std::min(dim - 1, MathFloorToInt(at + END / CELL));
        };
        for (int32_t row = first(y); row <= last(y, m_dims.y); ++row)
            for (int32_t column = first(x); column <= last(x, m_dims.x); ++column) {
                const Coord2f way = holding.point - GetPoint({column, row});
                const float distance = MathLength(way);
                if (distance >= END) continue;
                float value = 1 / (distance / FALLOFF + 1), growth = value * value / FALLOFF;
                if (distance >= LINEAR_FROM) {
                    value = (END - distance) * SLOPE;
                    growth = SLOPE;
                }
                Influence& influence = influences[GetIndex({column, row})];
                influence.value += value;
                // At the place itself the influence has no gradient.
                if (distance > 0) influence.gradient += way * (growth / distance);
            }
    }

    Coord2f m_corner;
    Coord2i m_dims;
    std::array<TArray<Influence>, 2> m_factions;
};

class CTrace {
    static constexpr uint32_t NONE = ~0u;
    struct Node {
        GmMapFrontierPoint point;
        std::array<uint32_t, 2> neighbors = {NONE, NONE};
        bool isTaken = false;
    };

public:
    explicit CTrace(const CInfluences& influences) : m_influences(influences) {
        const Coord2i dims = influences.GetDims();
        // The points where lines cross the lower edges of a row's cells.
        TArray<uint32_t> crossings;
        for (int32_t x = 0; x + 1 < dims.x; ++x) crossings.Add(Cross({x, 0}, {x + 1, 0}));
        for (int32_t y = 1; y < dims.y; ++y) {
            uint32_t left = Cross({0, y - 1}, {0, y});
            for (int32_t x = 1; x < dims.x; ++x) {
                const uint32_t bottom = crossings[x - 1], right = Cross({x, y - 1}, {x, y}),
                               top = Cross({x - 1, y}, {x, y});
                LinkCell({bottom, left, right, top});
                crossings[x - 1] = top;
                left = right;
            }
        }
    }

    TArray<GmMapFrontierLine> TakeLines() {
        TArray<GmMapFrontierLine> lines;
        for (const bool isOpen : {true, false})
            for (uint32_t node = 0; node < m_nodes.Count(); ++node)
                if (!m_nodes[node].isTaken && (!isOpen || m_nodes[node].neighbors[1] == NONE))
                    lines.Add(TakeLine(node));
        return lines;
    }

private:
    uint32_t Cross(Coord2i from, Coord2i to) {
        if (m_influences.IsSecond(from) == m_influences.IsSecond(to)) return NONE;
        const GmMapFrontierPoint a = m_influences.Get(from), b = m_influences.Get(to);
        const auto weigh = [](const GmMapFrontierPoint& at) {
            return 1 / (at.second + 1) - 1 / (at.first + 1);
        };
        const float t = weigh(a) / (weigh(a) - weigh(b));
        const auto mix = [t](auto v, auto w) { return v + (w - v) * t; };
        m_nodes.Add({{mix(a.point, b.point), mix(a.toFirst, b.toFirst), mix(a.first, b.first),
                      mix(a.second, b.second)}});
        return uint32_t(m_nodes.Count() - 1);
    }

    // A line crosses two edges of a cell. When all four are crossed, the first two belong to one line.
    void LinkCell(std::array<uint32_t, 4> crossings) {
        const auto end = std::ranges::remove(crossings, NONE).begin();
        for (auto edge = crossings.begin(); edge != end; edge += 2) {
            Link(edge[0], edge[1]);
            Link(edge[1], edge[0]);
        }
    }
    void Link(uint32_t node, uint32_t neighbor) {
        auto& neighbors = m_nodes[node].neighbors;
        neighbors[neighbors[0] != NONE] = neighbor;
    }

    GmMapFrontierLine TakeLine(uint32_t start) {
        GmMapFrontierLine line;
        for (uint32_t node = start, next; node != NONE; node = next) {
            Node& taken = m_nodes[node];
            line.Add(taken.point);
            if (taken.isTaken) break;  // a ring has closed
            taken.isTaken = true;
            const auto isAhead = [&](uint32_t other) { return other != NONE && !m_nodes[other].isTaken; };
            next = isAhead(taken.neighbors[0])   ? taken.neighbors[0]
                   : isAhead(taken.neighbors[1]) ? taken.neighbors[1]
                   : taken.neighbors[1] != NONE  ? start
                                                 : NONE;
        }
        return line;
    }

    const CInfluences& m_influences;
    TArray<Node> m_nodes;
};

}  // namespace

TArray<GmMapFrontierLine> GmMapTraceFrontiers(std::span<const GmMapHolding> holdings) {
    const auto isSecond = [](const GmMapHolding& holding) { return holding.isSecond; };
    const bool areBothThere =
        std::ranges::any_of(holdings, isSecond) && !std::ranges::all_of(holdings, isSecond);
    return areBothThere ? CTrace(CInfluences(holdings)).TakeLines() : TArray<GmMapFrontierLine>();
}
