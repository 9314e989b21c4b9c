#include "Engine/Map/Zones/ZnProps.h"

#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Model/Data/ModelFile.h"

namespace {

constexpr uint32_t FIRST_LEVEL = ZONE_LEVEL_TUFTS + 1, FIRST_FADING_LEVEL = 2;
constexpr float FADING_HEIGHT = 36;     // what is no higher hides nobody
constexpr float SHADED_RADIUS = 76.8f;  // what is larger rises out of any shadow
// A strip comes into its window beyond sight, so its models can wait.
constexpr size_t BUILDS_PER_FRAME = 8;
// Props of one kind don't sway in step.
constexpr std::array PACES = {1.0f, 1.01f, 0.99f, 1.005f};

}  // namespace

CZnProps::CZnProps(const ZnData& data, uint32_t detail) : m_data(data), m_detail(detail) {
    m_kinds.SetCount(data.models.Count());
    for (const uint32_t model : data.CollectModels(FIRST_LEVEL, ZONE_LEVEL_COUNT)) {
        const FilePath& name = data.models[model].file;
        const HFile info = ModelLoadCollision(name);
        m_kinds[model] = {ZnModelReadInfo(FileLockData(info)),
                          ModelCreate(name, {}, MODEL_CREATE_NO_SOUNDS | MODEL_CREATE_NO_IMPOSTOR)};
        m_primers.Add(name);
        m_primers.Add(name, MODEL_CREATE_NO_DIRECTIONAL_LIGHTS);
    }
    for (uint32_t level = FIRST_LEVEL; level < ZONE_LEVEL_COUNT; ++level) {
        const int32_t radius = int32_t(ZnGetReach(level, detail) / ZnGetCellSize(level)) + 1;
        m_levels.Add({level, ZnGetCells(data.mapRect, level), radius,
                      float(radius - 1) * ZnGetCellSize(level), TCellWindow<Cell>({2 * radius, 2 * radius})});
    }
}

void CZnProps::FollowCamera(const ZnFrame& frame, Level& level) {
    const Coord2i center = {frame.cameraCell.x >> level.number, frame.cameraCell.y >> level.number};
    level.window.MoveTo(ZnGetWindow(center, level.radius, level.mapCells), [&](Coord2i at, Cell& cell) {
        const std::span<const ZnProp> found = frame.populator.GetProps(level.number, at);
        if (found.empty()) return;
        cell.Reserve(found.size());
        for (const ZnProp& placed : found) {
            const ZnModelInfo& info = m_kinds[placed.choice->model].info;
            Prop& prop = cell.Emplace(Prop{placed});
            prop.fadeStart = placed.layer->GetFadeStart(m_detail);
            prop.reach = level.reach;
            prop.canFade =
                level.number >= FIRST_FADING_LEVEL && !info.neverFades && info.height > FADING_HEIGHT;
        }
        m_unbuilt.push_back({&level, at});
    });
}

void CZnProps::Build(const ZnFrame& frame, Prop& prop) const {
    const bool isShaded = prop.layer->radius <= SHADED_RADIUS && TrnQueryLightColor(frame.terrain, prop.Xy());
    prop.model = ModelCreate(m_data.models[prop.choice->model].file, prop.position,
                             isShaded ? uint32_t{MODEL_CREATE_NO_DIRECTIONAL_LIGHTS} : 0);
    ModelSetLayer(prop.model, GR_MODEL_LAYER_GROUND_COVER);
    ModelSetPosition(prop.model, prop.position, prop.axes.forward, prop.axes.up);
    ModelSetScale(prop.model, prop.scale);
    ModelSetImpostorDistance(prop.model,
                             std::min(m_kinds[prop.choice->model].info.impostorDistance, prop.fadeStart));
}

void CZnProps::BuildSome(const ZnFrame& frame) {
    for (size_t built = 0; !m_unbuilt.empty() && (frame.isJump || built < BUILDS_PER_FRAME);
         m_unbuilt.pop_front()) {
        Cell* cell = m_unbuilt.front().level->window.Find(m_unbuilt.front().cell);
        if (!cell) continue;
        for (Prop& prop : *cell) {
            if (prop.model) continue;
            Build(frame, prop);
            ++built;
        }
    }
}

void CZnProps::CollectVisible(const ZnFrame& frame, Level& level, const CMapVisBits& visible) {
    level.window.VisitAll([&](Coord2i at, Cell& cell) {
        const uint32_t views = cell.IsEmpty() ? 0 : ZnGetViews(visible, level.number, level.mapCells, at);
        if (!views) return;
        for (Prop& prop : cell) {
            prop.distance = MathLength(prop.Xy() - frame.GetCameraXy());
            if (prop.distance >= prop.reach) continue;
            if (!prop.model) Build(frame, prop);
            for (const EMapVisType view : {MAP_VIS_NORMAL, MAP_VIS_REFLECTION})
                if (views & 1 << view) m_visible[view].Add(&prop);
        }
    });
}

void CZnProps::Update(const ZnFrame& frame, const CMapVisBits& visible) {
    m_view.camera = frame.camera;
    m_view.target = frame.focus;
    for (auto& list : m_visible) list.Clear();
    for (Level& level : m_levels) {
        FollowCamera(frame, level);
        CollectVisible(frame, level, visible);
    }
    BuildSome(frame);
}

void CZnProps::Render(EMapVisType view, float seconds, uint32_t frameStamp, TArray<HGrModel>& models) {
    const uint32_t flags = view == MAP_VIS_REFLECTION ? uint32_t{MODEL_ANIMATE_KEEP_DETAIL} : 0;
    for (uint32_t turn = frameStamp; Prop * prop : m_visible[view]) {
        const bool isNear = prop->distance <= prop->fadeStart;
        const uint8_t alpha = ZnToAlpha(
            isNear ? prop->fade.opacity : (prop->reach - prop->distance) / (prop->reach - prop->fadeStart));
        if (std::exchange(prop->alpha, alpha) != alpha) ModelSetAlpha(prop->model, alpha);

        const size_t first = models.Count();
        const bool hasMoved = std::exchange(prop->frameStamp, frameStamp) == frameStamp;
        ModelAnimate(prop->model, hasMoved ? 0 : seconds * PACES[++turn % PACES.size()], &models, flags);
        if (view != MAP_VIS_NORMAL || !isNear || !prop->canFade) continue;
        const std::span<const HGrModel> drawn = std::span(models).subspan(first);
        const bool isInTheWay = m_view.IsHiddenBy(prop->Xy(), prop->layer->radius, drawn);
        // A plant that was in the way for a moment keeps what is left of its hold.
        if (isInTheWay || prop->fade.opacity < 1 || prop->fade.hold < PrFade::HOLD_BEFORE_IN)
            prop->fade.Update(isInTheWay, seconds);
        GrModelListSetHidesNothing(drawn, prop->fade.opacity < 1);
    }
    if (view == MAP_VIS_NORMAL) m_primers.Draw(m_view.target, models);
}

void CZnProps::Visit(const std::function<void(const ZnProp& prop, uint8_t alpha)>& visit) {
    for (Level& level : m_levels)
        level.window.VisitAll([&](Coord2i, const Cell& cell) {
            for (const Prop& prop : cell) visit(prop, prop.alpha);
        });
}
