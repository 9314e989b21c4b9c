#include <gtest/gtest.h>

#include "Base/File/PendingFile.h"
#include "Engine/Model/Expand/MdlDecomp.h"
#include "Engine/Model/Format/ModelSkeleton.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Tests/LogCapture.h"

namespace {

enum : FileId { MODEL = 0x7000001, A, B, C };

class AnimationFiles : public testing::Test {
protected:
    static void Store(FileId fileId, const TArray<uint32_t>& ids, const TArray<FileId>& listed = {},
                      ModelDesc model = {}) {
        for (const uint32_t id : ids) model.sequences.Add({.id = id, .actionPoints = {{id, 0.5f}}});
        model.animationFiles = listed;
        ASSERT_TRUE(FileWrite(fileId, ModelWrite(model)));
    }
    static ModelSkeletonData Skeleton() {
        const ByteArray bytes = *FileRead({MODEL, MODEL_STREAM_EXPANDED});
        return *ModelReadSkeleton(*CRiffReader::Open(bytes));
    }
    // Each sequence as id@file, with 0 for the id if it lacks the action point that it was made with.
    static std::string Sequences() {
        std::string text;
        for (const ModelSequence& s : Skeleton().sequences)
            text += StrPrintf("%u@%u ", s.actionPoints.Top().key == s.id ? s.id : 0, s.fileIndex);
        return text;
    }

    CContentArchive m_archive;
    CLogCapture m_log;
};

TEST_F(AnimationFiles, JoinDepthFirstAndTheEarliestWins) {
    Store(MODEL, {7}, {A, C});
    Store(A, {7, 8, 8}, {B});
    Store(B, {9});
    Store(C, {1, 9}, {B});
    ASSERT_TRUE(MdlDecompFile(MODEL));
    EXPECT_EQ(Sequences(), "1@3 7@0 8@1 8@1 9@2 ");
    EXPECT_EQ(Skeleton().animationFiles,
              (ModelNames{FilePath(A).GetCoded(), FilePath(B).GetCoded(), FilePath(C).GetCoded()}));
    EXPECT_EQ(m_log.Take(), "");
}

TEST_F(AnimationFiles, KeepTheirActionPointsBeyondWhatAByteCounts) {
    for (const FileId file : {A, B, C}) {
        ModelDesc model = {.sequences = {{.id = file - MODEL}}};
        for (int i = 0; i < 200; ++i) model.sequences[0].actionPoints.Add({file - MODEL, 0});
        Store(file, {}, {}, model);
    }
    Store(MODEL, {7}, {A, B, C});
    ASSERT_TRUE(MdlDecompFile(MODEL));
    EXPECT_EQ(Sequences(), "1@1 2@2 3@3 7@0 ");
}

TEST_F(AnimationFiles, AreWaitedForWhileTheyAreOnTheirWay) {
    struct : IFileSupplier {
        bool Request(FileId fileId) override { return fileId == B && !isGivenUp; }
        bool IsListed(FileId fileId) override { return fileId == B; }
        bool isGivenUp = false;
    } downloads;
    FileSetSupplier(&downloads);
    Store(MODEL, {7}, {A}, {.image = {std::byte{1}}});
    Store(A, {8}, {B});
    for (const bool isGivenUp : {false, true}) {
        downloads.isGivenUp = isGivenUp;
        EXPECT_FALSE(MdlDecompFile(MODEL));
        EXPECT_FALSE(FileExists({MODEL, MODEL_STREAM_EXPANDED}) || FileExists({A, MODEL_STREAM_EXPANDED}));
    }
    EXPECT_TRUE(FileExists({MODEL, MODEL_STREAM_INFO}) && FileExists({MODEL, MODEL_STREAM_IMAGE}));
    Store(B, {9}, {C});
    EXPECT_TRUE(MdlDecompFile(MODEL));
    EXPECT_EQ(Sequences(), "7@0 8@1 9@2 ");
    FileSetSupplier(nullptr);
}

TEST_F(AnimationFiles, AreLeftOutWhenTheyDontFitOrCloseARing) {
    Store(MODEL, {7}, {MODEL, A, B});
    Store(A, {8}, {}, {.bones = {{}, {0}}});
    Store(B, {9}, {MODEL, B});
    ASSERT_TRUE(MdlDecompFile(MODEL));
    EXPECT_EQ(Sequences(), "7@0 9@1 ");
    EXPECT_NE(m_log.Take().find("MdlBloat: Model signatures differ\nfailed to combine skeleton 0x7000002\n"),
              std::string::npos);
}

TEST_F(AnimationFiles, ImagesAreUnpackedAndAStreamThatCantBeWrittenIsAFailure) {
    Store(MODEL, {7}, {}, {.image = {std::byte{1}}, .imageMask = {std::byte{2}}});
    Store(A, {7});
    EXPECT_FALSE(IMdlDecompUnpackUiImpostor(A));
    EXPECT_TRUE(IMdlDecompUnpackUiImpostor(MODEL));
    EXPECT_EQ(*FileRead({MODEL, MODEL_STREAM_SECOND_IMAGE}), ByteArray{std::byte{2}});

    const ByteArray compact = *FileRead(A);
    ArchiveSetDefault({});
    EXPECT_FALSE(MdlDecompFile(A, compact));
}

}  // namespace
