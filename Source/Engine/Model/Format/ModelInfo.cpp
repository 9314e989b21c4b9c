#include "Engine/Model/Format/ModelInfo.h"

#include "Base/Services/Riff.h"
#include "Engine/Model/Format/ModelCursor.h"

namespace {

// Behind the chunk's version; failed when that is another.
CModelCursor OpenChunk(std::span<const std::byte> bytes, EModelChunk id, uint32_t version) {
    const auto file = CRiffReader::Open(bytes);
    CModelCursor in(file && file->GetType() == RIFF_TYPE_MODEL ? file->Find(id)
                                                               : std::span<const std::byte>());
    in.Require(in.Read<uint32_t>() == version);
    return in;
}

template <class Record, class Floats>
TArray<Record> ReadRecords(CModelCursor in, Floats Record::*floats) {
    TArray<Record> records = in.ReadArray<Record>(in.Read<uint32_t>());
    for (const Record& record : records) in.RequireFinite(record.*floats);
    return in.IsSound() ? records : TArray<Record>();
}

}  // namespace

ModelInfo ModelReadInfo(std::span<const std::byte> bytes) {
    const auto [geometry, skeleton] =
        OpenChunk(bytes, MODEL_CHUNK_CLASS_FLAGS, MODEL_CHUNK_VERSION).Read<ModelClassFlagsRecord>();
    return {geometry, skeleton,
            ReadRecords(OpenChunk(bytes, MODEL_CHUNK_OUTLINES, MODEL_OUTLINES_VERSION),
                        &ModelOutlinePoint::position),
            ReadRecords(OpenChunk(bytes, MODEL_CHUNK_CYLINDERS, MODEL_CHUNK_VERSION),
                        &ModelCylinderRecord::cylinder)};
}

TArray<ModelSightSolid> ModelReadSightSolids(std::span<const std::byte> bytes) {
    TArray<ModelSightSolid> solids;
    CModelCursor in = OpenChunk(bytes, MODEL_CHUNK_SIGHT_SOLIDS, MODEL_CHUNK_VERSION);
    in.Repeat(in.Read<uint32_t>(), [&](CModelCursor&) {
        const auto head = in.Read<ModelSightSolidHead>();
        TArray<Plane> planes = in.ReadArray<Plane>(head.planeCount);
        in.RequireFinite(planes);
        if (in.IsSound() && head.kind < std::size(MDLEXP_SIGHT_FLAGS))
            solids.Add({MDLEXP_SIGHT_FLAGS[head.kind], std::move(planes)});
    });
    return solids;
}
