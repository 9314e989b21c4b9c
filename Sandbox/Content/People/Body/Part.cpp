#include "Sandbox/Content/People/Body/Part.h"

namespace {

// The rectangles are the same for all professions and both sexes.
std::span<const PeopleRect> GetRects(ECompositeBlit blit, ECompositeComponent component) {
    return ConstCompositeGetBlitComponents(1, CHAR_SEX_MALE, blit, component);
}

// Painted light, which makes a figure look round from the front and the back, and draws attention to the
// face.
PaintColor Modelled(const PaintColor& color, const SurfacePoint& point) {
    const float height = -point.position.z / BODY_HEIGHT;
    const float light = std::clamp(
        0.8f * (std::abs(point.normal.y) - 0.62f) - 0.32f * point.normal.z + 0.45f * (height - 0.62f), -0.6f,
        0.3f);
    // Light from the sky is cooler than that of the sun.
    return {color.x * (1 + light), color.y * (1 + light), color.z * (1 + 0.85f * light)};
}

}  // namespace

PeopleRect PartGetRect(ECompositeBlit blit, ECompositeComponent component) {
    return ConstCompositeGetBounds(GetRects(blit, component));
}

PeopleRect PartGetArea(ECompositeBlit blit, ECompositeComponent component) {
    return GetRects(blit, component)[0];
}

CSheet& CSheet::Add(Mesh half, Finish finish, float detail) {
    // Avoids a visible crease between the halves.
    for (MeshVertex& vertex : half.vertices)
        if (std::abs(vertex.position.x) < 0.01f)
            vertex.normal = MathNormalize({0, vertex.normal.y, vertex.normal.z});
    m_pieces.Add({std::move(half), std::move(finish), detail, true});
    return *this;
}

CSheet& CSheet::AddSingle(Mesh mesh, Finish finish, float detail) {
    m_pieces.Add({std::move(mesh), std::move(finish), detail, false});
    return *this;
}

CSheet& CSheet::AddLined(const Mesh& half, Finish outside, Finish inside) {
    Add(half, std::move(outside));
    m_pieces.Top().side = SHEET_OUTSIDE;
    Add(half.InsideOut(), std::move(inside), 0.25f);
    m_pieces.Top().side = SHEET_INSIDE;
    return *this;
}

CSculpture CSheet::Sculpt(const PeopleRect& area) const {
    CSculpture sculpture(area.Size());
    for (const Piece& piece : m_pieces) {
        const Finish modelled = [finish = piece.finish](const SurfacePoint& point) {
            PaintTexel texel = finish(point);
            texel.color = Modelled(texel.color, point);
            return texel;
        };
        sculpture.Add(piece.mesh, m_isModelled ? modelled : piece.finish, piece.detail);
        if (piece.isHalf) sculpture.AddOccluder(piece.mesh.Mirrored());
    }
    return sculpture;
}

Mesh CSheet::GetMesh(ECompositeBlit blit, ECompositeComponent component, uint32_t sides) const {
    if (m_pieces.IsEmpty()) return {};
    const PeopleRect area = PartGetArea(blit, component);
    const Coord2u dims = ConstCompositeGetBlitDims(blit);
    const TArray<Mesh> meshes = Sculpt(area).Pack();
    Mesh all;
    for (size_t i = 0; i < meshes.Count(); ++i)
        if (m_pieces[i].side & sides)
            all += m_pieces[i].isHalf ? meshes[i] + BodyMirror(meshes[i]) : meshes[i];
    return all.Changed([&](MeshVertex& vertex) {
        vertex.uv = {(float(area.x0) + vertex.uv.x * float(area.Width())) / float(dims.x),
                     (float(area.y0) + vertex.uv.y * float(area.Height())) / float(dims.y)};
    });
}

CCanvas CSheet::Bake(ECompositeBlit blit, ECompositeComponent component, const Mesh& beside) const {
    const PeopleRect area = PartGetArea(blit, component), rect = PartGetRect(blit, component);
    CCanvas canvas(rect.Size());
    if (m_pieces.IsEmpty()) return canvas;
    // The canvas wraps around, so a smaller area is repeated.
    const CCanvas baked = Sculpt(area).AddOccluder(beside).Bake(
        {.keepsAlpha = true, .occlusion = m_occlusion, .fineness = 0.33f});
    for (int32_t y = 0; y < int32_t(rect.Height()); ++y)
        for (int32_t x = 0; x < int32_t(rect.Width()); ++x) canvas.At(x, y) = baked.At(x, y);
    return canvas;
}
