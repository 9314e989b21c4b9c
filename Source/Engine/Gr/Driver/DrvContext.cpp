#include "Engine/Gr/Driver/DrvContext.h"

#include <bit>

#include "Base/Os/Window/Input.h"
#include "Base/Os/Window/InputQueue.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"

namespace {

constexpr float RANGE_MAX = 1e19f;

Coord4f UnpackColor(uint32_t argb) {
    const auto channel = [argb](int shift) { return static_cast<float>(argb >> shift & 0xFF) / 255; };
    return {channel(16), channel(8), channel(0), 1};
}

}  // namespace

CDrvContext::CDrvContext(uint32_t deviceId, const DdiServices& services, const GrAdapterInfo& adapter,
                         GpuFactory createGpu)
    : m_device{.deviceId = deviceId, .services = services},
      m_adapterCaps(adapter.caps),
      m_videoMemory(static_cast<uint32_t>(std::min<uint64_t>(adapter.videoMemory, UINT32_MAX))),
      m_createGpu(std::move(createGpu)) {
    m_device.releaseBuffers = [this] {
        if (m_geosets && !m_isInBatch) m_geosets->ReleaseBuffers();
    };
}

CDrvContext::~CDrvContext() {
    if (m_gpu) m_gpu->MakeCurrent();
}

EDdiResult CDrvContext::Execute(const DdiCommand& command) {
    if (m_gpu) m_gpu->MakeCurrent();
    return std::visit([this](const auto& c) { return Run(c); }, command);
}

EDdiResult CDrvContext::Run(const DdiCmdCreateContext& command) {
    m_device.adapter = command.adapter;
    auto window =
        WindowCreate({.title = m_device.services.devices.GetTitle(m_device.deviceId), .owner = this});
    m_isOnScreen = static_cast<bool>(window);
    if (m_isOnScreen) {
        m_window = std::move(*window);
    } else {
        LogPrintf(LOG_DEBUG, "Drawing in memory: %s", window.Error());
        m_window = WindowCreateNull();
    }
    return CreateGpu() ? DDI_RESULT_OK : DDI_RESULT_NO_DEVICE;
}

bool CDrvContext::CreateGpu() {
    m_gpu = m_createGpu(m_device, m_isOnScreen ? m_window.get() : nullptr);
    if (!m_gpu) return false;
    m_device.limits = m_gpu->GetLimits();
    m_geosets = std::make_unique<CDrvGeosets>(m_device, m_gpu->GetBuffers());
    m_draw = std::make_unique<CDrvDraw>(m_device, *m_geosets, m_gpu->GetTextures(), m_gpu->GetPipeline());
    return true;
}

void CDrvContext::DestroyGpu() {
    m_draw.reset();
    m_geosets.reset();
    m_gpu.reset();
    m_isGpuReplaced = true;
}

// The core asks for it with every new map, when nothing is lost.
EDdiResult CDrvContext::Run(const DdiCmdReset&) {
    if (IsLost() || m_window->IsMinimized()) return DDI_RESULT_OK;
    m_gpu->AskForReset();
    if (UpdateBackBuffer()) ApplyDrawingSettings(DDI_SETTINGS_NEW_MODE);
    return DDI_RESULT_OK;
}

void CDrvContext::OnReset() {
    m_device.services.devices.NotifyReset(m_device.deviceId);
    InputPost(INPUT_DEVICE_RESET);
}

// States

EDdiResult CDrvContext::Run(const DdiCmdSetViewport& command) {
    m_viewport = command.rect;
    if (command.applyNow) ApplyViewport();
    return DDI_RESULT_OK;
}

void CDrvContext::ApplyViewport() {
    if (IsLost()) return;
    const auto scale = [](float part, uint32_t whole) {
        return MathRoundToUnsigned(part * static_cast<float>(whole));
    };
    // Fractions count from the bottom, rows from the top.
    const auto [width, height] = m_targetDims;
    const TRect<uint32_t> rect = {scale(m_viewport.x0, width), scale(1 - m_viewport.y1, height),
                                  scale(m_viewport.x1, width), scale(1 - m_viewport.y0, height)};
    m_gpu->SetViewport(rect);
}

EDdiResult CDrvContext::Run(const DdiCmdSetClipPlanes& command) {
    // Planes are applied through the projection, which has room for one.
    m_device.clipPlanes.Assign(command.planes.first(std::min<size_t>(command.planes.size(), 1)));
    return DDI_RESULT_OK;
}

EDdiResult CDrvContext::Run(const DdiCmdSetHaze& command) {
    DrvHaze& haze = m_device.haze;
    const float near = command.nearDistance, far = command.farDistance;
    haze.isOn = far != 0 && far >= near;
    if (!haze.isOn) return DDI_RESULT_OK;
    const float scale = 1 / std::max(far - near, 1e-6f);
    haze.color = command.color;
    haze.colorVector = UnpackColor(command.color);
    haze.distanceVector = {near, far, scale, far * scale};
    return DDI_RESULT_OK;
}

EDdiResult CDrvContext::Run(const DdiCmdSetHazeRange& command) {
    DrvHaze& haze = m_device.haze;
    haze.hasHeight = command.end > command.start && m_device.limits.hasHazeHeight;
    haze.heightVector = DrvHaze::NO_HEIGHT;
    if (!haze.hasHeight) return DDI_RESULT_OK;
    const float scale = 1 / (command.end - command.start);
    haze.heightVector = {command.start, scale / 2, scale, command.end * scale};
    return DDI_RESULT_OK;
}

EDdiResult CDrvContext::Run(const DdiCmdSetLight& command) {
    ASSERT(command.slot < GR_LIGHT_SLOTS);
    const DdiLight& light = command.light;
    const float range = light.type == GR_LIGHT_OMNI ? std::min(light.farDistance, RANGE_MAX) : 0;
    m_device.lights[command.slot] = {
        .type = light.type,
        .color = {light.color.x, light.color.y, light.color.z, range},
        .vector = {light.vector.x, light.vector.y, light.vector.z, range / 32},
        .ambient = light.ambientColor,
    };
    return DDI_RESULT_OK;
}

// Drawing

EDdiResult CDrvContext::Run(const DdiCmdClear& command) {
    if (IsLost()) return DDI_RESULT_DEVICE_LOST;
    ASSERT(m_device.hasDepth || !(command.flags & (GR_CLEAR_DEPTH | GR_CLEAR_STENCIL)));
    m_gpu->Clear(command);
    return DDI_RESULT_OK;
}

EDdiResult CDrvContext::Run(const DdiCmdSetTarget& command) {
    if (!IsLost()) return ApplyTarget(command);
    m_target = command;
    return DDI_RESULT_DEVICE_LOST;
}

EDdiResult CDrvContext::ApplyTarget(const DdiCmdSetTarget& target) {
    const EDdiResult result = m_gpu->SetTarget(target, m_targetDims);
    if (result != DDI_RESULT_OK) return result;
    m_target = target;
    m_device.hasDepth = target.useDepth;
    // A texture is drawn as a whole, and the back buffer has its viewport again.
    if (IsTargetTexture())
        m_gpu->SetViewport({0, 0, m_targetDims.x, m_targetDims.y});
    else
        ApplyViewport();
    return result;
}

EDdiResult CDrvContext::Run(const DdiCmdDrawBatch& command) {
    if (IsLost()) return DDI_RESULT_DEVICE_LOST;
    if (m_gpu->HasDriverError()) return DDI_RESULT_DRIVER_ERROR;
    m_isInBatch = true;
    m_draw->DrawBatch(command);
    m_isInBatch = false;
    return DDI_RESULT_OK;
}

EDdiResult CDrvContext::Run(const DdiCmdBindShader& command) {
    if (IsLost()) return DDI_RESULT_DEVICE_LOST;
    m_isInBatch = true;
    const bool canDraw = m_draw->BindShader(command);
    m_isInBatch = false;
    return canDraw ? DDI_RESULT_OK : DDI_RESULT_FAILED;
}

EDdiResult CDrvContext::Run(const DdiCmdCopyBackBuffer& command) {
    if (IsLost()) return DDI_RESULT_DEVICE_LOST;
    ASSERT(!IsTargetTexture());
    return m_gpu->CopyBackBuffer(command.textureId);
}

// A lost device is no failure to the core, but an image without the picture is.
EDdiResult CDrvContext::Run(const DdiCmdReadBack& command) {
    return !IsLost() && m_gpu->ReadBack(*command.dest) == DDI_RESULT_OK ? DDI_RESULT_OK : DDI_RESULT_FAILED;
}

EDdiResult CDrvContext::Run(const DdiCmdPresent& command) {
    if (m_gpu) {
        if (m_gpu->HasDriverError()) InputPost(INPUT_DEVICE_ERROR);
        const bool isVisible = m_isOnScreen && m_mode != GR_MODE_HIDDEN && !m_window->IsMinimized();
        const uint32_t gamma = GetMetric(GR_METRIC_GAMMA, 0);
        const bool isContextThere =
            m_gpu->Present({.isShown = isVisible && !command.skip,
                            .waitsForScreen = GetMetric(GR_METRIC_VSYNC, 1) != 0,
                            .gamma = gamma ? static_cast<float>(gamma) / 0x10000 : 1});
        m_geosets->EndFrame();
        if (!isContextThere) DestroyGpu();
    }
    m_frameLimiter.Wait(GetMetric(GR_METRIC_FRAME_CAP, 0));
    if ((IsLost() || m_settingsAfterRestore) && !m_window->IsMinimized()) Run(DdiCmdApplySettings{});
    return DDI_RESULT_OK;
}

// Objects

EDdiResult CDrvContext::Run(const DdiCmdDestroyObject& command) {
    // The core lets the old target go even when the new one was refused.
    const bool isTarget = command.id == m_target.textureId || command.id == m_target.depthTextureId;
    if (command.type == DDI_ID_TEXTURE && isTarget) Run(BACK_BUFFER);
    if (!m_gpu) return DDI_RESULT_OK;
    switch (command.type) {
        case DDI_ID_GEOSET: m_geosets->Destroy(command.id); break;
        case DDI_ID_SHADER: m_draw->DestroyShader(command.id); break;
        case DDI_ID_TEXTURE: m_gpu->GetTextures().Destroy(command.id); break;
        default: break;
    }
    return DDI_RESULT_OK;
}

EDdiResult CDrvContext::Run(const DdiCmdUseTextures& command) {
    if (IsLost()) return DDI_RESULT_OK;
    for (uint32_t firstId = 0; uint32_t word : command.textureIds->GetWords()) {
        while (word) {
            const auto bit = static_cast<uint32_t>(std::bit_width(word) - 1);
            m_gpu->GetTextures().Use(firstId + bit);
            word ^= 1u << bit;
        }
        firstId += 32;
    }
    return DDI_RESULT_OK;
}

EDdiResult CDrvContext::Run(const DdiCmdUpdateTexture& command) {
    if (!IsLost())
        m_gpu->GetTextures().Update(command.textureId, command.rect);
    else if (m_gpu)
        m_gpu->GetTextures().Destroy(command.textureId);  // and read as a whole when it is next needed
    return DDI_RESULT_OK;
}
