// Data that the writers of geometry and skeleton share, computed once from the description.
#pragma once

#include "Engine/Model/Format/ModelCursor.h"
#include "Engine/Model/Format/ModelRead.h"
#include "Sandbox/Content/Model/ModelDesc.h"

// Returns the item's index, and adds the item if it is new.
template <class T>
uint32_t ModelIntern(TArray<T>& items, const T& item) {
    const size_t index = std::ranges::find(items, item) - items.begin();
    if (index == items.Count()) items.Add(item);
    return static_cast<uint32_t>(index);
}

template <class Narrow, class Wide>
Narrow ModelNarrow(Wide value) {
    ASSERT(std::in_range<Narrow>(value));
    return static_cast<Narrow>(value);
}
template <class Items>
uint32_t ModelCount(const Items& items) {
    return ModelNarrow<uint32_t>(std::size(items));
}

// Writes a section with its count, and sets its flag. Does nothing if there are no items.
template <class Items, class Function>
void ModelWriteSection(ByteWriter& out, uint32_t& sections, uint32_t flag, const Items& items,
                       Function&& write) {
    if (!std::size(items)) return;
    sections |= flag;
    out.Write(ModelCount(items));
    for (const auto& item : items) write(item);
}

struct ModelPlan {
    explicit ModelPlan(const ModelDesc& desc);

    const ModelDesc& model;
    ModelSignature signature;
    TArray<ModelLook> looks;              // with the layered ones first
    TArray<ModelSequenceDesc> sequences;  // sorted by id
    TArray<int32_t> starts;               // start of each sequence
    TArray<ModelPointDesc> points;        // sorted by bone, including those of effects
    TArray<ModelLightDesc> lights;        // sorted by bone
    TArray<uint32_t> slots;               // slot of each bone; MODEL_NO_BONE if it needs none
    uint32_t visibilityCount = 0;

    uint32_t FindLook(const ModelLook& look) const;
    uint32_t FindPoint(const ModelSpot& spot) const;  // for an effect
    Coord3f FromPivot(const ModelSpot& spot) const { return spot.position - model.bones[spot.bone].pivot; }

    // A track's id follows from the index of its owner.
    uint32_t ColorTrackId(const ModelLook& look) const {
        return look.colors.IsEmpty() ? 0 : FindLook(look) + 1;
    }
    uint32_t ConstantTrackId(const ModelLook& look, size_t constant) const {
        return (FindLook(look) + 1) << 8 | uint32_t(constant);
    }

    uint32_t SizeTrackId(const ModelCloudDesc& cloud) const {
        return cloud.sizes.IsEmpty() ? 0 : static_cast<uint32_t>(&cloud - model.clouds.data()) + 1;
    }

    // Keys on a separate time line.
    template <class T>
    static TModelTrack<T> ToTrack(const TModelKeys<T>& keys) {
        TModelTrack<T> track;
        for (const auto& [seconds, value] : keys) track.Add(ToTicks(seconds), value);
        if (keys.Count() == 1) track.Add(track.times[0] + MODEL_TICKS_PER_SECOND, keys[0].value);
        return track;
    }
    // Keys relative to the start of each sequence, converted to the common time line. `keysOf` returns them
    // for a sequence; it must return some for all sequences or for none.
    template <class Function>
    auto ToSequenceTrack(Function&& keysOf) const {
        TModelTrack<decltype(keysOf(sequences[0])[0].value)> track;
        for (size_t i = 0; i < sequences.Count(); ++i) {
            const auto keys = keysOf(sequences[i]);
            if (keys.IsEmpty()) continue;
            const int32_t length = ToTicks(sequences[i].seconds);
            if (ToTicks(keys[0].seconds) > 0) track.Add(starts[i], keys[0].value);
            for (const auto& [seconds, value] : keys)
                if (ToTicks(seconds) <= length) track.Add(starts[i] + ToTicks(seconds), value);
            if (track.times.Top() < starts[i] + length) track.Add(starts[i] + length, track.values.Top());
        }
        return track;
    }
    template <class T>
    TModelTrack<T> InEachSequence(const TModelKeys<T>& keys) const {
        return ToSequenceTrack([&](const ModelSequenceDesc&) { return keys; });
    }
    static int32_t ToTicks(float seconds) { return MathRoundToInt(seconds * MODEL_TICKS_PER_SECOND); }
};

// Lights and cameras store times as floats.
template <class T>
void ModelWriteInSeconds(ByteWriter& out, const TModelTrack<T>& track) {
    for (const int32_t time : track.times) out.Write(float(time) / MODEL_TICKS_PER_SECOND);
    ModelWriteArrays(out, track.values);
}

// Each writes its chunk, and the lists of file names for it.
void ModelWriteGeometry(const ModelPlan& plan, CRiffWriter& file);
void ModelWriteSkeleton(const ModelPlan& plan, CRiffWriter& file);
void ModelWriteFileList(CRiffWriter& file, EModelChunk chunk, std::span<const FileId> fileIds);

void ModelWriteMaterials(const ModelPlan& plan, ModelCompactGeometryHeader& header, ByteWriter& out,
                         CRiffWriter& file);
void ModelWriteIndices(const Mesh& mesh, ByteWriter& out);
void ModelWriteGeoset(const ModelPlan& plan, const ModelMeshDesc& desc, ByteWriter& out);
void ModelWriteCloth(const ModelPlan& plan, const ModelClothDesc& desc, ByteWriter& out);

// Convert values of the graphics core to the exporter's.
uint32_t ModelExportTexFlags(uint32_t flags);
template <class Table, class T>
uint8_t ModelExport(const Table& table, T value) {
    const auto found = std::ranges::find(table, value);
    ASSERT(found != std::end(table));
    return static_cast<uint8_t>(found - std::begin(table));
}
