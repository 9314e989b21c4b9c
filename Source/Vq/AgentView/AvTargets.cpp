// The interface's functions for the whole scene: finding, naming, targeting and marking.
#include "Vq/AgentView/Av.h"
#include "Vq/AgentView/Core/AvRunning.h"

namespace {

// Between maps this does nothing, and returns zero.
template <class Function>
auto WithScene(Function&& function) {
    using Answer = std::invoke_result_t<Function, AvScene&>;
    return AvGetScene() ? function(*AvGetScene()) : Answer();
}

AgentId Target(AgentId agent) {
    AvSetTarget(agent);
    return agent;
}

AgentId Step(uint32_t filter, CAvTargetCycle::EDirection direction) {
    return WithScene([&](AvScene& scene) { return Target(scene.cycle.Step(filter, direction)); });
}

AgentId StepOnScreen(uint32_t filter, CAvTargetCycle::EDirection direction) {
    return WithScene([&](AvScene& scene) { return Target(scene.cycle.StepOnScreen(filter, direction)); });
}

std::optional<AgentPoint> IfShown(const AvScene& scene, const AgentPoint& point) {
    return scene.manager.IsShown() ? std::optional(point) : std::nullopt;
}

}  // namespace

void AvFindAgents(uint32_t filter, TArray<AgentId>& agents) {
    WithScene([&](AvScene& scene) { scene.manager.FindAgents(filter, agents); });
}

void AvFindAgentsInRect(const RectF& rect, uint32_t filter, TArray<AgentId>& agents) {
    WithScene([&](AvScene& scene) { scene.manager.FindAgentsInRect(rect, filter, agents); });
}

void AvSetNameTagFilterA(uint32_t filter) {
    WithScene([&](AvScene& scene) { scene.manager.SetNameTagFilters(filter, {}); });
}

void AvSetNameTagFilterB(uint32_t filter) {
    WithScene([&](AvScene& scene) { scene.manager.SetNameTagFilters({}, filter); });
}

void AvHideAll() {
    WithScene([](AvScene& scene) { scene.manager.Hide(); });
}
void AvShowAll() {
    WithScene([](AvScene& scene) { scene.manager.Show(); });
}

AgentId AvGetControlledAgent() { return AvGetScene() ? AvGetScene()->manager.GetControlledAgent() : 0; }
uint32_t AvGetControlledMarker() { return AvGetScene() ? AvGetScene()->manager.GetControlledMarker() : 0; }
Coord3f AvGetReferencePoint() { return AvGetScene() ? AvGetScene()->manager.GetReferencePoint() : Coord3f{}; }

AgentId AvGetTarget() { return AvGetScene() ? AvGetScene()->selection.GetTarget() : 0; }
AgentId AvGetAutoTarget() { return AvGetScene() ? AvGetScene()->selection.GetAuto() : 0; }
AgentId AvGetSelected() { return AvGetScene() ? AvGetScene()->selection.GetSelected() : 0; }
bool AvIsAutoTargetAimed() { return AvGetScene() && AvGetScene()->selection.aimSeconds > 0; }

void AvSetSelected(AgentId agent) {
    WithScene([&](AvScene& scene) { scene.selection.SetSelected(agent); });
}

void AvClearTargets() {
    WithScene([](AvScene& scene) { scene.cycle.Reset(); });
    AvSetTarget(0);
    AvSetSelected(0);
}

AgentId AvTargetNearest(uint32_t filter) {
    return WithScene([&](AvScene& scene) { return Target(scene.cycle.Nearest(filter)); });
}

AgentId AvTargetNext(uint32_t filter) { return Step(filter, CAvTargetCycle::FORWARD); }
AgentId AvTargetPrevious(uint32_t filter) { return Step(filter, CAvTargetCycle::BACKWARD); }
AgentId AvTargetNextOnScreen(uint32_t filter) { return StepOnScreen(filter, CAvTargetCycle::FORWARD); }
AgentId AvTargetPreviousOnScreen(uint32_t filter) { return StepOnScreen(filter, CAvTargetCycle::BACKWARD); }

void AvSetAutoTargetMode(EAvAutoTargetMode mode) {
    ASSERT(mode < AV_AUTO_TARGET_MODES);
    AvGetSettings().autoTargetMode = mode;
}

void AvSetAutoTargetIgnoreManual(bool isOn) { AvGetSettings().ignoresManualTarget = isOn; }

void AvSetAutoTargetMask(uint32_t set, uint32_t clear) {
    uint32_t& mask = AvGetSettings().autoTargetMask;
    mask = set | (mask & ~clear);
}

void AvSetAutoTargetFacing(bool isOn) {
    WithScene([&](AvScene& scene) { scene.autoTarget.SetFacing(isOn); });
}
void AvSetAutoTargetNearest(bool isOn) {
    WithScene([&](AvScene& scene) { scene.autoTarget.SetNearest(isOn); });
}

void AvSetWalkDirection(Coord2f direction) {
    WithScene([&](AvScene& scene) { scene.autoTarget.SetWalkDirection(direction); });
}

AgentId AvPick(uint32_t filter, Coord2f at) {
    return WithScene([&](AvScene& scene) -> AgentId {
        const HGrCamera& camera = scene.manager.GetCamera();
        if (!camera) return 0;
        return scene.picker.Pick(filter, {GrTransformUnproject(camera, at.x, at.y, false),
                                          GrTransformGetPickRay(camera, at.x, at.y)});
    });
}

void AvClearHover() {
    WithScene([](AvScene& scene) { scene.picker.ClearHover(); });
}

void AvSetTargetCursor(const AgentPoint& point) {
    WithScene([&](AvScene& scene) { scene.marks.SetCursor(IfShown(scene, point)); });
}

void AvFlagSet(uint32_t flag, const AgentPoint& point) {
    WithScene([&](AvScene& scene) { scene.marks.SetFlag(flag, point, scene.manager.IsShown()); });
}

void AvFlagClear(uint32_t flag) {
    WithScene([&](AvScene& scene) { scene.marks.SetFlag(flag, {}, false); });
}
