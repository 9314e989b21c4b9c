// What a Direct3D device makes. Each lives while someone points to it; the device does so while it is bound.
// They may outlive their device, but not its machine. The device's thread only.
//
//     D3dLockedRect locked;
//     ID3dSurface& level = *texture->GetSurface(0);
//     if (level.Lock(locked) == D3D_OK) Fill(locked.bits, locked.pitch), level.Unlock();
#pragma once

#include <span>

#include "Platform/Direct3d/D3dTypes.h"

enum ED3dLock : uint32_t {
    D3D_LOCK_READ_ONLY = 0x1,
    D3D_LOCK_NO_DIRTY = 0x2,      // of textures: the change counts only after AddDirtyRect
    D3D_LOCK_DISCARD = 0x4,       // of buffers: all that they held is gone
    D3D_LOCK_NO_OVERWRITE = 0x8,  // of buffers: nothing that was drawn from will be written
};

struct D3dSurfaceDesc {
    Coord2u size = {};
    ED3dFormat format = D3D_FORMAT_NONE;
    ED3dUsage usage = D3D_USAGE_PLAIN;
    ED3dPool pool = D3D_POOL_DEFAULT;
    D3dMultisample multisample = {};
};

struct D3dLockedRect {
    std::byte* bits = nullptr;
    uint32_t pitch = 0;  // bytes of a row, or of a row of DXT blocks; rows have no gaps between them
};

// A picture by itself, or one level of a texture.
class ID3dSurface {
public:
    virtual const D3dSurfaceDesc& GetDesc() const = 0;
    // All of it. Of the default pool only a lockable back buffer can be locked.
    virtual ED3dResult Lock(D3dLockedRect& locked, uint32_t flags = 0) = 0;
    virtual ED3dResult Unlock() = 0;

protected:
    ~ID3dSurface() = default;
};

struct D3dTextureDesc {
    Coord2u size = {};
    uint32_t levels = 1;
    ED3dFormat format = D3D_FORMAT_NONE;
    ED3dUsage usage = D3D_USAGE_PLAIN;  // targets are of the default pool
    ED3dPool pool = D3D_POOL_MANAGED;
    bool isCube = false;  // its faces are +x, −x, +y, −y, +z, −z
};

class ID3dTexture {
public:
    virtual const D3dTextureDesc& GetDesc() const = 0;
    // It keeps the texture alive. Null when there is none such.
    virtual std::shared_ptr<ID3dSurface> GetSurface(uint32_t level, uint32_t face = 0) = 0;
    // In the first level; it stands for the same part of every level. Only what is dirty reaches video
    // memory, from a managed texture or by UpdateTexture. A new texture is dirty all over.
    virtual ED3dResult AddDirtyRect(const TRect<uint32_t>& rect) = 0;

    // These three are for managed textures. The detail is how many of the largest levels stay out of video
    // memory and of pictures. When memory runs out, low priorities are evicted first, and of those the one
    // that was drawn with longest ago.
    virtual void SetDetail(uint32_t skippedLevels) = 0;
    virtual void SetPriority(uint32_t priority) = 0;
    virtual void Preload() = 0;
    virtual bool IsInVideoMemory() const = 0;

protected:
    ~ID3dTexture() = default;
};

enum ED3dBufferKind : uint32_t { D3D_BUFFER_VERTICES, D3D_BUFFER_INDICES };  // indices have 16 bits

struct D3dBufferDesc {
    ED3dBufferKind kind = D3D_BUFFER_VERTICES;
    uint32_t bytes = 0;
    ED3dPool pool = D3D_POOL_DEFAULT;
    bool isForSoftwareVertices = false;
};

class ID3dBuffer {
public:
    virtual const D3dBufferDesc& GetDesc() const = 0;
    // 0 bytes: up to its end. Earlier draws keep what it held, unless D3D_LOCK_NO_OVERWRITE is broken.
    virtual ED3dResult Lock(uint32_t offset, uint32_t bytes, uint32_t flags,
                            std::span<std::byte>& locked) = 0;
    virtual ED3dResult Unlock() = 0;

protected:
    ~ID3dBuffer() = default;
};

enum ED3dElementType : uint8_t {
    D3D_ELEMENT_FLOAT2,
    D3D_ELEMENT_FLOAT3,
    D3D_ELEMENT_FLOAT4,
    D3D_ELEMENT_COLOR,  // the bytes blue, green, red and alpha are z, y, x and w, each of 0 … 1
    D3D_ELEMENT_BYTES,  // x, y, z and w, each of 0 … 255
};

// Shaders find an element by its usage and index; one that they don't find is (0, 0, 0, 1).
struct D3dVertexElement {
    uint16_t offset;
    ED3dElementType type;
    uint8_t usage;  // EShaderUsage
    uint8_t index = 0;
};

// These are only passed back to the device, and survive its resets.
class CD3dDeclaration;
class CD3dVertexShader;
class CD3dPixelShader;
