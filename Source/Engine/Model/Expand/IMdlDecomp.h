// What the parts of the expander call of each other. Where one takes a cursor, that tells of its failure.
#pragma once

#include "Engine/Model/Expand/MdlDecomp.h"
#include "Engine/Model/Format/ModelCursor.h"
#include "Engine/Model/Format/ModelSkeleton.h"

// Vertices this near to each other lie at one place.
constexpr float MDL_WELD_DISTANCE = 0.1f;

struct MdlGeometry {
    ByteArray chunk;
    uint32_t classFlags = 0;
};
MdlGeometry IMdlDecompGeometry(CModelCursor& in);
void IMdlDecompGeoset(CModelCursor& in, const ModelCompactGeometryHeader& header, ByteWriter& out);
void IMdlDecompCloth(CModelCursor& in, ByteWriter& out);
// Whether every locked vertex is used, and every edge hangs from one.
bool MdlClothValidate(size_t vertexCount, std::span<const uint16_t> indices, size_t lockedCount);

// The sequences of one file, with the action points that they share out.
struct MdlSequences {
    TArray<ModelSequenceRecord> records;
    TArray<int32_t> pointTimes;
    TArray<uint8_t> pointKeys;
};

// The files that a model lists, and that those list in turn.
struct MdlAnimationFiles {
    ModelNames names;  // relative to the model
    TArray<ModelSkeletonData> skeletons;
    bool isOneComing = false;
};
ModelNames IMdlDecompListAnimFiles(std::span<const std::byte> compactFile);
MdlAnimationFiles IMdlDecompAnimFiles(const FilePath& model, std::span<const std::byte> compactFile,
                                      const ModelSkeletonHeader& header, const MdlOpenAnimationFile& open);
// Takes, for each id, the sequences of the first file that has it. Fails the cursor when the model's own are
// bad.
MdlSequences IMdlDecompCombineSequences(CModelCursor& in, const MdlSequences& own,
                                        std::span<const ModelSkeletonData> files);

struct MdlSkeleton {
    ByteArray chunk;
    uint32_t classFlags = 0;
    TArray<ModelCylinderRecord> cylinders;
    MdlAnimationFiles animationFiles;
};
MdlSkeleton IMdlDecompSkeleton(CModelCursor& in, const FilePath& name, std::span<const std::byte> compactFile,
                               const MdlOpenAnimationFile& open);
// Three angles, each from −π at 0 to π at 65535.
Coord4f IMdlDecompRotation(uint16_t x, uint16_t y, uint16_t z);
