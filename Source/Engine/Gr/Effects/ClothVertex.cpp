#include "Engine/Gr/Effects/ClothVertex.h"

#include <cstring>

template <uint32_t TEXCOORDS, bool IS_BACK>
static void Write(std::byte* out, const Coord3f* positions, const Coord3f* normals, const Coord2f* texCoords,
                  size_t count) {
    struct Vertex {
        Coord3f position, normal;
        Coord2f texCoords[TEXCOORDS];
    };
    for (size_t i = 0; i < count; ++i, out += sizeof(Vertex), texCoords += TEXCOORDS) {
        Vertex vertex;
        vertex.position = positions[i];
        vertex.normal = IS_BACK ? Coord3f{0, 0, 0} - normals[i] : normals[i];
        std::memcpy(vertex.texCoords, texCoords, sizeof(vertex.texCoords));
        std::memcpy(out, &vertex, sizeof(vertex));
    }
}

ClothVertexWriter ClothVertexGetWriter(uint32_t texCoordCount, bool isBack) {
    static constexpr ClothVertexWriter writers[CLOTH_TEXCOORDS_MAX][2] = {
        {Write<1, false>, Write<1, true>},
        {Write<2, false>, Write<2, true>},
        {Write<3, false>, Write<3, true>},
        {Write<4, false>, Write<4, true>},
    };
    return texCoordCount - 1 < CLOTH_TEXCOORDS_MAX ? writers[texCoordCount - 1][isBack] : nullptr;
}
