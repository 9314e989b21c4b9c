// What the readers of expanded model files have in common. They keep no state, so any thread may call them.
// What they give has been checked: every index points somewhere, and every float is finite.
//
//     const CRiffReader file = TRY(CRiffReader::Open(bytes));
//     const ModelGeometryData geometry = TRY(ModelReadGeometry(file));  // ErrorCode() is an EModelError
//     const ModelSkeletonData skeleton = TRY(ModelReadSkeleton(file));
//     TRY(ModelCheckMatch(geometry, skeleton));
#pragma once

#include <string>

#include "Base/File/FileName.h"
#include "Base/Services/Riff.h"

// The log shows these numbers.
enum EModelError : int {
    MODEL_ERROR_ANIMATION_FILE = 2,
    MODEL_ERROR_HEADER = 3,
    MODEL_ERROR_TRAILING_BYTES = 4,
    MODEL_ERROR_VERSION = 6,
    MODEL_ERROR_SEQUENCES = 8,
    MODEL_ERROR_POINTS = 9,
    MODEL_ERROR_MATERIALS = 11,
    MODEL_ERROR_BONES = 12,
    MODEL_ERROR_TEX_ANIMATIONS = 13,
    MODEL_ERROR_MESHES = 14,
    MODEL_ERROR_PARTICLES = 15,
    MODEL_ERROR_CLOTH = 16,
    MODEL_ERROR_VISIBILITY_TRACKS = 17,
    MODEL_ERROR_COLOR_TRACKS = 18,
    MODEL_ERROR_CYLINDERS = 19,
    MODEL_ERROR_LIGHTS = 20,
    MODEL_ERROR_ACTION_POINTS = 23,
    MODEL_ERROR_SOUNDS = 25,
    MODEL_ERROR_CAMERAS = 26,
    MODEL_ERROR_LIGHTNING = 27,
    MODEL_ERROR_VISIBILITY_LISTS = 28,
    MODEL_ERROR_STREAKS = 29,
    MODEL_ERROR_FLOAT_TRACKS = 30,
    MODEL_ERROR_BYTE_TRACKS = 31,
    MODEL_ERROR_VECTOR_TRACKS = 32,
    MODEL_ERROR_DEFORMERS = 33,
    MODEL_ERROR_EVENTS = 34,
};

constexpr bool ModelIsFileType(ERiffType type) {
    return type == RIFF_TYPE_MODEL || type == RIFF_TYPE_MODEL_WITH_IMAGES;
}

// Files as another file names them: see FileResolveName.
using ModelNames = TArray<std::u16string>;
// A count, then as many texts. A list that is cut short is empty.
ModelNames ModelReadNames(std::span<const std::byte> chunk);
ByteArray ModelWriteNames(const ModelNames& names);  // no bytes for no names

struct ModelGeometryData;
struct ModelSkeletonData;
// Whether the skeleton has the matrix slots and attachment points that the geometry names, and the geometry
// the lights that the skeleton places. For a composited skeleton the geometry is one of its parts, which name
// bones in place of slots, and have no lights, lightning or streaks.
Result<void> ModelCheckMatch(const ModelGeometryData& geometry, const ModelSkeletonData& skeleton);
