#include "Engine/Gr/Dx9/Dx9Buffers.h"

#include "Engine/Gr/Geom/GrFvf.h"
#include "Platform/ByteCode/ShaderToken.h"

namespace {

constexpr struct {
    uint32_t component;  // EGrFvf
    ED3dElementType type;
    EShaderUsage usage;
    uint32_t offset = 0;  // within it
} ELEMENTS[] = {
    {GR_FVF_POSITION, D3D_ELEMENT_FLOAT3, SHADER_USAGE_POSITION},
    {GR_FVF_GROUP, D3D_ELEMENT_COLOR, SHADER_USAGE_BLEND_INDICES},
    {GR_FVF_NORMAL, D3D_ELEMENT_FLOAT3, SHADER_USAGE_NORMAL},
    {GR_FVF_DIFFUSE, D3D_ELEMENT_COLOR, SHADER_USAGE_COLOR},
    {GR_FVF_TANGENT, D3D_ELEMENT_FLOAT3, SHADER_USAGE_TANGENT},
    {GR_FVF_BITANGENT, D3D_ELEMENT_FLOAT3, SHADER_USAGE_BINORMAL},
    {GR_FVF_TANGENT_FRAME, D3D_ELEMENT_COLOR, SHADER_USAGE_NORMAL},
    {GR_FVF_TANGENT_FRAME, D3D_ELEMENT_COLOR, SHADER_USAGE_TANGENT, 4},
    {GR_FVF_TANGENT_FRAME, D3D_ELEMENT_COLOR, SHADER_USAGE_BINORMAL, 8},
};

}  // namespace

TArray<D3dVertexElement> Dx9GetVertexElements(uint32_t fvf) {
    TArray<D3dVertexElement> elements;
    for (const auto& [component, type, usage, offset] : ELEMENTS)
        if (fvf & component)
            elements.Add({static_cast<uint16_t>(GrFvfGetOffset(fvf, component) + offset), type, usage});
    for (uint8_t set = 0; set < GR_FVF_TEXCOORD_COUNT(fvf); ++set)
        elements.Add({static_cast<uint16_t>(GrFvfGetOffset(fvf, GR_FVF_TEXCOORDS(1) << set)),
                      D3D_ELEMENT_FLOAT2, SHADER_USAGE_TEXCOORD, set});
    return elements;
}

uint32_t CDx9Buffers::CreateBuffer(EDrvBufferKind kind, uint32_t size, bool) {
    ASSERT(kind != DRV_BUFFER_MIXED);
    const auto create = [&](ED3dPool pool) {
        return m_device->CreateBuffer(
            {.kind = kind == DRV_BUFFER_VERTICES ? D3D_BUFFER_VERTICES : D3D_BUFFER_INDICES,
             .bytes = size,
             .pool = pool,
             .isForSoftwareVertices = m_device.HasSoftwareVertices()});
    };
    TD3dMade<ID3dBuffer> made = m_device.MakeRoomFor([&] { return create(D3D_POOL_DEFAULT); });
    if (!made.object && m_device.IsWorking()) made = create(D3D_POOL_SYSTEM);
    if (made.result == D3D_OUT_OF_MEMORY) EdAssertFailed("Out of memory", __FILE__, __LINE__);
    if (!m_device.Note(made.result)) return 0;
    m_buffers[++m_lastName] = std::move(made.object);
    return m_lastName;
}

void CDx9Buffers::DestroyBuffer(uint32_t buffer) {
    // Or the device would keep its memory.
    m_states.UnbindBuffers();
    m_buffers.erase(buffer);
}

bool CDx9Buffers::WriteBuffer(uint32_t name, uint32_t offset, std::span<const std::byte> bytes,
                              bool discard) {
    ID3dBuffer& buffer = *m_buffers.at(name);
    const uint32_t hint = discard ? D3D_LOCK_DISCARD : D3D_LOCK_NO_OVERWRITE;
    std::span<std::byte> locked;
    if (!m_device.Note(buffer.Lock(offset, static_cast<uint32_t>(bytes.size()),
                                   m_device.GetAdapter().Has(COMPAT_PLAIN_LOCKS) ? 0 : hint, locked)))
        return false;
    std::ranges::copy(bytes, locked.begin());
    return m_device.Note(buffer.Unlock());
}

uint32_t CDx9Buffers::CreateBinding(uint32_t, uint32_t vertexBuffer, uint32_t indexBuffer) {
    m_bindings[++m_lastName] = {m_buffers.at(vertexBuffer), m_buffers.at(indexBuffer), nullptr};
    return m_lastName;
}

std::shared_ptr<CD3dDeclaration> CDx9Buffers::GetDeclaration(uint32_t fvf) {
    std::shared_ptr<CD3dDeclaration>& declaration = m_declarations[fvf];
    if (!declaration) declaration = m_device.Take(m_device->CreateDeclaration(Dx9GetVertexElements(fvf)));
    return declaration;
}

void CDx9Buffers::Draw(const DrvGeometry& geometry, uint32_t instanceCount) {
    ASSERT(instanceCount == 1);
    const uint32_t count = geometry.count / (geometry.isLines ? 2 : 3);
    if (!count || !m_device.IsWorking()) return;
    Binding& binding = m_bindings.at(geometry.binding);
    if (!binding.declaration) binding.declaration = GetDeclaration(geometry.fvf);
    // With the one before, the vertices would be read as something else.
    if (!binding.declaration || !m_device.BeginScene() ||
        !m_states.SetGeometry(binding.declaration, binding.vertices, GrVertexSize(geometry.fvf),
                              binding.indices))
        return;
    const ED3dPrimitive primitive = geometry.isLines ? D3D_LINES : D3D_TRIANGLES;
    const uint32_t vertexCount = geometry.lastVertex - geometry.firstVertex + 1;
    m_device.Note(geometry.hasIndices ? m_device->DrawIndexed(primitive, geometry.firstVertex, vertexCount,
                                                              geometry.first, count)
                                      : m_device->Draw(primitive, geometry.first, count));
}
