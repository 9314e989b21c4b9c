// Shares out the GPU's vertex and index buffers among geometry. Whatever needs a large part of one gets a
// buffer of its own, and so do pieces that last for one frame, whose buffers start anew at each.
#pragma once

#include <memory>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/List.h"
#include "Engine/Gr/Driver/DrvGeometry.h"

enum EDrvBufferKind : uint8_t { DRV_BUFFER_VERTICES, DRV_BUFFER_INDICES, DRV_BUFFER_MIXED };

// What an interface of the machine does for geometry.
class IDrvBuffers {
public:
    // 0 when there is no memory for it.
    virtual uint32_t CreateBuffer(EDrvBufferKind kind, uint32_t size, bool isPerFrame) = 0;
    virtual void DestroyBuffer(uint32_t buffer) = 0;
    // With `discard`, nothing else in the buffer is needed any more. False when nothing was written.
    virtual bool WriteBuffer(uint32_t buffer, uint32_t offset, std::span<const std::byte> bytes,
                             bool discard) = 0;

    // Reads vertices of this format (EGrFvf) from the one buffer's start, and indices from the other.
    virtual uint32_t CreateBinding(uint32_t fvf, uint32_t vertexBuffer, uint32_t indexBuffer) = 0;
    virtual void DestroyBinding(uint32_t binding) = 0;
    virtual void Draw(const DrvGeometry& geometry, uint32_t instanceCount) = 0;

protected:
    ~IDrvBuffers() = default;
};

class CDrvBuffer;

// A part of a buffer that is kept across frames, until it is destroyed or its buffer is wanted for something
// else. Then `buffer` is null, and the owner writes its contents anew when he next needs them.
struct DrvPiece {
    DrvPiece() = default;
    ~DrvPiece() { Release(); }
    void Release();

    CDrvBuffer* buffer = nullptr;
    uint32_t offset = 0;
    uint32_t size = 0;
    TLink<DrvPiece> link;
};

// A part that lasts for this frame. It is written in memory, and the interface gets it before the next draw.
struct DrvFramePiece {
    CDrvBuffer* buffer = nullptr;  // null when there is no memory
    uint32_t offset = 0;
    std::byte* bytes = nullptr;
};

class CDrvBufferPool {
public:
    // With `mixes`, pieces of both kinds share their buffers.
    CDrvBufferPool(IDrvBuffers& buffers, bool mixes);
    ~CDrvBufferPool();

    // A piece starts at a multiple of `stride`, and early enough that 16 bits can count all its elements from
    // the buffer's start. False when there is no memory.
    bool Allocate(DrvPiece& piece, EDrvBufferKind kind, size_t size, uint32_t stride);
    // When it fails, the piece is released.
    bool Write(DrvPiece& piece, std::span<const std::byte> bytes);
    DrvFramePiece AllocateForFrame(EDrvBufferKind kind, size_t size, uint32_t stride);

    // The buffers have been used in this frame.
    uint32_t GetBinding(uint32_t fvf, CDrvBuffer& vertices, CDrvBuffer& indices);
    void Touch(CDrvBuffer& buffer);

    void Draw(const DrvGeometry& geometry, uint32_t instanceCount) {
        if (m_hasUnsent && !Send() && geometry.isForFrame) return;
        m_buffers.Draw(geometry, instanceCount);
    }
    void EndFrame();
    // Pieces lose their buffers. Not between making geometry and drawing it.
    void DestroyAll();

private:
    CDrvBuffer* FindRoom(EDrvBufferKind kind, size_t size, uint32_t stride, bool isPerFrame,
                         uint32_t& offset);
    CDrvBuffer* Create(EDrvBufferKind kind, size_t size, bool isPerFrame);
    bool Send();
    void Destroy(size_t index);
    bool IsWorthKeeping(const CDrvBuffer& buffer) const;

    IDrvBuffers& m_buffers;
    const bool m_mixes;
    TArray<std::unique_ptr<CDrvBuffer>> m_all;
    uint32_t m_frame = 0;
    bool m_hasUnsent = false;
};
