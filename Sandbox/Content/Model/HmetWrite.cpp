#include "Sandbox/Content/Model/HmetWrite.h"

#include "Base/Rtl/OffsetWriter.h"
#include "Sandbox/Content/Model/ModelPlan.h"

namespace {

class CWriter : private COffsetWriter {
public:
    explicit CWriter(const HmetFile& file) : m_file(file) {
        for (const HmetEffect& effect : file.effects)
            for (const HmetReplacement& replacement : effect.replacements)
                m_constants.Append(replacement.constants);
    }

    ByteArray Write() {
        Words({HMET_SIGNATURE, HMET_VERSION, sizeof(HmetHeader) - 1,
               m_file.usesFileIds ? HMET_USES_FILE_IDS : 0, ModelCount(m_file.effects)});
        Column(m_file.effects, &HmetEffect::key);
        Word(0);
        Table(m_file.effects, [this](const HmetEffect& effect) { Offset([&] { WriteLayers(effect); }); });
        WriteFiles(m_file.materials);
        Table(m_file.effects, [this](const HmetEffect& effect) {
            Table(effect.replacements,
                  [this](const HmetReplacement& replacement) { WriteReplacement(replacement); });
        });
        Word(0);
        Table(m_constants,
              [this](const HmetConstant& constant) { Offset([&] { Out().WriteString(constant.name); }); });
        WriteFiles(m_file.textures);
        Word(ModelCount(m_file.colors));
        Column(m_file.colors, std::identity());
        Word(0);
        Table(m_constants, [this](const HmetConstant& constant) { Out().Write(constant.value); });
        return Finish();
    }

private:
    // Writes an offset, in words, for each item.
    template <class Item, class Function>
    void Column(const TArray<Item>& items, Function get) {
        Table(items, [this, get](const Item& item) { Word(static_cast<uint32_t>(std::invoke(get, item))); });
    }

    void WriteFile(const FilePath& path) {
        if (m_file.usesFileIds)
            Word(path.GetFileId());
        else
            Offset([&] { Out().WriteString(path.GetCoded()); });
    }
    void WriteFiles(const TArray<FilePath>& paths) {
        Word(ModelCount(paths));
        Table(paths, [this](const FilePath& path) { WriteFile(path); });
    }

    void WriteLayers(const HmetEffect& effect) {
        Words({effect.flags, ModelCount(effect.layers)});
        Column(effect.layers, [](const HmetLayer& layer) { return ModelExport(MDLEXP_TEX_OPS, layer.op); });
        Column(effect.layers, [](const HmetLayer& layer) { return layer.texture.type; });
        Column(effect.layers, [](const HmetLayer& layer) { return layer.texture.index; });
        Column(effect.layers, [](const HmetLayer& layer) { return ModelExportTexFlags(layer.flags); });
        Column(effect.layers, &HmetLayer::texArray);
    }

    void WriteReplacement(const HmetReplacement& replacement) {
        WriteFile(replacement.material);
        Word(ModelCount(replacement.textures));
        Column(replacement.textures, &HmetTexture::type);
        Column(replacement.textures, &HmetTexture::index);

        // Names and vectors are in separate tables.
        TArray<uint32_t> kinds, indices;
        for (const HmetConstant& constant : replacement.constants) {
            kinds.Add(HMET_BINDING_SET);
            indices.Add(
                static_cast<uint32_t>(std::ranges::find(m_constants, constant) - m_constants.begin()));
        }
        for (const uint32_t animated : replacement.animatedConstants) {
            kinds.Add(HMET_BINDING_ANIMATE);
            indices.Add(animated);
        }
        Word(ModelCount(kinds));
        for (const TArray<uint32_t>& words : {indices, kinds, indices})
            Offset([this, words] { Words(words); });
    }

    const HmetFile& m_file;
    TArray<HmetConstant> m_constants;
};

}  // namespace

ByteArray HmetWrite(const HmetFile& file) { return CWriter(file).Write(); }
