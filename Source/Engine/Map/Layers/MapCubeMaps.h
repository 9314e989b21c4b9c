// Pictures of the surroundings, taken at a few points of a map, for what mirrors them. The textures belong to
// the interactive thread; the chunk is written and converted on any.
//
//     const CubeMaps cubeMaps = TRY(CubeMapLoad(chunk));
//     blitTextures[PR_BLIT_CUBE_MAP] = CubeMapGetNearest(cubeMaps, position);
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Engine/Gr/Texture/GrTexture.h"

struct CubeMapSample {
    Coord3f position;
    bool isGlobal;  // counts for the first one only
    HGrTexture texture;
};
struct CubeMaps {
    TArray<CubeMapSample> samples;
    mutable HGrTexture grey;  // made when it is first needed
};

// A picture that can't be read is logged, and becomes white.
Result<CubeMaps> CubeMapLoad(std::span<const std::byte> chunk);
const HGrTexture& CubeMapGetNearest(const CubeMaps& cubeMaps, const Coord3f& point);
HGrTexture CubeMapGetGlobal(const CubeMaps& cubeMaps);  // null when the map has none

struct CubeMapFile {
    Coord3f position;
    bool isGlobal;
    ByteArray image;  // DDS
};
ByteArray CubeMapWrite(std::span<const CubeMapFile> samples);
// Brings the editor's form of the chunk from its first version, which had no flags, to the second.
Result<ByteArray> CubeMapConvert(std::span<const std::byte> raw);
