// The model-effects file: what each set of effects does to the materials of any model. Layered materials get
// further layers; a binary material is replaced by another. Plain data, and any thread may read one.
//
//     const HmetFile file = TRY(HmetRead(bytes));
#pragma once

#include <string>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Result.h"
#include "Engine/Gr/Ddi/DdiStage.h"
#include "Engine/Model/Hmet/HmetRecords.h"

// An index into the file's colours or textures points at one.
struct HmetTexture {
    EHmetTextureType type;
    uint32_t index;
};

struct HmetLayer {
    HmetTexture texture;
    EGrTexOp op;
    uint32_t flags;  // EGrTexFlags
    int32_t texArray;
};

struct HmetConstant {
    std::string name;
    Coord4f value;

    bool operator==(const HmetConstant&) const = default;
};

struct HmetReplacement {
    FilePath material = {};  // empty: there is none
    TArray<HmetTexture> textures = {};
    TArray<HmetConstant> constants = {};
    TArray<uint32_t> animatedConstants = {};  // counted from the replaced material's first; may be too large
};

struct HmetEffect {
    uint32_t key;    // up to four effects, the largest in the lowest byte
    uint32_t flags;  // EHmetEffectFlags
    TArray<HmetLayer> layers;
    TArray<HmetReplacement> replacements;  // one for each of the file's materials
};

// The file names either archive files, or paths from the art root.
struct HmetFile {
    bool usesFileIds = true;
    TArray<HmetEffect> effects = {};
    TArray<FilePath> materials = {};
    TArray<FilePath> textures = {};
    TArray<uint32_t> colors = {};  // ARGB 8888
};

Result<HmetFile> HmetRead(std::span<const std::byte> bytes);
