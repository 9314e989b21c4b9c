// Files from outside, through building and a few frames. The first byte says what the rest is.
#include "Engine/Model/Data/ModelCache.h"
#include "Engine/Model/Expand/MdlDecomp.h"
#include "Fuzz/Fuzz.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"

namespace {

enum EInput : uint8_t { COMPACT, EXPANDED, EXPANDED_PART, EXPANDED_SKELETON, EFFECTS, INPUTS };
constexpr FileId INPUT_FILE = 0x7F0000;

ModelDesc MakeSkeleton() {
    ModelDesc skeleton = MakeTestWonder();
    skeleton.kind = MODEL_KIND_COMPOSITED;
    skeleton.lightning = {}, skeleton.streaks = {}, skeleton.lights = {};
    skeleton.meshes[0].mesh.vertices[0].seam = skeleton.meshes[2].mesh.vertices[1].seam = 1;
    return skeleton;
}

ModelDesc MakePart() {
    ModelDesc part = MakeSkeleton();
    part.kind = MODEL_KIND_PART;
    return part;
}

struct Stage : CModelStage {
    const FileId wonder = Store(MakeTestWonder()), skeleton = Store(MakeSkeleton()), part = Store(MakePart());
    // Read once for all inputs.
    const ModelFileData held[3] = {ModelFileLoad(wonder), ModelFileLoad(skeleton), ModelFileLoad(part)};

    HModel Combine(FileId bones, FileId first) const {
        const HModel figure = ModelCreateWithSkeleton(bones, {}, MODEL_CREATE_NO_TEXTURE_WAIT);
        ModelLoadGeometryFileIds(figure, {{first, part}});
        return figure;
    }

    void Run(const HModel& model, uint8_t choice) {
        TArray<uint32_t> ids, keys;
        ModelListSequences(model, ids);
        ModelListAttachKeys(model, keys);
        if (!keys.IsEmpty()) ModelLink(model, keys[0], ModelCreate(wonder, {}, MODEL_CREATE_NO_TEXTURE_WAIT));
        ModelSetDisplayMode(model, static_cast<EModelDisplayMode>(choice % MODEL_DISPLAY_MODES));
        for (uint32_t step = 0; step < 4; ++step) {
            if (!ids.IsEmpty()) {
                ModelPlaySequenceIndex(model, (step + choice) % ids.Count());
                ModelAddLayerSequence(model, ids[step % ids.Count()], 0.5f);
            }
            ModelViewSet({0, 600.0f * float(step), 0}, {0, -1, 0});
            ModelSetAlpha(model, step == 1 ? 100 : 255);
            if (step > 1) ModelAddEffect(model, step == 2 ? MODEL_EFFECT_COLORED : MODEL_EFFECT_SELECTED);
            Frame(model, step == 2 ? 1.3f : 0.05f);
            ModelGetCamera(model, 5);
            ModelQueryHeight(model, {1, 2, 3}, 1, float(step));
        }
        drawn.Clear();
    }
};

ByteArray Seed(EInput kind, std::span<const std::byte> file) {
    ByteArray seed = {std::byte{kind}};
    seed.Append(file);
    return seed;
}

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    static Stage& s_stage = *new Stage;
    if (input.empty()) return;
    const auto choice = static_cast<uint8_t>(input[0]);
    const auto kind = static_cast<EInput>(choice % INPUTS);
    const bool isExpanded = kind != COMPACT && kind != EFFECTS;
    ASSERT(
        FileWrite({INPUT_FILE, isExpanded ? MODEL_STREAM_EXPANDED : MODEL_STREAM_COMPACT}, input.subspan(1)));

    if (kind == EFFECTS) ModelEffectsLoad(INPUT_FILE);
    s_stage.Run(kind == EXPANDED_PART       ? s_stage.Combine(s_stage.skeleton, INPUT_FILE)
                : kind == EXPANDED_SKELETON ? s_stage.Combine(INPUT_FILE, s_stage.part)
                                            : ModelCreate(kind == EFFECTS ? s_stage.wonder : INPUT_FILE, {},
                                                          MODEL_CREATE_NO_TEXTURE_WAIT),
                choice / INPUTS);
    if (kind == EFFECTS) ModelEffectsLoad(MODEL_FILE_EFFECTS);

    ModelPurgeAllUnusedData();
    for (const uint32_t stream : {MODEL_STREAM_COMPACT, MODEL_STREAM_EXPANDED, MODEL_STREAM_INFO})
        (void)FileDelete({INPUT_FILE, stream});
}

std::vector<ByteArray> FuzzSeeds() {
    const auto expand = [](const ModelDesc& desc) { return MdlDecomp(INPUT_FILE, ModelWrite(desc))->model; };
    return {Seed(COMPACT, ModelWrite(MakeTestWonder())), Seed(EXPANDED, expand(MakeTestWonder())),
            Seed(EXPANDED_PART, expand(MakePart())), Seed(EXPANDED_SKELETON, expand(MakeSkeleton())),
            Seed(EFFECTS, *ContentGetCatalog().Read(MODEL_FILE_EFFECTS))};
}
