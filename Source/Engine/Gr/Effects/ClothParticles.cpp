#include "Engine/Gr/Effects/ClothParticles.h"

#include <algorithm>
#include <tuple>

#include "Base/Rtl/Float4.h"

namespace {

// What is shorter counts as this long, so that there is always something to divide by.
constexpr float LENGTH_MIN = 1e-4f;
constexpr float SCALE_MIN = 1e-3f;
// From a pack to the first one that builds on it. With another in between, nobody waits for its results.
constexpr size_t PACK_DISTANCE = 2;

uint32_t GetStart(size_t particle) { return static_cast<uint32_t>(particle * 4); }
Float4 Load(const Coord4f& position) { return Load4(&position.x); }
Float4 Load(const Coord3f& v) { return Float4{v.x, v.y, v.z, 0}; }

}  // namespace

void CClothParticles::Init(std::span<const Coord3f> positions) {
    m_count = positions.size();
    m_positions.Clear();
    for (const Coord3f& p : positions) m_positions.Add({p.x, p.y, p.z, 0});
    m_positions.SetCount(m_count + CLOTH_SPARE_PARTICLES);
    m_previous = m_positions;
    m_packs.Clear();
}

void CClothParticles::SetScale(float scale) { m_scale = std::max(scale, SCALE_MIN); }

// Every constraint comes in a later pack than all before it that move one of its particles. So the packs do
// exactly what the constraints would do one by one, but four at a time.
void CClothParticles::SetConstraints(TArray<GrClothConstraint> constraints) {
    std::ranges::stable_sort(constraints, {}, [](const GrClothConstraint& constraint) {
        return std::tuple(constraint.vertices[0], constraint.vertices[1]);
    });
    Pack empty;
    for (uint32_t lane = 0; lane < 4; ++lane) {
        empty.first[lane] = GetStart(m_count + lane * 2);
        empty.second[lane] = GetStart(m_count + lane * 2 + 1);
        empty.length[lane] = empty.halfReciprocal[lane] = 1;
    }
    TArray<uint32_t> fills;
    TArray<size_t> nextPacks;  // for each particle
    nextPacks.SetCount(m_count);
    size_t firstOpen = 0;
    m_packs.Clear();
    for (const GrClothConstraint& constraint : constraints) {
        size_t &next0 = nextPacks[constraint.vertices[0]], &next1 = nextPacks[constraint.vertices[1]];
        size_t place = std::max({next0, next1, firstOpen});
        while (place < fills.Count() && fills[place] == 4) ++place;
        while (place >= fills.Count()) {
            fills.Add(0);
            m_packs.Add(empty);
        }
        Pack& pack = m_packs[place];
        const uint32_t lane = fills[place]++;
        const float length = std::max(LENGTH_MIN, constraint.length);
        pack.first[lane] = GetStart(constraint.vertices[0]);
        pack.second[lane] = GetStart(constraint.vertices[1]);
        pack.length[lane] = length;
        pack.halfReciprocal[lane] = 1 / (2 * length);
        next0 = next1 = place + PACK_DISTANCE;
        while (firstOpen < fills.Count() && fills[firstOpen] == 4) ++firstOpen;
    }
}

void CClothParticles::Move(const Coord3f& change) {
    const Float4 offset = Load(change);
    for (size_t i = 0; i < m_count; ++i) {
        Coord4f& previous = m_previous.data()[i];
        const Float4 position = Load(m_positions.data()[i]);
        Store4(&previous, 2.0f * position - Load(previous) + offset);
    }
    std::swap(m_positions, m_previous);
}

void CClothParticles::Relax() {
    float* const numbers = &m_positions.data()->x;
    const float scale = m_scale, shrink = 1 / scale;
    for (const Pack& pack : m_packs) {
        const auto getDifference = [&](int i) {
            return Load4(numbers + pack.second[i]) - Load4(numbers + pack.first[i]);
        };
        const Float4 differences[4] = {getDifference(0), getDifference(1), getDifference(2),
                                       getDifference(3)};
        Float4 x = differences[0], y = differences[1], z = differences[2], w = differences[3];
        Transpose4(x, y, z, w);

        // (length² + distance²) / (2 · length) is about the distance and needs no root. The correction is
        // weaker below a distance of 1.
        const Float4 length = Load4(pack.length) * scale;
        const Float4 distance =
            (length * length + (x * x + y * y + z * z)) * (Load4(pack.halfReciprocal) * shrink);
        const Float4 share = (distance - length) * 0.5f / (distance > 1.0f ? distance : Float4{1, 1, 1, 1});

        const auto move = [&](int i) {
            const Float4 change = differences[i] * share[i];
            float *const first = numbers + pack.first[i], *const second = numbers + pack.second[i];
            Store4(first, Load4(first) + change);
            Store4(second, Load4(second) - change);
        };
        move(0), move(1), move(2), move(3);
    }
}

void CClothParticles::Collide(std::span<const ClothObstacle> obstacles, size_t first) {
    if (obstacles.empty()) return;
    for (size_t i = first; i < m_count; i += 4) {
        Coord4f* const positions = m_positions.data() + i;
        Float4 x = Load(positions[0]), y = Load(positions[1]), z = Load(positions[2]), w = Load(positions[3]);
        Transpose4(x, y, z, w);
        for (const ClothObstacle& obstacle : obstacles) {
            const Coord3f &axis = obstacle.axis, &point = obstacle.point;
            Float4 dx = x - point.x, dy = y - point.y, dz = z - point.z;
            const Float4 along = dx * axis.x + dy * axis.y + dz * axis.z;
            if (obstacle.isPlane) {
                const Float4 depth = along < 0.0f ? -along : Float4{};
                x += axis.x * depth, y += axis.y * depth, z += axis.z * depth;
                continue;
            }
            dx -= axis.x * along, dy -= axis.y * along, dz -= axis.z * along;
            const float radius = obstacle.radius;
            const Float4 distanceSq = dx * dx + dy * dy + dz * dz;
            const Float4 distance = (distanceSq + radius * radius) / (2 * radius) + 1e-8f;
            const Int4 isInside = (along >= 0.0f) & (distanceSq < radius * radius);
            const Float4 push = isInside ? radius / distance - 1.0f : Float4{};
            x += dx * push, y += dy * push, z += dz * push;
        }
        Transpose4(x, y, z, w);
        Store4(&positions[0], x), Store4(&positions[1], y), Store4(&positions[2], z),
            Store4(&positions[3], w);
    }
}
