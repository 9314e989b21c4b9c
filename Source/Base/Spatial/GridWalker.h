// Visits, in order, the cells of a grid that a segment or a ray passes through. Row 0 is the one with the
// highest y. Each step goes to a cell that shares a side: through a corner, first in y and then in x.
//
//     GridWalker walker(mapRect, {columns, rows});
//     for (bool inside = walker.Start(from, to); inside; inside = walker.Next()) Test(walker.GetCell());
#pragma once

#include "Base/Rtl/Coord.h"

class GridWalker {
public:
    GridWalker(const RectF& grid, Coord2i dims);

    // Each is true when the walker stands in a cell. What isn't finite meets none.
    bool Start(Coord2f from, Coord2f to);
    // An endless ray. It must start in one of the cells that cover `bounds`, and ends when it leaves them.
    bool StartCircle(Coord2f point, Coord2f direction, const RectF& bounds);
    bool Next();

    Coord2i GetCell() const { return {m_column.cell, m_row.cell}; }
    RectF GetRect() const;
    // Where the walk enters and leaves the cell: as fractions of the segment, or in lengths of the direction.
    double GetEntry() const { return m_entry; }
    double GetExit() const;

private:
    // The walk along one axis, in cells. Each crossing is computed from the start, so no error adds up.
    struct Axis {
        double origin, cellSize;  // of the grid, in units of the world
        double start = 0, delta = 0;
        int32_t cell = 0;
        double crossing = 0;  // when the walk leaves that cell

        void Aim(double from, double by);
        void Clip(int32_t count, double& entry, double& exit) const;
        void Enter(int32_t newCell);
    };

    bool Begin(double end);
    bool IsAllowed() const;

    Coord2i m_dims;
    RectI m_allowed{};
    Axis m_column, m_row;
    double m_entry = 0, m_end = 0;
};
