#include "Tests/Vq/AgentView/Fixture/ViewStage.h"

#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Model/Model.h"
#include "Tests/Engine/Map/Fixture/MapStage.h"
#include "Vq/AgentView/Core/AvRunning.h"
#include "Vq/Clients/All/Clients.h"

CViewGround::CViewGround()
    : m_context((ClientsRegister(), EventContextDesc{.interactive = true, .clock = this})) {
    PropContextGet()->GetRandom().Init(1);
    DdiDriverRegister(GR_INTERFACE_GLES3, &m_driver);
    m_device = GrDeviceCreate();
    ModelSetKeepUnusedData(true);
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    plain = CMapStage::Store(MapDescribePlain(4));
}

CViewGround::~CViewGround() {
    ModelShutdown();
    m_device.Close();
    DdiDriverRegister(GR_INTERFACE_GLES3, nullptr);
}

void CViewGround::Present() {
    GrDeviceEndFrame();
    m_driver.Clear();
}

void CViewGround::StepClock(uint32_t ms) {
    m_clockMs += ms;
    m_context.Step();
}

void CViewStage::Settle() {
    // A material's own file comes from a worker, and on a busy machine later than these few frames.
    ModelSuppressMaterialWait(true);
    for (int frame = 0; frame < 10; ++frame) {
        Frame(0.1f);
        GrTextureFinishLoads();
        Present();
    }
    ModelSuppressMaterialWait(false);
}

CAvChar& CViewStage::GetView(AgentId agent) {
    CAvChar* view = AvGetScene()->manager.FindChar(agent);
    ASSERT(view);
    return *view;
}
