#include "Engine/Map/Zones/Data/ZnData.h"

#include <map>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"
#include "Engine/Map/Zones/Data/ZnFormat.h"

namespace {

// Each zone is filed under every cell of the top level that its box reaches into.
constexpr double FILED_CELLS_MAX = 1 << 20;

bool IsSound(const ZnLayer& layer) {
    return layer.radius >= 0 && layer.radius <= CHUNK_DIMS && std::isfinite(layer.density) &&
           layer.scale >= 0 && layer.scale <= ZnLayer::SCALE_MAX && layer.pattern < ZN_PATTERNS;
}

class CImporter {
public:
    CImporter(const RectF& mapRect, std::span<const std::byte> bytes, std::span<const FilePath> files)
        : m_cursor(bytes), m_files(files), m_data{mapRect} {}

    Result<ZnData> Import() {
        TRY(MsReadSignature<uint32_t>(m_cursor, ZN_CHUNK_MAGIC, ZN_CHUNK_VERSION));
        TRY(ReadEach(ZN_TAG_DEFS, &CImporter::ReadDef));
        TRY(ReadTufts());
        TRY(ReadEach(ZN_TAG_ZONES, &CImporter::ReadZone));
        TRY(ReadRasters());
        TRY(MsChunkRead(MAP_STAGE_BLOAT, m_cursor, MS_TAG_END));
        return std::move(m_data);
    }

private:
    Result<void> ReadEach(EZnTag tag, Result<void> (CImporter::*read)()) {
        TRY(MsChunkRead(MAP_STAGE_BLOAT, m_cursor, tag));
        for (uint32_t count = TRY(MsRead<uint32_t>(m_cursor)); count; --count) TRY((this->*read)());
        return {};
    }

    Result<void> ReadDef() {
        uint32_t id = TRY(MsRead<uint32_t>(m_cursor));
        const ZnDefCounts counts = TRY(MsRead<ZnDefCounts>(m_cursor));
        const auto fadeClasses = TRY(MsReadArray<uint32_t>(m_cursor, counts.layers));
        const auto radii = TRY(MsReadArray<float>(m_cursor, counts.layers));
        TRY(MsReadArray<float>(m_cursor, counts.layers));  // reserved
        const auto densities = TRY(MsReadArray<float>(m_cursor, counts.layers));
        const auto scales = TRY(MsReadArray<float>(m_cursor, counts.layers));
        const auto patterns = TRY(MsReadArray<EZnPattern>(m_cursor, counts.layers));
        const auto choiceCounts = TRY(MsReadArray<uint32_t>(m_cursor, counts.layers));
        const TArray<ZnChoice> choices = TRY(ReadChoices(counts.choices));

        ZnDef def;
        std::span<const ZnChoice> left = choices;
        for (size_t i = 0; i < counts.layers; ++i) {
            if (choiceCounts[i] > left.size()) return Fail("a layer has more models than its definition");
            ZnLayer layer = {radii[i],    densities[i],   scales[i],
                             patterns[i], fadeClasses[i], TArray<ZnChoice>(left.first(choiceCounts[i]))};
            if (!IsSound(layer)) return Fail("a layer's numbers are out of range");
            left = left.subspan(choiceCounts[i]);
            def[ZnGetLevel(layer.radius)].Add(std::move(layer));
        }

        if (!id) id = m_defs.empty() ? 1 : m_defs.rbegin()->first + 1;
        if (!id || !m_defs.try_emplace(id, m_data.defs.Add(std::move(def))).second)
            return Fail("two definitions have one id");
        if (left.size() == choices.Count()) LogPrintf(LOG_PERF, "Zones: Zone id #%d has zero models", id);
        return {};
    }

    Result<TArray<ZnChoice>> ReadChoices(uint32_t count) {
        const auto cumulatives = TRY(MsReadArray<float>(m_cursor, count));
        const auto flags = TRY(MsReadArray<uint32_t>(m_cursor, count));
        if (count > m_files.size() - m_modelOfFile.Count()) return Fail("too few files");
        TArray<ZnChoice> choices;
        for (size_t i = 0; i < count; ++i) {
            if (!std::isfinite(cumulatives[i])) return Fail("a chance is no number");
            const FilePath& file = m_files[m_modelOfFile.Count()];
            const auto [known, isNew] = m_models.try_emplace(file.ToLower(), m_data.models.Count());
            if (isNew) m_data.models.Add({file});
            m_modelOfFile.Add(known->second);
            choices.Add({known->second, cumulatives[i], flags[i]});
        }
        return choices;
    }

    Result<void> ReadTufts() {
        TRY(MsChunkRead(MAP_STAGE_BLOAT, m_cursor, ZN_TAG_TUFTS));
        const auto files = TRY((MsReadList<uint8_t, uint32_t>(m_cursor)));
        const auto classes = TRY(MsReadArray<uint8_t>(m_cursor, (files.Count() + 1) / 2));
        for (size_t i = 0; i < files.Count(); ++i) {
            if (files[i] >= m_modelOfFile.Count()) return Fail("a tuft is none of the models");
            std::optional<uint32_t>& textureClass = m_data.models[m_modelOfFile[files[i]]].textureClass;
            if (!textureClass) textureClass = classes[i / 2] >> i % 2 * 4 & 0xF;
        }
        return {};
    }

    Result<void> ReadZone() {
        const ZnBloatedZone head = TRY(MsRead<ZnBloatedZone>(m_cursor));
        const auto corners = TRY((MsReadList<uint32_t, Coord2f>(m_cursor)));
        const ZnRaster raster = TRY(MsRead<ZnRaster>(m_cursor));

        const auto def = m_defs.find(uint32_t{head.defId});
        const std::optional<RectF> bounds = ZnGetBounds(corners);
        if (corners.Count() > ZN_CORNERS_MAX) {
            LogWrite(LOG_ERROR, "Zone vertex count exceeded 100");
        } else if (def == m_defs.end() || !bounds || !MapIsPlace({0, 0, head.altitude})) {
            LogWrite(LOG_PERF, "Zones: a zone without a definition or a shape is left out");
        } else {
            TRY(CountCells(*bounds));
            m_data.zones.Add(
                {def->second, head.seed, MathRound(head.altitude), *bounds, CZnBsp(corners), raster});
        }
        return {};
    }

    Result<void> CountCells(const RectF& bounds) {
        constexpr double CELL = ZnGetCellSize(ZONE_LEVEL_COUNT - 1);
        const RectF onMap = MathRectIntersect(bounds, m_data.mapRect);
        if (MathRectIsValid(onMap)) m_filedCells += (onMap.Width() / CELL + 1) * (onMap.Height() / CELL + 1);
        if (m_filedCells > FILED_CELLS_MAX) return Fail("the zones cover too much");
        return {};
    }

    Result<void> ReadRasters() {
        const MsChunkHeader header = TRY(MsChunkRead(MAP_STAGE_BLOAT, m_cursor, ZN_TAG_RASTERS));
        m_data.rasters.Assign(TRY(MsReadBytes(m_cursor, header.length)));
        for (const ZnZone& zone : m_data.zones)
            if (!zone.raster.LiesIn(m_data.rasters)) return Fail("a zone's raster lies outside");
        return {};
    }

    ByteCursor m_cursor;
    const std::span<const FilePath> m_files;
    ZnData m_data;
    std::map<uint32_t, uint32_t> m_defs;    // by id
    std::map<FilePath, uint32_t> m_models;  // by file
    TArray<uint32_t> m_modelOfFile;         // for the files that have been taken
    double m_filedCells = 0;
};

}  // namespace

TArray<uint32_t> ZnData::CollectModels(uint32_t firstLevel, uint32_t endLevel) const {
    std::vector<bool> isDefUsed(defs.Count()), isModelTaken(models.Count());
    for (const ZnZone& zone : zones) isDefUsed[zone.def] = true;
    TArray<uint32_t> found;
    const auto take = [&](const ZnLayer& layer) {
        for (const ZnChoice& choice : layer.choices) {
            if (!isModelTaken[choice.model]) found.Add(choice.model);
            isModelTaken[choice.model] = true;
        }
    };
    for (size_t def = 0; def < defs.Count(); ++def)
        for (uint32_t level = firstLevel; level < endLevel && isDefUsed[def]; ++level)
            std::ranges::for_each(defs[def][level], take);
    return found;
}

Result<ZnData> ZnDataImport(const RectF& mapRect, std::span<const std::byte> bloated,
                            std::span<const FilePath> files) {
    return CImporter(mapRect, bloated, files).Import();
}

std::optional<RectF> ZnGetBounds(std::span<const Coord2f> corners) {
    if (corners.size() < 3 || corners.size() > ZN_CORNERS_MAX) return {};
    RectF box = MATH_RECT_NONE;
    for (const Coord2f corner : corners) {
        if (!MapIsPlace({corner.x, corner.y, 0})) return {};
        box = MathRectUnion(box, corner);
    }
    return box;
}
