// The vertices of one level of detail, as particles that constraints hold together.
#pragma once

#include "Engine/Gr/Effects/GrCloth.h"

// Something in the world that particles can't enter: what lies behind a plane, or within a radius of a ray
// or, when the axis is zero, of a point.
struct ClothObstacle {
    bool isPlane;
    Coord3f point;
    Coord3f axis;  // a unit vector, or zero
    float radius;
};

// Unused particles behind the others, which fill vectors.
constexpr size_t CLOTH_SPARE_PARTICLES = 8;

class CClothParticles {
public:
    void Init(std::span<const Coord3f> positions);

    // The fourth numbers of positions say nothing.
    std::span<Coord4f> GetPositions() { return std::span(m_positions).first(m_count); }
    std::span<Coord4f> GetPrevious() { return std::span(m_previous).first(m_count); }  // a step before

    // Constraints name particles that there are, and act in the order of these.
    void SetConstraints(TArray<GrClothConstraint> constraints);
    void SetScale(float scale);  // of the distances at rest

    // Each particle goes on as in the last step, and by `change`.
    void Move(const Coord3f& change);
    // Lets each constraint act once.
    void Relax();
    // Keeps the particles from `first` on out of the obstacles.
    void Collide(std::span<const ClothObstacle> obstacles, size_t first);

private:
    // Constraints that have no particle in common, and so don't care about the order among them. Empty places
    // tie spare particles.
    struct Pack {
        uint32_t first[4], second[4];  // where their numbers start
        float length[4];
        float halfReciprocal[4];  // 1 / (2 · length)
    };

    size_t m_count = 0;
    TArray<Coord4f> m_positions, m_previous;  // and the spare ones
    TArray<Pack> m_packs;
    float m_scale = 1;
};
