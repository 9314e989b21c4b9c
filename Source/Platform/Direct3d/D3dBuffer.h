// Vertex and index buffers. Pending draws share the buffer's bytes. If a lock changes them, these draws keep
// the old bytes.
#pragma once

#include "Platform/Direct3d/D3dMemory.h"
#include "Platform/Direct3d/D3dResources.h"

class CD3dBuffer final : public ID3dBuffer {
public:
    CD3dBuffer(CD3dMachine& machine, const D3dBufferDesc& desc, std::unique_ptr<CD3dClaim> claim);

    const D3dBufferDesc& GetDesc() const override { return m_desc; }
    ED3dResult Lock(uint32_t offset, uint32_t bytes, uint32_t flags, std::span<std::byte>& locked) override;
    ED3dResult Unlock() override;

    bool IsLocked() const { return m_isLocked; }
    template <class T>
    std::shared_ptr<const T> Share(size_t offset) const {
        return {m_bytes, reinterpret_cast<const T*>(m_bytes->data() + offset)};
    }

private:
    CD3dMachine& m_machine;
    D3dBufferDesc m_desc;
    std::unique_ptr<CD3dClaim> m_claim;
    std::shared_ptr<ByteArray> m_bytes = std::make_shared<ByteArray>();
    bool m_isLocked = false;
};
