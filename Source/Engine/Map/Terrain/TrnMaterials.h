// The terrain's built-in materials. They light the ground as ground cover is lit: between the ambient light
// and the full sun, by the light map's darkness.
#pragma once

#include <map>

#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Map/Terrain/Ground/TrnGround.h"

enum ETrnLook : uint8_t {
    TRN_LOOK_PLAIN,
    TRN_LOOK_SHINY,
    TRN_LOOK_RIPPLED,  // shiny, with normals from a texture
    TRN_LOOK_OVERLAY,
    TRN_LOOK_WIREFRAME,
    TRN_LOOK_LIGHT,
};

struct TrnMaterialKey {
    ETrnLook look;
    bool isHighDetail;
    bool isAnisotropic;
    bool isDoubled;  // the light

    auto operator<=>(const TrnMaterialKey&) const = default;
};

struct TrnMaterialTextures {
    HGrTexture color;  // the atlas, in high detail
    HGrTexture light;  // or the overlay
    HGrTexture cube = nullptr;
    HGrTexture normals = nullptr;
};

class CTrnMaterials {
public:
    HGrMaterial Create(const TrnMaterialKey& key, const TrnMaterialTextures& textures);
    // Has the driver build the shader now, and keep it. What it builds also depends on the vertices and the
    // haze, which only a draw tells it: for that there is a model that shows nothing.
    HGrModel Prepare(const TrnMaterialKey& key);

private:
    struct Entry {
        ByteArray file;
        HGrMaterial sample;
    };

    Entry& GetEntry(const TrnMaterialKey& key);

    std::map<TrnMaterialKey, Entry> m_entries;
};

constexpr uint32_t TrnGetFvf(bool isHighDetail) {
    return GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(isHighDetail ? 4 : 1);
}
// For vertices that are in the world's coordinates.
HGrModel TrnCreateModel(std::span<const GrSubmodelDesc> submodels);

// False at the lowest shader detail and on old adapters, where materials are made in another way.
bool TrnCanRunPrograms();
void TrnTexSetShineConstants(const TrnShine& shine);
