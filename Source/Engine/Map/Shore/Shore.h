// Waves that break along a map's coasts. Their strips exist only for the chunks around the camera, and each
// is drawn twice, half a wave apart. On the interactive thread.
//
//     const ShorePtr shore = TRY(ShrLoad(mapRect, data, files));
//     ShrUpdateVisible(*shore, seconds, waterLevel, eye);        // each frame
//     ShrUpdate(*shore, light);
//     ShrCollectModels(*shore, visible, models);
#pragma once

#include <memory>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Result.h"
#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Map/Base/MapVisBits.h"
#include "Engine/Map/Terrain/Terrain.h"

struct CShore;
struct ShrDestroy {
    void operator()(CShore* shore) const;
};
using ShorePtr = std::unique_ptr<CShore, ShrDestroy>;

ShorePtr ShrCreate(const MapParams& map);
// Waits for the sizes of the textures.
Result<ShorePtr> ShrLoad(const MapParams& map, std::span<const std::byte> data,
                         std::span<const FilePath> files);

// Foam is lit like level ground.
void ShrUpdate(CShore& shore, const TrnLight& light);
void ShrUpdateVisible(CShore& shore, float seconds, float waterLevel, const Coord3f& eye);
void ShrCollectModels(CShore& shore, const CMapVisBits& visible, TArray<HGrModel>& models);
