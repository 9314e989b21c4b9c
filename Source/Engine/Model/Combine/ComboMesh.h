// The geosets of each combo set as one mesh. A seam vertex gets the same position, normal and bones in all
// of them, so that no pose opens a crack; within one mesh, its copies with equal texture coordinates become
// one.
#pragma once

#include <unordered_map>

#include "Engine/Model/Combine/ComboSet.h"

class CComboMeshes {
public:
    // `usedBones` has a flag for each of the skeleton's bones; those that move a vertex are set.
    CComboMeshes(std::span<const ComboSet> sets, std::span<uint8_t> usedBones);

    // Only for a set that has geosets. `slots` has the matrix slot of each used bone.
    ModelGeoset Write(size_t set, std::span<const uint32_t> slots) const;

private:
    // Sorted, and filled up with MODEL_NO_BONE.
    using Group = std::array<uint32_t, MAX_TRANSFORM_IDS>;
    static constexpr uint32_t NO_SEAM = 0xFFFFFFFF;

    struct Vertex {
        const std::byte* data;
        uint32_t group;
        uint32_t seam;
    };
    struct Mesh {
        TArray<Group> groups;
        TArray<Vertex> vertices;
        TArray<uint32_t> places;  // among the vertices, for each vertex of each geoset

        uint32_t Intern(const Group& group);
    };
    struct Seam {
        const std::byte* first;  // the vertex whose position and normal count
        TArray<uint32_t> bones = {};
        struct Copy {
            size_t set;
            uint32_t vertex;
        };
        TArray<Copy> copies = {};
    };

    void AddGeoset(size_t set, const ModelGeoset& geoset);
    uint32_t AddSeamVertex(size_t set, Vertex vertex, const ModelSeam& keys);
    void Weld(const Seam& seam);

    const std::span<const ComboSet> m_sets;
    const std::span<uint8_t> m_usedBones;
    TArray<Mesh> m_meshes;  // one for each set
    TArray<Seam> m_seams;
    std::unordered_map<uint64_t, uint32_t> m_seamsByKeys;
};
