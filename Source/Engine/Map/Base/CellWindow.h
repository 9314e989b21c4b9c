// A rectangle of cells that follows the camera, with a value for each. When it moves, only the strips that
// leave and enter are touched; the values that stay keep their addresses. Cells may be negative.
//
//     TCellWindow<Patch> patches({2 * RADIUS, 2 * RADIUS});
//     patches.MoveTo(MathRectIntersect(aroundCamera, wholeMap),
//                    [&](Coord2i cell, Patch& patch) { patch = MakePatch(cell); });
//     if (Patch* patch = patches.Find(cell)) ...
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Math.h"

// Row by row.
template <class Visitor>
void MapForEachCell(const RectI& rect, Visitor&& visit) {
    for (int32_t y = rect.y0; y < rect.y1; ++y)
        for (int32_t x = rect.x0; x < rect.x1; ++x) visit(Coord2i{x, y});
}

// What is left of a rectangle without another, as rectangles that aren't empty: the columns on either side,
// then the rows between them.
template <class Visitor>
void MapForEachStrip(const RectI& rect, const RectI& without, Visitor&& visit) {
    const RectI both = MathRectIntersect(rect, without);
    if (MathRectIsEmpty(both)) {
        if (!MathRectIsEmpty(rect)) visit(rect);
        return;
    }
    for (const RectI& strip :
         {RectI{rect.x0, rect.y0, both.x0, rect.y1}, RectI{both.x1, rect.y0, rect.x1, rect.y1},
          RectI{both.x0, rect.y0, both.x1, both.y0}, RectI{both.x0, both.y1, both.x1, rect.y1}})
        if (!MathRectIsEmpty(strip)) visit(strip);
}

template <class T>
class TCellWindow {
public:
    // The window is empty, and will never be larger than this.
    explicit TCellWindow(Coord2i capacity) : m_capacity(capacity) {
        m_values.SetCount(capacity.x * capacity.y);
    }

    const RectI& GetRect() const { return m_rect; }  // all zeros when it is empty
    // Null outside the window.
    T* Find(Coord2i cell) { return MathRectContains(m_rect, cell) ? &Get(cell) : nullptr; }
    const T* Find(Coord2i cell) const { return const_cast<TCellWindow*>(this)->Find(cell); }

    // Calls leave(cell, value) for each cell that goes, and sets its value back to T(). Then the window has
    // moved, and enter(cell, value) is called for each new one.
    template <class Enter, class Leave>
    void MoveTo(RectI rect, Enter&& enter, Leave&& leave) {
        if (MathRectIsEmpty(rect)) rect = {};
        ASSERT(rect.Width() <= m_capacity.x && rect.Height() <= m_capacity.y);
        const RectI before = m_rect;
        MapForEachStrip(before, rect, [&](const RectI& strip) {
            Visit(strip, [&](Coord2i cell, T& value) {
                leave(cell, value);
                value = T();
            });
        });
        m_rect = rect;
        MapForEachStrip(rect, before, [&](const RectI& strip) { Visit(strip, enter); });
    }
    template <class Enter>
    void MoveTo(const RectI& rect, Enter&& enter) {
        MoveTo(rect, enter, [](Coord2i, T&) {});
    }

    // Calls visit(cell, value), row by row.
    template <class Visitor>
    void Visit(const RectI& rect, Visitor&& visit) {
        MapForEachCell(MathRectIntersect(rect, m_rect), [&](Coord2i cell) { visit(cell, Get(cell)); });
    }
    template <class Visitor>
    void VisitAll(Visitor&& visit) {
        Visit(m_rect, visit);
    }

private:
    static int32_t Wrap(int32_t at, int32_t size) {
        const int32_t rest = at % size;
        return rest < 0 ? rest + size : rest;
    }
    T& Get(Coord2i cell) {
        return m_values[Wrap(cell.y, m_capacity.y) * m_capacity.x + Wrap(cell.x, m_capacity.x)];
    }

    Coord2i m_capacity;
    RectI m_rect{};
    TArray<T> m_values;  // a ring in both directions
};
