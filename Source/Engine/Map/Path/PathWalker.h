// One walk: straight steps through trapezoids and portals (PathWalk.cpp), and slides along the walls that
// stop them (PathSlide.cpp). The server walks in the same way, so the tolerances are part of the result.
#pragma once

#include "Engine/Map/Path/IPath.h"
#include "Engine/Map/Path/PathData.h"

class CPathWalker {
public:
    // The start has been located. `asked` is the start as the caller gave it, for messages.
    CPathWalker(const PathState& path, const AgentPoint& asked, const AgentPoint& start, Coord2f direction,
                float distance, std::span<AgentPoint> points);

    // A step returns false when it meets a limit.
    bool StepStraight();
    bool StepAndSlide();
    size_t GetCount() const { return m_output.Count(); }

private:
    static constexpr uint32_t MAX_PASSES = 500;

    struct Exit {
        EPathEdge edge;
        float distance;
    };
    // A stretch of wall, running as its edge does.
    struct Barrier {
        PathLine line;
        EPathEdge edge;
        uint32_t plane, trapezoid;
    };

    const PathTrapezoid& GetTrapezoid(uint32_t index) const { return m_path.data->trapezoids[index]; }
    void WritePoint() { m_output.Write({m_position.x, m_position.y, m_plane, m_trapezoid}); }
    bool FailAtLimit(uint32_t limit) const;
    // Whether the position lies beside that side of the trapezoid.
    bool IsAlong(uint32_t trapezoid, EPathEdge side) const;

    std::optional<Exit> FindExit(EPathEdge entry) const;
    Exit BreakTie(std::span<const Exit> tied) const;
    void MoveToExit(const Exit& exit);
    // False when a barrier is in the way.
    bool CrossEdge(EPathEdge edge);
    bool CrossSide(EPathEdge side);
    void SetBarrier(const PathLine& line, EPathEdge edge);

    bool Slide();
    void MoveAlongBarrier();
    void TakeOver(const Barrier& barrier);
    std::optional<Barrier> FindNextBarrier() const;
    EPathEdge GetEdgeAfterBarrier() const;
    // ExamineEdge and ExamineSide either find the wall on the edge of `at`, or move `at` on to the next edge
    // to look at.
    bool ExamineEdge(Barrier& at) const;
    bool ExamineSide(Barrier& at) const;
    uint32_t FindTrapezoidBeyond(const PathPortal& pair, EPathEdge side) const;

    const PathState& m_path;
    AgentPoint m_asked;
    Coord2f m_direction;
    float m_remaining;
    Coord2f m_position;
    uint32_t m_plane, m_trapezoid;
    Barrier m_barrier{};
    bool m_isClockwise = false;  // the slide runs as the barrier does, with the open side on its right
    CPathOutput m_output;
};

// The wall runs as that edge does.
inline PathLine PathGetWallLine(const PathSpan& span, EPathEdge edge) {
    return edge == EDGE_TOP ? PathLine{span.Left(), span.Right()} : PathLine{span.Right(), span.Left()};
}
