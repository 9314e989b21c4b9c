#include "Vq/Ui/Game/Chart/GmMapQuads.h"

#include <algorithm>

void GmMapSetQuads(const HGrDynaset& dynaset, std::span<const GmMapQuad> quads, float halfSize) {
    struct Vertex {
        Coord3f position;
        uint32_t color;
        Coord2f uv;
    };
    quads = quads.first(std::min<size_t>(quads.size(), (UINT16_MAX + 1) / 4));
    Coord3f low = {}, high = {};
    if (!quads.empty()) low = high = {quads[0].center.x, quads[0].center.y, 0};
    Vertex* vertex = GrDynasetLockVertices<Vertex>(dynaset, quads.size() * 4).data();
    for (const auto& [center, color, uv] : quads) {
        const float left = center.x - halfSize, right = center.x + halfSize, bottom = center.y - halfSize,
                    top = center.y + halfSize;
        *vertex++ = {{left, top, 0}, color, {uv.x0, uv.y0}};
        *vertex++ = {{right, top, 0}, color, {uv.x1, uv.y0}};
        *vertex++ = {{left, bottom, 0}, color, {uv.x0, uv.y1}};
        *vertex++ = {{right, bottom, 0}, color, {uv.x1, uv.y1}};
        low = {std::min(low.x, left), std::min(low.y, bottom), 0};
        high = {std::max(high.x, right), std::max(high.y, top), 0};
    }
    GrDynasetUnlockVertices(dynaset, low, high);

    uint16_t* index = GrDynasetLockIndices(dynaset, quads.size() * 6).data();
    for (size_t first = 0; first < quads.size() * 4; first += 4)
        for (const uint32_t corner : {0, 1, 2, 2, 1, 3}) *index++ = uint16_t(first + corner);
    GrDynasetUnlockIndices(dynaset);
}
