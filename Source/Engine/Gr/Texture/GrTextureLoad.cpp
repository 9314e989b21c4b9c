// Images from files. They are shared by name, read in the background, and decoded a few in each frame.

#include <map>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Recall.h"
#include "Base/Rtl/Str.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Texture/GrTextureData.h"
#include "Engine/Gr/Texture/GrTexturePace.h"

namespace {

constexpr uint32_t POLL_FRAMES = 10;     // between two looks at a file that isn't there yet
constexpr size_t LOAD_BUDGET = 0x10000;  // file bytes in a frame
constexpr uint32_t DIMS_MIN = 4;

// What an image is found by: its file, whose name doesn't depend on its case, with or without smaller levels.
struct Key {
    FilePath path;
    bool hasMips;
    EDdiTextureType type;

    auto operator<=>(const Key&) const = default;
};
Key KeyOf(const FilePath& path, uint32_t flags, EDdiTextureType type) {
    return {path.ToLower(), !(flags & (GR_TEXTURE_NO_MIPS | GR_TEXTURE_CURSOR)), type};
}

std::map<Key, CGrTextureData*>& Cache() {
    // Never destroyed: textures in statics go at the program's very end.
    static auto& cache = *new std::map<Key, CGrTextureData*>;
    return cache;
}

using LoadList = TList<CGrTextureData, &CGrTextureData::loadLink>;
struct Loads {
    LoadList waiting;  // in the order of the last look
    uint32_t frame = 0;
};
// Cubes have a budget of their own.
Loads& GetLoads(EDdiTextureType type) {
    static auto& loads = *new std::array<Loads, 2>;
    return loads[type == DDI_TEXTURE_CUBE];
}
uint32_t s_rations = 1;

const char* CheckDims(Coord2u dims) {
    if (dims.x < DIMS_MIN || dims.y < DIMS_MIN) return "dimensions too small";
    return MathIsPow2(dims.x) && MathIsPow2(dims.y) ? nullptr : "dimensions not a power of two";
}

void Fail(CGrTextureData& data, const char* reason) {
    const char* what = data.type == DDI_TEXTURE_CUBE ? "Cube texture" : "Texture";
    LogPrintf(LOG_ERROR, "%s '%s' %s", what, data.path.GetDisplayName(), reason);
    data.loadLink.Unlink();
    data.SetPlaceholder();
}

void Decode(CGrTextureData& data, std::span<const std::byte> bytes) {
    auto loaded =
        data.type == DDI_TEXTURE_CUBE ? GrImageLoadCubeFromMemory(bytes) : GrImageLoadFromMemory(bytes);
    if (!loaded) return Fail(data, "format unrecognized");
    if (const char* wrong = CheckDims(loaded->image.GetDims())) return Fail(data, wrong);
    data.SetImage(std::move(loaded->image), loaded->levels);
}

// Goes on with the file as far as that is possible now. Returns the bytes that were decoded.
size_t Load(CGrTextureData& data, bool wait) {
    if (!data.loadLink.IsLinked()) return 0;
    const EFileArrival arrival = wait ? data.file.Wait() : data.file.Poll();
    if (arrival == FILE_MISSING && data.path.IsArchive()) {
        // Nobody waits for it, but the next index may bring it.
        if (data.isValid) data.SetPlaceholder();
    } else if (arrival == FILE_MISSING) {
        Fail(data, "file not found");
        IGrTextureUncache(data);
    }
    if (arrival != FILE_READY) return 0;
    data.isValid = true;
    const HFile file = data.file.Take();
    const auto bytes = FileLockData(file);
    data.loadLink.Unlink();
    Decode(data, bytes);
    return bytes.size();
}

void PollLoads(EDdiTextureType type) {
    Loads& loads = GetLoads(type);
    loads.frame += s_rations;
    const size_t budget = LOAD_BUDGET * s_rations;
    size_t decoded = 0;
    while (CGrTextureData* data = loads.waiting.Head()) {
        if (loads.frame - data->polledFrame < POLL_FRAMES || decoded >= budget) return;
        data->polledFrame = loads.frame;
        loads.waiting.LinkTail(*data);
        decoded += Load(*data, false);
    }
}

}  // namespace

GrTextureDataRef IGrTextureLoad(const FilePath& path, uint32_t flags, EDdiTextureType type) {
    CGrTextureData*& cached = Cache()[KeyOf(path, flags, type)];
    if (cached) {
        CGrTextureData& data = *cached;
        if (flags & GR_TEXTURE_ENABLE_MODIFICATION) flags |= GR_TEXTURE_BLIT_SOURCE;
        if (flags & GR_TEXTURE_BLIT_SOURCE) data.Restore();
        data.flags |= flags;
        // From now on the image must stay in memory.
        if (data.flags & GR_TEXTURE_BLIT_SOURCE) data.flags &= ~DDI_TEXTURE_TRANSFER_DEVICE;
        return GrTextureDataRef(cached);
    }
    // Nearly all are only drawn with, and the driver has those.
    const GrTextureDataRef ref = HandleCreate<CGrTextureData>(flags | DDI_TEXTURE_TRANSFER_DEVICE, type);
    CGrTextureData& data = *HandleGetObject(ref);
    cached = &data;
    data.isCached = true;
    data.path = path;
    data.file = CPendingFile(path);
    Loads& loads = GetLoads(type);
    data.polledFrame = loads.frame;
    loads.waiting.LinkTail(data);
    // The desktop wants a cursor whole as soon as it is shown. A playback shows none, and must load alike.
    Load(data, flags & GR_TEXTURE_CURSOR);
    return ref;
}

void IGrTextureUncache(CGrTextureData& data) {
    if (std::exchange(data.isCached, false)) Cache().erase(KeyOf(data.path, data.flags, data.type));
}

void IGrTextureReload(CGrTextureData& data) {
    // When the driver loses its copy is its own affair, which no playback repeats.
    const CRecallScope unheard(nullptr);
    ASSERT(!data.path.IsEmpty());
    data.isReady = false;
    GetLoads(data.type).waiting.LinkTail(data);
    Load(data, true);
}

void IGrTextureFinishLoad(CGrTextureData& data) {
    if (data.file.IsOpen()) Load(data, true);
}

void IGrTextureEndFrame() {
    PollLoads(DDI_TEXTURE_2D);
    IGrTextureRunChanges();
}

void IGrTextureCubeEndFrame() { PollLoads(DDI_TEXTURE_CUBE); }

void GrTextureFinishLoads() {
    for (const EDdiTextureType type : {DDI_TEXTURE_2D, DDI_TEXTURE_CUBE}) {
        TArray<GrTextureDataRef> waiting;
        for (CGrTextureData& data : GetLoads(type).waiting) waiting.Emplace(&data);
        for (const GrTextureDataRef& data : waiting) IGrTextureFinishLoad(*HandleGetObject(data));
    }
}

void GrTextureSetFrameTime(uint32_t ms) {
    constexpr uint32_t SHORT_FRAME_MS = 17, RATIONS_MAX = 16;
    s_rations = std::clamp(ms / SHORT_FRAME_MS, 1u, RATIONS_MAX);
}

uint32_t IGrTextureGetRations() { return s_rations; }
