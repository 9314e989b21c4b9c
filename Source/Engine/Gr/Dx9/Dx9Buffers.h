// Vertices and indices in Direct3D buffers, and the vertex declarations that say how to read them.
#pragma once

#include <unordered_map>

#include "Engine/Gr/Dx9/Dx9States.h"

// The components of a vertex format (EGrFvf), where they stand in each vertex.
TArray<D3dVertexElement> Dx9GetVertexElements(uint32_t fvf);

class CDx9Buffers final : public IDrvBuffers {
public:
    CDx9Buffers(CDx9Device& device, CDx9States& states) : m_device(device), m_states(states) {}

    uint32_t CreateBuffer(EDrvBufferKind kind, uint32_t size, bool isPerFrame) override;
    void DestroyBuffer(uint32_t buffer) override;
    bool WriteBuffer(uint32_t buffer, uint32_t offset, std::span<const std::byte> bytes,
                     bool discard) override;
    uint32_t CreateBinding(uint32_t fvf, uint32_t vertexBuffer, uint32_t indexBuffer) override;
    void DestroyBinding(uint32_t binding) override { m_bindings.erase(binding); }
    void Draw(const DrvGeometry& geometry, uint32_t instanceCount) override;

private:
    struct Binding {
        std::shared_ptr<ID3dBuffer> vertices, indices;
        std::shared_ptr<CD3dDeclaration> declaration;  // null until the device has taken it
    };

    std::shared_ptr<CD3dDeclaration> GetDeclaration(uint32_t fvf);

    CDx9Device& m_device;
    CDx9States& m_states;
    uint32_t m_lastName = 0;
    std::unordered_map<uint32_t, std::shared_ptr<ID3dBuffer>> m_buffers;
    std::unordered_map<uint32_t, Binding> m_bindings;
    std::unordered_map<uint32_t, std::shared_ptr<CD3dDeclaration>> m_declarations;  // by format
};
