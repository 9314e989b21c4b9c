// Writes a map's Terrain chunk in the Stripped format, from plain grids. TerrainGetFiles returns its
// dependency list.
//
//     TrnGround ground(rect, flags);
//     ... heights, tiles and their tables ...
//     TerrainRoundHeights(ground);             // now they are what the client will see
//     TerrainCastShadows(ground, casters);
//     const ByteArray stripped = TerrainWriteStripped(ground);
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"

// The codec can't store every height, not even every integer. This changes heights by a unit or two to values
// that it can store, and updates the height ranges and the intensity. Derive everything else afterwards.
void TerrainRoundHeights(TrnGround& ground);

// Heights must be within ±32,000 units. Chunks without a shadow stream get an empty one.
ByteArray TerrainWriteStripped(const TrnGround& ground);
TArray<FilePath> TerrainGetFiles(const TrnGround& ground);

// Returns the stream for TrnCodecHeightDecode.
ByteArray TerrainEncodeHeights(const TTrnGrid<float>& heights);

// Returns a tile's texture in the download format, from 256 × 256 pixels of ARGB 8888.
class CImage;
ByteArray TerrainWriteTile(const CImage& pixels);
