#include "Engine/Gr/Texture/GrTexture.h"

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Texture/GrTextureData.h"

namespace {

constexpr uint32_t SIDE_MIN = 4;

bool IsValidSide(uint32_t side) { return side >= SIDE_MIN && MathIsPow2(side); }

// Who doesn't mean to change the image shares one texture with all others who don't, and so their materials
// are the same too.
HGrTexture MakeHandle(const GrTextureDataRef& data, uint32_t flags) {
    ASSERT(PropIsInteractive());
    if (flags & GR_TEXTURE_ENABLE_MODIFICATION) return HandleCreate<CGrTexture>(data);
    CGrTexture*& shared = HandleGetObject(data)->sharedTexture;
    if (shared) return HGrTexture(shared);
    HGrTexture texture = HandleCreate<CGrTexture>(data);
    shared = HandleGetObject(texture);
    return texture;
}

CGrTextureData& GetData(const HGrTexture& texture) {
    ASSERT(texture);
    return HandleGetObject(texture)->GetData();
}

HGrTexture MakeEmpty(uint32_t flags, EGrFormat format, Coord2u dims, uint32_t levels) {
    const GrTextureDataRef data = HandleCreate<CGrTextureData>(flags);
    HandleGetObject(data)->SetLayout(format, dims, HandleGetObject(data)->CalcLevels(dims, levels));
    return MakeHandle(data, flags);
}

// The driver's half.
class Services final : public IDdiTextures {
public:
    DdiTextureInfo GetInfo(uint32_t textureId) override {
        CGrTextureData& data = DdiIdGet<CGrTextureData>(DDI_ID_TEXTURE, textureId);
        if (!data.IsReady()) {
            IGrTextureFinishLoad(data);
            IGrTextureFinishChanges(data);
        }
        data.Restore();
        data.isChanged = false;
        if (data.image || data.IsRenderTarget())
            return {data.type, data.format, data.dims, data.levels, data.flags};
        return {data.type, GR_FORMAT_DXT1, {4, 4}, 1, data.flags};
    }

    ImgConstView GetImage(uint32_t textureId, uint32_t face) override {
        auto* data = static_cast<CGrTextureData*>(DdiIdFind(DDI_ID_TEXTURE, textureId));
        if (!data || data->IsRenderTarget()) return {};
        data->Restore();
        if (data->image) return std::as_const(data->image).GetView(face).Sub(0, data->levels);
        // One block of transparent pixels.
        static constexpr std::array<std::byte, 8> s_transparent = {
            std::byte(0xFF), std::byte(0xFF), std::byte(0xFF), std::byte(0xFF),
            std::byte(0xFF), std::byte(0xFF), std::byte(0xFF), std::byte(0xFF)};
        return {GR_FORMAT_DXT1, {4, 4}, s_transparent.data()};
    }

    void ReleaseBits(uint32_t textureId) override {
        CGrTextureData& data = DdiIdGet<CGrTextureData>(DDI_ID_TEXTURE, textureId);
        // A texture that others need in memory, or that no file can bring back, keeps its image. So do cubes.
        const bool isKept = data.type == DDI_TEXTURE_CUBE || data.flags & GR_TEXTURE_BLIT_SOURCE ||
                            data.changeCount || data.path.IsEmpty() || !data.isValid;
        if (data.flags & DDI_TEXTURE_TRANSFER_DEVICE && !isKept) data.image = {};
    }
};

}  // namespace

IDdiTextures& IGrTextureGetServices() {
    static Services s_services;
    return s_services;
}

HGrTexture GrTextureCreate(CImage&& image, uint32_t flags) {
    ASSERT(image);
    ASSERT(!(ImgFmtClassify(image.GetFormat()) & IMG_FMT_PALETTED));
    ASSERT(IsValidSide(image.GetDims().x) && IsValidSide(image.GetDims().y));
    const bool isCube = image.GetFaces() == 6;
    ASSERT(!isCube || !(flags & GR_TEXTURE_ENABLE_MODIFICATION));
    const GrTextureDataRef data =
        HandleCreate<CGrTextureData>(flags, isCube ? DDI_TEXTURE_CUBE : DDI_TEXTURE_2D);
    const uint32_t levels = image.GetLevels();
    HandleGetObject(data)->SetImage(std::move(image), levels);
    return MakeHandle(data, flags);
}

HGrTexture GrTextureCreate(const CImage& image, uint32_t flags) {
    CImage copy(image.GetFormat(), image.GetDims(), image.GetLevels(), image.GetFaces());
    for (uint32_t face = 0; face < image.GetFaces(); ++face) ImgBlt(copy.GetView(face), image.GetView(face));
    return GrTextureCreate(std::move(copy), flags);
}
HGrTexture GrTextureCreate(const ImgConstView& image, uint32_t flags) {
    CImage copy(image.format, image.dims, image.levels);
    ImgBlt(copy, image);
    return GrTextureCreate(std::move(copy), flags);
}

HGrTexture GrTextureCreateFromFile(const FilePath& path, uint32_t flags) {
    ASSERT(!path.IsEmpty());
    return MakeHandle(IGrTextureLoad(path, flags, DDI_TEXTURE_2D), flags);
}

HGrTexture GrTextureCubeCreateFromFile(const FilePath& path, uint32_t flags) {
    ASSERT(!path.IsEmpty());
    ASSERT(!(flags & (GR_TEXTURE_CURSOR | GR_TEXTURE_ENABLE_MODIFICATION)));
    return MakeHandle(IGrTextureLoad(path, flags, DDI_TEXTURE_CUBE), flags);
}

HGrTexture GrTextureCreateEmpty(EGrFormat format, Coord2u dims, uint32_t levels, uint32_t flags) {
    ASSERT(!(ImgFmtClassify(format) & IMG_FMT_PALETTED));
    ASSERT(IsValidSide(dims.x) && IsValidSide(dims.y));
    ASSERT(!levels || flags & GR_TEXTURE_FORCE_MIP_LEVELS);
    return MakeEmpty(flags | GR_TEXTURE_ENABLE_MODIFICATION, format, dims, levels);
}

HGrTexture GrTextureDuplicate(const HGrTexture& texture) {
    const GrTextureDataRef& data = HandleGetObject(texture)->GetDataRef();
    return GetData(texture).IsModifiable() ? MakeHandle(data, GR_TEXTURE_ENABLE_MODIFICATION) : texture;
}

HGrTexture GrTextureCreateRenderTarget(Coord2u dims, EGrFormat format, uint32_t flags) {
    constexpr uint32_t always =
        DDI_TEXTURE_RENDER_TARGET | GR_TEXTURE_FORCE_MIP_LEVELS | GR_TEXTURE_FULL_DETAIL;
    return MakeEmpty(flags | always, format, dims, 1);
}

void GrTextureResizeRenderTarget(const HGrTexture& texture, Coord2u dims, EGrFormat format) {
    CGrTextureData& data = GetData(texture);
    ASSERT(data.IsRenderTarget());
    data.format = format;
    data.dims = dims;
    DdiIdRelease(DDI_ID_TEXTURE, data.GetId());
}

uint32_t GrTextureSampleAlpha(const HGrTexture& texture, Coord2f uv, uint32_t level) {
    CGrTextureData& data = GetData(texture);
    ASSERT(data.type == DDI_TEXTURE_2D);
    IGrTextureFlush(texture);
    data.Restore();
    // A placeholder is transparent everywhere, and so is what isn't there yet.
    if (!data.image || !data.isValid) return 0;
    if (data.format != GR_FORMAT_DXT5) return 0xFF;
    return ImgSampleDxt5Alpha(std::as_const(data.image).GetView().Sub(std::min(level, data.levels - 1), 1),
                              uv);
}

uint32_t IGrTextureGetDdiId(const HGrTexture& texture) { return GetData(texture).GetId(); }
uint32_t IGrTextureGetFlags(const HGrTexture& texture) { return GetData(texture).flags; }
EDdiTextureType IGrTextureGetType(const HGrTexture& texture) { return GetData(texture).type; }
bool IGrTextureIsReady(const HGrTexture& texture) { return GetData(texture).IsReady(); }

void IGrTextureFlush(const HGrTexture& texture) {
    CGrTextureData& data = GetData(texture);
    IGrTextureFinishLoad(data);
    IGrTextureFinishChanges(data);
}
