#include "Sandbox/Content/Cover/CoverWriter.h"

#include "Base/Rtl/Math.h"

namespace {

void WriteDef(ByteWriter& out, uint32_t id, std::span<const ZoneLayerDesc> layers) {
    TArray<float> cumulatives;
    TArray<uint32_t> flags;
    for (const ZoneLayerDesc& layer : layers) {
        float total = 0, sum = 0;
        for (const ZoneChoiceDesc& choice : layer.choices) total += choice.weight;
        for (const ZoneChoiceDesc& choice : layer.choices) {
            cumulatives.Add((sum += choice.weight) / total);
            flags.Add(layer.flags | choice.flags);
        }
    }
    const auto writeColumn = [&](auto get) {
        for (const ZoneLayerDesc& layer : layers) out.Write(std::invoke(get, layer));
    };
    out.Write(id);
    out.WriteString(u"");
    out.Write(ZnDefCounts{uint32_t(layers.size()), uint32_t(flags.Count())});
    writeColumn(&ZoneLayerDesc::fadeClass);
    writeColumn(&ZoneLayerDesc::radius);
    writeColumn([](const ZoneLayerDesc&) { return 0.0f; });
    writeColumn(&ZoneLayerDesc::density);
    writeColumn(&ZoneLayerDesc::scale);
    writeColumn(&ZoneLayerDesc::pattern);
    writeColumn([](const ZoneLayerDesc& layer) { return uint32_t(layer.choices.Count()); });
    out.WriteBytes(std::as_bytes(std::span(cumulatives)));
    out.WriteBytes(std::as_bytes(std::span(flags)));
}

void WriteTufts(ByteWriter& out, const ZonesDesc& desc) {
    const TArray<FilePath> files = ZonesGetFiles(desc);
    TArray<uint32_t> indices;
    ByteArray classes;
    for (const auto& [model, dims] : desc.textureDims) {
        const auto file = std::ranges::find(files, FilePath(model));
        if (file == files.end()) continue;
        const uint32_t sizeClass = MathHighBitPos(dims.x / 8 * (dims.y / 8));
        ASSERT(ZnGetClassDims(sizeClass) == dims);
        if (indices.Count() % 2)
            classes.Top() |= std::byte(sizeClass << 4);
        else
            classes.Add(std::byte(sizeClass));
        indices.Add(uint32_t(file - files.begin()));
    }
    MsWriteList<uint8_t>(out, indices);
    out.WriteBytes(classes);
}

}  // namespace

ByteArray ZonesWrite(const ZonesDesc& desc) {
    ByteWriter out;
    MsWriteSignature<uint8_t>(out, ZN_CHUNK_MAGIC, ZN_CHUNK_VERSION);
    MsChunkWrite(MAP_STAGE_STRIP, out, ZN_TAG_DEFS);
    out.Write(uint32_t(desc.defs.Count()));
    for (uint32_t i = 0; i < desc.defs.Count(); ++i) WriteDef(out, i + 1, desc.defs[i]);
    MsChunkWrite(MAP_STAGE_BLOAT, out, ZN_TAG_TUFTS, [&] { WriteTufts(out, desc); });
    MsChunkWrite(MAP_STAGE_STRIP, out, ZN_TAG_ZONES);
    out.Write(uint32_t(desc.zones.Count()));
    for (const ZoneDesc& zone : desc.zones) {
        out.Write(ZnStrippedZone{zone.defId, zone.seed, zone.altitudeCode});
        MsWriteList<uint32_t>(out, zone.corners);
    }
    MsChunkWrite(MAP_STAGE_BLOAT, out, MS_TAG_END);
    return out.Take();
}

TArray<FilePath> ZonesGetFiles(const ZonesDesc& desc) {
    TArray<FilePath> files;
    for (const auto& layers : desc.defs)
        for (const ZoneLayerDesc& layer : layers)
            for (const ZoneChoiceDesc& choice : layer.choices) files.Add(choice.model);
    return files;
}

Result<ZnData> ZonesConvert(const ZonesDesc& desc, const RectF& mapRect) {
    ByteWriter bloated;
    TRY(ZnBloat(mapRect, ZonesWrite(desc), bloated));
    return ZnDataImport(mapRect, bloated.Bytes(), ZonesGetFiles(desc));
}
