// A cloth. How it moves is in ClothStep.cpp.
#pragma once

#include "Engine/Gr/Effects/ClothParticles.h"
#include "Engine/Gr/Scene/IGrGeometry.h"

class CGrCloth final : public CGrDynamic {
public:
    // The description was checked, as are the arguments of the next five.
    explicit CGrCloth(const GrClothDesc& desc);
    void SetConstraints(uint32_t level, TArray<GrClothConstraint> constraints);
    void AddLod(uint32_t vertexCount, std::span<const uint16_t> indices,
                std::span<const GrClothBlend> removed);
    void AddCollider(const GrClothCollider& collider) { m_colliders.Add(collider); }
    void SetSoftLock(std::span<const float> weights) { m_softLock.Assign(weights); }
    void SetLod(uint32_t level);

    void Step(float seconds, const HGrModel& model, uint32_t submodel, const GrClothForces& forces);

    // Where the last step has left it.
    bool IsBetween(const Coord3f& from, const Coord3f& to);

    uint32_t GetLockedCount() const { return m_lockedCount; }
    uint32_t GetLevelCount() const { return m_levelCount; }
    size_t GetLevelVertexCount(uint32_t level) const { return m_levels[level].vertexCount; }

    uint32_t GetFvf() const override;
    uint32_t GetVertexCount() const override;
    uint32_t GetIndexCount() const override;
    bool Output(const DdiDynamicOutput& output) override;

    static inline bool s_isOn = true;

private:
    struct Level {
        size_t vertexCount = 0;
        TArray<uint16_t> indices;  // those of the back, if there is one, in the second half
        CClothParticles particles;
    };

    void InitLevel(Level& level, size_t vertexCount, std::span<const uint16_t> indices);
    bool Follow(const GrMatrix& anchor);
    void GetObstacles(const HGrModel& model, TArray<ClothObstacle>& obstacles) const;
    void UpdateBound();
    void UpdateNormals();

    const uint32_t m_flags;
    const uint32_t m_lockedCount;
    const uint32_t m_texCoordCount;

    // For each vertex of the full cloth.
    TArray<Coord3f> m_restPositions;
    TArray<Coord2f> m_texCoords;
    TArray<uint32_t> m_groups;
    TArray<float> m_softLock;        // of those that aren't locked; empty: none follows its group
    TArray<GrClothBlend> m_removed;  // of those that the second level lacks

    Level m_levels[2];
    uint32_t m_levelCount = 1;
    uint32_t m_level = 0;
    TArray<Coord3f> m_normals, m_previousNormals;  // of the current level
    TArray<GrClothCollider> m_colliders;

    // Where the first vertex's group was at the last two steps. Positions are in the world of the last one.
    GrMatrix m_anchor = GR_MATRIX_IDENTITY, m_previousAnchor = GR_MATRIX_IDENTITY;
    float m_timer = 0;  // until the next step
    bool m_hasStepped = false;
};
