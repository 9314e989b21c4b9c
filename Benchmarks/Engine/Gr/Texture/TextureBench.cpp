#include "Base/Rtl/Array.h"
#include "Base/Rtl/Prop.h"
#include "Benchmarks/Bench.h"
#include "Engine/Gr/Texture/IGrTexture.h"

namespace {

constexpr uint32_t ICON = 32, PAGE = 256, PAGES = 50, ICONS_PER_PAGE = 64;

CImage MakeIcon(EGrFormat format) {
    CImage pixels(GR_FORMAT_ARGB8888, {ICON, ICON}), icon(format, {ICON, ICON});
    for (uint32_t level = 0; level < pixels.GetLevels(); ++level) {
        const auto bits = pixels.GetBits(level);
        for (size_t i = 0; i < bits.size(); ++i) bits[i] = static_cast<std::byte>(i * 37);
    }
    ImgBlt(icon, pixels);
    return icon;
}

Coord2u GetPlace(uint32_t i) { return {i % (PAGE / ICON) * ICON, i / (PAGE / ICON) * ICON}; }

// One page of icons, beside the same conversions without textures.
void CompareCopies(const char* name, EGrFormat from, EGrFormat to) {
    const CImage icon = MakeIcon(from);
    const HGrTexture texture = GrTextureCreate(icon), page = GrTextureCreateEmpty(to, {PAGE, PAGE});
    CImage plainPage(to, {PAGE, PAGE});
    const auto [copies, plain] = BenchSecondsOfTwo(
        [&] {
            for (uint32_t i = 0; i < ICONS_PER_PAGE; ++i) GrTextureCopy(page, GetPlace(i), texture);
        },
        [&] {
            for (uint32_t i = 0; i < ICONS_PER_PAGE; ++i)
                ImgBltRect(plainPage, GetPlace(i), icon, {0, 0, ICON, ICON});
        });
    BenchReport(name, copies * 1e6, "us", plain / copies, "times the speed of plain conversions");
}

// Each icon gets a colour of its own first, which is more than frames allow, so that most of it waits until
// the driver asks.
void MeasureTintedPages() {
    const HGrTexture icon = GrTextureCreate(MakeIcon(GR_FORMAT_ARGB8888), GR_TEXTURE_ENABLE_MODIFICATION);
    const double seconds = BenchSeconds([&] {
        TArray<HGrTexture> pages;
        for (uint32_t page = 0; page < PAGES; ++page) {
            pages.Add(GrTextureCreateEmpty(GR_FORMAT_ARGB8888, {PAGE, PAGE}));
            for (uint32_t i = 0; i < ICONS_PER_PAGE; ++i) {
                const HGrTexture tinted = GrTextureDuplicate(icon);
                GrTextureAdjust(tinted, {.hue = static_cast<float>(i)});
                GrTextureCopy(pages.Top(), GetPlace(i), tinted);
            }
        }
        for (const HGrTexture& page : pages) IGrTextureGetServices().GetInfo(IGrTextureGetDdiId(page));
    });
    BenchReport("Tint 3,200 icons and put them on 50 pages", seconds * 1e3, "ms");
}

}  // namespace

int main() {
    PropContext context(true);
    PropContextSetDefault(&context);
    CompareCopies("Copy 64 icons onto a page, ARGB 8888", GR_FORMAT_ARGB8888, GR_FORMAT_ARGB8888);
    CompareCopies("Copy 64 icons onto a page, DXT5 to ARGB 8888", GR_FORMAT_DXT5, GR_FORMAT_ARGB8888);
    MeasureTintedPages();
}
