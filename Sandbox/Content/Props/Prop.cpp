#include "Sandbox/Content/Props/Prop.h"

#include "Sandbox/Content/Map/PropShape.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Shape/Foliage.h"
#include "Sandbox/Content/Shape/Occlusion.h"

namespace {

constexpr float LONGEST_EDGE = 125;  // limits the distance between vertices, which store the occlusion
constexpr float OCCLUSION_FINENESS = 0.6f;
// Normals are tilted upwards by this much. So walls at a flat angle to the sun get some light, as from the
// sky and the other side of the street.
constexpr float SKYWARD = 0.6f;

// The quad's front is where `across` turns to `along`.
void AddQuad(Mesh& mesh, const Coord3f& corner, const Coord3f& across, const Coord3f& along,
             const RectF& form) {
    const auto first = uint32_t(mesh.vertices.Count());
    const Coord3f normal = MathNormalize(MathCross(across, along));
    for (const auto [x, y] : {Coord2f{0, 0}, {1, 0}, {0, 1}, {1, 1}})
        mesh.vertices.Add({.position = corner + across * x + along * y,
                           .normal = normal,
                           .form = {PaintMix(form.x0, form.x1, x), PaintMix(form.y0, form.y1, y)},
                           .uv = {x, y}});
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first + 2, first + 1, first + 3);
}

// A random part of a plank.
RectF PickGrain(const Coord3f& from, float length) {
    const float chance = NoiseHash(int32_t(from.x + 3 * from.y), int32_t(from.z), 1);
    const float plank = PATTERN_PLANK_WIDTH * std::floor(8 * chance);
    return {plank + 2, 900 * chance, plank + PATTERN_PLANK_WIDTH - 2, 900 * chance + length};
}

// A vertex is often inside another piece, so its light is taken from points of its triangles near it.
void Shade(Mesh& mesh, const COcclusion& occlusion) {
    constexpr float BURIED = 0.04f;
    std::vector<Coord2f> sums(mesh.vertices.Count(), {0.25e-3f, 1e-3f});
    for (size_t triangle = 0; triangle < mesh.indices.Count() / 3; ++triangle) {
        const Coord3f weights[] = {{0.7f, 0.15f, 0.15f}, {0.15f, 0.7f, 0.15f}, {0.15f, 0.15f, 0.7f}};
        for (size_t corner = 0; corner < 3; ++corner) {
            const MeshVertex near = mesh.GetTriangle(triangle).At(weights[corner]);
            const float openness = occlusion.GetOpenness(near.position, near.normal);
            if (openness > BURIED) sums[mesh.indices[3 * triangle + corner]] += {openness, 1};
        }
    }
    for (size_t i = 0; i < sums.size(); ++i) {
        MeshVertex& vertex = mesh.vertices[i];
        vertex.secondUv.x = PaintStep(-0.25f, 0.8f, sums[i].x / sums[i].y);
        vertex.normal = MathNormalize(vertex.normal + AXIS_UP * SKYWARD);
    }
}

}  // namespace

void CProp::Add(Stuff stuff, const Mesh& mesh) { AddMossy(stuff, mesh, 0); }

void CProp::AddMossy(Stuff stuff, const Mesh& mesh, float moss) {
    const float period = StuffGetPeriod(stuff.pattern);
    m_meshes[stuff.pattern] +=
        (period ? mesh.Refined(LONGEST_EDGE).Tiled(period) : mesh).Changed([&](MeshVertex& vertex) {
            vertex.position = Place(vertex.position);
            vertex.normal = m_turn.Apply(vertex.normal);
            const float growth =
                moss ? PaintStep(1, 1.9f,
                                 moss - 0.7f * vertex.normal.z + NoiseSolid(vertex.position * 0.02f, 1))
                     : 0;
            vertex.secondUv = StuffGetPaletteUv(PaintMix(stuff.tint, TINT_MOSS, growth), vertex.secondUv.x);
        });
}

void CProp::Within(float turnRadians, const Coord3f& offset, const std::function<void()>& build) {
    const std::pair before = {m_turn, m_offset};
    m_offset = Place(offset);
    m_turn = m_turn * TurnAbout(-AXIS_UP, turnRadians);
    build();
    std::tie(m_turn, m_offset) = before;
}

void CProp::OnSides(Coord2f halfSize, const std::function<void(uint32_t side, float width)>& build) {
    for (uint32_t side = 0; side < 4; ++side, std::swap(halfSize.x, halfSize.y))
        Within(float(side) * MATH_PI / 2, {}, [&] {
            Within(0, {0, halfSize.y, 0}, [&] { build(side, 2 * halfSize.x); });
        });
}

void CProp::Occupy(Coord2f halfSize, float height, Coord2f at) {
    shape.AddBox({at.x - halfSize.x, at.y - halfSize.y, at.x + halfSize.x, at.y + halfSize.y}, height);
    outline.casters.Add({TERRAIN_CASTER_BOX, at, halfSize, 0, height});
    outline.halfSize = {std::max(outline.halfSize.x, std::abs(at.x) + halfSize.x),
                        std::max(outline.halfSize.y, std::abs(at.y) + halfSize.y)};
}

void CProp::OccupyRound(float radius, float height, Coord2f at) {
    Outline corners = OutlineCircle(radius > 50 ? 8 : 5);
    for (Coord2f& corner : corners) corner = at + corner * radius;
    shape.AddFootprint(corners);
    // The camera doesn't avoid thin posts.
    shape.AddSolid(corners, -height, PROP_FOOTING, radius < 20 ? PATH_SOLID_SIGHT : PATH_SOLID_ALWAYS);
    outline.casters.Add({TERRAIN_CASTER_POST, at, {radius, radius}, 0, height});
    outline.halfSize = {std::max(outline.halfSize.x, std::abs(at.x) + radius),
                        std::max(outline.halfSize.y, std::abs(at.y) + radius)};
}

void CProp::KeepCameraOut(Coord2f halfSize, float height) {
    shape.AddSolid({-halfSize.x, -halfSize.y, halfSize.x, halfSize.y}, -height, PROP_FOOTING,
                   PATH_SOLID_CAMERA);
}

ModelDesc CProp::Finish() const {
    constexpr float GROUND_MARGIN = 30;
    Mesh solid;
    for (uint8_t pattern = 0; pattern < PATTERN_LEAVES; ++pattern) solid += m_meshes[pattern];
    const auto [low, high] = solid.GetBox();
    const RectF ground = {low.x - GROUND_MARGIN, low.y - GROUND_MARGIN, high.x + GROUND_MARGIN,
                          high.y + GROUND_MARGIN};
    const COcclusion occlusion(solid, PieceBlock(ground, groundHeight - 2, groundHeight - 1),
                               OCCLUSION_FINENESS);

    ModelDesc whole = model;
    for (uint8_t pattern = 0; pattern < PATTERNS; ++pattern) {
        if (m_meshes[pattern].indices.IsEmpty()) continue;
        ModelMeshDesc& desc =
            whole.meshes.Emplace(ModelMeshDesc{m_meshes[pattern], StuffGetLook(EPropPattern(pattern))});
        if (pattern != PATTERN_LEAVES) Shade(desc.mesh, occlusion);
        if (!StuffGetPeriod(EPropPattern(pattern)))
            desc.flags = MDLEXP_GEOSET_NO_FIRST_REDUCTION | MDLEXP_GEOSET_NO_SECOND_REDUCTION;
    }
    PropSetShape(whole, shape);
    return whole;
}

Mesh PieceBlock(const RectF& rect, float bottom, float top) {
    const auto [x0, y0, x1, y1] = rect;
    const Coord3f east = {x1 - x0, 0, 0}, north = {0, y1 - y0, 0}, up = At(0, 0, top - bottom);
    Mesh block;
    AddQuad(block, At(x0, y1, bottom), east, up, {x0, -bottom, x1, -top});
    AddQuad(block, At(x1, y0, bottom), -east, up, {x1, -bottom, x0, -top});
    AddQuad(block, At(x1, y1, bottom), -north, up, {y1, -bottom, y0, -top});
    AddQuad(block, At(x0, y0, bottom), north, up, {y0, -bottom, y1, -top});
    AddQuad(block, At(x0, y0, top), north, east, {y0, x0, y1, x1});
    if (bottom > 0) AddQuad(block, At(x0, y0, bottom), east, north, rect);
    return block;
}

Mesh PieceBeam(const Coord3f& from, const Coord3f& to, float width, float depth) {
    const Coord3f along = to - from, level = MathCross(along, AXIS_UP);
    Coord3f a = (MathLengthSq(level) > 1 ? MathNormalize(level) : AXIS_X) * width;
    Coord3f b = MathNormalize(MathCross(along, a)) * (depth ? depth : width);
    const RectF grain = PickGrain(from, MathLength(along)), end = {grain.x0, 0, grain.x1, width};
    Mesh beam;
    AddQuad(beam, from - (a + b) * 0.5f, b, a, end);
    AddQuad(beam, to - (a + b) * 0.5f, a, b, end);
    for (int32_t side = 0; side < 4; ++side, a = std::exchange(b, -a))
        AddQuad(beam, from - (a + b) * 0.5f, a, along, grain);
    return beam;
}

Mesh PieceStrip(Coord2f from, Coord2f to, float width, float proud) {
    const Coord3f start = At(from.x, 0, from.y), along = At(to.x, 0, to.y) - start,
                  out = AXIS_FORWARD * proud;
    const Coord3f across = MathNormalize(MathCross(along, AXIS_FORWARD)) * width,
                  corner = start - across * 0.5f;
    const RectF grain = PickGrain(start, MathLength(along));
    Mesh strip;
    AddQuad(strip, corner, out, along, grain);
    AddQuad(strip, corner + out, across, along, grain);
    AddQuad(strip, corner + out + across, -out, along, grain);
    return strip;
}

Mesh PiecePane(const RectF& rect, float y) {
    Mesh pane;
    AddQuad(pane, At(rect.x0, y, rect.y0), AXIS_X * rect.Width(), AXIS_UP * rect.Height(), rect);
    return pane;
}

Mesh PieceDisc(float radius, float height) {
    return ShapeLathe({{radius, height}, {radius * 0.6f, height}, {0, height}}, radius > 100 ? 32 : 14)
        .Changed([&](MeshVertex& vertex) {
            vertex.form = {vertex.position.x, vertex.position.y};
            vertex.uv = vertex.form * (0.5f / radius) + Coord2f{0.5f, 0.5f};
        });
}

Mesh PieceRound(const Outline& profile, uint32_t sides, EPropPattern pattern) {
    const Mesh round = ShapeLathe(profile, sides);
    const float girth = MeshGetChartRects(round)[0].x1, period = StuffGetPeriod(pattern);
    const float stretch = std::max(std::round(girth / period), 1.0f) * period / girth;
    return round.Changed([&](MeshVertex& vertex) {
        vertex.form = {vertex.form.x * stretch, -vertex.form.y};
    });
}

Outline PieceArchOutline(float halfWidth, float height) {
    constexpr int32_t STEPS = 8;
    Outline arch = {{-halfWidth, 0}, {halfWidth, 0}};
    for (int32_t step = 0; step <= STEPS; ++step) {
        const float radians = MATH_PI * float(step) / STEPS;
        arch.Add({halfWidth * std::cos(radians), height + halfWidth * (std::sin(radians) - 1)});
    }
    return arch;
}

Mesh PieceFoliage(const Coord3f& middle, float radius, EPropLeaves leaves, uint32_t cards, uint32_t seed) {
    Mesh foliage;
    for (uint32_t card = 0; card < cards; ++card) {
        const auto chance = [&](int32_t what) { return 2 * NoiseHash(int32_t(card), what, seed) - 1; };
        const float height = 1 - 1.75f * (float(card) + 0.3f) / float(cards),
                    radians = 2.4f * float(card + seed);
        const Coord3f out = AXIS_UP * height +
                            Coord3f{std::cos(radians), std::sin(radians), 0} * std::sqrt(1 - height * height);
        const Turn turn = TurnBetween(AXIS_FORWARD, out + Coord3f{chance(0), chance(1), chance(2)} * 0.4f) *
                          TurnAbout(AXIS_FORWARD, 3 * chance(3));
        foliage +=
            FoliageCard(2.1f * radius, 1.35f * radius).Turned(turn).Moved(middle + out * (0.9f * radius));
    }
    return foliage.Changed([&](MeshVertex& vertex) {
        vertex.normal = MathNormalize(vertex.position - middle + AXIS_UP * (0.3f * radius));
        vertex.uv.x = (vertex.uv.x + float(leaves)) / float(LEAVES_KINDS);
        vertex.secondUv.x = 0.62f - 0.38f * vertex.normal.z;
    });
}

Mesh PieceBloom(const Coord3f& middle, float size, float turnRadians) {
    const Mesh card = ShapeCard(size, size).Turned(AXIS_UP, turnRadians);
    return (card + card.Turned(AXIS_UP, MATH_PI / 2)).Changed([&](MeshVertex& vertex) {
        vertex.position += middle - AXIS_UP * (size / 2);
        vertex.normal = AXIS_UP;
        vertex.secondUv.x = 1 - 0.4f * vertex.uv.y;
        vertex.uv.x = (vertex.uv.x + float(LEAVES_BLOSSOM)) / float(LEAVES_KINDS);
    });
}
