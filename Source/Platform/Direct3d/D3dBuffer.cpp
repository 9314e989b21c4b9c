#include "Platform/Direct3d/D3dBuffer.h"

CD3dBuffer::CD3dBuffer(CD3dMachine& machine, const D3dBufferDesc& desc, std::unique_ptr<CD3dClaim> claim)
    : m_machine(machine), m_desc(desc), m_claim(std::move(claim)) {
    m_bytes->SetCountRaw(desc.bytes);
}

ED3dResult CD3dBuffer::Lock(uint32_t offset, uint32_t bytes, uint32_t flags, std::span<std::byte>& locked) {
    D3D_TRY(m_machine.Enter({D3D_CALL_LOCK_BUFFER, {m_desc.kind, offset, bytes, flags}}));
    if (m_isLocked || offset > m_desc.bytes || bytes > m_desc.bytes - offset) return D3D_INVALID_CALL;
    if (m_bytes.use_count() > 1 && !(flags & (D3D_LOCK_NO_OVERWRITE | D3D_LOCK_READ_ONLY))) {
        m_bytes =
            flags & D3D_LOCK_DISCARD ? std::make_shared<ByteArray>() : std::make_shared<ByteArray>(*m_bytes);
        m_bytes->SetCountRaw(m_desc.bytes);
    }
    m_isLocked = true;
    locked = std::span(*m_bytes).subspan(offset, bytes ? bytes : m_desc.bytes - offset);
    return D3D_OK;
}

ED3dResult CD3dBuffer::Unlock() { return std::exchange(m_isLocked, false) ? D3D_OK : D3D_INVALID_CALL; }
