#include "Engine/Gr/Gles3/Gles3Buffers.h"

#include "Engine/Gr/Geom/GrFvf.h"
#include "Engine/Gr/Gles3/Gles3Gpu.h"

namespace {

// Where vertex programs expect each component, and how it is stored. Texture coordinates follow.
constexpr struct {
    uint32_t component;
    GLuint location;
    GLuint count;  // of attributes that the component has
    GLint size;
    GLenum type;
} s_attributes[] = {
    {GR_FVF_POSITION, 0, 1, 3, GL_FLOAT},
    {GR_FVF_GROUP, 1, 1, 4, GL_UNSIGNED_BYTE},
    {GR_FVF_NORMAL, 2, 1, 3, GL_FLOAT},
    {GR_FVF_DIFFUSE, 5, 1, 4, GL_UNSIGNED_BYTE},
    {GR_FVF_TANGENT, 3, 1, 3, GL_FLOAT},
    {GR_FVF_BITANGENT, 4, 1, 3, GL_FLOAT},
    {GR_FVF_TANGENT_FRAME, 2, 3, 4, GL_UNSIGNED_BYTE},
};
constexpr GLuint TEXCOORD_LOCATION = 7;
constexpr uint32_t WORD = 4;

void SetAttribute(GLuint location, GLint size, GLenum type, uint32_t stride, uint32_t offset) {
    glEnableVertexAttribArray(location);
    glVertexAttribPointer(location, size, type, type == GL_UNSIGNED_BYTE, static_cast<GLsizei>(stride),
                          reinterpret_cast<const void*>(uintptr_t{offset}));
}

}  // namespace

uint32_t CGles3Buffers::CreateBuffer(EDrvBufferKind, uint32_t size, bool isPerFrame) {
    GLuint name;
    glGenBuffers(1, &name);
    glBindBuffer(GL_COPY_WRITE_BUFFER, name);
    while (Gles3LogError()) {
    }
    const GLenum usage = isPerFrame ? GL_STREAM_DRAW : GL_STATIC_DRAW;
    glBufferData(GL_COPY_WRITE_BUFFER, size, nullptr, usage);
    if (const GLenum error = glGetError()) {
        if (error == GL_OUT_OF_MEMORY) EdAssertFailed("Out of memory", __FILE__, __LINE__);
        glDeleteBuffers(1, &name);
        return 0;
    }
    m_storages[name] = {size, usage};
    return name;
}

void CGles3Buffers::DestroyBuffer(uint32_t buffer) {
    glDeleteBuffers(1, &buffer);
    m_storages.erase(buffer);
}

bool CGles3Buffers::WriteBuffer(uint32_t buffer, uint32_t offset, std::span<const std::byte> bytes,
                                bool discard) {
    // A target that belongs to no vertex array.
    glBindBuffer(GL_COPY_WRITE_BUFFER, buffer);
    if (discard) {
        // The context goes on drawing from the old memory, and nobody waits.
        const auto& [size, usage] = m_storages.at(buffer);
        glBufferData(GL_COPY_WRITE_BUFFER, size, nullptr, usage);
    }
    glBufferSubData(GL_COPY_WRITE_BUFFER, offset, static_cast<GLsizeiptr>(bytes.size()), bytes.data());
    return true;
}

uint32_t CGles3Buffers::CreateBinding(uint32_t fvf, uint32_t vertexBuffer, uint32_t indexBuffer) {
    GLuint name;
    glGenVertexArrays(1, &name);
    glBindVertexArray(m_binding = name);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    const uint32_t stride = GrVertexSize(fvf);
    for (const auto& attribute : s_attributes) {
        if (!(fvf & attribute.component)) continue;
        const uint32_t offset = GrFvfGetOffset(fvf, attribute.component);
        for (GLuint i = 0; i < attribute.count; ++i)
            SetAttribute(attribute.location + i, attribute.size, attribute.type, stride, offset + i * WORD);
    }
    for (uint32_t i = 0; i < GR_FVF_TEXCOORD_COUNT(fvf); ++i)
        SetAttribute(TEXCOORD_LOCATION + i, 2, GL_FLOAT, stride, GrFvfGetOffset(fvf, 0x100u << i));
    return name;
}

void CGles3Buffers::DestroyBinding(uint32_t binding) {
    if (binding == m_binding) m_binding = 0;
    glDeleteVertexArrays(1, &binding);
}

void CGles3Buffers::Draw(const DrvGeometry& geometry, uint32_t instanceCount) {
    if (geometry.binding != m_binding) glBindVertexArray(m_binding = geometry.binding);
    const auto count = static_cast<GLsizei>(geometry.count), instances = static_cast<GLsizei>(instanceCount);
    if (!geometry.hasIndices)
        return glDrawArraysInstanced(GL_TRIANGLES, static_cast<GLint>(geometry.first), count, instances);
    const auto* indices = reinterpret_cast<const void*>(uintptr_t{geometry.first} * sizeof(uint16_t));
    const GLenum mode = geometry.isLines ? GL_LINES : GL_TRIANGLES;
    if (instanceCount > 1)
        glDrawElementsInstanced(mode, count, GL_UNSIGNED_SHORT, indices, instances);
    else
        glDrawRangeElements(mode, geometry.firstVertex, geometry.lastVertex, count, GL_UNSIGNED_SHORT,
                            indices);
}
