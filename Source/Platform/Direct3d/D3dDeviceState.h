// All states of a device that affect drawing, and their conversion for the renderer.
#pragma once

#include "Platform/Direct3d/D3dBuffer.h"
#include "Platform/Direct3d/D3dShaders.h"
#include "Platform/Direct3d/D3dTexture.h"
#include "Platform/Direct3d/Soft/SoftDraw.h"

// Contains the states after a reset.
struct D3dDeviceState {
    D3dDeviceState();

    SoftStates GetStates() const;
    SoftPixelOptions GetPixelOptions() const;
    SoftSampler GetSampler(uint32_t sampler, uint32_t maxAnisotropy) const;  // without its image
    // Writes the states that pixel programs read from constant registers.
    void FillPixelRegisters();

    std::array<uint32_t, D3D_RENDER_STATES> render = {};
    std::array<std::array<uint32_t, D3D_SAMPLER_STATES>, D3D_STAGES> samplers = {};
    std::array<std::array<uint32_t, D3D_STAGE_STATES>, D3D_STAGES> stages = {};
    std::array<Coord4f, D3D_VERTEX_CONSTANTS> vertexConstants = {};
    std::array<Coord4f, SOFT_PIXEL_REGISTERS> pixelConstants = {};

    std::shared_ptr<CD3dSurface> target, depth;
    RectI viewport = {};
    std::array<std::shared_ptr<CD3dTexture>, D3D_STAGES> textures;
    std::shared_ptr<CD3dBuffer> vertices, indices;
    uint32_t stride = 0;
    std::shared_ptr<CD3dDeclaration> declaration;
    std::shared_ptr<CD3dVertexShader> vertexShader;
    std::shared_ptr<CD3dPixelShader> pixelShader;

private:
    uint8_t FindTwin(uint32_t sampler) const;
};

// Converts to red, green, blue and alpha from 0 to 1.
Coord4f D3dUnpackColor(uint32_t argb);
