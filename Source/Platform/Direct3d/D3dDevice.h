// A Direct3D device, which draws with the processor's cores. Draws are gathered, and done when something
// needs their outcome. All calls come from one thread.
//
// Pixel centres lie at whole coordinates. Vertices always pass a vertex shader, whose depth is 0 … w. Without
// a pixel shader the texture stages colour the pixels. A sampler without a texture reads (0, 0, 0, 1). A draw
// can read a texture that is also drawn into: it finds there what the first such draw has found.
//
// While it is lost, states can be set and draws succeed and do nothing; presenting, copying and reading
// answer D3D_DEVICE_LOST, and so does making something in the default pool.
//
//     device->BeginScene();
//     device->Clear(D3D_CLEAR_COLOR | D3D_CLEAR_DEPTH, 0xFF000000, 1, 0);
//     device->DrawIndexed(D3D_TRIANGLES, baseVertex, vertexCount, firstIndex, triangleCount);
//     device->EndScene();
//     if (device->Present() == D3D_DEVICE_LOST) …
#pragma once

#include "Platform/Direct3d/D3dResources.h"
#include "Platform/Direct3d/D3dStates.h"

enum ED3dClear : uint32_t { D3D_CLEAR_COLOR = 0x1, D3D_CLEAR_DEPTH = 0x2, D3D_CLEAR_STENCIL = 0x4 };
enum ED3dPrimitive : uint32_t { D3D_TRIANGLES, D3D_LINES };  // lists

class ID3dDevice {
public:
    virtual ~ID3dDevice() = default;

    // D3D_OK, D3D_DEVICE_LOST or D3D_DEVICE_NOT_RESET.
    virtual ED3dResult TestCooperativeLevel() = 0;
    // Unbinds everything, and puts all states, constants and the gamma ramp back. D3D_INVALID_CALL while the
    // caller holds anything of the default pool, the back buffer and its depth surface included. A device
    // whose reset has failed is lost.
    virtual ED3dResult Reset(const D3dPresentation& presentation) = 0;
    virtual ED3dResult Present() = 0;  // outside a scene
    virtual D3dDisplayMode GetDisplayMode() const = 0;
    virtual ED3dResult SetDialogBoxMode(bool isOn) = 0;  // needs a lockable back buffer
    // It changes what the window shows, not what is read back.
    virtual void SetGammaRamp(const D3dGammaRamp& ramp) = 0;
    virtual const D3dGammaRamp& GetGammaRamp() const = 0;

    virtual TD3dMade<ID3dTexture> CreateTexture(const D3dTextureDesc& desc) = 0;
    // A render target or depth surface of the default pool, or a plain one in system memory.
    virtual TD3dMade<ID3dSurface> CreateSurface(const D3dSurfaceDesc& desc) = 0;
    virtual TD3dMade<ID3dBuffer> CreateBuffer(const D3dBufferDesc& desc) = 0;
    virtual TD3dMade<CD3dDeclaration> CreateDeclaration(std::span<const D3dVertexElement> elements) = 0;
    // D3D_INVALID_CALL for code that is wrong or beyond the capabilities; the log says why.
    virtual TD3dMade<CD3dVertexShader> CreateVertexShader(std::span<const uint32_t> tokens) = 0;
    virtual TD3dMade<CD3dPixelShader> CreatePixelShader(std::span<const uint32_t> tokens) = 0;
    // Making something in the default pool doesn't do this by itself.
    virtual void EvictManagedResources() = 0;

    virtual std::shared_ptr<ID3dSurface> GetBackBuffer() = 0;
    virtual std::shared_ptr<ID3dSurface> GetDepthSurface() = 0;  // the one that is set
    // The viewport becomes all of it.
    virtual ED3dResult SetRenderTarget(std::shared_ptr<ID3dSurface> target) = 0;
    // Null: none. Drawing and clearing need one that is at least as large as the target.
    virtual ED3dResult SetDepthSurface(std::shared_ptr<ID3dSurface> depth) = 0;
    // Inside the target; rows count from the top.
    virtual ED3dResult SetViewport(const TRect<uint32_t>& rect) = 0;

    // All of one surface of the default pool onto all of a render target, outside a scene or in one.
    virtual ED3dResult StretchRect(ID3dSurface& source, ID3dSurface& dest, ED3dFilter filter) = 0;
    // Into system memory of the same size and format. Not from a multisampled target.
    virtual ED3dResult GetRenderTargetData(ID3dSurface& target, ID3dSurface& dest) = 0;
    // What is dirty, from system memory into a like texture of the default pool.
    virtual ED3dResult UpdateTexture(ID3dTexture& source, ID3dTexture& dest) = 0;

    virtual ED3dResult SetRenderState(ED3dRenderState state, uint32_t value) = 0;
    virtual ED3dResult SetSamplerState(uint32_t sampler, ED3dSamplerState state, uint32_t value) = 0;
    virtual ED3dResult SetStageState(uint32_t stage, ED3dStageState state, uint32_t value) = 0;
    virtual uint32_t GetRenderState(ED3dRenderState state) const = 0;

    // Null unbinds.
    virtual ED3dResult SetTexture(uint32_t sampler, std::shared_ptr<ID3dTexture> texture) = 0;
    virtual ED3dResult SetVertices(std::shared_ptr<ID3dBuffer> buffer, uint32_t stride) = 0;
    virtual ED3dResult SetIndices(std::shared_ptr<ID3dBuffer> buffer) = 0;
    virtual ED3dResult SetDeclaration(std::shared_ptr<CD3dDeclaration> declaration) = 0;
    virtual ED3dResult SetVertexShader(std::shared_ptr<CD3dVertexShader> shader) = 0;
    virtual ED3dResult SetPixelShader(std::shared_ptr<CD3dPixelShader> shader) = 0;
    // Registers belong to the device: they keep their values from one shader to the next.
    virtual ED3dResult SetVertexConstants(uint32_t first, std::span<const Coord4f> values) = 0;
    virtual ED3dResult SetPixelConstants(uint32_t first, std::span<const Coord4f> values) = 0;

    virtual ED3dResult BeginScene() = 0;
    virtual ED3dResult EndScene() = 0;
    // The viewport, whatever the states say. `flags` are ED3dClear, the colour is ARGB.
    virtual ED3dResult Clear(uint32_t flags, uint32_t color, float depth, uint32_t stencil) = 0;
    // In a scene. `count` is of triangles or lines.
    virtual ED3dResult Draw(ED3dPrimitive primitive, uint32_t firstVertex, uint32_t count) = 0;
    // Indices count from `baseVertex`; a primitive with one that isn't below `vertexCount` is left out.
    virtual ED3dResult DrawIndexed(ED3dPrimitive primitive, uint32_t baseVertex, uint32_t vertexCount,
                                   uint32_t firstIndex, uint32_t count) = 0;
};
