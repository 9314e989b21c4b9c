// Vertices and indices in OpenGL ES buffers. A binding is a vertex array object.
#pragma once

#include <GLES3/gl3.h>

#include <map>

#include "Engine/Gr/Driver/DrvBufferPool.h"

class CGles3Buffers final : public IDrvBuffers {
public:
    uint32_t CreateBuffer(EDrvBufferKind kind, uint32_t size, bool isPerFrame) override;
    void DestroyBuffer(uint32_t buffer) override;
    bool WriteBuffer(uint32_t buffer, uint32_t offset, std::span<const std::byte> bytes,
                     bool discard) override;
    uint32_t CreateBinding(uint32_t fvf, uint32_t vertexBuffer, uint32_t indexBuffer) override;
    void DestroyBinding(uint32_t binding) override;
    void Draw(const DrvGeometry& geometry, uint32_t instanceCount) override;

    // Somebody has bound another vertex array.
    void ForgetBinding() { m_binding = 0; }

private:
    GLuint m_binding = 0;  // the current one
    // What is known of each buffer. Asking the context would wait for its thread.
    struct Storage {
        uint32_t size;
        GLenum usage;
    };
    std::map<uint32_t, Storage> m_storages;
};
