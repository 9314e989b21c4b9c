#include "Engine/Gr/Driver/DrvBufferPool.h"

#include <algorithm>
#include <bit>

#include "Engine/Gr/Geom/GrFvf.h"

namespace {

constexpr uint32_t SHARED_SIZE = 0x40000;
constexpr uint32_t OWN_SIZE = 2 * SHARED_SIZE / 3;  // pieces from this size on have a buffer to themselves
constexpr uint32_t IDLE_FRAMES = 600;               // until an unused buffer goes
constexpr size_t ELEMENTS_MAX = 0x10000;

}  // namespace

class CDrvBuffer {
public:
    struct Binding {
        uint32_t fvf;
        uint32_t indexBuffer;
        uint32_t name;
    };

    void ForgetPieces() {
        for (DrvPiece& piece : pieces) {
            piece.buffer = nullptr;
            piece.link.Unlink();
        }
        used = live = 0;
        isFresh = true;
    }

    uint32_t name;
    uint32_t size;
    EDrvBufferKind kind;
    bool isPerFrame;
    uint32_t lastFrame;   // of its last use
    uint32_t used = 0;    // bytes from the start that are or were in use
    uint32_t live = 0;    // of those, how many still are
    uint32_t sent = 0;    // of a frame's buffer: how many the interface has
    bool isFresh = true;  // what the interface has of it can be thrown away
    ByteArray memory;     // of a frame's buffer
    TList<DrvPiece, &DrvPiece::link> pieces;
    TArray<Binding> bindings;
};

void DrvPiece::Release() {
    if (!buffer) return;
    buffer->live -= size;
    buffer = nullptr;
    link.Unlink();
}

CDrvBufferPool::CDrvBufferPool(IDrvBuffers& buffers, bool mixes) : m_buffers(buffers), m_mixes(mixes) {}

CDrvBufferPool::~CDrvBufferPool() { DestroyAll(); }

void CDrvBufferPool::DestroyAll() {
    while (!m_all.IsEmpty()) Destroy(m_all.Count() - 1);
}

CDrvBuffer* CDrvBufferPool::FindRoom(EDrvBufferKind kind, size_t size, uint32_t stride, bool isPerFrame,
                                     uint32_t& offset) {
    if (m_mixes) kind = DRV_BUFFER_MIXED;
    const bool wantsOwn = size >= OWN_SIZE;
    for (const auto& buffer : m_all) {
        if (buffer->kind != kind || buffer->isPerFrame != isPerFrame) continue;
        if (wantsOwn && (!isPerFrame || buffer->used)) continue;
        const size_t first = (buffer->used + stride - 1) / stride;
        if (first * stride + size > buffer->size || (first && first + size / stride > ELEMENTS_MAX)) continue;
        offset = static_cast<uint32_t>(first * stride);
        return buffer.get();
    }
    offset = 0;
    if (!wantsOwn) return Create(kind, SHARED_SIZE, isPerFrame);
    // What grows from frame to frame needs a new buffer only now and then.
    return Create(kind, isPerFrame ? std::bit_ceil(size) : size, isPerFrame);
}

CDrvBuffer* CDrvBufferPool::Create(EDrvBufferKind kind, size_t size, bool isPerFrame) {
    if (size > INT32_MAX) return nullptr;
    auto buffer = std::make_unique<CDrvBuffer>();
    buffer->size = static_cast<uint32_t>(size);
    buffer->kind = kind;
    buffer->isPerFrame = isPerFrame;
    buffer->lastFrame = m_frame;
    buffer->name = m_buffers.CreateBuffer(kind, buffer->size, isPerFrame);
    if (!buffer->name) return nullptr;
    if (isPerFrame) buffer->memory.SetCountRaw(size);
    m_all.Add(std::move(buffer));
    return m_all.Top().get();
}

bool CDrvBufferPool::Allocate(DrvPiece& piece, EDrvBufferKind kind, size_t size, uint32_t stride) {
    piece.Release();
    CDrvBuffer* buffer = FindRoom(kind, size, stride, false, piece.offset);
    if (!buffer) return false;
    piece.buffer = buffer;
    piece.size = static_cast<uint32_t>(size);
    buffer->pieces.LinkTail(piece);
    buffer->used = piece.offset + piece.size;
    buffer->live += piece.size;
    return true;
}

bool CDrvBufferPool::Write(DrvPiece& piece, std::span<const std::byte> bytes) {
    CDrvBuffer& buffer = *piece.buffer;
    if (m_buffers.WriteBuffer(buffer.name, piece.offset, bytes, buffer.isFresh)) {
        buffer.isFresh = false;
        return true;
    }
    // Or each new try would take more room.
    if (buffer.used == piece.offset + piece.size) buffer.used = piece.offset;
    piece.Release();
    return false;
}

DrvFramePiece CDrvBufferPool::AllocateForFrame(EDrvBufferKind kind, size_t size, uint32_t stride) {
    DrvFramePiece piece;
    piece.buffer = FindRoom(kind, size, stride, true, piece.offset);
    if (!piece.buffer) return {};
    piece.buffer->used = piece.offset + static_cast<uint32_t>(size);
    piece.bytes = piece.buffer->memory.data() + piece.offset;
    m_hasUnsent = true;
    return piece;
}

bool CDrvBufferPool::Send() {
    for (const auto& buffer : m_all) {
        if (!buffer->isPerFrame || buffer->sent == buffer->used) continue;
        const auto unsent = std::span(buffer->memory).subspan(buffer->sent, buffer->used - buffer->sent);
        if (!m_buffers.WriteBuffer(buffer->name, buffer->sent, unsent, buffer->isFresh)) return false;
        buffer->isFresh = false;
        buffer->sent = buffer->used;
    }
    m_hasUnsent = false;
    return true;
}

void CDrvBufferPool::Touch(CDrvBuffer& buffer) { buffer.lastFrame = m_frame; }

uint32_t CDrvBufferPool::GetBinding(uint32_t fvf, CDrvBuffer& vertices, CDrvBuffer& indices) {
    Touch(vertices);
    Touch(indices);
    for (const CDrvBuffer::Binding& binding : vertices.bindings)
        if (binding.fvf == fvf && binding.indexBuffer == indices.name) return binding.name;
    // The packed frame holds the other three.
    ASSERT(!(fvf & GR_FVF_TANGENT_FRAME) || !(fvf & (GR_FVF_NORMAL | GR_FVF_TANGENT | GR_FVF_BITANGENT)));
    const uint32_t name = m_buffers.CreateBinding(fvf, vertices.name, indices.name);
    vertices.bindings.Add({fvf, indices.name, name});
    return name;
}

bool CDrvBufferPool::IsWorthKeeping(const CDrvBuffer& buffer) const {
    const bool isOwn = buffer.size != SHARED_SIZE && !buffer.isPerFrame;
    return m_frame - buffer.lastFrame <= IDLE_FRAMES && !(isOwn && !buffer.live);
}

void CDrvBufferPool::EndFrame() {
    for (size_t i = m_all.Count(); i-- > 0;) {
        CDrvBuffer& buffer = *m_all[i];
        if (!IsWorthKeeping(buffer)) {
            Destroy(i);
        } else if (buffer.isPerFrame) {
            buffer.used = buffer.sent = 0;
            buffer.isFresh = true;
        } else if (buffer.used > buffer.size / 4 * 3 && buffer.live < buffer.size / 4) {
            buffer.ForgetPieces();  // it is nearly full of what is gone
        }
    }
    m_hasUnsent = false;
    ++m_frame;
}

void CDrvBufferPool::Destroy(size_t index) {
    const std::unique_ptr<CDrvBuffer> buffer = std::move(m_all[index]);
    m_all.RemoveSwap(index);
    buffer->ForgetPieces();
    for (const auto& binding : buffer->bindings) m_buffers.DestroyBinding(binding.name);
    // Other buffers' vertices may have been drawn with its indices.
    for (const auto& other : m_all)
        other->bindings.RemoveIf([&](const CDrvBuffer::Binding& binding) {
            if (binding.indexBuffer != buffer->name) return false;
            m_buffers.DestroyBinding(binding.name);
            return true;
        });
    m_buffers.DestroyBuffer(buffer->name);
}
