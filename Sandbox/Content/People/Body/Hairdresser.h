// Hair consists of a cap on the skull, and thick locks that follow a few points each.
//
//     CHairdresser on(body);
//     on.AddCap(0.5f);
//     on.AddLock({on(-38, 52, 0.4f), on(-8, 42, 1.15f), on(40, 6, 0.55f)}, 1.35f);
#pragma once

#include "Sandbox/Content/People/Body/Head.h"

class CHairdresser {
public:
    explicit CHairdresser(const Body& body);

    // A point above the skull, in degrees around the head and up from the brows; 90 is the top.
    Coord3f operator()(float around, float up, float lift) const;

    // The cap extends from the hairline up to `top` degrees, and forward to `front` degrees around the head.
    void AddCap(float lift, float top = 90, float front = 0);
    // A flat lock on the skull. `tip` is its width at the end.
    void AddLock(const TArray<Coord3f>& path, float width, float thickness = 0.55f, float tip = 0);
    // A round bunch, such as a ponytail, through points with radii.
    void AddBunch(const TArray<LoftRing>& rings, uint32_t lobes = 5);
    void AddBraid(const TArray<Coord3f>& path, float radius, uint32_t twists);
    void AddCurl(const Coord3f& at, float radius);
    void AddRibbon(const Coord3f& at, const Coord3f& along, float radius);

    Part Finish() const;

private:
    // `roundness` makes normals point away from the skull, so that all hair is lit as one mass.
    void Add(const Mesh& mesh, float roundness = 1);

    Limb m_head;
    Mesh m_hair, m_ribbons;
};
