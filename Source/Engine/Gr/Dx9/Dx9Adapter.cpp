#include "Engine/Gr/Dx9/Dx9Adapter.h"

#include "Base/Os/Crash.h"
#include "Base/Rtl/Format.h"
#include "Engine/Gr/Shader/ShaderCode.h"

namespace {

constexpr uint32_t MIB = 1 << 20;
constexpr uint32_t CAPS_DIRECT3D = 0x8000000;  // every adapter of this driver has it
constexpr uint32_t CONSTANTS_MIN = 96;         // of vertex shaders
constexpr uint32_t FIRST_BONE_REGISTER = SHADER_CONSTANTS_END - 3 * SHADER_BONES_MAX;
constexpr uint32_t VERSION_1_1 = 0x101;
// Indexed by GR_METRIC_ANTIALIAS.
constexpr uint32_t SAMPLES[] = {D3D_MULTISAMPLE_NONE, 2, 3, 4, 8};
constexpr uint32_t SAMPLE_CAPS[] = {0, GR_CAPS_SAMPLES_2, GR_CAPS_SAMPLES_3, GR_CAPS_SAMPLES_4,
                                    GR_CAPS_SAMPLES_8};

constexpr uint32_t When(bool holds, uint32_t caps) { return holds ? caps : 0; }

uint32_t GetAnisotropy(const Dx9Adapter& adapter, const D3dCaps& caps) {
    if (adapter.Has(COMPAT_NO_ANISOTROPY) || caps.maxAnisotropy < 4) return 1;
    return std::bit_floor(std::min(caps.maxAnisotropy, 16u));
}

uint32_t GetShaderCaps(const Dx9Adapter& adapter, const D3dCaps& caps) {
    const uint32_t pixel = caps.pixelShaderVersion;
    const bool hasVertexShaders = caps.vertexShaderVersion >= VERSION_1_1 && pixel >= VERSION_1_1 &&
                                  !adapter.Has(COMPAT_NO_VERTEX_SHADERS);
    return When(pixel >= VERSION_1_1 && !adapter.Has(COMPAT_NO_PIXEL_SHADERS), GR_CAPS_PIXEL_SHADER_1_1) |
           When(pixel >= 0x104, GR_CAPS_PIXEL_SHADER_1_4) | When(pixel >= 0x200, GR_CAPS_PIXEL_SHADER_2_0) |
           When(pixel >= 0x300, GR_CAPS_PIXEL_SHADER_3_0) |
           When(hasVertexShaders, GR_CAPS_VERTEX_SHADER_1_1 | GR_CAPS_VERTEX_SHADERS_USABLE);
}

uint32_t GetCaps(const Dx9Adapter& adapter, const D3dCaps& caps) {
    const uint32_t anisotropy = GetAnisotropy(adapter, caps);
    return CAPS_DIRECT3D | GR_CAPS_CURSOR | GR_CAPS_HARDWARE | GetShaderCaps(adapter, caps) |
           When(caps.hasHardwareTransform, GR_CAPS_HARDWARE_TRANSFORM) |
           When(caps.hasFullScreenGamma, GR_CAPS_GAMMA) | When(anisotropy >= 4, GR_CAPS_ANISOTROPY_4) |
           When(anisotropy >= 8, GR_CAPS_ANISOTROPY_8) | When(anisotropy >= 16, GR_CAPS_ANISOTROPY_16) |
           When(caps.hasLinearMipFilter, GR_CAPS_MIP_FILTER) | When(caps.hasCubeMipmaps, GR_CAPS_CUBE_MIPS) |
           When(caps.takesAnyTextureSize, GR_CAPS_ANY_TEXTURE_SIZE);
}

DrvLimits GetLimits(const Dx9Adapter& adapter, const D3dCaps& caps) {
    const uint32_t constants = std::clamp(caps.maxVertexConstants, CONSTANTS_MIN, D3D_VERTEX_CONSTANTS);
    return {
        .vendorId = adapter.identifier.vendorId,
        .modelId = adapter.identifier.deviceId,
        .familyLevels = adapter.compat.familyLevels,
        .textureSize = caps.maxTextureSize,
        .anisotropy = GetAnisotropy(adapter, caps),
        .stageCount = std::min(caps.maxBlendStages, caps.maxSimultaneousTextures),
        .pixelVersion = static_cast<uint16_t>(caps.pixelShaderVersion),
        .vertexVersion = static_cast<uint16_t>(caps.vertexShaderVersion),
        .boneLimit = (constants - FIRST_BONE_REGISTER) / 3,
        .omniLightsMin = 0,
        .skinsGeosets = adapter.caps & GR_CAPS_VERTEX_SHADER_1_1 && !adapter.Has(COMPAT_SOFTWARE_SKINNING),
        .hasInstances = false,
        .mixesBuffers = false,
        .hasBaseVertex = true,
        .hasBumpStages = !adapter.Has(COMPAT_NO_BUMP_STAGES),
        .hasHazeHeight = !adapter.Has(COMPAT_NO_HAZE_HEIGHT),
        .blendsMips = caps.hasLinearMipFilter,
        .drawsInWindows = !adapter.Has(COMPAT_FULL_SCREEN_ONLY)};
}

// Some adapters name no count of samples, only qualities.
void FindQualities(const CDirect3d& d3d, Dx9Adapter& adapter) {
    uint32_t count = 0;
    if (d3d.CheckMultisample(adapter.ordinal, D3D_MULTISAMPLE_NONMASKABLE, count) != D3D_OK) return;
    constexpr uint32_t FINE_VENDOR = 0x10DE;  // whose second quality lies between two and four samples
    constexpr uint32_t FINE[] = {0, 0, 1, 2, 2}, USUAL[] = {0, 0, 0, 1, 1};
    const bool isFine = adapter.identifier.vendorId == FINE_VENDOR;
    adapter.caps |= GR_CAPS_SAMPLES_2 | When(isFine && count >= 1, GR_CAPS_SAMPLES_3) |
                    When(count >= (isFine ? 2 : 1), GR_CAPS_SAMPLES_4);
    for (size_t level = 1; level < adapter.multisamples.size(); ++level)
        adapter.multisamples[level] = {D3D_MULTISAMPLE_NONMASKABLE,
                                       std::min((isFine ? FINE : USUAL)[level], std::max(count, 1u) - 1)};
}

// The player's setting may stem from another adapter, and no device can be made with what this one lacks.
void FindMultisamples(const CDirect3d& d3d, Dx9Adapter& adapter) {
    for (size_t level = 1; level < adapter.multisamples.size(); ++level) {
        uint32_t qualities = 0;
        const bool isThere = d3d.CheckMultisample(adapter.ordinal, SAMPLES[level], qualities) == D3D_OK;
        adapter.multisamples[level] =
            isThere ? D3dMultisample{SAMPLES[level]} : adapter.multisamples[level - 1];
        adapter.caps |= When(isThere, SAMPLE_CAPS[level]);
    }
    if (!(adapter.caps & (GR_CAPS_SAMPLES_2 | GR_CAPS_SAMPLES_3 | GR_CAPS_SAMPLES_4)))
        FindQualities(d3d, adapter);
}

std::optional<Dx9Adapter> ReadAdapter(CDirect3d& d3d, uint32_t ordinal) {
    D3dCaps caps;
    if (d3d.GetCaps(ordinal, caps) != D3D_OK || !caps.hasHardwareRasterization) return {};
    Dx9Adapter adapter = {.ordinal = ordinal, .identifier = d3d.GetIdentifier(ordinal)};
    adapter.compat = Dx9CompatFind(adapter.identifier);
    // Nothing on this system tells how much there is.
    adapter.videoMemory = (adapter.Has(COMPAT_MEMORY_64_MIB)   ? 64
                           : adapter.Has(COMPAT_MEMORY_16_MIB) ? 16
                                                               : 512) *
                          MIB;
    if (adapter.Has(COMPAT_SOFTWARE_VERTEX_SHADERS)) {
        ASSERT(adapter.Has(COMPAT_DISABLE_HARDWARE_VERTEX_PROCESSING));
        caps.vertexShaderVersion = VERSION_1_1;
        caps.hasHardwareTransform = true;
    }
    adapter.caps = GetCaps(adapter, caps);
    adapter.limits = GetLimits(adapter, caps);
    if (!adapter.Has(COMPAT_NO_MULTISAMPLING)) FindMultisamples(d3d, adapter);
    return adapter;
}

uint32_t GetVersionPart(const Dx9Adapter& adapter, uint32_t index) {
    return static_cast<uint16_t>(adapter.identifier.driverVersion >> (48 - 16 * index));
}

void ReportAdapter(const Dx9Adapter& adapter) {
    const D3dIdentifier& identifier = adapter.identifier;
    EdPrintSection(
        "GPU",
        StrPrintf("%04x:%04x %s %s, %u MB, driver %u.%u.%u.%u%s", identifier.vendorId, identifier.deviceId,
                  adapter.compat.vendorName, identifier.description, adapter.videoMemory / MIB,
                  GetVersionPart(adapter, 0), GetVersionPart(adapter, 1), GetVersionPart(adapter, 2),
                  GetVersionPart(adapter, 3), adapter.Has(COMPAT_UNSUPPORTED) ? " (unsupported)" : ""));
}

}  // namespace

std::shared_ptr<Dx9Binding> Dx9Load(CD3dMachine& machine) {
    auto binding = std::make_shared<Dx9Binding>();
    binding->d3d = D3dCreate(machine);
    if (!binding->d3d) return nullptr;
    for (uint32_t ordinal = 0; ordinal < binding->d3d->GetAdapterCount(); ++ordinal) {
        const std::optional<Dx9Adapter> adapter = ReadAdapter(*binding->d3d, ordinal);
        if (!adapter) continue;
        if (!ordinal) ReportAdapter(*adapter);
        binding->adapters.Add(*adapter);
    }
    return binding;
}

std::string Dx9Describe(const Dx9Adapter& adapter) {
    return StrPrintf(
        "VendorId    = 0x%04x\r\nDeviceId    = 0x%04x\r\nVersion     = %u.%u.%04u.%04u\r\nDescription = "
        "%s\r\n"
        "Compat      = 0x%08x\r\nVidMem      = %u MB\r\n",
        adapter.identifier.vendorId, adapter.identifier.deviceId, GetVersionPart(adapter, 0),
        GetVersionPart(adapter, 1), GetVersionPart(adapter, 2), GetVersionPart(adapter, 3),
        adapter.identifier.description, adapter.compat.flags, adapter.videoMemory / MIB);
}
