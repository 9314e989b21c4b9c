#include "Vq/Ui/Game/View/GmViewScene.h"

#include "Base/Rtl/Log.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Map/Map.h"
#include "Engine/Model/Model.h"
#include "Engine/Services/PostProc/PostProc.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Cinematic/Cli/CinematicCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Param/Param.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Walk/GmWalk.h"

namespace {

// The view of the map until the camera has an agent to follow.
UiCameraView GetOverview() {
    constexpr float fovRadians = 1.3f;
    const MapCamera preview = MapGetPreviewCamera();
    return {preview.position, preview.target, fovRadians};
}

}  // namespace

CGmViewScene::CGmViewScene(FrameId view)
    : m_view(view),
      m_mirrorsAgents(MissionCliIsInGameMap() && MissionCliGetMissionFlags() & GM_MISSION_FLAG_SHOWPIECE),
      m_camera(GetOverview()) {}

void CGmViewScene::SetFrustum() const {
    if (m_camera.eye == m_camera.lookAt) return;
    const bool isDiagonal = CinematicCliIsRunning() || ParamGetFlag(PARAM_FLAG_OLDFOV);
    FrameSetProjection(m_view, m_camera.fovRadians, CAM_FAR_DISTANCE,
                       isDiagonal ? GR_PERSPECTIVE_DIAGONAL : GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, m_camera.eye, m_camera.lookAt, MODEL_UP);
}

void CGmViewScene::MoveCamera(float seconds) {
    const std::optional<UiCameraView> placed = GmCamUpdate(seconds);
    if (placed && placed->fovRadians > 0 && placed->eye != placed->lookAt) m_camera = *placed;
    SetFrustum();
    CheckFrustum();
    AvSetCamera(m_camera.eye, m_camera.lookAt);
}

// Logs a wrong frustum once for each time that it occurs.
void CGmViewScene::CheckFrustum() {
    constexpr float limit = 1'000'000;
    const HGrCamera camera = GrCameraGet();
    std::array<Coord3f, 8> corners;
    for (uint32_t i = 0; i < corners.size(); ++i)
        corners[i] = GrTransformUnproject(camera, i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4);
    const bool isValid = std::ranges::all_of(corners, [](const Coord3f& at) {
        return std::abs(at.x) <= limit && std::abs(at.y) <= limit && std::abs(at.z) <= limit;
    });
    if (!std::exchange(m_isFrustumValid, isValid) || isValid) return;

    const auto& [eye, target, fov] = m_camera;
    LogPrintf(LOG_ERROR, "Invalid frustum:");
    LogPrintf(LOG_ERROR, "Fov = %f", fov);
    LogPrintf(LOG_ERROR, "Position = %f, %f, %f", eye.x, eye.y, eye.z);
    LogPrintf(LOG_ERROR, "Target = %f, %f, %f", target.x, target.y, target.z);
    LogPrintf(LOG_ERROR, "Fov = %f", fov);
    for (uint32_t i = 0; i < corners.size(); ++i)
        LogPrintf(LOG_ERROR, "Point %u: %f, %f, %f", i, corners[i].x, corners[i].y, corners[i].z);
}

void CGmViewScene::Prepare(float seconds) {
    m_models.Clear();
    m_overlays.Clear();
    SetFrustum();
    GmWalkSetCamera(GrCameraGet());
    const Coord3f direction = MapUpdate(seconds, {m_camera.eye, m_camera.lookAt});

    ModelViewPush();
    ModelViewSet(m_camera.eye, direction);
    const AvModelRange agents = AvRender(seconds, m_models);
    MapSetLightZone(ENV_LIGHT_ZONE_AGENTS);
    GrModelListUseDefaultLightZone(m_models);
    MapSetLightZone(ENV_LIGHT_ZONE_WORLD);
    MapRenderPrepare(seconds, std::span(m_models).subspan(agents.first, m_mirrorsAgents ? agents.count : 0));
    m_clearColor = MapRender(seconds, m_models, &m_overlays);
    ModelViewPop();
    GrDeviceEndSubFrame();
}

void CGmViewScene::Draw() const {
    SetFrustum();
    PostProcRender(m_models, m_overlays, m_clearColor);
}
