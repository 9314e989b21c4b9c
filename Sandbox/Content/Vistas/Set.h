// One model that is put together from many props, as a stage's set is. Meshes of one look become one, so a
// whole town costs a dozen draw calls.
//
//     CSet set(vista);
//     set.Put({PROP_WINDMILL, 70, 2600});
//     set.Scatter(VistaPlace(-30, 3000), 900, 20, houses);
//     return set.Write();
#pragma once

#include <map>

#include "Sandbox/Content/Props/Prop.h"
#include "Sandbox/Content/Vistas/Vista.h"

// On the ground, facing the middle unless it is turned.
struct SetProp {
    FileId model;
    float bearing, distance;
    float scale = 1;
    float turnRadians = 0;
};

class CSet {
public:
    // All that moves in it repeats after this time.
    static constexpr float SECONDS = 28;

    explicit CSet(const Vista& vista) : m_vista(vista) {}

    ModelDesc model = {.sequences = {{.seconds = SECONDS}}};

    void Put(const ModelDesc& prop, const Coord3f& at = {}, float turnRadians = 0, float scale = 1);
    void Put(std::span<const SetProp> props);
    // On the dry land of a round patch, the kinds in turn and evenly apart.
    void Scatter(Coord2f middle, float radius, uint32_t count, std::span<const FileId> kinds,
                 float scale = 1);
    // Firs of a few dozen triangles, for afar.
    void AddWood(Coord2f middle, float radius, uint32_t count);
    // Blades of grass and flowers between two distances.
    void AddTufts(float inner, float outer, uint32_t count);
    // It lights the props, and not the land. A model has at most four.
    void AddLight(const VistaLamp& lamp, float intensity, bool flickers = false);
    // The character's.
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
