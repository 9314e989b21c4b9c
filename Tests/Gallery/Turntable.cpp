// The scene Turntable shows any model of the catalogue, from all round and through a sequence:
//
//     MODEL=Model/Sprout SEQUENCE=1 VIEWS=8 TURN=0 ./gallery --size=1600x900 Turntable
//
// MODEL is a name or an id, or several with commas. SEQUENCE is an id or a key's name. The views are TURN
// degrees apart from YAW on, and each is further on in the sequence. PITCH, ZOOM and FOCUS are as in
// TurntableView, RUN is for how many seconds effects have run, EFFECT a material effect, and ACROSS breaks
// the row.
#include "Tests/Gallery/Turntable.h"

#include <cstdlib>
#include <sstream>

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Sound/Snd.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Tests/Gallery/Stage.h"

namespace {

constexpr float STEP_SECONDS = GALLERY_FRAME_MS / 1000.0f;
constexpr float FIELD_OF_VIEW = 0.45f;

// Far enough apart that their lights don't reach each other, and near enough to the origin that depths are
// exact to a hair.
Coord3f PlaceOf(size_t view) { return {2000 * (float(view % 8) - 4), 2000 * (float(view / 8) - 4), 0}; }

void DrawView(const TurntableView& view, const Coord3f& place, float aspect, const HGrLight& sun) {
    const auto [radius, upper, lower] = ModelGetBoundingCylinder(view.model, 0);
    const float reach = std::max((upper - lower) / 2, radius / aspect) * 1.2f / view.zoom;
    const float distance = reach / std::tan(FIELD_OF_VIEW / 2);
    const auto toward = [&](float yaw, float pitch) {
        return Coord3f{std::sin(yaw) * std::cos(pitch), std::cos(yaw) * std::cos(pitch), -std::sin(pitch)};
    };
    const Coord3f target = place + UP * (lower + (upper - lower) * view.focus);
    const Coord3f eye = target + toward(view.yaw, view.pitch) * distance;
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, FIELD_OF_VIEW, 8 * distance, aspect,
                           GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, eye, target, UP);
    GrLightSetDirection(sun, -toward(view.yaw - 0.7f, 0.7f));

    const float floor = -std::min(lower, 0.0f);
    TArray<HGrModel> drawn = {GrBuildRingModel({0, 0}, std::max(radius, reach * view.zoom / 4), floor + 0.1f,
                                               floor + upper / 60, 48, MakeLit(0xFF4A5058))};
    Place(drawn[0], place);
    ModelViewSet(place + UP * view.seenFrom, MathNormalize(target - eye));
    ModelAnimate(view.model, 0, &drawn);
    GrModelListSetCamera(drawn);
    GrDeviceRenderModels(drawn);
}

std::string Setting(const char* name, const char* usual) {
    const char* const text = std::getenv(name);
    return text ? text : usual;
}
float Number(const char* name, float usual) {
    return std::getenv(name) ? std::strtof(std::getenv(name), nullptr) : usual;
}
uint32_t ToId(const std::string& text) {
    return static_cast<uint32_t>(std::strtoul(text.c_str(), nullptr, 0));
}

HModel CreateAtPhase(const std::string& name, float phase) {
    const CatalogFile* const file = ContentGetCatalog().Find(name);
    const HModel model = ModelCreate(file ? file->fileId : ToId(name), {}, TURNTABLE_CREATE_FLAGS);
    const std::string sequence = Setting("SEQUENCE", "stdidl");
    const ModelSequenceRange range =
        ModelGetSequenceRange(model, ToId(sequence) ? ToId(sequence) : SndKeyFromName(sequence));
    const uint32_t index = range.count ? range.first : 0;
    if (ModelIsLoaded(model)) ModelPlaySequenceIndex(model, index, MODEL_PLAY_CUT);
    ModelAnimate(model, phase * ModelQuerySequence(model, index).seconds, nullptr);
    ModelAddEffect(model, ToId(Setting("EFFECT", "0")));
    return model;
}

}  // namespace

GalleryScene TurntableShow(TArray<TurntableView> views, float seconds, uint32_t columns) {
    const HGrLight sun = MakeSun(-UP, 0xFFFFF0D8, 0.7f);
    GrLightSetAmbientColor(sun, 0xFF8890A8, 1);
    for (size_t i = 0; i < views.Count(); ++i) ModelMoveTo(views[i].model, PlaceOf(i));
    const auto step = [=] {
        ModelUpdate(STEP_SECONDS);
        TArray<HGrModel> unseen;
        for (const TurntableView& view : views)
            ModelAnimate(view.model, STEP_SECONDS, &unseen, MODEL_ANIMATE_KEEP_DETAIL);
    };
    for (float run = 0; run < seconds; run += STEP_SECONDS) step();

    const size_t across = std::min<size_t>(columns, views.Count());
    const Coord2f cell = {1 / float(across), 1 / float((views.Count() + across - 1) / across)};
    const float aspect = float(GrDeviceGetMetric(GR_METRIC_WIDTH)) * cell.x /
                         (float(GrDeviceGetMetric(GR_METRIC_HEIGHT)) * cell.y);
    // Textures have come by the third frame. In a window the models go on from there.
    constexpr uint32_t FRAMES = 3;
    return {FRAMES, [=, frame = 0u]() mutable {
                if (++frame > FRAMES) step();
                for (size_t i = 0; i < views.Count(); ++i) {
                    const Coord2f corner = {float(i % across) * cell.x, 1 - float(i / across + 1) * cell.y};
                    GrDeviceSetViewport({corner.x, corner.y, std::min(corner.x + cell.x, 1.0f),
                                         std::min(corner.y + cell.y, 1.0f)});
                    DrawView(views[i], PlaceOf(i), aspect, sun);
                }
                GrDeviceSetViewport({0, 0, 1, 1});
            }};
}

GALLERY_SCENE(Turntable) {
    constexpr float RADIANS = MATH_PI / 180;
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    const float count = Number("VIEWS", 3);
    TArray<TurntableView> views;
    std::istringstream names(Setting("MODEL", "Model/Sprout"));
    for (std::string name; std::getline(names, name, ',');)
        for (float i = 0; i < count; ++i)
            views.Add({CreateAtPhase(name, i / count),
                       (Number("YAW", 20) + i * Number("TURN", 360 / (count + 1))) * RADIANS,
                       Number("PITCH", 12) * RADIANS, Number("ZOOM", 1), Number("FOCUS", 0.5f)});
    return TurntableShow(std::move(views), Number("RUN", 0), static_cast<uint32_t>(Number("ACROSS", 8)));
}
