#include "Sandbox/Content/Shape/Shapes.h"

#include <numeric>

namespace {

template <class T>
T CatmullRom(const T& before, const T& from, const T& to, const T& after, float t) {
    const T start = (to - before) * 0.5f, end = (after - from) * 0.5f, way = to - from;
    return from + (start + (way * 3.0f - start * 2.0f - end + (start + end - way * 2.0f) * t) * t) * t;
}

template <class T>
TArray<T> Spline(const TArray<T>& points, uint32_t steps, bool isClosed) {
    const int count = static_cast<int>(points.Count());
    const auto at = [&](int i) {
        if (isClosed || (i >= 0 && i < count)) return points[(i + count) % count];
        return i < 0 ? points[0] * 2.0f - points[1] : points.Top() * 2.0f - points[count - 2];
    };
    TArray<T> smooth;
    for (int i = 0; i < (isClosed ? count : count - 1); ++i)
        for (uint32_t step = 0; step < steps; ++step)
            smooth.Add(CatmullRom(at(i - 1), at(i), at(i + 1), at(i + 2), float(step) / float(steps)));
    if (!isClosed) smooth.Add(points.Top());
    return smooth;
}

// Ear clipping. The triangles have the outline's orientation.
Mesh Fill(const Outline& outline, const std::function<Coord3f(Coord2f)>& place) {
    Mesh mesh;
    TArray<uint32_t> left;
    for (const Coord2f point : outline)
        left.Add(static_cast<uint32_t>(mesh.vertices.Add({.position = place(point), .form = point})));
    while (left.Count() >= 3) {
        const auto corner = [&](size_t i) { return left[i % left.Count()]; };
        const auto earSize = [&](size_t i) {
            const Coord2f a = outline[corner(i)], b = outline[corner(i + 1)], c = outline[corner(i + 2)];
            const auto isInside = [&](uint32_t other) {
                const Coord2f p = outline[other];
                return p != a && p != b && p != c && MathCross(b - a, p - a) >= 0 &&
                       MathCross(c - b, p - b) >= 0 && MathCross(a - c, p - c) >= 0;
            };
            return MathCross(b - a, c - b) <= 0 || std::ranges::any_of(left, isInside) ? INFINITY
                                                                                       : MathLength(c - a);
        };
        size_t smallest = 0;
        for (size_t i = 1; i < left.Count(); ++i)
            if (earSize(i) < earSize(smallest)) smallest = i;
        mesh.AddTriangle(corner(smallest), corner(smallest + 1), corner(smallest + 2));
        left.RemoveAt((smallest + 1) % left.Count());
    }
    return mesh;
}

Outline Inset(const Outline& outline, float by) {
    Outline inner;
    for (size_t i = 0, count = outline.Count(); i < count; ++i) {
        const Coord2f in = MathNormalize(outline[i] - outline[(i + count - 1) % count]);
        const Coord2f along = MathNormalize(in + MathNormalize(outline[(i + 1) % count] - outline[i]));
        inner.Add(outline[i] + Coord2f{-along.y, along.x} * (by / std::max(MathDot(along, in), 0.4f)));
    }
    return inner;
}

// The position of a cross-section.
struct Station {
    Coord3f at, across, deep;
    Coord2f radius;
    MeshBones bones;

    Coord2f Scale(Coord2f point) const { return {point.x * radius.x, point.y * radius.y}; }
    Coord3f Place(Coord2f scaled) const { return at + across * scaled.x + deep * scaled.y; }
};

TArray<Station> FindStations(const TArray<LoftRing>& rings, const LoftStyle& style) {
    TArray<Coord3f> path, sizes;
    for (const LoftRing& ring : rings) {
        path.Add(ring.at);
        sizes.Add({ring.radius.across, ring.radius.deep, ring.twistRadians});
    }
    path = Spline(path, style.steps, false);
    sizes = Spline(sizes, style.steps, false);

    TArray<Station> stations;
    Coord3f across = style.across;
    for (size_t i = 0; i < path.Count(); ++i) {
        const Coord3f ahead = MathNormalize(MathNormalize(path[std::min(i + 1, path.Count() - 1)] - path[i]) +
                                            MathNormalize(path[i] - path[i ? i - 1 : 0]));
        across -= ahead * MathDot(across, ahead);
        across =
            MathLengthSq(across) > 1e-6f ? MathNormalize(across) : TurnBetween(AXIS_UP, ahead).Apply(AXIS_X);
        const Coord3f twisted = TurnAbout(ahead, sizes[i].z).Apply(across);
        stations.Add({path[i],
                      twisted,
                      MathCross(ahead, twisted),
                      {std::max(sizes[i].x, 0.0f), std::max(sizes[i].y, 0.0f)},
                      rings[(i + style.steps / 2) / style.steps].bones});
    }
    return stations;
}

Mesh Cap(const Station& station, Outline section) {
    if (station.radius.x == 0 || station.radius.y == 0) return {};
    for (Coord2f& point : section) point = station.Scale(point);
    return Fill(section, [&](Coord2f point) { return station.Place(point); }).OnBones(station.bones);
}

}  // namespace

Outline OutlineCircle(uint32_t sides, float power) {
    const auto bend = [&](float value) {
        return std::abs(value) < 1e-6f ? 0 : std::copysign(std::pow(std::abs(value), 2 / power), value);
    };
    Outline circle;
    for (uint32_t i = 0; i < sides; ++i) {
        const float radians = 2 * MATH_PI * float(i) / float(sides);
        circle.Add({bend(std::cos(radians)), bend(std::sin(radians))});
    }
    return circle;
}

Outline OutlineSmooth(const Outline& points, uint32_t steps, bool isClosed) {
    return Spline(points, steps, isClosed);
}

Outline OutlineMirrored(const Outline& half) {
    Outline whole = half;
    for (size_t i = half.Count(); i--;)
        if (half[i].x > 0) whole.Add({-half[i].x, half[i].y});
    return whole;
}

Mesh ShapeGrid(Coord2u cells, const std::function<MeshVertex(uint32_t column, uint32_t row)>& vertexAt) {
    const uint32_t pitch = cells.x + 1;
    Mesh mesh;
    for (uint32_t i = 0; i < pitch * (cells.y + 1); ++i) mesh.vertices.Add(vertexAt(i % pitch, i / pitch));

    std::vector<float> xs(pitch), ys(cells.y + 1);
    for (uint32_t i = 0; i < mesh.vertices.Count(); ++i) {
        const auto distanceTo = [&](uint32_t other) {
            return MathLength(mesh.vertices[i].position - mesh.vertices[other].position);
        };
        if (i % pitch) xs[i % pitch] = std::max(xs[i % pitch], distanceTo(i - 1));
        if (i / pitch) ys[i / pitch] = std::max(ys[i / pitch], distanceTo(i - pitch));
    }
    std::partial_sum(xs.begin(), xs.end(), xs.begin());
    std::partial_sum(ys.begin(), ys.end(), ys.begin());
    for (uint32_t i = 0; i < mesh.vertices.Count(); ++i) {
        mesh.vertices[i].form = {xs[i % pitch], ys[i / pitch]};
        if (i % pitch == cells.x || i / pitch == cells.y) continue;
        mesh.AddTriangle(i, i + 1, i + pitch);
        mesh.AddTriangle(i + pitch, i + 1, i + pitch + 1);
    }
    return mesh;
}

Mesh ShapeSurface(Coord2u cells, const std::function<Coord3f(Coord2f)>& point) {
    return ShapeGrid(
               cells,
               [&](uint32_t column, uint32_t row) {
                   return MeshVertex{point({float(column) / float(cells.x), float(row) / float(cells.y)})};
               })
        .Smoothed();
}

Mesh ShapeLathe(const Outline& profile, uint32_t sides, float creaseRadians) {
    const Outline circle = OutlineCircle(sides);
    return ShapeGrid({sides, static_cast<uint32_t>(profile.Count() - 1)},
                     [&](uint32_t side, uint32_t row) {
                         // Begins at the back, where the seam is least visible.
                         const Coord2f out = circle[side % sides] * profile[row].x;
                         return MeshVertex{At(-out.y, -out.x, profile[row].y)};
                     })
        .Smoothed(creaseRadians);
}

Mesh ShapeLoft(const TArray<LoftRing>& rings, const LoftStyle& style) {
    const TArray<Station> stations = FindStations(rings, style);
    const auto sides = static_cast<uint32_t>(style.section.Count());
    Mesh mesh =
        ShapeGrid({sides, static_cast<uint32_t>(stations.Count() - 1)}, [&](uint32_t side, uint32_t row) {
            const Station& station = stations[row];
            return MeshVertex{.position = station.Place(station.Scale(style.section[side % sides])),
                              .bones = station.bones};
        });
    if (style.isCapped)
        mesh += Cap(stations[0], style.section).InsideOut() + Cap(stations.Top(), style.section);
    return mesh.Smoothed(style.creaseRadians);
}

Mesh ShapeExtrude(const Outline& outline, float thickness, float bevel) {
    constexpr float CREASE = 0.6f;  // smaller than the angle of a bevel
    const Outline inner = Inset(outline, bevel);
    const float half = thickness / 2, depths[] = {half, half - bevel, bevel - half, -half};
    const auto sides = static_cast<uint32_t>(outline.Count());
    const Mesh rim = ShapeGrid({sides, 3}, [&](uint32_t side, uint32_t row) {
        const Coord2f point = (row == 1 || row == 2 ? outline : inner)[side % sides];
        return MeshVertex{At(point.x, depths[row], point.y)};
    });
    const auto face = [&](float y) {
        return Fill(inner, [&](Coord2f point) { return At(point.x, y, point.y); });
    };
    return (face(half) + (face(-half) + rim).InsideOut()).Smoothed(CREASE);
}

Mesh ShapeBall(const Coord3f& radii, uint32_t sides) {
    const uint32_t rows = std::max(sides / 2, 2u);
    Outline profile;
    for (uint32_t row = 0; row <= rows; ++row) {
        const float radians = MATH_PI * float(row) / float(rows);
        profile.Add({row == rows ? 0 : std::sin(radians), -std::cos(radians)});
    }
    const float size = std::cbrt(radii.x * radii.y * radii.z);
    for (Coord2f& point : profile) point *= size;
    return ShapeLathe(profile, sides, MATH_PI).Scaled(radii * (1 / size));
}

Mesh ShapeTorus(float radius, float thickness, uint32_t sides, uint32_t tubeSides) {
    Outline profile;
    for (const Coord2f point : OutlineCircle(tubeSides)) profile.Add(Coord2f{radius, 0} - point * thickness);
    profile.Add(profile[0]);
    return ShapeLathe(profile, sides, MATH_PI);
}

Mesh ShapeBox(const Coord3f& size, float bevel) {
    const float x = size.x / 2, top = size.z;
    const Outline half = bevel > 0 ? Outline{{x - bevel, 0}, {x, bevel}, {x, top - bevel}, {x - bevel, top}}
                                   : Outline{{x, 0}, {x, top}};
    return ShapeExtrude(OutlineMirrored(half), size.y, bevel);
}

Mesh ShapeCard(float width, float height) {
    return ShapeSurface({1, 1}, [&](Coord2f at) { return At(width * (0.5f - at.x), 0, height * (1 - at.y)); })
        .Mapped();
}
