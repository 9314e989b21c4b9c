#include "Engine/Gr/Fnt/GrFont.h"

#include <algorithm>

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Fnt/FntBand.h"
#include "Engine/Gr/Fnt/FntBuiltIn.h"
#include "Engine/Gr/Fnt/FntCanvas.h"
#include "Engine/Gr/Fnt/FntFont.h"
#include "Engine/Gr/Scene/GrModelLayers.h"

namespace {

constexpr uint32_t IDLE_MS = 5 * 60 * 1000;
constexpr uint32_t TEXTURE_FLAGS = GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP;

CGrFont& Get(const HGrFont& font) {
    ASSERT(font);
    return *HandleGetObject(font);
}

// What a text looks like, and where it goes.
struct Look {
    const FntRamp& ramp;
    uint32_t flags;  // EGrFontFlags
    Coord3f corner;  // the lower left one of what can be seen
    float unitsPerPixel;
};

CFntCanvas DrawLine(const FntLine& line, const RectI& clip, Coord2u cellSize, uint32_t flags) {
    // Effects look at the pixels around what can be seen.
    CFntCanvas canvas({clip.x0 - 1, clip.y0, clip.x1 + 1, clip.y1 + 1});
    for (const auto& [glyph, x] : line.items) canvas.Draw(*glyph, static_cast<int32_t>(x));
    const int32_t rowsEnd = std::min(clip.y1, static_cast<int32_t>(cellSize.y));
    if (flags & GR_FONT_FLAG_UNDERLINE) {
        canvas.DrawRule(rowsEnd - 1, INT32_MIN, INT32_MAX);
    } else if (line.accelerator) {
        const auto& [glyph, x] = line.items[*line.accelerator];
        canvas.DrawRule(rowsEnd - 1, static_cast<int32_t>(x), static_cast<int32_t>(x + glyph->box.dims.x));
    }
    if (flags & GR_FONT_FLAG_STRIKE) canvas.DrawRule((clip.y0 + rowsEnd) / 2, INT32_MIN, INT32_MAX);
    return canvas;
}

GrSheetPlace PlacePage(CFntShared& shared, const CFntBands& bands, const FntPage& page,
                       const CFntCanvas& canvas, const Look& look) {
    CImage image(GR_FORMAT_ARGB4444, page.dims, 1);
    std::ranges::fill(image.GetBits(), std::byte{0});
    const auto pixels = reinterpret_cast<FntPixel*>(image.GetBits().data());
    uint32_t rows = 0;
    for (uint32_t i = page.firstBand; i < page.bandsEnd; ++i) {
        const auto [clip, offset, column] = bands.GetBand(i);
        // The row below is blended into the last one.
        rows = static_cast<uint32_t>(clip.Height()) + 1;
        FntConvert(pixels + offset.y * page.dims.x, page.dims.x, canvas.GetCoverage(clip.x0, clip.y0),
                   {static_cast<uint32_t>(clip.Width()), rows}, look.flags, look.ramp);
    }
    Coord2u dims = page.dims;
    if (page.bandsEnd == 1) dims.y = std::min(dims.y, MathNextMultiplePow2(rows, 4u));
    return shared.Place(dims, image);
}

// A rectangle for each band, in which texels meet pixels when the text has the font's own size.
HGrGeoset MakeQuads(const CFntBands& bands, const FntPage& page, const TRect<uint32_t>& place,
                    const Look& look) {
    struct Vertex {
        Coord3f position;
        Coord2f uv;
    };
    TArray<Vertex> vertices;
    TArray<uint16_t> indices;
    for (uint32_t i = page.firstBand; i < page.bandsEnd; ++i) {
        const auto [clip, offset, column] = bands.GetBand(i);
        const auto width = static_cast<float>(clip.Width() - 1);
        const auto height = static_cast<float>(clip.Height());
        const float x0 = look.corner.x + look.unitsPerPixel * static_cast<float>(column);
        const float x1 = x0 + look.unitsPerPixel * width;
        const float y0 = look.corner.y, y1 = y0 + look.unitsPerPixel * height, z = look.corner.z;
        const float u = static_cast<float>(place.x0 + offset.x) + 0.5f;
        const float v = static_cast<float>(place.y0 + offset.y) + 0.5f;
        constexpr float texel = 1.0f / FNT_PAGE_SIDE;
        const auto first = static_cast<uint16_t>(vertices.Count());
        vertices.Append(std::array<Vertex, 4>{{{{x0, y1, z}, {u * texel, v * texel}},
                                               {{x1, y1, z}, {(u + width) * texel, v * texel}},
                                               {{x0, y0, z}, {u * texel, (v + height) * texel}},
                                               {{x1, y0, z}, {(u + width) * texel, (v + height) * texel}}}});
        for (const uint16_t corner : {0, 1, 2, 2, 1, 3}) indices.Add(static_cast<uint16_t>(first + corner));
    }
    return GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices);
}

}  // namespace

HGrFont GrFontCreate(Coord2u cellSize, bool automaticLevels) {
    ASSERT(PropIsInteractive());
    return HandleCreate<CGrFont>(cellSize, automaticLevels);
}

HGrFont GrFontCreateDefault() {
    HGrFont font = GrFontCreate(FNT_BUILT_IN_CELL);
    Get(font).AddRange(std::make_unique<CFntRange>(FNT_BUILT_IN_FIRST, FntBuiltInGetRecords()));
    return font;
}

void GrFontAddRange(const HGrFont& font, char16_t first, char16_t end, const FilePath& glyphFile) {
    Get(font).AddRange(std::make_unique<CFntRange>(first, end, glyphFile));
}

Coord2u GrFontGetCellSize(const HGrFont& font) { return Get(font).GetCellSize(); }

GrFontExtent GrFontMeasureText(const HGrFont& font, std::u16string_view text, float height, uint32_t flags,
                               float maxWidth) {
    ASSERT(height > 0);
    const auto cellHeight = static_cast<float>(Get(font).GetCellSize().y);
    const float maxPixels = std::max(cellHeight * maxWidth / height + 0.5f, 0.0f);
    const FntLine& line =
        Get(font).LayOut(text, flags, maxPixels < 0x1p32f ? static_cast<uint32_t>(maxPixels) : ~0u);
    return {line.characters, static_cast<float>(line.width) * height / cellHeight};
}

HGrModel GrFontBuildModel(const HGrFont& handle, std::u16string_view text, float height,
                          const Coord3f& position, uint32_t color, uint32_t flags, const RectF* clipRect) {
    ASSERT(PropIsInteractive());
    ASSERT(height > 0);
    CGrFont& font = Get(handle);
    CFntShared& shared = font.GetShared();
    shared.CountBuild();

    const Coord2u cellSize = font.GetCellSize();
    const FntLine& line = font.LayOut(text, flags);
    // Lines and inverse grounds go a pixel beyond the text, which must not show where there is none.
    const uint32_t rows = line.width ? cellSize.y : 0;
    RectI clip = {0, 0, static_cast<int32_t>(line.width), static_cast<int32_t>(rows)};
    Coord3f corner = position;
    if (clipRect) {
        clip = FntCalcClip({line.width, cellSize.y}, {position.x, position.y}, height, *clipRect);
        corner = {std::max(position.x, clipRect->x0), std::max(position.y, clipRect->y0), position.z};
    }
    const Look look = {shared.ramps.Get(color, font.GetLevels()), flags, corner,
                       height / static_cast<float>(cellSize.y)};
    const CFntCanvas canvas = DrawLine(line, clip, cellSize, flags);
    const CFntBands bands(clip);
    TArray<GrSubmodelDesc> submodels;
    for (uint32_t i = 0; i < bands.GetPageCount(); ++i) {
        const FntPage page = bands.GetPage(i);
        const GrSheetPlace place = PlacePage(shared, bands, page, canvas, look);
        submodels.Add({.geometry = MakeQuads(bands, page, place.rect, look),
                       .material = GrMaterialCreate(
                           {{.texture = place.texture, .op = GR_TEXOP_BLEND, .flags = TEXTURE_FLAGS}},
                           GR_MATERIAL_INTERFACE)});
    }
    HGrModel model = GrModelCreate(submodels);
    GrModelSetLayer(model, GR_MODEL_LAYER_INTERFACE);
    return model;
}

bool GrFontTakeArrivals() { return FntTakeArrivals(); }

void GrFontPurgePages() { CGrFont::PurgeAll(IDLE_MS); }
