#include "Engine/Map/Props/Data/PrFormat.h"

namespace {

constexpr uint8_t TEXTURES_VERSION = 0;

}  // namespace

PrPose PrPoseExpand(const PrStrippedPose& stripped) {
    // Paths are built from these, and must be the same everywhere: in doubles, libraries differ by less than
    // a float shows.
    const auto getTurn = [&](size_t i) {
        const double radians = stripped.angles[i] * PrStrippedPose::ANGLE_STEP;
        return std::pair{float(std::sin(radians)), float(std::cos(radians))};
    };
    const auto [sa, ca] = getTurn(0);
    const auto [sb, cb] = getTurn(1);
    const auto [sc, cc] = getTurn(2);
    return {.position = stripped.position,
            .up = {-sb * ca, -sa, -cb * ca},
            .forward = {sc * cb - cc * sa * sb, cc * ca, -sb * sc - cc * sa * cb},
            .scale = PrStrippedPose::SCALE_MIN + stripped.scale * PrStrippedPose::SCALE_STEP,
            .radius = 0};
}

Result<void> PrReadSignature(ByteCursor& cursor) {
    if (cursor.Read<uint32_t>() != PR_CHUNK_MAGIC) return Fail("wrong magic number");
    const uint8_t version = TRY(MsRead<uint8_t>(cursor));
    if (version != PR_CHUNK_VERSION && version != PR_CHUNK_VERSION_ALIKE) return Fail("wrong version");
    return {};
}

Result<std::optional<TArray<PrTextureRecord>>> PrReadTextures(EMapStage stage, ByteCursor& cursor) {
    if (!MsChunkReadOptional(stage, cursor, PR_TAG_TEXTURES)) return std::optional<TArray<PrTextureRecord>>();
    if (cursor.Read<uint8_t>() != TEXTURES_VERSION) return Fail("wrong version of the props' textures");
    return TRY(MsReadList<uint16_t, PrTextureRecord>(cursor));
}

void PrWriteTextures(EMapStage stage, ByteWriter& writer, std::span<const PrTextureRecord> textures) {
    MsChunkWrite(stage, writer, PR_TAG_TEXTURES, [&] {
        writer.Write(TEXTURES_VERSION);
        MsWriteList<uint16_t>(writer, textures);
    });
}
