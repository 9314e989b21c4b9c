#include "Engine/Gr/Device/GrDevice.h"

#include <cstring>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Engine/Gr/Device/GrDeviceObject.h"
#include "Engine/Gr/Texture/IGrTexture.h"

// Creation

// The first interface that works here; looked for once.
static EGrInterface ProbeInterface() {
    static EGrInterface s_found = GR_INTERFACE_ANY;
    if (s_found != GR_INTERFACE_ANY) return s_found;
    for (const EGrInterface interface : {GR_INTERFACE_GLES3, GR_INTERFACE_DX9}) {
        IDdiDriver* driver = DdiDriverFind(interface);
        const std::optional<GrAdapterInfo> adapter = driver ? driver->GetAdapter(0) : std::nullopt;
        if (adapter && !(adapter->caps & GR_CAPS_REFERENCE)) return s_found = interface;
    }
    return GR_INTERFACE_GLES3;
}

static IDdiDriver* FindDriver(EGrInterface& interface) {
    if (interface == GR_INTERFACE_ANY) interface = ProbeInterface();
    return DdiDriverFind(interface);
}

HGrDevice GrDeviceCreate(EGrInterface interface, uint32_t adapter, const HGrDevice& copyFrom) {
    IDdiDriver* driver = FindDriver(interface);
    if (!driver) {
        LogPrintf(LOG_ERROR, "The program has no driver for graphics interface %u", interface);
        return {};
    }
    static const DdiServices services = {GrDeviceGetServices(), IGrTextureGetServices(),
                                         IGrMaterialGetServices()};

    HGrDevice device = HandleCreate<CGrDevice>(interface, *driver);
    CGrDevice& object = *HandleGetObject(device);
    if (copyFrom) object.settings = HandleGetObject(copyFrom)->settings;
    if (!object.Send(DdiCmdCreateContext{adapter, &services})) {
        LogPrintf(LOG_ERROR, "Graphics interface %u can't draw on adapter %u", interface, adapter);
        return {};
    }
    if (!GrDeviceIsCreated()) GrDeviceSetDefault(device);
    return device;
}

EGrInterface GrDeviceGetInterface(const HGrDevice& device) { return GrDeviceResolve(device).interface; }

std::optional<GrAdapterInfo> GrDeviceGetAdapterInfo(EGrInterface interface, uint32_t adapter) {
    IDdiDriver* driver = FindDriver(interface);
    if (!driver) return {};
    return driver->GetAdapter(adapter);
}

TArray<GrDisplayMode> GrDeviceGetDisplayModes(EGrInterface interface, uint32_t adapter) {
    TArray<GrDisplayMode> modes;
    if (IDdiDriver* driver = FindDriver(interface))
        while (const auto mode = driver->GetDisplayMode(adapter, static_cast<uint32_t>(modes.Count())))
            modes.Add(*mode);
    return modes;
}

// Settings

void GrDeviceSetMode(EGrMode mode, const HGrDevice& device) { GrDeviceResolve(device).SetMode(mode, true); }

static CGrDevice& ResolveApplied(const HGrDevice& device) {
    CGrDevice& object = GrDeviceResolve(device);
    if (!object.IsInFrame()) object.ApplySettings();
    return object;
}

EGrMode GrDeviceGetMode(const HGrDevice& device) { return ResolveApplied(device).settings.mode; }

void GrDeviceSetMetric(EGrMode mode, EGrMetric metric, uint32_t value, const HGrDevice& device) {
    ASSERT(metric < GR_METRIC_ADAPTER_DEVICE);
    GrDeviceResolve(device).SetMetric(mode, metric, value, true);
}

uint32_t GrDeviceGetMetric(EGrMetric metric, const HGrDevice& device) {
    ASSERT(metric < GR_METRICS);
    return ResolveApplied(device).settings.GetMetric(metric).value_or(0);
}

uint32_t GrDeviceGetModeMetric(EGrMode mode, EGrMetric metric, const HGrDevice& device) {
    ASSERT(mode < GR_MODES && metric < GR_METRICS);
    return ResolveApplied(device).settings.metrics[mode][metric].value_or(0);
}

void GrDeviceSetTitle(std::u16string_view title, const HGrDevice& device) {
    CGrDevice& object = GrDeviceResolve(device);
    object.settings.title = StrToUtf8(title);
    object.MarkPending(DDI_SETTING_TITLE);
}

// What follows talks to the driver outside of drawing.
static CGrDevice& ResolveIdle(const HGrDevice& device) {
    CGrDevice& object = GrDeviceResolve(device);
    ASSERT(!object.IsInSubFrame());
    return object;
}

void GrDeviceDisableCaps(uint32_t caps, const HGrDevice& device) {
    GrDeviceResolve(device).Send(DdiCmdDisableCaps{caps});
}

bool GrDeviceValidate(const HGrDevice& device) { return ResolveIdle(device).ApplySettings(); }

bool GrDeviceValidateMaterial(const HGrMaterial& material, uint32_t fvf, const HGrDevice& device) {
    CGrDevice& object = GrDeviceResolve(device);
    if (object.IsInSubFrame()) object.EndSubFrame();
    if (!IGrMaterialIsUsable(material)) return false;
    const GrMaterialInfo info = IGrMaterialGetInfo(material);
    object.ApplySettings();
    IGrMaterialTouchTextures(material, object.GetId(), GrDeviceGetMetric(GR_METRIC_DETAIL, device));
    return object.Send(
        DdiCmdBindShader{info.shaderId, info.shaderFlags, info.materialId, info.materialFlags, fvf});
}

void GrDevicePreloadTextures(std::span<const HGrTexture> textures, const HGrDevice& device) {
    CGrDevice& object = GrDeviceResolve(device);
    for (const HGrTexture& texture : textures) {
        const uint32_t id = IGrTextureGetDdiId(texture);
        DdiIdTouchTextures(object.GetId(), {&id, 1});
    }
    object.Flush();
}

IWindow* GrDeviceGetWindow(const HGrDevice& device) {
    CGrDevice& object = ResolveIdle(device);
    object.ApplySettings();
    IWindow* window = nullptr;
    object.Send(DdiCmdGetWindow{&window});
    return window;
}

void GrDeviceSetCursor(const HGrTexture& texture, Coord2i hotspot, const HGrDevice& device) {
    CGrDevice& object = texture ? ResolveIdle(device) : GrDeviceResolve(device);
    object.ApplySettings();
    object.Flush();
    if (texture) IGrTextureFlush(texture);
    object.cursor = texture;
    object.queue.Add(DdiCmdSetCursor{texture ? IGrTextureGetDdiId(texture) : DDI_INVALID_ID, hotspot});
}

// Drawing

bool IGrDeviceBeginSubFrame(const HGrDevice& device) {
    CGrDevice& object = GrDeviceResolve(device);
    object.BeginSubFrame();
    return object.isTargetSet;
}

void GrDeviceClear(uint32_t flags, uint32_t color, const HGrDevice& device) {
    if (!IGrDeviceBeginSubFrame(device)) return;
    CGrDevice& object = GrDeviceResolve(device);
    if (object.debug && object.debug->ForcesColorClear()) {
        flags |= GR_CLEAR_COLOR;
        color = 0x00000080;
    }
    object.queue.Add(DdiCmdClear{flags, color});
}

void GrDeviceSetViewport(const RectF& rect, const HGrDevice& device) {
    ASSERT(rect.x0 >= 0 && rect.y0 >= 0 && rect.x1 >= rect.x0 && rect.y1 >= rect.y0 && rect.x1 <= 1 &&
           rect.y1 <= 1);
    CGrDevice& object = GrDeviceResolve(device);
    object.viewport = rect;
    object.isViewportInUse = true;
    object.queue.Add(DdiCmdSetViewport{rect, object.IsInFrame()});
    if (!object.IsInFrame()) object.MarkPending(DDI_SETTING_VIEWPORT);
}

void GrDeviceSetClipPlanes(std::span<const Plane> planes, const HGrDevice& device) {
    CGrDevice& object = GrDeviceResolve(device);
    object.clipPlanes.Assign(planes);
    object.queue.Add(DdiCmdSetClipPlanes{object.queue.Copy(planes), object.IsInFrame()});
    if (!object.IsInFrame()) object.MarkPending(DDI_SETTING_CLIP_PLANES);
}

void GrDeviceSetConstant(uint32_t constantId, const Coord4f& value, const HGrDevice& device) {
    CGrDevice& object = GrDeviceResolve(device);
    TArray<Coord4f>& constants = object.constants;
    if (constantId >= constants.Count()) constants.SetCount(constantId + 1);
    if (constants[constantId] == value) return;
    // The driver reads constants when it draws, and what was drawn so far has the old ones.
    if (object.IsInSubFrame()) object.Flush();
    constants[constantId] = value;
}

void GrDeviceSetHaze(uint32_t color, float nearDistance, float farDistance, const HGrDevice& device) {
    CGrDevice& object = GrDeviceResolve(device);
    GrHaze& haze = object.hazeStack.Top();
    haze.color = color;
    haze.nearDistance = nearDistance;
    haze.farDistance = farDistance;
    object.SendHaze();
}

void GrDeviceSetHazeRange(float start, float end, const HGrDevice& device) {
    CGrDevice& object = GrDeviceResolve(device);
    GrHaze& haze = object.hazeStack.Top();
    haze.rangeStart = start;
    haze.rangeEnd = end;
    object.SendHazeRange();
}

CGrHazeScope::CGrHazeScope(const HGrDevice& device) : m_device(&GrDeviceResolve(device)) {
    TArray<GrHaze>& stack = HandleGetObject(m_device)->hazeStack;
    stack.Add(GrHaze(stack.Top()));
}

CGrHazeScope::~CGrHazeScope() {
    CGrDevice& object = *HandleGetObject(m_device);
    object.hazeStack.Pop();
    object.SendHaze();
    object.SendHazeRange();
}

void GrDeviceSetRenderTarget(const HGrTexture& texture, bool useDepth, const HGrTexture& depthTexture,
                             const HGrDevice& device) {
    ASSERT(texture || useDepth);
    ASSERT(!depthTexture || useDepth);
    CGrDevice& object = texture || depthTexture ? ResolveIdle(device) : GrDeviceResolve(device);
    object.ApplySettings();
    const auto getId = [](const HGrTexture& target) {
        return target ? IGrTextureGetDdiId(target) : DDI_INVALID_ID;
    };
    // Sent at once: the driver must have left the old targets before they may go.
    const bool isSet = object.Send(DdiCmdSetTarget{getId(texture), getId(depthTexture), useDepth});
    object.isTargetSet = isSet || (!texture && !depthTexture);
    object.target = texture;
    object.depthTarget = depthTexture;
    object.usesDepth = useDepth;
    object.isViewportInUse = !texture;
    object.BeginSubFrame();
    if (!texture) object.EndSubFrame();
}

bool GrDeviceCopyRenderTarget(const HGrTexture& texture, const HGrDevice& device) {
    return ResolveIdle(device).Send(DdiCmdCopyBackBuffer{IGrTextureGetDdiId(texture)});
}

bool GrDeviceEndSubFrame(const HGrDevice& device) {
    CGrDevice& object = GrDeviceResolve(device);
    object.BeginSubFrame();
    return object.EndSubFrame();
}

void GrDeviceEndFrame(const HGrDevice& device) { GrDeviceResolve(device).EndFrame(); }

bool GrDeviceReadBack(const ImgView& dest, const HGrDevice& device) {
    ASSERT(!(ImgFmtClassify(dest.format) & IMG_FMT_COMPRESSED));
    CGrDevice& object = GrDeviceResolve(device);
    object.DrawOverlay();
    object.EndSubFrame();
    const uint32_t rowBytes = ImgCalcStride(dest.format, dest.dims.x);
    for (uint32_t y = 0; y < dest.dims.y; ++y)
        std::memset(dest.bits[0] + dest.strides[0] * static_cast<ptrdiff_t>(y), 0, rowBytes);
    return object.Send(DdiCmdReadBack{&dest});
}

uint32_t GrDeviceGetResetCount(const HGrDevice& device) { return GrDeviceResolve(device).resetCount; }

void GrDeviceReset(const HGrDevice& device) {
    CGrDevice& object = GrDeviceResolve(device);
    object.Flush();
    const DdiCommand reset = DdiCmdReset{};
    object.queue.GetDriver().Execute(object.GetId(), {&reset, 1});
    ++object.resetCount;
}

// Debug modes

void GrDeviceSetDebugMode(EGrDebug mode, const HGrDevice& device) {
    ASSERT(mode < GR_DEBUGS);
    CGrDevice& object = GrDeviceResolve(device);
    if (mode == object.debugMode) return;
    // What was drawn so far may need the old mode's materials.
    object.EndSubFrame();
    object.debugMode = mode;
    object.debug = CGrDebug::Create(mode);
}

EGrDebug GrDeviceGetDebugMode(const HGrDevice& device) { return GrDeviceResolve(device).debugMode; }

bool IGrDeviceIsDebug(uint32_t deviceId) {
    return DdiIdGet<CGrDevice>(DDI_ID_DEVICE, deviceId).debug != nullptr;
}

void IGrDeviceSubstituteDebug(uint32_t deviceId, DdiDraw& draw) {
    DdiIdGet<CGrDevice>(DDI_ID_DEVICE, deviceId).debug->Substitute(draw);
}

// For other modules

uint32_t IGrDeviceGetId(const HGrDevice& device) { return GrDeviceResolve(device).GetId(); }

uint32_t IGrDeviceGetDetailLevel(uint32_t deviceId) {
    return DdiIdGet<CGrDevice>(DDI_ID_DEVICE, deviceId).settings.GetMetric(GR_METRIC_DETAIL).value_or(3);
}

std::array<float, GR_LAYERS>& IGrDeviceGetLayerTriangles(uint32_t deviceId) {
    return DdiIdGet<CGrDevice>(DDI_ID_DEVICE, deviceId).layerTriangles;
}
