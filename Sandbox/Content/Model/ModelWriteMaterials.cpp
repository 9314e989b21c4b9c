#include "Sandbox/Content/Model/ModelPlan.h"

uint32_t ModelExportTexFlags(uint32_t flags) {
    uint32_t exported = 0;
    for (const auto& [exporter, core] : MDLEXP_TEX_FLAGS)
        if (flags & core) exported |= exporter;
    ASSERT(ModelConvertTexFlags(exported) == flags);
    return exported;
}

namespace {

// The layers' values, with one array for each member, as in the file.
struct Columns {
    TArray<uint16_t> flags;
    TArray<int8_t> texArrays;
    TArray<uint32_t> animationIds;
    TArray<uint8_t> ops, paths, blitIds;

    void Add(const ModelLayerDesc& layer, TArray<FileId>& textures) {
        flags.Add(ModelNarrow<uint16_t>(
            ModelExportTexFlags(layer.flags | (layer.texAnimationId ? GR_TEXFLAG_TRANSFORM + 0u : 0))));
        texArrays.Add(layer.texArray);
        animationIds.Add(layer.texAnimationId);
        ops.Add(ModelExport(MDLEXP_TEX_OPS, layer.op));
        // A mask's name follows that of its texture.
        const size_t path = layer.mask ? textures.Add(layer.texture) : ModelIntern(textures, layer.texture);
        if (layer.mask) textures.Add(layer.mask);
        paths.Add(ModelNarrow<int8_t>(path) | (layer.isCube ? MDLEXP_TEXPATH_CUBE : 0));
        blitIds.Add(layer.blitSlot == MODEL_BLIT_NONE
                        ? 0
                        : (layer.blitSlot + 1) | (layer.mask ? MDLEXP_BLIT_SECOND_TEXTURE : 0));
    }
};

void WriteLayered(const ModelPlan& plan, ModelCompactGeometryHeader& header, ByteWriter& out,
                  TArray<FileId>& textures) {
    Columns columns;
    for (const ModelLook& look : plan.looks) {
        if (look.materialFile) continue;
        ++header.layeredMaterialCount;
        out.Write(ModelLayeredMaterialRecord{look.bits, ModelExport(MDLEXP_SORT_GROUPS, look.sortOrder),
                                             plan.ColorTrackId(look), look.pixelShaderId,
                                             ModelNarrow<uint8_t>(look.layers.Count())});
        for (const ModelLayerDesc& layer : look.layers) columns.Add(layer, textures);
    }
    header.layerCount = ModelNarrow<int8_t>(columns.flags.Count());
    ModelWriteArrays(out, columns.flags, columns.texArrays, columns.animationIds, columns.ops, columns.paths,
                     columns.blitIds);
}

void WriteBinary(const ModelPlan& plan, ModelCompactGeometryHeader& header, ByteWriter& out,
                 TArray<FileId>& textures, TArray<FileId>& files) {
    Columns columns;
    TArray<uint32_t> constantFlags, trackIds, transformFlags, animationIds;
    ByteWriter names;
    for (const ModelLook& look : plan.looks) {
        if (!look.materialFile) continue;
        ++header.binaryMaterialCount;
        const size_t transformsBefore = animationIds.Count();
        for (const ModelLayerDesc& layer : look.layers) {
            columns.Add(layer, textures);
            if (layer.texAnimationId) animationIds.Add(layer.texAnimationId);
        }
        for (size_t i = 0; i < look.constants.Count(); ++i) {
            trackIds.Add(plan.ConstantTrackId(look, i));
            names.WriteString(look.constants[i].name);
        }
        out.Write(ModelBinaryMaterialRecord{
            look.bits, ModelNarrow<uint8_t>(ModelIntern(files, look.materialFile)), plan.ColorTrackId(look),
            ModelNarrow<uint8_t>(look.layers.Count()), ModelNarrow<uint8_t>(look.constants.Count()),
            ModelNarrow<uint8_t>(animationIds.Count() - transformsBefore)});
    }
    constantFlags.SetCount(trackIds.Count());
    transformFlags.SetCount(animationIds.Count());
    header.binaryTextureCount = ModelNarrow<uint8_t>(columns.flags.Count());
    header.constantCount = ModelNarrow<uint8_t>(trackIds.Count());
    header.texTransformCount = ModelNarrow<uint8_t>(animationIds.Count());
    ModelWriteArrays(out, columns.flags, columns.paths, columns.blitIds, constantFlags, trackIds,
                     names.Bytes(), transformFlags, animationIds);
}

}  // namespace

void ModelWriteMaterials(const ModelPlan& plan, ModelCompactGeometryHeader& header, ByteWriter& out,
                         CRiffWriter& file) {
    TArray<FileId> textures, materialFiles;
    header.hasBlitIds = true;
    WriteLayered(plan, header, out, textures);
    WriteBinary(plan, header, out, textures, materialFiles);
    ModelWriteFileList(file, MODEL_CHUNK_COMPACT_TEXTURES, textures);
    ModelWriteFileList(file, MODEL_CHUNK_COMPACT_MATERIAL_FILES, materialFiles);
}
