#include "Engine/Model/Format/ModelSections.h"

EGrTexOp ModelConvertTexOp(uint32_t exporterOp) {
    return exporterOp < std::size(MDLEXP_TEX_OPS) ? MDLEXP_TEX_OPS[exporterOp] : GR_TEXOP_LOAD;
}

uint32_t ModelConvertTexFlags(uint32_t exporterFlags) {
    constexpr uint32_t PASSED_ON = 0x600;  // no driver has a use for these
    constexpr uint32_t OPS = GR_TEXFLAG_ADD_ARG | GR_TEXFLAG_MODULATE_ARG;
    constexpr uint32_t COLORS = GR_TEXFLAG_ARG_COLOR_MASK, ALPHAS = GR_TEXFLAG_ARG_ALPHA_MASK;

    uint32_t flags = exporterFlags & PASSED_ON;
    for (const auto& [from, to] : MDLEXP_TEX_FLAGS)
        if (exporterFlags & from) flags |= to;
    // Two that contradict each other cancel out, and an op and its argument need each other.
    for (const uint32_t pair : {OPS, COLORS, ALPHAS})
        if ((flags & pair) == pair) flags &= ~pair;
    if (!(flags & OPS) || !(flags & (COLORS | ALPHAS))) flags &= ~(OPS | COLORS | ALPHAS);
    return flags;
}

uint32_t ModelConvertSortGroup(uint32_t exporterGroup) {
    return exporterGroup < std::size(MDLEXP_SORT_GROUPS) ? MDLEXP_SORT_GROUPS[exporterGroup] : 0;
}

namespace {

ModelMaterial MakeMaterial(uint8_t bits, uint32_t colorTrackId) {
    ModelMaterial material = {.colorTrackId = colorTrackId};
    const bool isNearest = bits & MDLEXP_MTL_SORT_NEAREST, isFarthest = bits & MDLEXP_MTL_SORT_FARTHEST;
    if (isNearest) material.grFlags = isFarthest ? GR_MATERIAL_SORT_CENTER : GR_MATERIAL_SORT_NEAREST;
    if (isFarthest && !isNearest) material.grFlags = GR_MATERIAL_SORT_FARTHEST;
    if (bits & MDLEXP_MTL_TWO_SIDED) material.grFlags |= GR_MATERIAL_DISABLE_CULLING;
    if (bits & MDLEXP_MTL_NO_DEPTH_WRITE) material.grFlags |= GR_MATERIAL_NO_DEPTH_WRITE;
    if (bits & MDLEXP_MTL_COLOR_BY_SEQUENCE) material.flags |= MODEL_MATERIAL_COLOR_BY_SEQUENCE;
    if (bits & MDLEXP_MTL_PARTICLES) material.flags |= MODEL_MATERIAL_PARTICLES;
    return material;
}

// The names and slots of textures whose flags have been read already.
TArray<ModelTextureRef> ReadTextures(CModelCursor& in, std::span<const uint16_t> flags, bool hasBlitIds,
                                     size_t nameCount) {
    const TArray<uint8_t> paths = in.ReadArray<uint8_t>(flags.size());
    const TArray<uint8_t> blitIds = in.ReadArray<uint8_t>(hasBlitIds ? flags.size() : 0);
    TArray<ModelTextureRef> textures;
    for (size_t i = 0; i < paths.Count() && in.IsSound(); ++i) {
        ModelTextureRef& texture = textures.Emplace();
        texture.flags = ModelConvertTexFlags(flags[i]);
        texture.pathIndex = paths[i] & ~MDLEXP_TEXPATH_CUBE;
        texture.isCube = paths[i] & MDLEXP_TEXPATH_CUBE;
        const uint8_t slot = hasBlitIds ? (blitIds[i] & MDLEXP_BLIT_SLOT_MASK) - 1 : MODEL_BLIT_NONE;
        if (slot >= MODEL_NUM_TEX_BLITIDS || (slot == MODEL_BLIT_CUBE && !texture.isCube)) continue;
        texture.blitSlot = slot;
        texture.hasSecondTexture = blitIds[i] & MDLEXP_BLIT_SECOND_TEXTURE;
        in.Require(!texture.hasSecondTexture || texture.pathIndex + 1 < nameCount);
    }
    return textures;
}

// Removes the first so many from the items.
template <class T>
TArray<T> TakeFirst(std::span<const T>& items, size_t count) {
    const TArray<T> taken(items.first(count));
    items = items.subspan(count);
    return taken;
}

TArray<ModelLayer> ReadLayers(CModelCursor& in, const ModelGeometryHeader& header,
                              ModelGeometryData& geometry) {
    const auto flags = in.ReadArray<uint16_t>(header.layerCount);
    const auto texArrays = in.ReadArray<int8_t>(header.layerCount);
    const auto animationIds = in.ReadArray<uint32_t>(header.layerCount);
    const auto ops = in.ReadArray<uint8_t>(header.layerCount);
    const auto textures = ReadTextures(in, flags, header.hasBlitIds, geometry.textureNames.Count());

    TArray<ModelLayer> layers;
    for (size_t i = 0; i < header.layerCount && in.IsSound(); ++i) {
        const ModelTextureRef& texture = textures[i];
        layers.Add({texture, ModelConvertTexOp(ops[i]), texArrays[i], animationIds[i]});
        in.Require(ModelIsTexArray(texArrays[i]));
        in.Require(texture.pathIndex < geometry.textureNames.Count() ||
                   texture.flags & GR_TEXFLAG_TEXTURE_IDENTITY);
        if (texArrays[i] < 0 && !(texture.flags & GR_TEXFLAG_TRANSFORM)) {
            in.Require(!animationIds[i]);
            geometry.flags |= MODEL_GEOMETRY_FLAG_RESERVE_TEX_PROJECTION_TRANSFORM;
        }
    }
    return layers;
}

void ReadLayered(CModelCursor& in, const ModelGeometryHeader& header, ModelGeometryData& geometry) {
    const auto records = in.ReadArray<ModelLayeredMaterialRecord>(header.layeredMaterialCount);
    const TArray<ModelLayer> layers = ReadLayers(in, header, geometry);
    if (!in.Require(ModelSum(records, &ModelLayeredMaterialRecord::layerCount) == layers.Count())) return;

    std::span<const ModelLayer> rest = layers;
    for (const ModelLayeredMaterialRecord& record : records) {
        in.Require(record.layerCount && record.layerCount < MDLEXP_MAX_MTL_SHADERS);
        in.Require(record.pixelShaderId <= MODEL_MAX_PIXEL_SHADER_ID);
        ModelMaterial material = MakeMaterial(record.flags, record.colorTrackId);
        material.sortOrder = ModelConvertSortGroup(record.sortGroup & MDLEXP_SORT_GROUP_MASK);
        material.pixelShaderId = record.pixelShaderId;
        material.layers = TakeFirst(rest, record.layerCount);
        for (const ModelLayer& layer : material.layers)
            if (layer.texture.flags & (GR_TEXFLAG_DIFFUSE_COLOR | GR_TEXFLAG_DIFFUSE_ALPHA))
                material.flags |= MODEL_MATERIAL_VERTEX_COLOR;
        geometry.materials.Add(std::move(material));
    }
}

TArray<ModelConstant> ReadConstants(CModelCursor& in, size_t count) {
    const auto flags = in.ReadArray<uint32_t>(count), trackIds = in.ReadArray<uint32_t>(count);
    TArray<ModelConstant> constants;
    for (size_t i = 0; i < count && in.IsSound(); ++i)
        constants.Add({flags[i], trackIds[i], in.ReadString<char>()});
    return constants;
}

TArray<ModelTexTransform> ReadTexTransforms(CModelCursor& in, size_t count, uint32_t& geometryFlags) {
    const auto flags = in.ReadArray<uint32_t>(count), animationIds = in.ReadArray<uint32_t>(count);
    TArray<ModelTexTransform> transforms;
    for (size_t i = 0; i < count && in.IsSound(); ++i) {
        transforms.Add({flags[i], animationIds[i]});
        if (animationIds[i]) continue;
        geometryFlags |= MODEL_GEOMETRY_FLAG_RESERVE_TEX_IDENTITY_TRANSFORM;
        if (flags[i] & MODEL_TEX_TRANSFORM_PROJECTION)
            geometryFlags |= MODEL_GEOMETRY_FLAG_RESERVE_TEX_PROJECTION_TRANSFORM;
    }
    return transforms;
}

void ReadBinary(CModelCursor& in, const ModelGeometryHeader& header, ModelGeometryData& geometry) {
    using Record = ModelBinaryMaterialRecord;
    const auto records = in.ReadArray<Record>(header.binaryMaterialCount);
    const auto flags = in.ReadArray<uint16_t>(header.binaryTextureCount);
    const auto textures = ReadTextures(in, flags, header.hasBlitIds, geometry.textureNames.Count());
    const auto constants = ReadConstants(in, header.constantCount);
    const auto transforms = ReadTexTransforms(in, header.texTransformCount, geometry.flags);
    if (!in.Require(ModelSum(records, &Record::textureCount) <= textures.Count() &&
                    ModelSum(records, &Record::constantCount) == constants.Count() &&
                    ModelSum(records, &Record::texTransformCount) <= transforms.Count()))
        return;

    std::span<const ModelTextureRef> restOfTextures = textures;
    std::span<const ModelConstant> restOfConstants = constants;
    std::span<const ModelTexTransform> restOfTransforms = transforms;
    for (const Record& record : records) {
        in.Require(record.fileIndex < geometry.materialFiles.Count());
        in.Require(record.textureCount < MDLEXP_MAX_MTL_SHADERS);
        ModelMaterial material = MakeMaterial(record.flags, record.colorTrackId);
        material.flags |= MODEL_MATERIAL_VERTEX_COLOR;
        material.isBinary = true;
        material.fileIndex = record.fileIndex;
        material.textures = TakeFirst(restOfTextures, record.textureCount);
        material.constants = TakeFirst(restOfConstants, record.constantCount);
        material.texTransforms = TakeFirst(restOfTransforms, record.texTransformCount);
        geometry.materials.Add(std::move(material));
    }
}

}  // namespace

void ModelReadMaterials(CModelCursor& in, const ModelGeometryHeader& header, ModelGeometryData& geometry) {
    in.Require(ModelAreMaterialCountsValid(header));
    if (header.layeredMaterialCount) ReadLayered(in, header, geometry);
    if (header.binaryMaterialCount) ReadBinary(in, header, geometry);
}
