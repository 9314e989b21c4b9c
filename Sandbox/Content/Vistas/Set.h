// One model that combines many props. Meshes with the same look are joined, so a whole town needs only a
// dozen draw calls.
//
//     CSet set(vista);
//     set.Put({PROP_WINDMILL, 70, 2600});
//     set.Scatter(VistaPlace(-30, 3000), 900, 20, houses);
//     return set.Write();
#pragma once

#include <map>

#include "Sandbox/Content/Props/Prop.h"
#include "Sandbox/Content/Vistas/Vista.h"

// On the ground, facing the centre unless it is rotated.
struct SetProp {
    FileId model;
    float bearing, distance;
    float scale = 1;
    float turnRadians = 0;
};

class CSet {
public:
    // The period of all movements in the set.
    static constexpr float SECONDS = 28;

    explicit CSet(const Vista& vista) : m_vista(vista) {}

    ModelDesc model = {.sequences = {{.seconds = SECONDS}}};

    void Put(const ModelDesc& prop, const Coord3f& at = {}, float turnRadians = 0, float scale = 1);
    void Put(std::span<const SetProp> props);
    // Distributes props evenly on the dry land of a disc, using the kinds in turn.
    void Scatter(Coord2f middle, float radius, uint32_t count, std::span<const FileId> kinds,
                 float scale = 1);
    // Distant firs with a few dozen triangles.
    void AddWood(Coord2f middle, float radius, uint32_t count);
    // Blades of grass and flowers between two distances.
    void AddTufts(float inner, float outer, uint32_t count);
    // Lights the props, but not the land. A model can have at most four lights.
    void AddLight(const VistaLamp& lamp, float intensity, bool flickers = false);
    // Adds the position of the character.
    void AddSpot();

    ByteArray Write() const { return ModelWrite(model); }

private:
    void Stand(FileId kind, Coord2f at, float turnRadians, float scale);
    void AddMesh(Mesh mesh, const ModelLook& look);
    uint32_t AddBones(const ModelDesc& prop, const Coord3f& at, const Turn& turn, float scale);
    TArray<Coord2f> FindDryPlaces(Coord2f middle, float radius, uint32_t count) const;

    const Vista& m_vista;
    std::map<FileId, ModelDesc> m_props;
};
