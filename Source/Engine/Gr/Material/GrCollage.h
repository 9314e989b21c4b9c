// The textures of a material, as drivers know them. Materials with the same ones share them.
#pragma once

#include <algorithm>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/HashTable.h"
#include "Engine/Gr/Ddi/DdiId.h"
#include "Engine/Gr/Texture/IGrTexture.h"

class CGrCollage final : public CGrIdObject {
public:
    static THandle<CGrCollage> Make(std::span<const HGrTexture> textures);
    explicit CGrCollage(std::span<const HGrTexture> textures);

    size_t GetCount() const { return m_textures.Count(); }
    uint32_t GetCubeMask() const { return m_cubeMask; }
    std::span<const uint32_t> GetTextureIds() {
        if (m_generation != IGrTextureGetGeneration()) {
            m_generation = IGrTextureGetGeneration();
            std::ranges::transform(m_textures, m_ids.begin(), IGrTextureGetDdiId);
        }
        return m_ids;
    }
    bool IsReady() {
        m_isReady = m_isReady || std::ranges::all_of(m_textures, IGrTextureIsReady);
        return m_isReady;
    }

    THashLink<CGrCollage> link;

private:
    const TArray<HGrTexture> m_textures;
    TArray<uint32_t> m_ids;
    uint32_t m_generation = IGrTextureGetGeneration();
    uint32_t m_cubeMask = 0;
    bool m_isReady = false;
};
