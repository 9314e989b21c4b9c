#include "Engine/Gr/Gles3/Gles3Driver.h"

#include <cstdlib>
#include <filesystem>

#include "Base/Os/Crash.h"
#include "Base/Os/Exe.h"
#include "Base/Rtl/Format.h"
#include "Engine/Gr/Gles3/Gles3Context.h"
#include "Engine/Gr/Gles3/Gles3Gpu.h"

namespace {

constexpr uint32_t CAPS = GR_CAPS_CUBE_MIPS | GR_CAPS_MIP_FILTER | GR_CAPS_GAMMA | GR_CAPS_CURSOR |
                          GR_CAPS_HARDWARE | GR_CAPS_HARDWARE_TRANSFORM | GR_CAPS_ANY_TEXTURE_SIZE |
                          GR_CAPS_PIXEL_SHADER_1_1 | GR_CAPS_PIXEL_SHADER_1_4 | GR_CAPS_PIXEL_SHADER_2_0 |
                          GR_CAPS_PIXEL_SHADER_3_0 | GR_CAPS_RENDER_TARGETS | GR_CAPS_RENDER_TARGET_ALPHA |
                          GR_CAPS_DEPTH_TEXTURES | GR_CAPS_STENCIL | GR_CAPS_VERTEX_SHADERS_USABLE |
                          GR_CAPS_VERTEX_SHADER_1_1 | 0x4000000;
constexpr uint64_t MIB = 1 << 20;

const char* GetText(GLenum name) { return reinterpret_cast<const char*>(glGetString(name)); }

// 0 when neither the context nor the system tells.
uint64_t AskVideoMemory() {
    if (!Gles3HasExtension("GL_NVX_gpu_memory_info")) return OsGetVideoMemory();
    constexpr GLenum DEDICATED_VIDEO_MEMORY_KIB = 0x9047;
    GLint kiB = 0;
    glGetIntegerv(DEDICATED_VIDEO_MEMORY_KIB, &kiB);
    return static_cast<uint64_t>(std::max(kiB, 0)) * 1024;
}

uint32_t GetSampleCaps() {
    GLint samples = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &samples);
    uint32_t caps = 0;
    if (samples >= 2) caps |= GR_CAPS_SAMPLES_2;
    if (samples >= 3) caps |= GR_CAPS_SAMPLES_3;
    if (samples >= 4) caps |= GR_CAPS_SAMPLES_4;
    if (samples >= 8) caps |= GR_CAPS_SAMPLES_8;
    return caps;
}

uint32_t GetAnisotropyCaps() {
    const uint32_t anisotropy = Gles3GetMaxAnisotropy();
    return (anisotropy >= 4 ? GR_CAPS_ANISOTROPY_4 : 0u) | (anisotropy >= 8 ? GR_CAPS_ANISOTROPY_8 : 0u) |
           (anisotropy >= 16 ? GR_CAPS_ANISOTROPY_16 : 0u);
}

// Without a GPU, whoever draws also transforms the vertices. Mesa can do that on a thread of its own, and the
// interactive thread gets on with the next frame. The environment may change only while no other thread reads
// it, so this happens before main().
[[maybe_unused]] const bool s_drawsOnOtherThread = [] {
    std::error_code ignored;
    if (std::filesystem::exists("/dev/dri/renderD128", ignored)) return false;
    setenv("mesa_glthread", "true", false);
    setenv("MESA_DEBUG", "silent", false);  // or it would mention the above on the terminal
    return true;
}();

}  // namespace

uint64_t Gles3GetVideoMemory(std::string_view renderer, uint64_t toldBytes) {
    if (Gles3IsSoftware(renderer)) return DRV_SOFTWARE_VIDEO_MEMORY;
    return toldBytes ? toldBytes : 1024 * MIB;
}

std::optional<GrAdapterInfo> CGles3Driver::GetAdapter(uint32_t adapter) {
    if (adapter) return {};
    if (!m_adapter) {
        const auto context = CGles3Context::Create(nullptr);
        if (!context) return {};
        const char* renderer = GetText(GL_RENDERER);
        // What only stands in for a GPU is taken when nothing else draws.
        const uint32_t standIn = Gles3IsSoftware(renderer) ? GR_CAPS_REFERENCE : 0u;
        m_adapter = GrAdapterInfo{.name = renderer,
                                  .caps = CAPS | GetSampleCaps() | GetAnisotropyCaps() | standIn,
                                  .videoMemory = Gles3GetVideoMemory(renderer, AskVideoMemory())};
    }
    return m_adapter;
}

std::optional<GrDisplayMode> CGles3Driver::GetDisplayMode(uint32_t adapter, uint32_t index) {
    const TArray<WindowDisplayMode> modes = adapter ? TArray<WindowDisplayMode>() : WindowGetDisplayModes(0);
    if (index >= modes.Count()) return {};
    return GrDisplayMode{modes[index].size, modes[index].colorBits, modes[index].refreshRate};
}

std::unique_ptr<IDrvGpu> CGles3Driver::CreateGpu(const DrvDevice& device, IWindow* window) {
    auto context = CGles3Context::Create(window);
    if (!context) return nullptr;
    EdPrintSection("GPU", StrPrintf("%s, %s, %u MB", GetText(GL_RENDERER), GetText(GL_VERSION),
                                    Gles3GetVideoMemory(GetText(GL_RENDERER), AskVideoMemory()) / MIB));
    return std::make_unique<CGles3Gpu>(device, std::move(context));
}
