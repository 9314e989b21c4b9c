#include "Engine/Model/ModelWorld.h"

#include "Engine/Model/Data/ModelCache.h"
#include "Engine/Model/Impostor/Impostor.h"
#include "Engine/Model/Model.h"
#include "Engine/Model/ModelPreload.h"
#include "Engine/Model/Recipe/ModelBuiltIn.h"

namespace {

constexpr int64_t HOUSEKEEPING_TICKS = 10 * MODEL_TICKS_PER_SECOND;

constinit ModelWorld s_world;
int64_t s_sinceHousekeeping = 0;
size_t s_modelCount = 0;
bool s_keepsUnusedData = false;
bool s_debugFlag = false;

int Switch(int& count, bool raise) {
    const int change = raise ? 1 : -1;
    count += change;
    return change;
}

void ReleaseUnused() {
    ModelPurgeAllUnusedData();
    IModelMtlSetsFlushUnused();
}

}  // namespace

const ModelWorld& IModelGetWorld() { return s_world; }

ModelCount::ModelCount() { ++s_modelCount; }

ModelCount::~ModelCount() {
    if (--s_modelCount || s_keepsUnusedData) return;
    ReleaseUnused();
    ModelReleaseBuiltIns();
}

void ModelSetKeepUnusedData(bool keep) { s_keepsUnusedData = keep; }

void ModelShutdown() {
    ModelPreloadClear();
    ReleaseUnused();
    ModelReleaseBuiltIns();
    ModelEffectsLoad(0);
}

void ModelImpostorsInit() { ImpostorSheetsCreate(); }

void ModelImpostorsRelease() {
    CModelImpostor::ReleaseQuads();
    ImpostorSheetsRelease();
}

void ModelUpdate(float seconds) {
    ImpostorSheetsHousekeep(s_world.clock);
    const int32_t ticks = std::max(ModelTicks(seconds), 0);
    s_world.clock += ticks;
    ModelPreloadUpdate();
    s_sinceHousekeeping += ticks;
    if (s_sinceHousekeeping >= HOUSEKEEPING_TICKS) {
        s_sinceHousekeeping = 0;
        ModelPurgeUnusedData();
    }
    IModelMtlSetsAge(ticks);
}

void ModelSetWind(const Coord3f& wind) { s_world.wind = wind; }

void ModelViewSet(const Coord3f& eye, const Coord3f& direction) {
    ModelView& view = s_world.views[s_world.topView];
    view.eye = eye;
    if (direction.x == 0 && direction.y == 0) return;
    const Coord2f u = MathNormalize(Coord2f{-direction.y, direction.x});
    const Coord3f v = MathNormalize(-direction);
    view.billboards = {GrMatrixFromRows({u.x, v.x, v.z * u.y, 0}, {u.y, v.y, -u.x * v.z, 0},
                                        {0, v.z, u.x * v.y - u.y * v.x, 0}),
                       GrMatrixFromRows({u.x, -u.y, 0, 0}, {u.y, u.x, 0, 0}, {0, 0, 1, 0})};
}

void ModelViewPush() {
    ASSERT(s_world.topView + 1 < s_world.views.size());
    s_world.views[s_world.topView + 1] = s_world.GetView();
    ++s_world.topView;
}

void ModelViewPop() {
    ASSERT(s_world.topView);
    --s_world.topView;
}

int ModelDisableImpostors(bool raise) { return Switch(s_world.impostorsOff, raise); }
void ModelForceFullDetail(bool raise) { Switch(s_world.fullDetail, raise); }
void ModelSuppressMaterialWait(bool raise) { Switch(s_world.noMaterialWait, raise); }
void ModelToggleDebugFlag() { s_debugFlag = !s_debugFlag; }
