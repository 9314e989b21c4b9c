#include "Engine/Gr/Device/GrDeviceObject.h"

#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Time.h"
#include "Engine/Gr/Texture/IGrTexture.h"

static std::array<GrStep, GR_STEPS> s_steps{};
static uint32_t s_deviceCount;
static CGrDevice* s_default;

CGrDevice& GrDeviceResolve(const HGrDevice& device) {
    CGrDevice* object = device ? HandleGetObject(device) : s_default;
    ASSERT(object);
    return *object;
}

void GrDeviceSetDefault(const HGrDevice& device) { s_default = &GrDeviceResolve(device); }

bool GrDeviceIsCreated() { return s_default != nullptr; }

void IGrDeviceRegisterStep(EGrStep step, GrStep function) { s_steps[step] = function; }

uint32_t IGrDeviceGetCount() { return s_deviceCount; }

static void RunStep(EGrStep step, uint32_t deviceId) {
    if (s_steps[step]) s_steps[step](deviceId);
}

CGrFrameTime::Times CGrFrameTime::Step() {
    const uint64_t now = TimeGetFileTime();
    const float ms = static_cast<float>(now - m_lastFrame) / 10'000;
    m_lastFrame = now;

    // Short frames are evened out, and what that holds back is made up for later.
    const float seconds = ms / 1000;
    float shown;
    if (seconds < 0.25f) {
        s_smooth += (seconds - s_smooth) * 0.125f;
        shown = s_smooth + s_carry * 0.125f;
        s_carry += seconds - shown;
    } else {
        shown = seconds + s_carry;
        s_carry = 0;
    }
    return {ms, shown * 1000};
}

CGrDevice::CGrDevice(EGrInterface interface, IDdiDriver& driver)
    : CGrIdObject(DDI_ID_DEVICE), interface(interface), queue(GetId(), driver) {
    ASSERT(!PropContextGet() || PropIsInteractive());
    ++s_deviceCount;
    for (auto& metrics : settings.metrics) metrics[GR_METRIC_DETAIL] = 3;
    constexpr uint32_t blue = 0xFF4040FF, yellow = 0xFFFFFF00;
    m_frameTimeGraph = GrPerfGraphCreate(
        u"Frame Time (ms)", std::array<GrPerfSeries, 2>{{{u"Time", blue}, {u"Smooth time", yellow}}}, 0, 100);
}

CGrDevice::~CGrDevice() {
    EndSubFrame();
    RunStep(GR_STEP_FRAME_FONTS, GetId());
    Send(DdiCmdDestroyContext{});
    if (s_default == this) s_default = nullptr;
    if (--s_deviceCount) return;
    RunStep(GR_STEP_LAST_DEVICE_CAMERAS, GetId());
    RunStep(GR_STEP_LAST_DEVICE_FONT_RAMPS, GetId());
}

bool CGrDevice::Flush() {
    IGrTextureFlushDirty();
    return queue.Flush();
}

void CGrDevice::BeginSubFrame() {
    m_inFrame = true;
    if (m_inSubFrame) return;
    ApplySettings();
    m_inSubFrame = true;
}

bool CGrDevice::EndSubFrame() {
    if (!m_inSubFrame) return true;
    const bool succeeded = Flush() && isTargetSet;
    RunStep(GR_STEP_SUB_FRAME_MODELS, GetId());
    RunStep(GR_STEP_SUB_FRAME_LIGHTS, GetId());
    m_inSubFrame = false;
    return succeeded;
}

void CGrDevice::DrawOverlay() {
    if (debugMode != GR_DEBUG_PERF || target || this != s_default) return;
    if (IGrPerfOverlay* overlay = GrPerfGetOverlay()) overlay->Draw();
}

void CGrDevice::EndFrame() {
    const CGrFrameTime::Times times = m_frameTime.Step();
    GrPerfGraphSetValues(m_frameTimeGraph, std::array{times.ms, times.smoothMs});
    DrawOverlay();
    BeginSubFrame();
    queue.Add(DdiCmdPresent{.skip = std::exchange(m_wasReset, false)});
    EndSubFrame();
    m_inFrame = false;

    RunStep(GR_STEP_FRAME_FONTS, GetId());
    RunStep(GR_STEP_FRAME_LIGHTS, GetId());
    GrPerfEndFrame();
    IGrTextureResetUpdates();
    IGrMaterialPollLoads();
    IGrTextureEndFrame();
    IGrTextureCubeEndFrame();
    RunStep(GR_STEP_FRAME_FONT_RAMPS, GetId());
}

bool CGrDevice::ApplySettings() {
    if (!m_pending) return true;
    // The driver may mark further ones meanwhile.
    const uint32_t pending = std::exchange(m_pending, 0);
    const bool succeeded = Send(DdiCmdApplySettings{pending});
    if (!succeeded) m_pending |= pending;
    return succeeded;
}

void CGrDevice::SetMode(EGrMode mode, bool markPending) {
    ASSERT(mode < GR_MODES);
    if (mode == settings.mode) return;
    settings.mode = mode;
    if (markPending) m_pending = DDI_SETTINGS_NEW_MODE;
}

static uint32_t GetMetricSettings(EGrMetric metric) {
    switch (metric) {
        case GR_METRIC_COLOR_BITS: return DDI_SETTING_COLOR_BITS;
        case GR_METRIC_1: return DDI_SETTING_METRIC_1;
        case GR_METRIC_DIALOG_BOX: return DDI_SETTING_DIALOG_BOX;
        case GR_METRIC_FRAME_CAP: return DDI_SETTING_FRAME_CAP;
        case GR_METRIC_GAMMA: return DDI_SETTING_GAMMA;
        case GR_METRIC_ANTIALIAS: return DDI_SETTING_ANTIALIAS;
        case GR_METRIC_WINDOW_X:
        case GR_METRIC_WINDOW_Y: return DDI_SETTING_WINDOW_POSITION;
        case GR_METRIC_REFRESH_RATE:
        case GR_METRIC_VSYNC: return DDI_SETTING_REFRESH_RATE;
        case GR_METRIC_DETAIL: return DDI_SETTING_SHADER_DETAIL;
        case GR_METRIC_WIDTH:
        case GR_METRIC_HEIGHT: return DDI_SETTING_SIZE;
        case GR_METRIC_TEXTURE_FILTER: return DDI_SETTING_TEXTURE_FILTER;
        case GR_METRIC_TEXTURE_DETAIL: return DDI_SETTING_TEXTURE_DETAIL;
        case GR_METRIC_MIP_FILTER: return DDI_SETTING_MIP_FILTER;
        case GR_METRIC_WINDOW_STYLE:
            return DDI_SETTING_WINDOW_STYLE | DDI_SETTING_SIZE | DDI_SETTING_WINDOW_POSITION;
        default: return 0;
    }
}

void CGrDevice::SetMetric(EGrMode mode, EGrMetric metric, uint32_t value, bool markPending) {
    ASSERT(mode < GR_MODES && metric < GR_METRICS);
    settings.metrics[mode][metric] = value;
    if (markPending && mode == settings.mode) m_pending |= GetMetricSettings(metric);
}

void CGrDevice::NotifyReset() {
    ++resetCount;
    m_wasReset = true;
}

void CGrDevice::SendHaze() {
    const GrHaze& haze = hazeStack.Top();
    queue.Add(DdiCmdSetHaze{haze.color, haze.nearDistance, haze.farDistance, m_inFrame});
    if (!m_inFrame) MarkPending(DDI_SETTING_HAZE);
}

void CGrDevice::SendHazeRange() {
    const GrHaze& haze = hazeStack.Top();
    queue.Add(DdiCmdSetHazeRange{haze.rangeStart, haze.rangeEnd, m_inFrame});
    if (!m_inFrame) MarkPending(DDI_SETTING_HAZE);
}
