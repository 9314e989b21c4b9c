// Objects that a Direct3D device creates. They are reference-counted, and the device holds those that are
// bound. They may outlive their device, but not its machine. Only for the device's thread.
//
//     D3dLockedRect locked;
//     ID3dSurface& level = *texture->GetSurface(0);
//     if (level.Lock(locked) == D3D_OK) Fill(locked.bits, locked.pitch), level.Unlock();
#pragma once

#include <span>

#include "Platform/Direct3d/D3dTypes.h"

enum ED3dLock : uint32_t {
    D3D_LOCK_READ_ONLY = 0x1,
    D3D_LOCK_NO_DIRTY = 0x2,      // textures: the change only counts after AddDirtyRect
    D3D_LOCK_DISCARD = 0x4,       // buffers: the old contents become undefined
    D3D_LOCK_NO_OVERWRITE = 0x8,  // buffers: the caller won't change data that draws have used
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
    uint32_t pitch = 0;  // bytes per row, or per row of DXT blocks; without gaps between rows
};

// A single picture, or one level of a texture.
class ID3dSurface {
public:
    virtual const D3dSurfaceDesc& GetDesc() const = 0;
    // Locks the whole surface. In the default pool, only a lockable back buffer can be locked.
    virtual ED3dResult Lock(D3dLockedRect& locked, uint32_t flags = 0) = 0;
    virtual ED3dResult Unlock() = 0;

protected:
    ~ID3dSurface() = default;
};

struct D3dTextureDesc {
    Coord2u size = {};
    uint32_t levels = 1;
    ED3dFormat format = D3D_FORMAT_NONE;
    ED3dUsage usage = D3D_USAGE_PLAIN;  // render targets must be in the default pool
    ED3dPool pool = D3D_POOL_MANAGED;
    bool isCube = false;  // the faces are +x, −x, +y, −y, +z, −z
};

class ID3dTexture {
public:
    virtual const D3dTextureDesc& GetDesc() const = 0;
    // The surface keeps the texture alive. Null if there is no such level or face.
    virtual std::shared_ptr<ID3dSurface> GetSurface(uint32_t level, uint32_t face = 0) = 0;
    // `rect` is in the first level, and stands for the same part of every level. Only dirty parts are copied
    // to video memory, automatically for a managed texture, or by UpdateTexture. A new texture is completely
    // dirty.
    virtual ED3dResult AddDirtyRect(const TRect<uint32_t>& rect) = 0;

    // The next three functions are for managed textures. SetDetail keeps the largest levels out of video
    // memory, and doesn't draw them. If memory runs out, textures with the lowest priority are evicted first,
    // and among those the least recently used.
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
    // 0 bytes stand for the rest of the buffer. Earlier draws use the old contents, unless the caller breaks
    // the promise of D3D_LOCK_NO_OVERWRITE.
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
    D3D_ELEMENT_COLOR,  // blue, green, red and alpha become z, y, x and w, from 0 to 1
    D3D_ELEMENT_BYTES,  // x, y, z and w, from 0 to 255
};

// Shaders find an element by its usage and index. A missing element is (0, 0, 0, 1).
struct D3dVertexElement {
    uint16_t offset;
    ED3dElementType type;
    uint8_t usage;  // EShaderUsage
    uint8_t index = 0;
};

// Opaque to callers, who only pass them back to the device. They survive its resets.
class CD3dDeclaration;
class CD3dVertexShader;
class CD3dPixelShader;
