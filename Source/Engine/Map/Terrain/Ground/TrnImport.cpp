// Reads the Bloated form of the Terrain chunk.
#include "Base/Rtl/Log.h"
#include "Engine/Map/Terrain/Ground/TrnFormat.h"

namespace {

constexpr float ELEVATION_MAX = 1.5707963705062866f;
constexpr float LIGHT_MIN = 0.01f;
constexpr float HEIGHT_MAX = 1 << 24;  // far beyond what a Stripped chunk can hold; its square is finite
constexpr uint8_t TILE_FLAGS_MASK = 0x7F;

class CImporter {
public:
    CImporter(const RectF& mapRect, uint32_t flags, std::span<const std::byte> bytes)
        : m_mapRect(mapRect), m_flags(flags), m_cursor(bytes) {}

    Result<TrnGround> Run(std::span<const FilePath> files, MsProgress& progress) {
        TRY(progress.RunSteps({
            {0.04f, [&] { return MsReadSignature<uint32_t>(m_cursor, TRN_CHUNK_MAGIC, TRN_CHUNK_VERSION); }},
            {0.1f, [&] { return ReadParams(); }},
            {0.1f, [&] { return ReadHeights(); }},
            {0.1f, [&] { return ReadGrid(TRN_TAG_TILE_IDS, m_ground.tileIds); }},
            {0.1f, [&] { return ReadTable(TRN_TAG_TILE_TYPES, m_ground.tileTypes); }},
            {0.1f, [&] { return ReadTileFlags(); }},
            {0.1f, [&] { return ReadSampleCodes(); }},
            {0.12f, [&] { return ReadGrid(TRN_TAG_INTENSITY, m_ground.intensity); }},
            {0.12f, [&] { return ReadShadows(); }},
            {0.04f, [&] { return ReadShine(); }},
            {0.12f, [&] { return Enter(TRN_TAG_END); }},
        }));
        TRY(TakeFiles(files));
        return std::move(m_ground);
    }

private:
    Result<void> Enter(ETrnTag tag) {
        TRY(MsChunkRead(MAP_STAGE_BLOAT, m_cursor, tag));
        return {};
    }

    Result<void> ReadParams() {
        TRY(Enter(TRN_TAG_PARAMS));
        const TrnBloatedParams params = TRY(MsRead<TrnBloatedParams>(m_cursor));
        TRY(TrnCheckDims(m_mapRect, {params.dimsX, params.dimsY}));
        if (!std::isfinite(params.chunkRange + params.ambient + params.diffuse) || params.chunkRange < 0 ||
            !(params.lightElevation >= 0 && params.lightElevation <= ELEVATION_MAX))
            return Fail("terrain parameters out of range");
        // Before the grids are made: a few bytes must not cost much memory.
        if (m_cursor.Remaining() < sizeof(float) * params.dimsX * params.dimsY)
            return Fail("terrain cut short");

        m_ground = TrnGround(m_mapRect, m_flags);
        m_ground.chunkRange = params.chunkRange;
        m_ground.shading = {params.lightElevation, params.tintColor,
                            std::max(LIGHT_MIN, float{params.ambient}),
                            std::max(LIGHT_MIN, float{params.diffuse})};
        return {};
    }

    template <class T>
    Result<void> ReadGrid(ETrnTag tag, TTrnGrid<T>& grid) {
        TRY(Enter(tag));
        grid.ReadChunks(TRY(MsReadBytes(m_cursor, grid.GetStoredSize())));
        return {};
    }

    Result<void> ReadHeights() {
        TRY(ReadGrid(TRN_TAG_HEIGHTS, m_ground.heights));
        if (!std::ranges::all_of(m_ground.heights.GetAll(),
                                 [](float z) { return std::abs(z) <= HEIGHT_MAX; }))
            return Fail("a height is out of range");
        m_ground.UpdateHeightRanges();
        return {};
    }

    Result<void> ReadTable(ETrnTag tag, TArray<uint8_t>& table) {
        TRY(Enter(tag));
        table = TRY(MsReadList<uint8_t, uint8_t>(m_cursor));
        if (table.Count() > MAP_TILE_MAX_COUNT) return Fail("too many tiles");
        if (std::ranges::max(m_ground.tileIds.GetAll()) >= table.Count())
            return Fail("a tile id has no tile");
        return {};
    }

    Result<void> ReadTileFlags() {
        TRY(ReadTable(TRN_TAG_TILE_FLAGS, m_ground.tileFlags));
        for (uint8_t& flags : m_ground.tileFlags) flags &= TILE_FLAGS_MASK;
        return {};
    }

    Result<void> ReadSampleCodes() {
        TRY(Enter(TRN_TAG_SAMPLE_CODES));
        ByteArray codes;
        codes.SetCountRaw(m_ground.sampleCodes.GetStoredSize());
        const auto packed = TRY(MsReadBytes(m_cursor, codes.Count() / TRN_SAMPLE_CODES_PER_BYTE));
        std::byte* code = codes.data();
        for (const std::byte four : packed)
            for (int32_t i = 0; i < TRN_SAMPLE_CODES_PER_BYTE; ++i) *code++ = four >> 2 * i & std::byte{3};
        m_ground.sampleCodes.ReadChunks(codes);
        return {};
    }

    Result<void> ReadShadows() {
        const MsChunkHeader header = TRY(MsChunkRead(MAP_STAGE_BLOAT, m_cursor, TRN_TAG_SHADOWS));
        ByteCursor body(*m_cursor.ReadBytes(header.length));
        return TrnShadowLoad(body, m_ground.shadows);
    }

    Result<void> ReadShine() {
        if (!MsChunkReadOptional(MAP_STAGE_BLOAT, m_cursor, TRN_TAG_SHINE)) return {};
        m_cursor.Skip(TRN_SHINE_BYTES - sizeof(TrnShine));
        const TrnShine& shine = m_ground.shine = TRY(MsRead<TrnShine>(m_cursor));
        if (!std::isfinite(shine.normalScale + shine.shineHeight + shine.shineScale + shine.shineStrength))
            return Fail("shine out of range");
        return {};
    }

    Result<void> TakeFiles(std::span<const FilePath> files) {
        if (m_flags & MAP_FLAG_SHINE_TEXTURE && !files.empty()) {
            m_ground.shineTexture = files.front();
            files = files.subspan(1);
        }
        if (files.size() > MAP_TILE_MAX_COUNT) return Fail("too many tile textures");
        m_ground.tileTextures.Assign(files);
        return {};
    }

    const RectF m_mapRect;
    const uint32_t m_flags;
    ByteCursor m_cursor;
    TrnGround m_ground;
};

}  // namespace

Result<TrnGround> TrnDataImport(const RectF& mapRect, uint32_t flags, std::span<const std::byte> bloated,
                                std::span<const FilePath> files, MsProgress& progress) {
    Result<TrnGround> ground = CImporter(mapRect, flags, bloated).Run(files, progress);
    if (!ground) LogWrite(LOG_ERROR, "Terrain: Failed to import data.");
    return ground;
}
