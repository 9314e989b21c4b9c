#include "Platform/Direct3d/D3dSoftDevice.h"

#include "Base/Os/Window/Window.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"
#include "Platform/Direct3d/D3dFormat.h"

namespace {

constexpr uint32_t SIZE_MAX_PIXELS = 8192;  // the limit of the rasterizer's integers

D3dGammaRamp MakeLinearRamp() {
    D3dGammaRamp ramp;
    for (uint32_t i = 0; i < ramp.red.size(); ++i)
        ramp.red[i] = ramp.green[i] = ramp.blue[i] = static_cast<uint16_t>(i * 0x101);
    return ramp;
}

// Whether the ramp is linear. The window uses only the upper eight bits of each entry.
bool ChangesNothing(const D3dGammaRamp& ramp) {
    for (uint32_t i = 0; i < ramp.red.size(); ++i)
        if (ramp.red[i] >> 8 != i || ramp.green[i] >> 8 != i || ramp.blue[i] >> 8 != i) return false;
    return true;
}

uint64_t GetBytes(const D3dSurfaceDesc& desc) { return D3dFormatGetBytes(desc.format, desc.size); }

template <class Shader>
TD3dMade<Shader> MakeShader(CD3dMachine& machine, ED3dCall call, std::span<const uint32_t> tokens,
                            const D3dCaps& caps) {
    const uint32_t version = tokens.empty() ? 0 : tokens[0] & 0xFFFF;
    D3D_TRY(machine.Enter({call, {version, static_cast<uint32_t>(tokens.size())}}));
    auto shader = Shader::Create(tokens, caps);
    if (shader) return *shader;
    LogPrintfThrottled(LOG_DEBUG, "The renderer refuses a shader: %s", shader.Error());
    return D3D_INVALID_CALL;
}

}  // namespace

CD3dSoftDevice::CD3dSoftDevice(CD3dMachine& machine, uint32_t adapter, uint32_t behavior)
    : m_machine(machine),
      m_adapter(adapter),
      m_behavior(behavior),
      m_memory(std::make_shared<D3dMemory>(D3dMemory{machine, &m_renderer})),
      m_renderer(machine.threads ? machine.threads : std::max(std::thread::hardware_concurrency(), 1u)) {}

CD3dSoftDevice::~CD3dSoftDevice() {
    DropManaged();
    m_renderer.Finish();
    m_memory->renderer = nullptr;
}

ED3dResult CD3dSoftDevice::Start(const D3dPresentation& presentation) {
    if (m_machine.IsScreenTaken()) return D3D_DEVICE_LOST;
    const D3dSurfaceDesc color = {presentation.size, presentation.format, D3D_USAGE_RENDER_TARGET,
                                  D3D_POOL_DEFAULT, presentation.multisample};
    D3dSurfaceDesc depth = color;
    depth.format = presentation.depthFormat, depth.usage = D3D_USAGE_DEPTH_STENCIL;
    D3D_TRY(CheckSurface(color));
    D3D_TRY(CheckSurface(depth));

    m_renderer.Finish();
    m_unshown = nullptr;
    m_state = {};
    m_snapshots.clear();
    m_isInScene = false;
    DropManaged();
    if (!HoldsOnlyItsOwn()) return D3D_INVALID_CALL;
    const uint64_t freed =
        m_backBuffer ? GetBytes(m_backBuffer->GetDesc()) + GetBytes(m_ownDepth->GetDesc()) : 0;
    if (m_machine.GetUsedVideoMemory() - freed + GetBytes(color) + GetBytes(depth) > m_machine.videoMemory)
        return D3D_OUT_OF_VIDEO_MEMORY;

    m_backBuffer = m_ownDepth = nullptr;
    m_state.target = m_backBuffer = std::static_pointer_cast<CD3dSurface>(MakeSurface(color).object);
    m_state.depth = m_ownDepth = std::static_pointer_cast<CD3dSurface>(MakeSurface(depth).object);
    m_state.viewport = {0, 0, static_cast<int32_t>(color.size.x), static_cast<int32_t>(color.size.y)};
    if (presentation.isLockable) m_backBuffer->AllowLocks();
    m_presentation = presentation;
    m_gamma = MakeLinearRamp();
    m_losses = m_machine.GetLosses();
    m_needsReset = false;
    return D3D_OK;
}

// Whether nobody else holds objects in the default pool.
bool CD3dSoftDevice::HoldsOnlyItsOwn() const {
    return !m_backBuffer ||
           (m_memory->defaultPoolCount == 2 && m_backBuffer.use_count() == 1 && m_ownDepth.use_count() == 1);
}

ED3dResult CD3dSoftDevice::TestCooperativeLevel() {
    if (!IsLost()) return D3D_OK;
    return m_machine.IsScreenTaken() ? D3D_DEVICE_LOST : D3D_DEVICE_NOT_RESET;
}

ED3dResult CD3dSoftDevice::Reset(const D3dPresentation& presentation) {
    m_needsReset = true;
    D3D_TRY(m_machine.Enter({D3D_CALL_RESET,
                             {presentation.size.x, presentation.size.y, presentation.depthFormat,
                              presentation.multisample.type}}));
    return Start(presentation);
}

ED3dResult CD3dSoftDevice::Present() {
    D3D_TRY(m_machine.Enter({D3D_CALL_PRESENT}));
    if (IsLost()) return D3D_DEVICE_LOST;
    if (m_isInScene) return D3D_INVALID_CALL;
    DropIdleImages();
    if (!m_presentation.window || !m_machine.draws) return D3D_OK;
    Frame& next = m_frames[m_unshown == &m_frames[0]];
    CopyFrame(next);
    // Normally a frame is shown one frame later, so that the next one can be prepared while it is drawn. If
    // the caller had to wait anyway, there is time to finish this frame now, and the player sees it sooner.
    const bool hadTime = m_pace.HadTime();
    if (m_unshown) ShowFrame();
    m_unshown = &next;
    if (hadTime) ShowFrame();
    m_pace.Begin();
    return D3D_OK;
}

// Checks a few textures in each frame, so that none takes long.
void CD3dSoftDevice::DropIdleImages() {
    constexpr uint32_t LOOKS = 8;
    m_memory->frameMs = TimeGetMs();
    const TArray<CD3dTexture*>& textures = m_memory->managed;
    for (uint32_t i = 0; i < LOOKS && !textures.IsEmpty(); ++i)
        textures[++m_looks % textures.Count()]->DropIdleImage();
}

void CD3dSoftDevice::CopyFrame(Frame& frame) {
    const SoftPlane plane = m_backBuffer->GetTarget().plane;
    frame.size = plane.size;
    frame.pixels.Clear();  // avoids copying the old pixels if the array grows
    frame.pixels.SetCountRaw(size_t{plane.size.x} * plane.size.y);
    const std::shared_ptr<const D3dGammaRamp> gamma =
        ChangesNothing(m_gamma) ? nullptr : std::make_shared<D3dGammaRamp>(m_gamma);
    const auto copy = [plane, gamma, shown = frame.pixels.data()](uint32_t first, uint32_t end) {
        const auto correct = [&](uint32_t color) -> uint32_t {
            return gamma->red[color >> 16 & 0xFF] >> 8 << 16 | gamma->green[color >> 8 & 0xFF] >> 8 << 8 |
                   gamma->blue[color & 0xFF] >> 8;
        };
        for (uint32_t y = first; y < end; ++y) {
            const std::span<const uint32_t> row(plane.GetRow(y), plane.size.x);
            if (gamma)
                std::ranges::transform(row, shown + y * row.size(), correct);
            else
                std::ranges::copy(row, shown + y * row.size());
        }
    };
    frame.job = m_renderer.AddForRows(plane.size.y, copy);
}

void CD3dSoftDevice::ShowFrame() {
    const Frame& frame = *std::exchange(m_unshown, nullptr);
    m_renderer.Wait(frame.job);
    if (const auto shown = m_presentation.window->ShowPixels(frame.pixels, frame.size); !shown)
        LogPrintfThrottled(LOG_ERROR, "%s", shown.Error());
}

D3dDisplayMode CD3dSoftDevice::GetDisplayMode() const {
    D3dDisplayMode mode = D3dAdapterGetDesktopMode(GetAdapter());
    if (m_presentation.isWindowed) return mode;
    return {m_presentation.size, m_presentation.refreshRate ? m_presentation.refreshRate : mode.refreshRate,
            m_presentation.format};
}

ED3dResult CD3dSoftDevice::SetDialogBoxMode(bool isOn) {
    D3D_TRY(m_machine.Enter({D3D_CALL_SET_DIALOG_BOX_MODE, {isOn}}));
    return isOn && !m_presentation.isLockable ? D3D_INVALID_CALL : D3D_OK;
}

void CD3dSoftDevice::SetGammaRamp(const D3dGammaRamp& ramp) {
    if (m_machine.Enter({D3D_CALL_SET_GAMMA_RAMP}) == D3D_OK) m_gamma = ramp;
}

ED3dResult CD3dSoftDevice::CheckSurface(const D3dSurfaceDesc& desc) const {
    if (!desc.size.x || !desc.size.y || std::max(desc.size.x, desc.size.y) > SIZE_MAX_PIXELS ||
        (desc.usage != D3D_USAGE_PLAIN && desc.pool != D3D_POOL_DEFAULT))
        return D3D_INVALID_CALL;
    const bool isOffered =
        D3dAdapterServes(GetAdapter(), desc.format, desc.usage) &&
        desc.multisample.quality < D3dAdapterGetQualities(GetAdapter(), desc.multisample.type);
    return isOffered ? D3D_OK : D3D_NOT_AVAILABLE;
}

TD3dMade<ID3dSurface> CD3dSoftDevice::MakeSurface(const D3dSurfaceDesc& desc) {
    const auto [texture, result] =
        CD3dTexture::Create(m_memory, {desc.size, 1, desc.format, desc.usage, desc.pool}, desc.multisample);
    if (!texture) return result;
    return texture->GetSurface(0, 0);
}

TD3dMade<ID3dTexture> CD3dSoftDevice::CreateTexture(const D3dTextureDesc& desc) {
    const auto [width, height] = desc.size;
    D3D_TRY(m_machine.Enter({D3D_CALL_CREATE_TEXTURE, {width, height, desc.format, desc.usage, desc.pool}}));
    D3D_TRY(CheckSurface({desc.size, desc.format, desc.usage, desc.pool}));
    const D3dCaps& caps = GetAdapter().caps;
    const uint32_t longer = std::max(width, height);
    if (longer > caps.maxTextureSize || !desc.levels || desc.levels > std::bit_width(longer) ||
        (!caps.takesAnyTextureSize && !(std::has_single_bit(width) && std::has_single_bit(height))) ||
        (desc.isCube && (width != height || (desc.levels > 1 && !caps.hasCubeMipmaps))) ||
        (desc.usage == D3D_USAGE_DEPTH_STENCIL && desc.format != D3D_FORMAT_INTZ))
        return D3D_INVALID_CALL;
    if (desc.pool == D3D_POOL_DEFAULT && IsLost()) return D3D_DEVICE_LOST;
    const auto [texture, result] = CD3dTexture::Create(m_memory, desc);
    if (!texture) return result;
    return std::shared_ptr<ID3dTexture>(texture);
}

TD3dMade<ID3dSurface> CD3dSoftDevice::CreateSurface(const D3dSurfaceDesc& desc) {
    D3D_TRY(m_machine.Enter(
        {D3D_CALL_CREATE_SURFACE, {desc.size.x, desc.size.y, desc.format, desc.usage, desc.pool}}));
    D3D_TRY(CheckSurface(desc));
    if (desc.pool == D3D_POOL_MANAGED) return D3D_INVALID_CALL;
    if (desc.pool == D3D_POOL_DEFAULT && IsLost()) return D3D_DEVICE_LOST;
    return MakeSurface(desc);
}

TD3dMade<ID3dBuffer> CD3dSoftDevice::CreateBuffer(const D3dBufferDesc& desc) {
    D3D_TRY(m_machine.Enter({D3D_CALL_CREATE_BUFFER, {desc.kind, desc.bytes, desc.pool}}));
    if (!desc.bytes) return D3D_INVALID_CALL;
    std::unique_ptr<CD3dClaim> claim;
    if (desc.pool == D3D_POOL_DEFAULT) {
        if (IsLost()) return D3D_DEVICE_LOST;
        if (!(claim = CD3dClaim::Take(m_memory, desc.pool, desc.bytes))) return D3D_OUT_OF_VIDEO_MEMORY;
    }
    return std::shared_ptr<ID3dBuffer>(std::make_shared<CD3dBuffer>(m_machine, desc, std::move(claim)));
}

TD3dMade<CD3dDeclaration> CD3dSoftDevice::CreateDeclaration(std::span<const D3dVertexElement> elements) {
    D3D_TRY(m_machine.Enter({D3D_CALL_CREATE_DECLARATION, {static_cast<uint32_t>(elements.size())}}));
    if (elements.empty()) return D3D_INVALID_CALL;
    return std::make_shared<CD3dDeclaration>(elements);
}

TD3dMade<CD3dVertexShader> CD3dSoftDevice::CreateVertexShader(std::span<const uint32_t> tokens) {
    // Vertex shaders on the processor don't have the adapter's limits.
    const D3dCaps caps = m_behavior & D3D_CREATE_SOFTWARE_VERTICES ? D3dCaps{} : GetAdapter().caps;
    return MakeShader<CD3dVertexShader>(m_machine, D3D_CALL_CREATE_VERTEX_SHADER, tokens, caps);
}

TD3dMade<CD3dPixelShader> CD3dSoftDevice::CreatePixelShader(std::span<const uint32_t> tokens) {
    return MakeShader<CD3dPixelShader>(m_machine, D3D_CALL_CREATE_PIXEL_SHADER, tokens, GetAdapter().caps);
}

void CD3dSoftDevice::EvictManagedResources() {
    if (m_machine.Enter({D3D_CALL_EVICT}) == D3D_OK) DropManaged();
}

void CD3dSoftDevice::DropManaged() {
    while (!m_memory->managed.IsEmpty()) m_memory->managed.Top()->Evict();
}
