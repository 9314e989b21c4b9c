// Hair is a cap on the skull, and thick locks that are laid over it along a few points each.
//
//     CHairdresser on(body);
//     on.AddCap(0.5f);
//     on.AddLock({on(-38, 52, 0.4f), on(-8, 42, 1.15f), on(40, 6, 0.55f)}, 1.35f);
#pragma once

#include "Sandbox/Content/People/Body/Head.h"

class CHairdresser {
public:
    explicit CHairdresser(const Body& body);

    // A point above the skull, by the degrees round the head and up from the brows; 90 is the crown.
    Coord3f operator()(float around, float up, float lift) const;

    // It reaches from the hairline up to so many degrees, and forward to so many round the head.
    void AddCap(float lift, float top = 90, float front = 0);
    // It lies flat to the skull. `tip` is how wide it ends.
    void AddLock(const TArray<Coord3f>& path, float width, float thickness = 0.55f, float tip = 0);
    // A round bunch, such as a tail, through points with their radii.
    void AddBunch(const TArray<LoftRing>& rings, uint32_t lobes = 5);
    void AddBraid(const TArray<Coord3f>& path, float radius, uint32_t twists);
    void AddCurl(const Coord3f& at, float radius);
    void AddRibbon(const Coord3f& at, const Coord3f& along, float radius);

    Part Finish() const;

private:
    // Its normals lean away from the skull by `roundness`, so that all of it is lit as one mass.
    void Add(const Mesh& mesh, float roundness = 1);

    Limb m_head;
    Mesh m_hair, m_ribbons;
};
