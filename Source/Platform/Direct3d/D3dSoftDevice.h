// The implementation of ID3dDevice: checks and records calls, keeps the states, and passes draws to the
// renderer.
#pragma once

#include "Platform/Direct3d/D3dDevice.h"
#include "Platform/Direct3d/D3dDeviceState.h"
#include "Platform/Direct3d/D3dPace.h"
#include "Platform/Direct3d/Soft/SoftRenderer.h"

bool D3dAdapterServes(const D3dAdapter& adapter, ED3dFormat format, ED3dUsage usage);
// The number of quality levels for this type of multisampling.
uint32_t D3dAdapterGetQualities(const D3dAdapter& adapter, uint32_t type);
D3dDisplayMode D3dAdapterGetDesktopMode(const D3dAdapter& adapter);

class CD3dSoftDevice final : public ID3dDevice {
public:
    // The device is lost until Start succeeds.
    CD3dSoftDevice(CD3dMachine& machine, uint32_t adapter, uint32_t behavior);
    ~CD3dSoftDevice() override;
    ED3dResult Start(const D3dPresentation& presentation);

    // Lifetime and creating objects: D3dSoftDevice.cpp.
    ED3dResult TestCooperativeLevel() override;
    ED3dResult Reset(const D3dPresentation& presentation) override;
    ED3dResult Present() override;
    D3dDisplayMode GetDisplayMode() const override;
    ED3dResult SetDialogBoxMode(bool isOn) override;
    void SetGammaRamp(const D3dGammaRamp& ramp) override;
    const D3dGammaRamp& GetGammaRamp() const override { return m_gamma; }
    TD3dMade<ID3dTexture> CreateTexture(const D3dTextureDesc& desc) override;
    TD3dMade<ID3dSurface> CreateSurface(const D3dSurfaceDesc& desc) override;
    TD3dMade<ID3dBuffer> CreateBuffer(const D3dBufferDesc& desc) override;
    TD3dMade<CD3dDeclaration> CreateDeclaration(std::span<const D3dVertexElement> elements) override;
    TD3dMade<CD3dVertexShader> CreateVertexShader(std::span<const uint32_t> tokens) override;
    TD3dMade<CD3dPixelShader> CreatePixelShader(std::span<const uint32_t> tokens) override;
    void EvictManagedResources() override;

    // States: D3dSoftDeviceStates.cpp.
    std::shared_ptr<ID3dSurface> GetBackBuffer() override { return m_backBuffer; }
    std::shared_ptr<ID3dSurface> GetDepthSurface() override { return m_state.depth; }
    ED3dResult SetRenderTarget(std::shared_ptr<ID3dSurface> target) override;
    ED3dResult SetDepthSurface(std::shared_ptr<ID3dSurface> depth) override;
    ED3dResult SetViewport(const TRect<uint32_t>& rect) override;
    ED3dResult SetRenderState(ED3dRenderState state, uint32_t value) override;
    ED3dResult SetSamplerState(uint32_t sampler, ED3dSamplerState state, uint32_t value) override;
    ED3dResult SetStageState(uint32_t stage, ED3dStageState state, uint32_t value) override;
    uint32_t GetRenderState(ED3dRenderState state) const override;
    ED3dResult SetTexture(uint32_t sampler, std::shared_ptr<ID3dTexture> texture) override;
    ED3dResult SetVertices(std::shared_ptr<ID3dBuffer> buffer, uint32_t stride) override;
    ED3dResult SetIndices(std::shared_ptr<ID3dBuffer> buffer) override;
    ED3dResult SetDeclaration(std::shared_ptr<CD3dDeclaration> declaration) override;
    ED3dResult SetVertexShader(std::shared_ptr<CD3dVertexShader> shader) override;
    ED3dResult SetPixelShader(std::shared_ptr<CD3dPixelShader> shader) override;
    ED3dResult SetVertexConstants(uint32_t first, std::span<const Coord4f> values) override;
    ED3dResult SetPixelConstants(uint32_t first, std::span<const Coord4f> values) override;

    // Drawing and copying: D3dSoftDeviceDraw.cpp.
    ED3dResult StretchRect(ID3dSurface& source, ID3dSurface& dest, ED3dFilter filter) override;
    ED3dResult GetRenderTargetData(ID3dSurface& target, ID3dSurface& dest) override;
    ED3dResult UpdateTexture(ID3dTexture& source, ID3dTexture& dest) override;
    ED3dResult BeginScene() override;
    ED3dResult EndScene() override;
    ED3dResult Clear(uint32_t flags, uint32_t color, float depth, uint32_t stencil) override;
    ED3dResult Draw(ED3dPrimitive primitive, uint32_t firstVertex, uint32_t count) override;
    ED3dResult DrawIndexed(ED3dPrimitive primitive, uint32_t baseVertex, uint32_t vertexCount,
                           uint32_t firstIndex, uint32_t count) override;

private:
    const D3dAdapter& GetAdapter() const { return m_machine.adapters[m_adapter]; }
    bool IsLost() const { return m_needsReset || m_losses != m_machine.GetLosses(); }
    ED3dResult CheckSurface(const D3dSurfaceDesc& desc) const;
    TD3dMade<ID3dSurface> MakeSurface(const D3dSurfaceDesc& desc);
    bool HoldsOnlyItsOwn() const;
    void DropManaged();
    void DropIdleImages();

    // A picture that is being copied for the window.
    struct Frame {
        TArray<uint32_t> pixels;
        Coord2u size = {};
        uint64_t job = 0;
    };
    void CopyFrame(Frame& frame);
    void ShowFrame();

    bool DepthFits() const;
    void AimRenderer();
    std::shared_ptr<const CSoftImage> GetSnapshot(CD3dTexture& texture);
    ED3dResult BindTextures(SoftDraw& draw);
    ED3dResult Submit(SoftDraw&& draw, uint32_t firstVertex);

    CD3dMachine& m_machine;
    const uint32_t m_adapter, m_behavior;
    const std::shared_ptr<D3dMemory> m_memory;
    D3dPresentation m_presentation;
    std::shared_ptr<CD3dSurface> m_backBuffer, m_ownDepth;
    uint32_t m_losses = 0;  // the machine's count at the last reset
    bool m_needsReset = true;
    bool m_isInScene = false;
    D3dGammaRamp m_gamma = {};
    Frame m_frames[2];
    Frame* m_unshown = nullptr;
    uint32_t m_looks = 0;  // counts the textures that were checked for idleness
    CD3dPace m_pace;

    D3dDeviceState m_state;
    // Copies of the current targets, for draws that read them. Changing the targets clears this.
    std::map<const CD3dTexture*, std::shared_ptr<const CSoftImage>> m_snapshots;
    CD3dPixelShader m_stages;
    CSoftRenderer m_renderer;
};
