// A Direct3D device that renders on the CPU's cores. Draws are collected, and carried out when something
// needs their result. All calls come from one thread.
//
// Pixel centres have integer coordinates. Vertices always go through a vertex shader, whose depth is 0 … w.
// Without a pixel shader, the texture stages compute the colour. A sampler without a texture reads (0, 0, 0,
// 1). A draw can read a texture that is also its render target: it then reads the contents before the first
// such draw.
//
// While the device is lost, states can be set, and draws succeed without effect. Presenting, copying, reading
// and creating objects in the default pool return D3D_DEVICE_LOST.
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
enum ED3dPrimitive : uint32_t { D3D_TRIANGLES, D3D_LINES };  // both are lists

class ID3dDevice {
public:
    virtual ~ID3dDevice() = default;

    // Returns D3D_OK, D3D_DEVICE_LOST or D3D_DEVICE_NOT_RESET.
    virtual ED3dResult TestCooperativeLevel() = 0;
    // Unbinds everything, and resets all states, constants and the gamma ramp. Returns D3D_INVALID_CALL while
    // the caller holds objects in the default pool, including the back buffer and its depth surface. After a
    // failed reset the device is lost.
    virtual ED3dResult Reset(const D3dPresentation& presentation) = 0;
    virtual ED3dResult Present() = 0;  // outside a scene
    virtual D3dDisplayMode GetDisplayMode() const = 0;
    virtual ED3dResult SetDialogBoxMode(bool isOn) = 0;  // needs a lockable back buffer
    // The ramp changes what the window shows, not the pixels that are read back.
    virtual void SetGammaRamp(const D3dGammaRamp& ramp) = 0;
    virtual const D3dGammaRamp& GetGammaRamp() const = 0;

    virtual TD3dMade<ID3dTexture> CreateTexture(const D3dTextureDesc& desc) = 0;
    // Creates a render target or depth surface in the default pool, or a plain surface in system memory.
    virtual TD3dMade<ID3dSurface> CreateSurface(const D3dSurfaceDesc& desc) = 0;
    virtual TD3dMade<ID3dBuffer> CreateBuffer(const D3dBufferDesc& desc) = 0;
    virtual TD3dMade<CD3dDeclaration> CreateDeclaration(std::span<const D3dVertexElement> elements) = 0;
    // Returns D3D_INVALID_CALL if the code is invalid or exceeds the capabilities. The reason is in the log.
    virtual TD3dMade<CD3dVertexShader> CreateVertexShader(std::span<const uint32_t> tokens) = 0;
    virtual TD3dMade<CD3dPixelShader> CreatePixelShader(std::span<const uint32_t> tokens) = 0;
    // Creating objects in the default pool doesn't do this automatically.
    virtual void EvictManagedResources() = 0;

    virtual std::shared_ptr<ID3dSurface> GetBackBuffer() = 0;
    virtual std::shared_ptr<ID3dSurface> GetDepthSurface() = 0;  // the current one
    // Also sets the viewport to the whole target.
    virtual ED3dResult SetRenderTarget(std::shared_ptr<ID3dSurface> target) = 0;
    // Null for none. Drawing and clearing need a depth surface at least as large as the target.
    virtual ED3dResult SetDepthSurface(std::shared_ptr<ID3dSurface> depth) = 0;
    // Must be inside the target. Rows count from the top.
    virtual ED3dResult SetViewport(const TRect<uint32_t>& rect) = 0;

    // Copies a whole surface of the default pool to a whole render target. Also allowed inside a scene.
    virtual ED3dResult StretchRect(ID3dSurface& source, ID3dSurface& dest, ED3dFilter filter) = 0;
    // Copies a target to a surface in system memory with the same size and format. Not for multisampled
    // targets.
    virtual ED3dResult GetRenderTargetData(ID3dSurface& target, ID3dSurface& dest) = 0;
    // Copies the dirty parts of a texture in system memory to one of the same kind in the default pool.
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
    // Constants belong to the device: they keep their values when the shader changes.
    virtual ED3dResult SetVertexConstants(uint32_t first, std::span<const Coord4f> values) = 0;
    virtual ED3dResult SetPixelConstants(uint32_t first, std::span<const Coord4f> values) = 0;

    virtual ED3dResult BeginScene() = 0;
    virtual ED3dResult EndScene() = 0;
    // Clears the viewport, regardless of the render states. `flags` are ED3dClear, `color` is ARGB.
    virtual ED3dResult Clear(uint32_t flags, uint32_t color, float depth, uint32_t stencil) = 0;
    // Only inside a scene. `count` is the number of triangles or lines.
    virtual ED3dResult Draw(ED3dPrimitive primitive, uint32_t firstVertex, uint32_t count) = 0;
    // Indices are relative to `baseVertex`. Primitives with an index of `vertexCount` or more are skipped.
    virtual ED3dResult DrawIndexed(ED3dPrimitive primitive, uint32_t baseVertex, uint32_t vertexCount,
                                   uint32_t firstIndex, uint32_t count) = 0;
};
