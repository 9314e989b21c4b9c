#include "Engine/Gr/Material/MaterialFile.h"

#include <algorithm>
#include <cstring>

#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Hash.h"
#include "Base/Rtl/Log.h"
#include "Engine/Gr/Ddi/DdiShader.h"

namespace {

constexpr uint32_t VERSION = 4;
constexpr size_t CHUNKS_START = 8;
constexpr uint32_t RANGE_MAX = 8;

#pragma pack(push, 1)
struct InfoChunk {
    char tag[4];
    uint32_t size;
    uint8_t texArrayRange;
    uint8_t textureCount;
    uint8_t texTransformRange;
    uint8_t sortCode;
    uint16_t bits;
    uint16_t cubeMask;
    uint32_t detailMasks[4];
};
struct LayersChunk {
    char tag[4];
    uint32_t size;
    uint32_t layerCount;
    int32_t ops, texArrays, texTransforms, flags, textures;  // offsets from each field
};
#pragma pack(pop)

constexpr uint8_t s_sortOrders[] = {1, 2, 3, 4, 7, 5, 6, 10, 11, 15, 16, 9};
constexpr struct {
    uint32_t bit, flags;
} s_fileFlags[] = {
    {0x1, DDI_SHADER_TEX_PROJECTION},
    {0x2, DDI_SHADER_LIT},
    {0x4, DDI_SHADER_LIT},
    {0x8, DDI_SHADER_NORMALS | DDI_SHADER_TANGENT_FRAMES},
    {0x10, DDI_SHADER_WIREFRAME},
    {0x20, DDI_SHADER_CONSTANT_COLOR},
    {0x40, DDI_SHADER_NORMALS},
    {0x80, DDI_SHADER_TRANSLUCENT},
    {0x100, DDI_SHADER_ORDERED},
};
constexpr uint8_t s_ops[] = {0, 1, 2, 3, 4, 5, 7, 8, 9, 10, 11, 12, 13, 14, 15, 6};

uint32_t ConvertLayerFlags(uint32_t file) {
    // Most moved up by one place when a third way to use an argument came in between.
    uint32_t flags = file & 0x3;
    if (file & 0x200000) flags |= GR_TEXFLAG_MODULATE_2X_ARG;
    flags |= (file & 0x7FFC) << 1;
    flags |= (file & 0x30000) << 1;
    if (file & 0x100000) flags |= GR_TEXFLAG_TEXTURE_IDENTITY;
    // What contradicts itself is dropped.
    const auto keepOne = [&](uint32_t mask) {
        if ((flags & mask) & ((flags & mask) - 1)) flags &= ~mask;
    };
    keepOne(GR_TEXFLAG_OP_ARG_MASK);
    keepOne(GR_TEXFLAG_ARG_COLOR_MASK);
    keepOne(GR_TEXFLAG_ARG_ALPHA_MASK);
    constexpr uint32_t arguments = GR_TEXFLAG_ARG_COLOR_MASK | GR_TEXFLAG_ARG_ALPHA_MASK;
    if (!(flags & arguments)) flags &= ~GR_TEXFLAG_OP_ARG_MASK;
    if (!(flags & GR_TEXFLAG_OP_ARG_MASK)) flags &= ~(arguments | GR_TEXFLAG_TEXTURE_IDENTITY);
    return flags;
}

using DataTable = THashTable<CGrMaterialData, &CGrMaterialData::link>;
// Never destroyed: materials in statics go at the program's very end.
DataTable& GetTable(bool isFile) {
    static auto& tables = *new std::array<DataTable, 2>;
    return tables[isFile];
}
using PendingList = TList<CGrMaterialData, &CGrMaterialData::pendingLink>;
PendingList& GetPending() {
    static auto& pending = *new PendingList;
    return pending;
}

const char* CheckFile(std::span<const std::byte> file) {
    if (file.size() < CHUNKS_START) return "No or insufficient data";
    if (std::memcmp(file.data(), "HMAT", 4) != 0) return "Incorrect signature";
    uint32_t version;
    std::memcpy(&version, file.data() + 4, sizeof(version));
    return version == VERSION ? nullptr : "Incorrect version";
}

}  // namespace

std::span<const std::byte> MaterialFileFindChunk(std::span<const std::byte> file, std::string_view tag) {
    ByteCursor cursor(file);
    if (!cursor.Seek(CHUNKS_START)) return {};
    for (;;) {
        const size_t start = cursor.Position();
        const auto found = cursor.Read<std::array<char, 4>>();
        const auto size = cursor.Read<uint32_t>();
        if (!found || !size || !cursor.Skip(*size)) return {};
        if (std::string_view(found->data(), 4) == tag) return file.subspan(start, cursor.Position() - start);
    }
}

std::optional<MaterialFileInfo> MaterialFileReadInfo(std::span<const std::byte> file) {
    const auto chunk = ByteCursor(MaterialFileFindChunk(file, "GRMT")).Read<InfoChunk>();
    if (!chunk) return {};
    if (chunk->texArrayRange > RANGE_MAX) {
        LogPrintfThrottled(LOG_PERF, "Material texArrayRange %u invalid.", chunk->texArrayRange);
        return {};
    }
    if (chunk->texTransformRange > RANGE_MAX) {
        LogPrintfThrottled(LOG_PERF, "Material texTransformRange %u invalid.", chunk->texTransformRange);
        return {};
    }
    MaterialFileInfo info{chunk->texArrayRange,
                          chunk->textureCount,
                          chunk->texTransformRange,
                          GR_SORT_OPAQUE,
                          0,
                          chunk->cubeMask,
                          {}};
    if (chunk->sortCode < std::size(s_sortOrders)) info.sortOrder = s_sortOrders[chunk->sortCode];
    for (const auto& [bit, flags] : s_fileFlags)
        if (chunk->bits & bit) info.shaderFlags |= flags;
    std::copy(std::begin(chunk->detailMasks), std::end(chunk->detailMasks), info.detailMasks.begin());
    return info;
}

TArray<GrShaderLayer> MaterialFileReadLayers(std::span<const std::byte> file) {
    const auto info = MaterialFileReadInfo(file);
    if (!info) return {};
    const auto bytes = MaterialFileFindChunk(file, "GRSN");
    const auto chunk = ByteCursor(bytes).Read<LayersChunk>();
    if (!chunk || !chunk->layerCount || chunk->layerCount > GR_STAGE_LAYERS_MAX) return {};
    const auto read = [&](size_t field, int32_t offset) {
        ByteCursor cursor(bytes);
        const int64_t start = static_cast<int64_t>(field) + offset;
        if (start < 0 || !cursor.Seek(static_cast<uint64_t>(start))) return TArray<int32_t>();
        return cursor.ReadArray<int32_t>(chunk->layerCount).value_or(TArray<int32_t>());
    };
    const auto ops = read(offsetof(LayersChunk, ops), chunk->ops);
    const auto texArrays = read(offsetof(LayersChunk, texArrays), chunk->texArrays);
    const auto texTransforms = read(offsetof(LayersChunk, texTransforms), chunk->texTransforms);
    const auto flags = read(offsetof(LayersChunk, flags), chunk->flags);
    const auto textures = read(offsetof(LayersChunk, textures), chunk->textures);
    if (ops.IsEmpty() || texArrays.IsEmpty() || texTransforms.IsEmpty() || flags.IsEmpty() ||
        textures.IsEmpty())
        return {};

    TArray<GrShaderLayer> layers;
    for (size_t i = 0; i < chunk->layerCount; ++i) {
        const auto op = static_cast<uint32_t>(ops[i]);
        GrShaderLayer layer{{op < std::size(s_ops) ? static_cast<EGrTexOp>(s_ops[op]) : GR_TEXOP_LOAD,
                             ConvertLayerFlags(static_cast<uint32_t>(flags[i]))},
                            texArrays[i],
                            texTransforms[i],
                            textures[i]};
        if (layer.texArray < GR_TEXARRAY_REFLECTION) layer.texArray = GR_TEXARRAY_NORMAL;
        layer.stage.flags = GrTexFlagsComplete(layer.stage.flags, layer.texArray);
        const auto isBelow = [](int32_t index, uint32_t end) { return index < static_cast<int64_t>(end); };
        const bool isValid = layer.texture >= 0 && isBelow(layer.texture, info->textureCount) &&
                             isBelow(layer.texArray, info->texArrayRange) && layer.texTransform >= -1 &&
                             isBelow(layer.texTransform, info->texTransformRange);
        if (!isValid && !(layer.stage.flags & GR_TEXFLAG_TEXTURE_IDENTITY)) return {};
        layers.Add(layer);
    }
    return layers;
}

THandle<CGrMaterialData> CGrMaterialData::Load(const FilePath& path) {
    DataTable& table = GetTable(true);
    const uint32_t hash = path.GetHash();
    if (CGrMaterialData* data =
            table.Find(hash, [&](const CGrMaterialData& other) { return other.m_path == path; }))
        return THandle<CGrMaterialData>(data);
    auto data = HandleCreate<CGrMaterialData>(path, ByteArray());
    CGrMaterialData* object = HandleGetObject(data);
    table.Add(*object, hash);
    GetPending().LinkTail(*object);
    object->Read(false);
    return data;
}

THandle<CGrMaterialData> CGrMaterialData::Make(std::span<const std::byte> bytes) {
    DataTable& table = GetTable(false);
    const uint32_t hash = HashBytes(bytes);
    if (CGrMaterialData* data = table.Find(
            hash, [&](const CGrMaterialData& other) { return std::ranges::equal(other.m_bytes, bytes); }))
        return THandle<CGrMaterialData>(data);
    auto data = HandleCreate<CGrMaterialData>(FilePath(), ByteArray(bytes));
    table.Add(*HandleGetObject(data), hash);
    return data;
}

void CGrMaterialData::Read(bool wait) {
    if (!pendingLink.IsLinked()) return;
    const EFileArrival arrival = wait ? m_file.Wait() : m_file.Poll();
    if (arrival == FILE_MISSING) {
        // The next request looks again. An archive file may have come by then.
        if (!m_path.IsArchive())
            LogPrintf(LOG_ERROR, "Material '%s' file not found", m_path.GetDisplayName());
        link.Unlink();
        pendingLink.Unlink();
    }
    if (arrival != FILE_READY) return;
    const HFile file = m_file.Take();
    const auto bytes = FileLockData(file);
    if (const char* reason = CheckFile(bytes))
        LogPrintf(LOG_ERROR, "Failed to load material from '%s': %s", m_path.GetDisplayName(), reason);
    else
        m_bytes.Assign(bytes);
    pendingLink.Unlink();
}

void MaterialFilePollLoads() {
    for (CGrMaterialData& data : GetPending()) data.Read(false);
}
