#include <thread>

#include "Base/File/PendingFile.h"
#include "Base/Os/Path.h"
#include "Engine/Model/Data/ModelCache.h"
#include "Engine/Model/Expand/MdlDecomp.h"
#include "Tests/Engine/Model/ModelTest.h"

namespace {

using ModelLoad = ModelTest;

ByteArray WithChunk(std::span<const std::byte> file, uint32_t id,
                    const std::function<void(ByteArray&)>& change) {
    const CRiffReader reader = *CRiffReader::Open(file);
    CRiffWriter writer(reader.GetType());
    for (const RiffChunk& chunk : reader.GetChunks()) writer.Set(chunk.id, ByteArray(chunk.data));
    ByteArray bytes(reader.Find(id));
    change(bytes);
    writer.Set(id, bytes);
    return writer.Save();
}
void MakeOlder(ByteArray& chunk) { chunk[0] = std::byte{37}; }
ByteArray Expand(const ModelDesc& desc) { return MdlDecomp(1, ModelWrite(desc))->model; }

TEST_F(ModelLoad, FilesAreReadOnceAndKeptForAWhile) {
    const FileId id = Store(MakeTestArm());
    HModel first = Create(id);
    ASSERT_TRUE(FileDelete({id, MODEL_STREAM_EXPANDED}) && FileDelete(id));
    Pass(30);
    EXPECT_TRUE(ModelIsLoaded(Create(id)));

    Pass(9.5f);
    first = nullptr;
    Pass(0.5f);
    EXPECT_TRUE(ModelFileIsCached(id)) << "for a second at least";
    Pass(10);
    EXPECT_FALSE(ModelFileIsCached(id));

    ModelSetKeepUnusedData(false);
    const FileId other = Store(MakeTestArm());
    Create(other);
    EXPECT_FALSE(ModelFileIsCached(other));
}

TEST_F(ModelLoad, ABadFileGivesAPlaceholderThatAnswersEverything) {
    const ByteArray arm = ModelWrite(MakeTestArm());
    const ByteArray bare = ModelWrite({});
    const auto takeSkeleton = [&](ByteArray& chunk) {
        chunk.Assign(CRiffReader::Open(bare)->Find(MODEL_CHUNK_COMPACT_SKELETON));
    };
    const auto storeExpanded = [&](const ByteArray& bytes) {
        EXPECT_TRUE(FileWrite({GetNextId(), MODEL_STREAM_EXPANDED}, bytes));
        return Store(std::as_bytes(std::span("?")));
    };
    const auto listItself = [&](ByteArray& chunk) {
        chunk = ModelWriteNames({FilePath(GetNextId()).GetCoded()});
    };
    const std::pair<std::function<FilePath()>, const char*> cases[] = {
        {[] { return FilePath(); }, ""},
        {[] { return FilePath(0x7FFFFF); }, ""},
        {[&] { return storeExpanded(CRiffWriter(RIFF_TYPE_MAP).Save()); }, "invalid model file"},
        {[&] { return Store(WithChunk(arm, MODEL_CHUNK_COMPACT_GEOMETRY, MakeOlder)); }, "' (6)"},
        {[&] { return Store(WithChunk(arm, MODEL_CHUNK_COMPACT_SKELETON, MakeOlder)); }, "' (6)"},
        {[&] {
             return Store(
                 WithChunk(ModelWrite(MakeTestWonder()), MODEL_CHUNK_COMPACT_SKELETON, takeSkeleton));
         },
         "' (12)"},
        {[&] {
             return storeExpanded(WithChunk(Expand(MakeTestArm()), MODEL_CHUNK_ANIMATION_FILES, listItself));
         },
         "' (2)"},
    };
    for (const auto& [store, message] : cases) {
        const HModel model = ModelCreate(store(), {1, 2, 3});
        EXPECT_FALSE(ModelIsLoaded(model)) << message;
        EXPECT_TRUE(Logged(message)) << message;
        ModelPlaySequence(model, TEST_REACH);
        ModelAddLayerSequence(model, TEST_SPIN, 1);
        ModelAddEffect(model, 5);
        ModelSetTexture(model, 0, ModelDefaultTexture());
        ModelSetDisplayMode(model, MODEL_DISPLAY_NORMALS);
        Frame(model);
        ASSERT_EQ(drawn.Count(), 1u);
        EXPECT_EQ(IGrModelGetWorldTransform(drawn[0], 0).GetTranslation(), (Coord3f{1, 2, 3}));
        EXPECT_EQ(ModelGetCamera(model, 0).value, 1);
        log.clear();
    }
}

TEST_F(ModelLoad, StaleExpansionsAreMadeAnewWithAllTheirSequences) {
    Create(MODEL_FILE_SPROUT);
    ModelPurgeAllUnusedData();
    for (const FileId id : {MODEL_FILE_SPROUT, MODEL_FILE_SPROUT_MOTIONS}) {
        const FilePath expanded(id, MODEL_STREAM_EXPANDED);
        ASSERT_TRUE(FileWrite(expanded, WithChunk(*FileRead(expanded), MODEL_CHUNK_SKELETON, MakeOlder)));
    }
    const HModel model = Create(MODEL_FILE_SPROUT);
    EXPECT_TRUE(Logged("(6)"));
    EXPECT_EQ(ModelGetSequenceRange(model, SPROUT_SEQUENCE_HOP).count, 1u);
}

TEST_F(ModelLoad, FilesOnDiskAreOpenedAsTheyAreSpelled) {
    const std::string path = PathCombine(testing::TempDir(), "Mixed.Model");
    ASSERT_TRUE(FileWrite(FilePath::FromDisk(path), Expand(MakeTestArm())));
    EXPECT_TRUE(ModelIsLoaded(ModelCreateAt(FilePath::FromDisk(path), {})));
    EXPECT_TRUE(ModelFileIsCached(FilePath::FromDisk(path).ToLower()));
    EXPECT_TRUE(ModelPreload(FilePath::FromDisk(path)));
}

TEST_F(ModelLoad, PreloadsKeepThoseThatWereLastAskedFor) {
    const ByteArray bytes = ModelWrite({.meshes = {{ShapeCard(1, 1), LookPainted(TEST_TEXTURE)}}});
    const FileId first = Store(bytes);
    EXPECT_TRUE(ModelPreload(first)) << "there is nothing to read before it is expanded";
    EXPECT_FALSE(ModelFileIsCached(first));
    for (FileId id = first; id <= first + 32; id = Store(bytes)) {
        ASSERT_TRUE(MdlDecompFile(id));
        while (!ModelPreload(id)) std::this_thread::yield();
        ModelPreload(first);
    }
    Pass(10);
    Pass(10);
    for (FileId id = first; id <= first + 32; ++id)
        EXPECT_EQ(ModelFileIsCached(id), id != first + 1) << id - first;
}

TEST_F(ModelLoad, PreloadsWaitForWhatIsOnItsWay) {
    struct : IFileSupplier {
        bool Request(FileId) override { return comes; }
        bool comes = true;
    } downloads;
    FileSetSupplier(&downloads);
    const FileId id = GetNextId();
    EXPECT_FALSE(ModelPreload(id));
    downloads.comes = false;
    EXPECT_TRUE(ModelPreload(id)) << "nothing to wait for";
    downloads.comes = true;
    ASSERT_EQ(Store(MakeTestArm()), id);
    ASSERT_TRUE(MdlDecompFile(id));
    while (!ModelPreload(id)) std::this_thread::yield();
    EXPECT_TRUE(ModelIsLoaded(Create(id)));
    FileSetSupplier(nullptr);
}

TEST_F(ModelLoad, PreloadsBringTheirAnimationFilesAndReportWhatIsDamaged) {
    const FileId bad = Store(std::as_bytes(std::span("?")));
    ASSERT_TRUE(FileWrite({bad, MODEL_STREAM_EXPANDED}, CRiffWriter(RIFF_TYPE_MAP).Save()));
    const FileId stale = Store(ModelWrite(MakeTestArm()));
    ASSERT_TRUE(
        FileWrite({stale, MODEL_STREAM_EXPANDED}, WithChunk(Expand({}), MODEL_CHUNK_SKELETON, MakeOlder)));
    ASSERT_TRUE(MdlDecompFile(MODEL_FILE_SPROUT));
    for (const FileId id : {FileId{MODEL_FILE_SPROUT}, bad, stale})
        while (!ModelPreload(id)) std::this_thread::yield();
    EXPECT_TRUE(ModelFileHasCachedSkeleton(MODEL_FILE_SPROUT_MOTIONS));
    EXPECT_EQ(ModelGetSequenceRange(Create(MODEL_FILE_SPROUT), SPROUT_SEQUENCE_HOP).count, 1u);
    EXPECT_TRUE(Logged("invalid model file"));
    EXPECT_NE(ModelFileLoadGeometry(stale)->data.geosets.Count(), 0u);
}

TEST_F(ModelLoad, ClustersShareTexturesAndLeaveOutWhatIsNotSimple) {
    const auto makeTuft = [](FileId texture, uint32_t classFlags = 0) {
        return ModelDesc{
            .meshes = {{ShapeCard(8, 8), {{{texture, GR_TEXOP_BLEND, 0}}, MDLEXP_MTL_TWO_SIDED}}},
            .geometryClass = classFlags};
    };
    const FilePath names[] = {Store(makeTuft(MODEL_FILE_RIM)), 0x7FFFFF,
                              Store(makeTuft(MODEL_FILE_MIASMA, MODEL_CLASS_SWAYS)), Store(MakeTestArm()),
                              Store(makeTuft(MODEL_FILE_MIASMA))};
    const ModelClusterInfo info = ModelGetClusterInfo(names);
    std::string entries;
    for (const auto& [geoset, texture, sways] : info.entries)
        entries += geoset ? StrPrintf("%u%s ", texture, sways ? " sways" : "") : "- ";
    EXPECT_EQ(entries, "0 - 1 sways - 1 ");
    EXPECT_EQ(info.textures.Count(), 2u);
    EXPECT_TRUE(Logged("GetClusterInfo failed"));
    EXPECT_FALSE(ModelFileIsCached(names[0]));
}

}  // namespace
