// Writes a map's Terrain chunk in its Stripped form, from plain grids. Its dependency list is
// TerrainGetFiles.
//
//     TrnGround ground(rect, flags);
//     ... heights, tiles and their tables ...
//     TerrainRoundHeights(ground);             // now they are what the client will see
//     TerrainCastShadows(ground, casters);
//     const ByteArray stripped = TerrainWriteStripped(ground);
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"

// The codec can't hold every height, nor even every whole number. This moves them, by a unit or two, to what
// it can, and brings the height ranges and the intensity in line. Everything else is derived afterwards.
void TerrainRoundHeights(TrnGround& ground);

// Heights lie within 32,000 units of 0. Chunks that have no shadow stream get a clear one.
ByteArray TerrainWriteStripped(const TrnGround& ground);
TArray<FilePath> TerrainGetFiles(const TrnGround& ground);

// The stream that TrnCodecHeightDecode reads.
ByteArray TerrainEncodeHeights(const TTrnGrid<float>& heights);

// A tile's texture as it is downloaded, from 256 x 256 pixels of ARGB 8888.
class CImage;
ByteArray TerrainWriteTile(const CImage& pixels);
