#include "Engine/Model/Material/ModelTextures.h"

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Texture/IGrTexture.h"
#include "Engine/Model/Recipe/ModelBuiltIn.h"

namespace {

constexpr uint32_t BLOCK_SIDE = 4;
constexpr size_t COLOR_BLOCK_BYTES = 8;

// The two end colours of a DXT block, in RGB 565.
using EndColors = std::array<uint16_t, 2>;

void PaintLevel(std::span<std::byte> blocks, EGrFormat format, EndColors colors) {
    const bool isDxt1 = format == GR_FORMAT_DXT1;
    const size_t alphaBytes = isDxt1 ? 0 : COLOR_BLOCK_BYTES;
    for (size_t at = alphaBytes; at < blocks.size(); at += alphaBytes + COLOR_BLOCK_BYTES) {
        EndColors ends;
        std::memcpy(&ends, &blocks[at], sizeof(ends));
        // In DXT1 their order says whether the block has transparent texels.
        ends = isDxt1 && ends[0] <= ends[1] ? EndColors{colors[1], colors[0]} : colors;
        std::memcpy(&blocks[at], &ends, sizeof(ends));
    }
}

}  // namespace

HGrTexture IModelTexLoadMipColored(const FilePath& path) {
    const HGrTexture& white = ModelGetBuiltIn(MODEL_TEXTURE_WHITE);
    if (path.IsEmpty()) return white;
    Result<GrImageFile> file = GrImageLoadFromFile(path);
    if (!file) {
        LogPrintf(LOG_ERROR, "MdlTex: can't load texture '%s'", path.GetDisplayName());
        return white;
    }
    CImage& image = file->image;
    const Coord2u dims = image.GetDims();
    if (!MathIsPow2(dims.x) || !MathIsPow2(dims.y) || std::min(dims.x, dims.y) < BLOCK_SIDE) {
        LogPrintf(LOG_ERROR, "MdlTex: Invalid texture dimensions for '%s'", path.GetDisplayName());
        return white;
    }
    const EGrFormat format = image.GetFormat();
    if (format != GR_FORMAT_DXT1 && format != GR_FORMAT_DXT3 && format != GR_FORMAT_DXT5) return white;

    constexpr EndColors red = {0xF800, 0xF000}, green = {0x07E0, 0x07D0}, blue = {0x001F, 0x001E};
    for (uint32_t level = 1; level < file->levels; ++level)
        PaintLevel(image.GetBits(level), format, level == 1 ? red : level == 2 ? green : blue);
    return GrTextureCreate(ImgConstView(*file));
}

CModelTextures::CModelTextures(const FilePath& name, const ModelGeometryData& data)
    : m_name(name), m_data(data) {
    m_baseTexs.SetCount(data.textureNames.Count());
    m_mipColored.SetCount(data.textureNames.Count());
}

HGrTexture CModelTextures::LoadFile(uint32_t pathIndex, bool isCube, uint32_t flags) const {
    const FilePath path = FileResolveName(m_name, m_data.textureNames[pathIndex]);
    if (path.IsEmpty()) return ModelGetBuiltIn(MODEL_TEXTURE_MISSING);
    return isCube ? GrTextureCubeCreateFromFile(path, flags) : GrTextureCreateFromFile(path, flags);
}

void CModelTextures::Load(const ModelTextureRef& texture, uint32_t flags, ModelBlitTextures& slots,
                          uint32_t blitFlags) {
    if (texture.pathIndex >= m_baseTexs.Count()) return;
    const uint32_t slot = texture.blitSlot;
    if (slot == MODEL_BLIT_NONE) {
        HGrTexture& base = m_baseTexs[texture.pathIndex];
        if (!base) base = LoadFile(texture.pathIndex, texture.isCube, flags);
    } else if (!slots[slot]) {
        if (!m_blitSources[slot]) {
            if (!texture.isCube) flags |= GR_TEXTURE_ENABLE_MODIFICATION;
            m_blitSources[slot] = LoadFile(texture.pathIndex, texture.isCube, flags | blitFlags);
            if (texture.hasSecondTexture) m_blitMasks[slot] = LoadFile(texture.pathIndex + 1, false, 0);
        }
        slots[slot] = GrTextureDuplicate(m_blitSources[slot]);
    }
}

void CModelTextures::Load(ModelBlitTextures& slots, uint32_t blitFlags) {
    for (const ModelMaterial& material : m_data.materials) {
        const uint32_t flags =
            material.flags & MODEL_MATERIAL_PARTICLES ? GR_TEXTURE_NO_MIPS : EGrTextureFlags{};
        for (const ModelLayer& layer : material.layers) Load(layer.texture, flags, slots, blitFlags);
        for (const ModelTextureRef& texture : material.textures) Load(texture, 0, slots, blitFlags);
    }
}

bool CModelTextures::AreReady() const {
    const auto isReady = [](const HGrTexture& texture) { return !texture || IGrTextureIsReady(texture); };
    return std::ranges::all_of(m_baseTexs, isReady) && std::ranges::all_of(m_blitSources, isReady);
}

const HGrTexture& CModelTextures::Get(const ModelTextureRef& texture, const ModelBlitTextures& slots) const {
    if (texture.pathIndex >= m_baseTexs.Count()) return ModelGetBuiltIn(MODEL_TEXTURE_MISSING);
    return texture.blitSlot == MODEL_BLIT_NONE ? m_baseTexs[texture.pathIndex] : slots[texture.blitSlot];
}

const HGrTexture& CModelTextures::GetMipColored(const ModelTextureRef& texture) {
    if (texture.pathIndex >= m_mipColored.Count()) return ModelGetBuiltIn(MODEL_TEXTURE_MISSING);
    HGrTexture& colored = m_mipColored[texture.pathIndex];
    if (!colored)
        colored = IModelTexLoadMipColored(FileResolveName(m_name, m_data.textureNames[texture.pathIndex]));
    return colored;
}
