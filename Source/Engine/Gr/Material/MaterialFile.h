// Material files: how a surface is drawn, for every kind of device. After the signature "HMAT" and the
// version stand chunks, each with its tag, its size and its bytes; offsets within them count from where they
// stand.
#pragma once

#include <array>
#include <optional>

#include "Base/File/PendingFile.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/HashTable.h"
#include "Engine/Gr/Material/StageCompiler.h"

// The chunk with its header; empty when there is none.
std::span<const std::byte> MaterialFileFindChunk(std::span<const std::byte> file, std::string_view tag);

struct MaterialFileInfo {
    uint32_t texArrayRange;      // coordinate sets that it reads
    uint32_t textureCount;       // textures that it expects
    uint32_t texTransformRange;  // texture transforms that it expects
    uint32_t sortOrder;
    uint32_t shaderFlags;                 // EDdiShaderFlags
    uint32_t cubeMask;                    // which textures must be cubes
    std::array<uint32_t, 4> detailMasks;  // which are used at each level of detail
};
std::optional<MaterialFileInfo> MaterialFileReadInfo(std::span<const std::byte> file);

struct GrShaderLayer {
    GrStageLayer stage;
    int32_t texArray;
    int32_t texTransform;  // −1: none
    int32_t texture;

    bool operator==(const GrShaderLayer&) const = default;
};
// For devices that can't run the compiled shaders. Empty when the file has no such description, or a wrong
// one.
TArray<GrShaderLayer> MaterialFileReadLayers(std::span<const std::byte> file);

// A file's bytes, shared by all materials that are made from it.
class CGrMaterialData final : public CHandleObject {
public:
    // Equal names share one object, and so do equal bytes.
    static THandle<CGrMaterialData> Load(const FilePath& path);
    static THandle<CGrMaterialData> Make(std::span<const std::byte> bytes);

    CGrMaterialData(FilePath path, ByteArray bytes) : m_path(std::move(path)), m_bytes(std::move(bytes)) {}

    // Whether the bytes, or their lack, are final. With `wait` a read that is possible now is finished first.
    bool IsLoaded(bool wait) {
        if (wait) Read(true);
        return !pendingLink.IsLinked();
    }
    std::span<const std::byte> GetBytes() const { return m_bytes; }  // empty when it failed
    const FilePath& GetPath() const { return m_path; }               // empty for bytes without a file

    THashLink<CGrMaterialData> link;
    TLink<CGrMaterialData> pendingLink;

private:
    friend void MaterialFilePollLoads();
    void Read(bool wait);

    const FilePath m_path;
    ByteArray m_bytes;
    CPendingFile m_file{m_path};
};
// Once in each frame.
void MaterialFilePollLoads();
