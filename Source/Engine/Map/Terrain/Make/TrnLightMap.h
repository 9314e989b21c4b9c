// Makes a chunk's light map from the baked intensity and the shadows, in steps that a frame can afford. The
// map is DXT5: its alpha is the darkness, and its colour the tint of the shade. Any thread.
//
//     builder.Begin(ground.shadows[index], band);
//     builder.Render(ground.intensity, chunk, 0, CHUNK_SIZE);
//     CImage lightMap = builder.Compress(ground.shading.tintColor);
#pragma once

#include "Engine/Gr/Img/Image.h"
#include "Engine/Map/Terrain/Ground/TrnGround.h"

constexpr uint32_t TRN_LIGHT_MAP_SIDE = 256;  // at level 0; each level has half of the one before

class CTrnLightMapBuilder {
public:
    // The shadow must stay until the last row is rendered. One that is damaged is logged, and counts as none.
    void Begin(const TrnChunkShadow& shadow, uint32_t level);
    // Rows are the chunk's rows of tiles.
    void Render(const TTrnGrid<uint8_t>& intensity, Coord2i chunk, int32_t firstRow, int32_t endRow);
    // With all its mipmaps. It uses up what was rendered.
    CImage Compress(uint16_t tintColor);

private:
    template <int32_t LEVEL>
    void RenderTile(const TTrnGrid<uint8_t>& intensity, Coord2i chunk, Coord2i tile);

    const TrnChunkShadow* m_shadow = nullptr;
    uint32_t m_level = 0;
    TrnShadowBits m_shadowBits;
    uint8_t m_light[TRN_LIGHT_MAP_SIDE][TRN_LIGHT_MAP_SIDE];  // 255 is fully lit
};
