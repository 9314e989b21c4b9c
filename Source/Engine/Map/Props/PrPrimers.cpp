#include "Engine/Map/Props/PrPrimers.h"

namespace {

// So many alike props may be drawn with one call, which needs a shader of its own.
constexpr size_t CROWD = 8;
constexpr float SCALE = 1e-4f;

}  // namespace

void CPrPrimers::Add(const FilePath& file, uint32_t createFlags) {
    for (const uint8_t alpha : {255, 254}) {
        const HModel& primer =
            m_primers.Emplace(ModelCreate(file, {}, createFlags | MODEL_CREATE_NO_SOUNDS)).model;
        ModelSetScale(primer, SCALE);
        ModelSetAlpha(primer, alpha);
    }
}

void CPrPrimers::Draw(const Coord3f& at, TArray<HGrModel>& models) {
    const size_t first = models.Count();
    m_primers.RemoveIf([&](Primer& primer) {
        ModelMoveTo(primer.model, at);
        const size_t before = models.Count();
        for (size_t i = 0; i < primer.copies; ++i) ModelAnimate(primer.model, 0, &models);
        // Without its textures a model isn't drawn yet.
        return models.Count() > before && std::exchange(primer.copies, CROWD) == CROWD;
    });
    m_veils.Clear();
    m_veils.Add(std::span(models).subspan(first));
}
