#include "Engine/Map/Layers/MapCubeMaps.h"

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Map/Base/MapParams.h"
#include "Engine/Map/Base/MsChunk.h"

namespace {

constexpr uint32_t CUBE_MAPS_MAGIC = 0x45425543;
constexpr uint32_t CUBE_MAPS_VERSION = 2, VERSION_WITHOUT_FLAGS = 1;
constexpr uint8_t TAG_SAMPLES = 0, TAG_EDITOR = 1;
constexpr uint32_t FLAG_GLOBAL = 0x1;
constexpr uint32_t GREY = 0xFF808080, WHITE = 0xFFFFFFFF;
constexpr uint32_t SIDE_MIN = 4;

// The sample's flags follow, and then the image.
struct SampleHead {
    uint32_t imageBytes;
    Coord3f position;
};
using OldEditorEntry = std::array<std::byte, 11>;

HGrTexture CreateTexture(std::span<const std::byte> image) {
    if (const Result<GrImageFile> file = GrImageLoadCubeFromMemory(image)) {
        const Coord2u dims = file->image.GetDims();
        if (dims.x == dims.y && dims.x >= SIDE_MIN && MathIsPow2(dims.x) &&
            !(ImgFmtClassify(file->image.GetFormat()) & IMG_FMT_PALETTED)) {
            CImage filled(file->image.GetFormat(), dims, file->levels, file->image.GetFaces());
            for (uint32_t face = 0; face < filled.GetFaces(); ++face)
                ImgBlt(filled.GetView(face), file->image.GetView(face).Sub(0, file->levels));
            return GrTextureCreate(std::move(filled));
        }
    }
    LogWrite(LOG_ERROR, "Failed to load cubeMap sample cube texture data.");
    return GrBuildColorCubeTexture(WHITE);
}

// Copies a sub-chunk with a counted list, whose entries `copyEntry` copies.
template <class CopyEntry>
Result<void> ConvertList(ByteCursor& cursor, ByteWriter& writer, uint8_t tag, CopyEntry&& copyEntry) {
    TRY(MsChunkRead(MAP_STAGE_RAW, cursor, tag));
    const size_t content = MsChunkWrite(MAP_STAGE_RAW, writer, tag);
    const uint16_t count = TRY(MsRead<uint16_t>(cursor));
    writer.Write(count);
    for (uint32_t i = 0; i < count; ++i) TRY(copyEntry());
    MsChunkEnd(MAP_STAGE_RAW, writer, content);
    return {};
}

}  // namespace

Result<CubeMaps> CubeMapLoad(std::span<const std::byte> chunk) {
    ByteCursor cursor(chunk);
    TRY(MsReadSignature<uint32_t>(cursor, CUBE_MAPS_MAGIC, CUBE_MAPS_VERSION));
    TRY(MsChunkRead(MAP_STAGE_STRIP, cursor, TAG_SAMPLES));
    CubeMaps cubeMaps;
    for (const uint16_t count = TRY(MsRead<uint16_t>(cursor)); cubeMaps.samples.Count() < count;) {
        const SampleHead head = TRY(MsRead<SampleHead>(cursor));
        if (!MapIsPlace(head.position)) return Fail("a cube map is nowhere");
        const bool isGlobal = TRY(MsRead<uint32_t>(cursor)) & FLAG_GLOBAL;
        const HGrTexture texture = CreateTexture(TRY(MsReadBytes(cursor, head.imageBytes)));
        cubeMaps.samples.Add({head.position, isGlobal, texture});
    }
    TRY(MsChunkRead(MAP_STAGE_STRIP, cursor, MS_TAG_END));
    return cubeMaps;
}

const HGrTexture& CubeMapGetNearest(const CubeMaps& cubeMaps, const Coord3f& point) {
    const auto getDistance = [&](const CubeMapSample& sample) {
        return MathLengthSq(sample.position - point);
    };
    if (!cubeMaps.samples.IsEmpty())
        return std::ranges::min_element(cubeMaps.samples, {}, getDistance)->texture;
    if (!cubeMaps.grey) cubeMaps.grey = GrBuildColorCubeTexture(GREY);
    return cubeMaps.grey;
}

HGrTexture CubeMapGetGlobal(const CubeMaps& cubeMaps) {
    return !cubeMaps.samples.IsEmpty() && cubeMaps.samples[0].isGlobal ? cubeMaps.samples[0].texture
                                                                       : nullptr;
}

ByteArray CubeMapWrite(std::span<const CubeMapFile> samples) {
    ASSERT(samples.size() <= UINT16_MAX);
    ByteWriter writer;
    MsWriteSignature<uint32_t>(writer, CUBE_MAPS_MAGIC, CUBE_MAPS_VERSION);
    MsChunkWrite(MAP_STAGE_STRIP, writer, TAG_SAMPLES);
    writer.Write(uint16_t(samples.size()));
    for (const CubeMapFile& sample : samples) {
        writer.Write(SampleHead{uint32_t(sample.image.Count()), sample.position});
        writer.Write(sample.isGlobal ? FLAG_GLOBAL : 0);
        writer.WriteBytes(sample.image);
    }
    MsChunkWrite(MAP_STAGE_STRIP, writer, MS_TAG_END);
    return writer.Take();
}

Result<ByteArray> CubeMapConvert(std::span<const std::byte> raw) {
    constexpr uint32_t NO_FLAGS = 0;
    ByteCursor cursor(raw);
    ByteWriter writer;
    TRY(MsReadSignature<uint32_t>(cursor, CUBE_MAPS_MAGIC, VERSION_WITHOUT_FLAGS));
    MsWriteSignature<uint32_t>(writer, CUBE_MAPS_MAGIC, CUBE_MAPS_VERSION);
    TRY(ConvertList(cursor, writer, TAG_SAMPLES, [&]() -> Result<void> {
        const SampleHead head = TRY(MsRead<SampleHead>(cursor));
        writer.Write(head);
        writer.Write(NO_FLAGS);
        writer.WriteBytes(TRY(MsReadBytes(cursor, head.imageBytes)));
        return {};
    }));
    TRY(ConvertList(cursor, writer, TAG_EDITOR, [&]() -> Result<void> {
        writer.Write(TRY(MsRead<OldEditorEntry>(cursor)));
        writer.Write(NO_FLAGS);
        return {};
    }));
    const MsChunkHeader last = TRY(MsChunkReadAny(MAP_STAGE_RAW, cursor));
    MsChunkWrite(MAP_STAGE_RAW, writer, last.tag, TRY(MsReadBytes(cursor, last.length)));
    return writer.Take();
}
