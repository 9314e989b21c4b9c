#include "Sandbox/Content/Content.h"

#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>

#include "Base/Rtl/Str.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Sandbox/Content/Sample/Assets.h"

namespace {

std::atomic<int> s_made;

void ListCounted(CCatalog& catalog) {
    for (FileId fileId = 1; fileId <= 20; ++fileId)
        catalog.Add(fileId, StrPrintf("File%u", fileId), [fileId] {
            ++s_made;
            return ByteArray{std::byte(fileId), std::byte(7)};
        });
}

// How many files a catalogue with this digest has to make, when each is asked for three times at once.
int CountMade(uint64_t digest) {
    CCatalog catalog(testing::TempDir() + "/kept");
    EXPECT_TRUE(catalog.Fill(std::array{CatalogArea{digest, ListCounted}}));
    TArray<FileId> fileIds;
    for (uint32_t i = 0; i < 60; ++i) fileIds.Add(1 + i / 3);
    s_made = 0;
    catalog.Prepare(fileIds);
    EXPECT_EQ(*catalog.Read(5), (ByteArray{std::byte(5), std::byte(7)}));
    return s_made;
}

// Whether anything is left to translate: what a parameter, markup or a tag shows isn't the text's own.
bool HasWords(std::u16string_view text) {
    constexpr std::pair<std::u16string_view, char16_t> NOT_WORDS[] = {
        {u"%str", u'%'}, {u"%num", u'%'}, {u"<", u'>'}, {u"[", u']'}, {u"{", u'}'}};
    while (!text.empty()) {
        const auto* skipped = std::ranges::find_if(
            NOT_WORDS, [&](const auto& notWord) { return text.starts_with(notWord.first); });
        if (skipped != std::end(NOT_WORDS))
            text.remove_prefix(std::min(text.find(skipped->second, 1), text.size() - 1));
        else if (text[0] < 128 && std::isalpha(text[0]))
            return true;
        text.remove_prefix(1);
    }
    return false;
}

// The wrong parameters for a text don't compile.
static_assert(TextParamsFit<1, 2, std::u16string, int, CodedView>);
static_assert(!TextParamsFit<1, 0> && !TextParamsFit<1, 0, CodedView> && !TextParamsFit<0, 0, int>);
static_assert(std::same_as<decltype(TEXT_SAMPLE_ATTACK), const TTextId<0, 2>>);
static_assert(!std::convertible_to<decltype(TEXT_SAMPLE_GOLD), TextId>);

}  // namespace

TEST(Catalog, KeepsFilesUntilTheirMakerChanges) {
    EXPECT_EQ(CountMade(1), 20);
    EXPECT_EQ(CountMade(1), 0);
    EXPECT_EQ(CountMade(2), 20);

    const FilePath kept = FilePath::FromDisk(testing::TempDir() + "/kept/00000005");
    ByteArray damaged = *FileRead(kept);
    damaged[0] = {};
    ASSERT_TRUE(FileWrite(kept, damaged));
    std::filesystem::resize_file(testing::TempDir() + "/kept/00000006", 3);
    EXPECT_EQ(CountMade(2), 2);
}

TEST(Catalog, RefusesWhatStandsTwice) {
    const CatalogArea twice = {2, [](CCatalog& catalog) {
                                   catalog.Add(3, "Other", {});
                                   catalog.Add(21, "File4", {});
                                   for (int i = 0; i < 2; ++i) catalog.AddText(9, {u"nine"});
                               }};
    const auto filled = CCatalog("").Fill(std::array{CatalogArea{1, ListCounted}, twice});
    ASSERT_FALSE(filled);
    for (const char* named : {"0x3, as File3 and Other", "name File4", "text 9"})
        EXPECT_NE(filled.Error().find(named), std::string::npos) << filled.Error();
}

TEST(ContentCatalog, HasEveryTextInGerman) {
    for (TextId textId = 0; textId < TEXT_ID_NONE; ++textId) {
        const auto english = ContentGetCatalog().FindText(textId, TEXT_LANGUAGE_ENGLISH);
        EXPECT_TRUE(!HasWords(english.value_or(u"")) ||
                    ContentGetCatalog().FindText(textId, TEXT_LANGUAGE_GERMAN))
            << textId << ": " << StrToUtf8(*english);
    }
}

TEST(ContentCatalog, PutsImagesWhereAnImageListCutsThem) {
    constexpr PictureAsset SHEET = PICTURE_SAMPLE_SHEET;
    static_assert(SHEET.dims == Coord2u{260, 100} && SHEET.cells == Coord2u{5, 2} && SHEET.cellDims.y == 44);
    const auto texture = GrImageLoadFromMemory(*ContentGetCatalog().Read(SHEET.fileId));
    ASSERT_TRUE(texture);
    const Coord2u dims = texture->image.GetDims();
    EXPECT_EQ(dims, (Coord2u{256, 128}));
    CImage pixels(GR_FORMAT_ARGB8888, dims, 1);
    ImgBlt(pixels, *texture);
    for (uint32_t image = 0; image < SHEET.cells.x * SHEET.cells.y; ++image)
        // Two units inside the image's corners, in the texture that is stretched over the sheet.
        for (const Coord2u inside : {Coord2u{2, 2}, SHEET.cellDims - Coord2u{2, 2}}) {
            const uint32_t x = (image % SHEET.cells.x * SHEET.cellDims.x + inside.x) * dims.x / SHEET.dims.x;
            const uint32_t y = (image / SHEET.cells.x * SHEET.cellDims.y + inside.y) * dims.y / SHEET.dims.y;
            const auto blue = static_cast<int>(pixels.GetBits()[(y * dims.x + x) * 4]);
            EXPECT_NEAR(blue, static_cast<int>(image) * 255 / 9, 2) << image;
        }
}

TEST(ContentArchive, ServesTheCatalogueThroughTheFileFunctions) {
    constexpr FileId UNKNOWN = 0xFFFFFF;
    EXPECT_EQ(CPendingFile(PICTURE_SAMPLE_ICONS).Poll(), FILE_ABSENT);

    const CContentArchive content;
    CPendingFile pending(PICTURE_SAMPLE_ICONS);
    ASSERT_EQ(pending.Wait(), FILE_READY);
    const HFile file = pending.Take();
    EXPECT_EQ(GrImageGetInfo(FileLockData(file))->dims, PICTURE_SAMPLE_ICONS.dims);
    EXPECT_EQ(CPendingFile(UNKNOWN).Poll(), FILE_MISSING);

    ASSERT_TRUE(FileDelete(PICTURE_SAMPLE_ICONS));
    EXPECT_FALSE(FileExists(PICTURE_SAMPLE_ICONS));
}
