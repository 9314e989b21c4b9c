#include "Engine/Map/Props/PrPrimers.h"

#include <cmath>

#include "Engine/Gr/Device/GrDevice.h"

namespace {

constexpr float SCALE = 1e-4f;

// How a primer is drawn, one way in each frame. Impostors, and many alike things that are drawn with one
// call, need shaders of their own. An impostor is first made, and then fades in.
enum EWay { WAY_PLAIN, WAY_IMPOSTOR };
constexpr struct {
    EWay way;
    size_t copies;
} WAYS[] = {{WAY_PLAIN, 1}, {WAY_PLAIN, 8}, {WAY_IMPOSTOR, 1}, {WAY_IMPOSTOR, 1}};

// Making impostors takes longer than our own renderer's shaders.
size_t CountWays() {
    return std::size(WAYS) - (GrDeviceIsCreated() && GrDeviceGetInterface() == GR_INTERFACE_GLES3 ? 0 : 2);
}

}  // namespace

void CPrPrimers::Add(const FilePath& file, uint32_t createFlags) {
    for (const uint8_t alpha : {255, 254}) {
        const HModel primer = ModelCreate(file, {}, createFlags | MODEL_CREATE_NO_SOUNDS);
        ModelSetAlpha(primer, alpha);
        Add(primer);
    }
}

void CPrPrimers::Add(HModel model) {
    ModelSetScale(model, SCALE);
    m_primers.Add({std::move(model)});
}

void CPrPrimers::Draw(const Coord3f& at, TArray<HGrModel>& models, float seconds) {
    m_primers.RemoveIf([&](Primer& primer) {
        const auto& [way, copies] = WAYS[primer.way];
        ModelMoveTo(primer.model, at);
        ModelSetImpostorDistance(primer.model, way == WAY_IMPOSTOR ? SCALE : INFINITY);
        const size_t first = models.Count();
        for (size_t i = 0; i < copies; ++i) ModelAnimate(primer.model, i ? 0 : seconds, &models);
        // Without its textures a model isn't drawn yet.
        return models.Count() > first && ++primer.way == CountWays();
    });
}
