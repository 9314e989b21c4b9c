#include "Engine/Gr/Material/GrCollage.h"

#include "Base/Rtl/Hash.h"

using CollageTable = THashTable<CGrCollage, &CGrCollage::link>;
static CollageTable& GetCollages() {
    static auto& table = *new CollageTable;
    return table;
}

THandle<CGrCollage> CGrCollage::Make(std::span<const HGrTexture> textures) {
    uint32_t hash = HASH_SEED;
    for (const HGrTexture& texture : textures)
        hash = HashValue(reinterpret_cast<uintptr_t>(texture.GetId()), hash);
    if (CGrCollage* collage = GetCollages().Find(
            hash, [&](const CGrCollage& other) { return std::ranges::equal(other.m_textures, textures); }))
        return THandle<CGrCollage>(collage);
    auto collage = HandleCreate<CGrCollage>(textures);
    GetCollages().Add(*HandleGetObject(collage), hash);
    return collage;
}

CGrCollage::CGrCollage(std::span<const HGrTexture> textures)
    : CGrIdObject(DDI_ID_MATERIAL), m_textures(textures) {
    for (uint32_t i = 0; i < m_textures.Count(); ++i) {
        m_ids.Add(IGrTextureGetDdiId(m_textures[i]));
        if (i >= 32) continue;
        if (IGrTextureGetType(m_textures[i]) == DDI_TEXTURE_CUBE) m_cubeMask |= 1u << i;
    }
}
