// Makes a map's sight chunk, which is downloaded empty, from its props and ground cover. Any thread. What
// can't be used is left out: a model without solids, a solid without corners, a placement that isn't finite.
//
//     ByteWriter bloated;
//     TRY(StBloat({mapRect, props, groundCover, ReadSolidsOfFile}, stripped, bloated));
#pragma once

#include <functional>

#include "Base/File/FilePath.h"
#include "Base/Rtl/ByteCursor.h"
#include "Engine/Map/Sight/SightData.h"

constexpr uint32_t ST_PROP_FLAG_NO_SIGHT = 0x80;  // among a prop's own flags

// A prop, or a piece of ground cover, which leaves `forward`, `key` and `propFlags` as they are.
struct StBuildPlacement {
    FilePath model;
    Coord3f position{};
    Coord3f forward = {0, 1, 0};
    Coord3f up = {0, 0, -1};
    float scale = 1;
    uint32_t key = ST_KEY_NONE;  // for StSetEnabled: the prop's id
    uint32_t propFlags = 0;

    StTransform GetModelToWorld() const;
};

struct StBloatInputs {
    RectF mapRect;
    std::span<const StBuildPlacement> placements;  // the props, then the ground cover
    // Called once for each file. It gives no solids for one that can't be opened.
    std::function<StModel(const FilePath& model)> readSolids;
};

// Appends the Bloated chunk for a Stripped one.
Result<void> StBloat(const StBloatInputs& inputs, std::span<const std::byte> stripped, ByteWriter& bloated);
