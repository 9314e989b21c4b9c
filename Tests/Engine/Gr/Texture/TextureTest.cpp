#include <gtest/gtest.h>

#include <cstring>
#include <filesystem>
#include <random>
#include <thread>

#include "Base/File/File.h"
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Ddi/DdiQueue.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Texture/GrTextureSheet.h"
#include "Engine/Gr/Texture/IGrTexture.h"

namespace {

constexpr uint32_t RED = 0xFFFF0000, GREEN = 0xFF00FF00, BLUE = 0xFF0000FF;

class Texture : public testing::Test {
protected:
    static CImage Filled(uint32_t color, Coord2u dims = {16, 16}) {
        CImage image(GR_FORMAT_ARGB8888, dims, 1);
        const auto bits = image.GetBits();
        for (size_t i = 0; i < bits.size(); i += 4) std::memcpy(&bits[i], &color, 4);
        return image;
    }
    FilePath WriteFile(const std::string& name, uint32_t color, Coord2u dims = {16, 16}) {
        const std::string path = testing::TempDir() + std::to_string(getpid()) + name;
        EXPECT_TRUE(GrImageWriteFile(path, Filled(color, dims)));
        m_files.push_back(path);
        return FilePath::FromDisk(path);
    }
    // As a driver sees it.
    static uint32_t Pixel(const HGrTexture& texture, uint32_t x, uint32_t y, uint32_t level = 0) {
        const uint32_t id = IGrTextureGetDdiId(texture);
        const DdiTextureInfo info = IGrTextureGetServices().GetInfo(id);
        CImage copy(GR_FORMAT_ARGB8888, ImgCalcLevelDims(info.dims, level), 1);
        ImgBlt(copy, IGrTextureGetServices().GetImage(id).Sub(level, 1));
        uint32_t pixel;
        std::memcpy(&pixel, &copy.GetBits()[(y * copy.GetDims().x + x) * 4], 4);
        return pixel;
    }
    static void EndFrames(int count) {
        for (int i = 0; i < count; ++i) {
            IGrTextureResetUpdates();
            IGrTextureEndFrame();
        }
    }
    ~Texture() override {
        GrTextureLimitUpdates(true);
        for (const std::string& file : m_files) std::filesystem::remove(file);
    }

    std::vector<std::string> m_files;
    PropContext m_context{true};
    CPropScope m_scope{&m_context};
};

}  // namespace

TEST_F(Texture, FilesAreSharedByNameUntilSomebodyChangesOne) {
    const FilePath path = WriteFile("shared.tga", RED);
    const HGrTexture plain = GrTextureCreateFromFile(path), same = GrTextureCreateFromFile(path);
    EXPECT_EQ(plain, same);
    HGrTexture changed = GrTextureCreateFromFile(path, GR_TEXTURE_ENABLE_MODIFICATION);
    EXPECT_EQ(IGrTextureGetDdiId(changed), IGrTextureGetDdiId(plain));
    const uint32_t generation = IGrTextureGetGeneration();
    GrTextureCopy(changed, {0, 0}, GrTextureCreate(Filled(GREEN)));
    EXPECT_NE(IGrTextureGetDdiId(changed), IGrTextureGetDdiId(plain));
    EXPECT_NE(IGrTextureGetGeneration(), generation);
    EXPECT_EQ(Pixel(changed, 3, 3), GREEN);
    EXPECT_EQ(Pixel(plain, 3, 3), RED);
    EXPECT_EQ(Pixel(plain, 0, 0, 2), RED);  // the file has only one level
    // Who only looks still gets the same texture, and so the same materials.
    EXPECT_EQ(GrTextureCreateFromFile(path), plain);
}

TEST_F(Texture, MissingAndDamagedFilesAreTransparent) {
    const HGrTexture missing = GrTextureCreateFromFile(FilePath::FromDisk("/no/such/file.tga"));
    EXPECT_EQ(Pixel(missing, 0, 0) >> 24, 0u);
    EXPECT_TRUE(IGrTextureIsReady(missing));
    const std::string path = testing::TempDir() + std::to_string(getpid()) + "bad.tga";
    m_files.push_back(path);
    ASSERT_TRUE(FileWrite(FilePath::FromDisk(path), std::as_bytes(std::span("nonsense"))));
    const HGrTexture bad = GrTextureCreateFromFile(FilePath::FromDisk(path), GR_TEXTURE_ENABLE_MODIFICATION);
    GrTextureCopy(bad, {0, 0}, GrTextureCreate(Filled(RED)));
    EXPECT_EQ(Pixel(bad, 0, 0) >> 24, 0u);
    // A file that an archive may still get is waited for.
    const HGrTexture later = GrTextureCreateFromFile(0x12345678);
    EndFrames(25);
    EXPECT_FALSE(IGrTextureIsReady(later));
    EXPECT_EQ(Pixel(later, 0, 0) >> 24, 0u);
}

TEST_F(Texture, ImagesThatDriversTookOverComeBackFromTheirFiles) {
    const FilePath path = WriteFile("released.tga", RED);
    const HGrTexture texture = GrTextureCreateFromFile(path, DDI_TEXTURE_TRANSFER_DEVICE);
    const auto release = [&] { IGrTextureGetServices().ReleaseBits(IGrTextureGetDdiId(texture)); };
    EXPECT_EQ(Pixel(texture, 0, 0), RED);
    release();
    CDdiRecorder driver;
    CDdiQueue queue(1, driver);
    DdiIdSetResident(1, DDI_ID_TEXTURE, IGrTextureGetDdiId(texture));
    EXPECT_EQ(Pixel(texture, 0, 0), RED);
    queue.Flush();
    EXPECT_TRUE(driver.GetCommands().IsEmpty());  // the driver's own is still good
    release();
    const HGrTexture page = GrTextureCreateEmpty(GR_FORMAT_ARGB8888, {32, 32});
    GrTextureCopy(page, {0, 0}, texture);
    EXPECT_EQ(Pixel(page, 15, 15), RED);

    release();
    std::filesystem::remove(path.GetDiskPath());
    EXPECT_EQ(Pixel(texture, 0, 0) >> 24, 0u);

    // Who wants to change the image keeps it in memory.
    const FilePath other = WriteFile("kept.tga", GREEN);
    const HGrTexture changed = GrTextureCreateFromFile(other, GR_TEXTURE_ENABLE_MODIFICATION);
    const HGrTexture plain = GrTextureCreateFromFile(other, DDI_TEXTURE_TRANSFER_DEVICE);
    EXPECT_EQ(Pixel(plain, 0, 0), GREEN);
    IGrTextureGetServices().ReleaseBits(IGrTextureGetDdiId(plain));
    std::filesystem::remove(other.GetDiskPath());
    GrTextureBlt(changed, {8, 8}, page, {0, 0, 8, 8});
    EXPECT_EQ(Pixel(changed, 0, 0), GREEN);
    EXPECT_EQ(Pixel(changed, 8, 8), RED);
}

TEST_F(Texture, ChangesKeepTheirOrder) {
    // B takes from a file that isn't read yet, C from B, and then B changes again.
    const HGrTexture a = GrTextureCreateFromFile(WriteFile("a.tga", RED));
    const HGrTexture b = GrTextureCreate(Filled(BLUE), GR_TEXTURE_ENABLE_MODIFICATION);
    const HGrTexture c = GrTextureCreate(Filled(BLUE), GR_TEXTURE_ENABLE_MODIFICATION);
    GrTextureBlt(b, {8, 0}, a, {0, 0, 8, 16});
    GrTextureCopy(c, {0, 0}, b);
    GrTextureCopy(b, {0, 0}, GrTextureCreate(Filled(GREEN)));
    EXPECT_EQ(Pixel(c, 0, 0), BLUE);
    EXPECT_EQ(Pixel(c, 8, 0), RED);
    EXPECT_EQ(Pixel(c, 1, 0, 3), RED);
    EXPECT_EQ(Pixel(b, 8, 0), GREEN);
}

TEST_F(Texture, DriversReadOnlyWhatChanged) {
    CDdiRecorder driver;
    CDdiQueue queue(1, driver);
    const HGrTexture page = GrTextureCreateEmpty(GR_FORMAT_ARGB8888, {64, 64});
    const HGrTexture icon = GrTextureCreate(Filled(RED));
    for (uint32_t i = 0; i < 16; ++i) GrTextureCopy(page, {i % 4 * 16, i / 4 * 16}, icon);
    EXPECT_EQ(Pixel(page, 0, 0, 6), RED);  // smaller than any level of the icon
    DdiIdSetResident(1, DDI_ID_TEXTURE, IGrTextureGetDdiId(page));

    GrTextureCopy(page, {16, 0}, icon);
    GrTextureCopy(page, {32, 16}, icon);
    IGrTextureFlushDirty();
    queue.Flush();
    ASSERT_EQ(driver.GetCommands().Count(), 1u);
    EXPECT_EQ(driver.Get<DdiCmdUpdateTexture>()[0].rect, (TRect<uint32_t>{16, 0, 48, 32}));

    // What takes another size is read anew.
    driver.Clear();
    GrTextureCopy(page, {0, 0}, icon);
    GrTextureRemoveLevel(page);
    IGrTextureFlushDirty();
    queue.Flush();
    ASSERT_EQ(driver.GetCommands().Count(), 1u);
    EXPECT_EQ(driver.Get<DdiCmdDestroyObject>()[0].id, IGrTextureGetDdiId(page));
}

TEST_F(Texture, AFrameChangesOnlySoMuch) {
    std::vector<HGrTexture> textures;
    for (int i = 0; i < 100; ++i)
        textures.push_back(GrTextureCreate(Filled(RED), GR_TEXTURE_ENABLE_MODIFICATION));
    const auto countReady = [&] {
        return std::count_if(textures.begin(), textures.end(), IGrTextureIsReady);
    };
    IGrTextureResetUpdates();
    for (const HGrTexture& texture : textures) GrTextureAdjust(texture, {.saturation = 0});
    EXPECT_EQ(countReady(), 60);
    EXPECT_NE(Pixel(textures[99], 0, 0), RED);  // a driver that needs it doesn't wait
    EXPECT_EQ(countReady(), 61);
    EndFrames(1);
    EXPECT_EQ(countReady(), 100);

    // A large picture counts ten times, also when its file hasn't told its size yet.
    const HGrTexture large = GrTextureCreateFromFile(WriteFile("large.tga", GREEN, {128, 128}));
    for (const HGrTexture& texture : textures) GrTextureCopy(texture, {0, 0}, large, GR_BLT_BLEND);
    GrTextureFinishLoads();
    EndFrames(1);
    EXPECT_LE(countReady(), 12);
    textures.clear();  // nothing waits for what is gone
    EndFrames(1);
}

TEST_F(Texture, LevelsCanGo) {
    const HGrTexture texture = GrTextureCreate(Filled(RED, {8, 32}), GR_TEXTURE_ENABLE_MODIFICATION);
    GrTextureRemoveLevel(texture);
    const DdiTextureInfo info = IGrTextureGetServices().GetInfo(IGrTextureGetDdiId(texture));
    EXPECT_EQ(info.dims, (Coord2u{4, 16}));
    EXPECT_EQ(info.levels, 5u);
    EXPECT_EQ(Pixel(texture, 0, 0), RED);
}

TEST_F(Texture, UnpackingLeavesOneMask) {
    const HGrTexture texture = GrTextureCreate(Filled(0x64123456), GR_TEXTURE_ENABLE_MODIFICATION);
    const HGrTexture upper = GrTextureDuplicate(texture);
    GrTextureUnpack(upper, IMG_UNPACK_UPPER);
    GrTextureUnpack(texture);
    EXPECT_EQ(Pixel(texture, 0, 0), 0xC8123456);
    EXPECT_EQ(Pixel(upper, 0, 0), 0x00123456u);
}

TEST_F(Texture, ChangesThatAFileDoesntAllowAreLeftOut) {
    // Files decide about the formats, and callers can't know them.
    std::vector<HGrTexture> textures;
    for (int format = 0; format < GR_FORMATS; ++format) {
        if (ImgFmtClassify(EGrFormat(format)) & IMG_FMT_PALETTED) continue;
        CImage image(EGrFormat(format), {16, 16}, 1);
        std::ranges::fill(image.GetBits(), std::byte(0x55));
        textures.push_back(GrTextureCreate(std::move(image), GR_TEXTURE_ENABLE_MODIFICATION));
    }
    GrTextureLimitUpdates(false);
    for (const HGrTexture& texture : textures) {
        GrTextureUnpack(texture);
        GrTextureAdjust(texture, {.saturation = 0.5f});
        GrTextureSampleAlpha(texture, {0.5f, 0.5f});
        for (const HGrTexture& source : textures) {
            if (source == texture) continue;
            for (const uint32_t flags : {0u, 1u, 2u, 3u, 4u, 5u}) {
                GrTextureCopy(texture, {0, 0}, source, flags);
                GrTextureBlt(texture, {2, 3}, source, {1, 1, 6, 6}, 0, flags);
                GrTextureBlt(texture, {4, 0}, source, {0, 0, 4, 4}, 3, flags);
            }
        }
        EXPECT_TRUE(IGrTextureIsReady(texture));
    }
}

TEST_F(Texture, SheetsPlaceAndTakeBack) {
    HGrTextureSheet sheet = GrTextureSheetCreate({256, 256}, GR_FORMAT_ARGB8888, GR_TEXTURE_NO_MIPS);
    const auto first = GrTextureSheetPlace(sheet, {64, 32}, Filled(RED, {64, 64}));
    const auto second = GrTextureSheetPlace(sheet, {64, 32}, Filled(GREEN, {64, 64}));
    EXPECT_EQ(first->rect, (TRect<uint32_t>{0, 0, 64, 32}));
    EXPECT_EQ(second->rect, (TRect<uint32_t>{64, 0, 128, 32}));
    EXPECT_EQ(Pixel(first->texture, 63, 31), RED);
    EXPECT_EQ(Pixel(first->texture, 64, 31), GREEN);
    EXPECT_FALSE(GrTextureSheetCanFit(sheet, {256, 256}));
    const HGrTextureSheet target = GrTextureSheetCreate({64, 64});
    EXPECT_TRUE(GrTextureSheetAlloc(target, {64, 64}));
    EXPECT_TRUE(GrTextureSheetAlloc(target, {64, 64}));  // the first one's place is free again

    std::mt19937 random(5);
    std::vector<GrSheetPlace> places;
    for (int i = 0; i < 2000; ++i) {
        const Coord2u dims = {8u << random() % 4, 8u << random() % 4};
        if (random() % 3) {
            if (auto place = GrTextureSheetAlloc(sheet, dims)) places.push_back(std::move(*place));
        } else if (!places.empty()) {
            places.erase(places.begin() + static_cast<ptrdiff_t>(random() % places.size()));
        }
    }
    for (size_t i = 0; i < places.size(); ++i)
        for (size_t k = 0; k < i; ++k) ASSERT_FALSE(MathRectOverlap(places[i].rect, places[k].rect));
    places.erase(places.begin() + 1, places.end());
    sheet = nullptr;  // a place outlives it
}
