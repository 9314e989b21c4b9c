#include "Vq/AgentView/Core/AvUtil.h"

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Str.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Text/Text.h"
#include "Vq/AgentView/Assets.h"

namespace {

bool HitLid(const AvCylinder& cylinder, const AvRay& ray, float& distance) {
    if (MathLength(AvFlat(ray.origin) - cylinder.center) > cylinder.radius) return false;
    const float along =
        ((ray.direction.z > 0 ? cylinder.top : cylinder.bottom) - ray.origin.z) / ray.direction.z;
    if (!(along >= 0 && along <= distance)) return false;
    distance = along;
    return true;
}

void WriteDecoded(ELogSeverity severity, std::u16string_view line) { LogWrite(severity, StrToUtf8(line)); }

}  // namespace

bool AvUtilHitCylinder(const AvCylinder& cylinder, const AvRay& ray, float& distance) {
    const Coord2f heading = AvFlat(ray.direction);
    if (MathLengthSq(heading) < 1e-8f) return HitLid(cylinder, ray, distance);

    float enter, leave;
    if (!MathLineCircleIntersect2d(AvFlat(ray.origin), heading, cylinder.center, cylinder.radius, enter,
                                   leave))
        return false;
    const float first = ray.origin.z + enter * ray.direction.z, last = ray.origin.z + leave * ray.direction.z;
    if (distance < enter || std::max(first, last) <= cylinder.top || std::min(first, last) >= cylinder.bottom)
        return false;
    // A steep ray enters the circle from above long before it comes down to the top.
    distance = first < cylinder.top ? (cylinder.top - ray.origin.z) / ray.direction.z : enter;
    return true;
}

HModel AvUtilCreateModel(FileId file, const Coord3f& position, uint32_t createFlags) {
    if (!file) return {};
    const HModel model = ModelCreate(file, position, createFlags | MODEL_CREATE_NO_IMPOSTOR);
    if (!ModelIsLoaded(model)) return {};
    ModelSetLayer(model, GR_MODEL_LAYER_EFFECTS);
    return model;
}

void AvLogAgent(CodedView name, std::string_view line) {
    TextDecodeAsync(TextEncodeId(TEXT_AV_LOG_LINE, name, StrFromUtf8(line)), WriteDecoded, LOG_ERROR);
}

void AvLogShutdown() { TextDecodeCancel(WriteDecoded, LOG_ERROR); }
