#include "Base/Rtl/Log.h"
#include "Engine/Model/Expand/IMdlDecomp.h"

namespace {

// For the log, to tell whether two reports are about the same bytes.
uint32_t DiagnosticSum(std::span<const std::byte> bytes) {
    uint32_t sum = 0xA20B56F5;
    for (const std::byte byte : bytes) sum = (sum ^ uint32_t(byte) ^ uint32_t(byte) << 2) << 1;
    return sum;
}

ByteArray WithoutVersion(CModelCursor& in) {
    in.Require(in.Read<uint32_t>() == MODEL_CHUNK_VERSION);
    return ByteArray(in.ReadRest());
}

ByteArray CopyCameras(CModelCursor& in) {
    WithoutVersion(in);
    return ByteArray(in.Since(0));
}

ByteArray CopyOutlines(CModelCursor& in) {
    in.Require(in.Read<uint32_t>() == MODEL_OUTLINES_VERSION);
    in.ReadBytes(in.Read<uint32_t>() * sizeof(ModelOutlinePoint));
    return ByteArray(in.Since(0));
}

ByteArray CopySightSolids(CModelCursor& in) {
    const uint32_t version = in.Read<uint32_t>(), count = in.Read<uint32_t>();
    in.Require(version == MODEL_CHUNK_VERSION && count);
    in.Repeat(count, [&](CModelCursor&) {
        in.ReadBytes(in.Read<ModelSightSolidHead>().planeCount * sizeof(Plane));
    });
    return ByteArray(in.Since(0));
}

class CExpander {
public:
    CExpander(const FilePath& name, const CRiffReader& compact) : m_name(name), m_compact(compact) {}

    bool HasFailed() const { return m_hasFailed; }

    // A chunk that is too short to hold anything counts as absent. What a failed one gave is dropped, but for
    // its class flags.
    template <class Function>
    auto Expand(EModelChunk id, size_t shortest, Function&& expand) {
        using Output = std::invoke_result_t<Function, CModelCursor&>;
        const std::span bytes = m_compact.Find(id);
        if (bytes.size() < shortest) return Output();
        CModelCursor in(bytes);
        Output output = expand(in);
        if (in.IsSound()) return output;

        Output dropped;
        uint32_t flags = 0;
        if constexpr (requires { output.classFlags; }) flags = dropped.classFlags = output.classFlags;
        LogPrintf(LOG_ERROR, "Model Decomp failed on '%s' chunk %u size %u flags %x", m_name.GetDisplayName(),
                  id, bytes.size(), flags);
        LogPrintf(LOG_ERROR, "checksum %x", DiagnosticSum(bytes));
        m_hasFailed = true;
        return dropped;
    }

private:
    const FilePath& m_name;
    const CRiffReader& m_compact;
    bool m_hasFailed = false;
};

}  // namespace

Result<MdlExpansion> MdlDecomp(const FilePath& name, std::span<const std::byte> bytes,
                               const MdlOpenAnimationFile& openAnimationFile) {
    constexpr size_t ANY = 1, MORE_THAN_A_VERSION = sizeof(uint32_t) + 1,
                     VERSION_AND_COUNT = 2 * sizeof(uint32_t);
    constexpr std::pair<EModelChunk, EModelChunk> NAME_LISTS[] = {
        {MODEL_CHUNK_COMPACT_TEXTURES, MODEL_CHUNK_TEXTURES},
        {MODEL_CHUNK_COMPACT_SOUNDS, MODEL_CHUNK_SOUNDS},
        {MODEL_CHUNK_COMPACT_MATERIAL_FILES, MODEL_CHUNK_MATERIAL_FILES},
        {MODEL_CHUNK_COMPACT_SPAWNED_MODELS, MODEL_CHUNK_SPAWNED_MODELS},
    };
    const CRiffReader compact = TRY(CRiffReader::Open(bytes));
    if (!ModelIsFileType(compact.GetType())) return Fail("not a model");
    CExpander chunks(name, compact);
    CRiffWriter model(compact.GetType()), info(RIFF_TYPE_MODEL);

    MdlGeometry geometry =
        chunks.Expand(MODEL_CHUNK_COMPACT_GEOMETRY, MORE_THAN_A_VERSION, IMdlDecompGeometry);
    model.Set(MODEL_CHUNK_GEOMETRY, std::move(geometry.chunk));
    for (const auto& [from, to] : NAME_LISTS) model.Set(to, chunks.Expand(from, ANY, WithoutVersion));
    model.Set(MODEL_CHUNK_CAMERAS, chunks.Expand(MODEL_CHUNK_COMPACT_CAMERAS, ANY, CopyCameras));
    MdlSkeleton skeleton = chunks.Expand(
        MODEL_CHUNK_COMPACT_SKELETON, MORE_THAN_A_VERSION,
        [&](CModelCursor& in) { return IMdlDecompSkeleton(in, name, bytes, openAnimationFile); });
    model.Set(MODEL_CHUNK_SKELETON, std::move(skeleton.chunk));
    model.Set(MODEL_CHUNK_ANIMATION_FILES, ModelWriteNames(skeleton.animationFiles.names));

    ByteWriter out;
    out.Write(MODEL_CHUNK_VERSION);
    out.Write(ModelClassFlagsRecord{geometry.classFlags, skeleton.classFlags});
    info.Set(MODEL_CHUNK_CLASS_FLAGS, out.Take());
    info.Set(MODEL_CHUNK_OUTLINES,
             chunks.Expand(MODEL_CHUNK_COMPACT_OUTLINES, VERSION_AND_COUNT, CopyOutlines));
    if (!skeleton.cylinders.IsEmpty()) {
        out.Write(MODEL_CHUNK_VERSION);
        out.Write(static_cast<uint32_t>(skeleton.cylinders.Count()));
        ModelWriteArrays(out, skeleton.cylinders);
        info.Set(MODEL_CHUNK_CYLINDERS, out.Take());
    }
    info.Set(MODEL_CHUNK_SIGHT_SOLIDS,
             chunks.Expand(MODEL_CHUNK_COMPACT_SIGHT_SOLIDS, MORE_THAN_A_VERSION, CopySightSolids));
    return MdlExpansion{model.Save(), info.Save(), chunks.HasFailed(), skeleton.animationFiles.isOneComing};
}
