#include <limits>

#include "Base/Rtl/Float4.h"
#include "Engine/Gr/Ddi/DdiPerf.h"
#include "Engine/Gr/Effects/CloudObject.h"
#include "Engine/Gr/Scene/IGrGeoset.h"
#include "Engine/Gr/Scene/IGrModel.h"

namespace {

constexpr size_t PARTICLES_MAX = 250'000;  // whatever the emitters of a broken model want
// What is faster hasn't moved, but was put there, or was out of sight meanwhile. Missiles reach half of it.
constexpr float EMITTER_SPEED_MAX = 3'000;

bool IsEmpty(const GrRange& range) { return range.min == 0 && range.max == 0; }

Coord3f GetRow(const GrMatrix& m, int row) { return {m.m[row][0], m.m[row][1], m.m[row][2]}; }

struct SurfacePoint {
    Coord3f position, normal;
};
// Where one of the model's vertices is now.
SurfacePoint GetSurfacePoint(const CGrGeoset& geoset, uint32_t vertex, std::span<const GrMatrix> transforms) {
    const DdiGeoset& data = geoset.GetData();
    SurfacePoint point;
    GrFvfConvert(reinterpret_cast<std::byte*>(&point), GR_FVF_POSITION | GR_FVF_NORMAL,
                 &data.vertices[size_t{vertex} * GrVertexSize(data.fvf)], data.fvf, 1, transforms);
    return point;
}

}  // namespace

struct CGrCloud::Bounds {
    void Add(Float4 position) {
        low = position < low ? position : low;
        high = position > high ? position : high;
    }

    static constexpr float INFINITE = std::numeric_limits<float>::infinity();
    Float4 low = {INFINITE, INFINITE, INFINITE, INFINITE};
    Float4 high = -low;
};

// The smooth way of an emitter during a step, from 0 to 1.
struct CGrCloud::Curve {
    Curve(const Coord3f& from, const Coord3f& fromTangent, const Coord3f& to, const Coord3f& toTangent)
        : c0(from),
          c1(fromTangent),
          c2((to - from) * 3 - fromTangent * 2 - toTangent),
          c3((from - to) * 2 + fromTangent + toTangent) {}

    Coord3f GetPosition(float t) const { return ((c3 * t + c2) * t + c1) * t + c0; }
    Coord3f GetTangent(float t) const { return (c3 * (3 * t) + c2 * 2) * t + c1; }

    Coord3f c0, c1, c2, c3;
};

bool CGrCloud::Step(float seconds, const std::span<const uint32_t>* emitFlags) {
    for (Emitter& emitter : m_emitters) emitter.isNew = false;
    GrPerfCounterAdd(GR_COUNTER_PARTICLES, static_cast<uint32_t>(m_particles.Count()));
    if (seconds != 0) {
        Bounds bounds;
        Update(0, seconds, bounds);
        for (size_t i = m_emitters.Count(); i-- > 0;) {
            Emitter& emitter = m_emitters[i];
            const Coord3f position = emitter.transform.GetTranslation();
            Coord3f velocity = (position - emitter.previousPosition) * (1 / seconds);
            if (MathLength(velocity) > EMITTER_SPEED_MAX) {
                emitter.previousPosition = position;
                emitter.previousVelocity = velocity = {};
            }
            if (!emitFlags || (i < emitFlags->size() && (*emitFlags)[i]))
                Emit(emitter, position, velocity, seconds, bounds);
            // Also of one that gives birth to nothing now: the next particle begins where it is by then.
            emitter.previousPosition = position;
            emitter.previousVelocity = velocity;
        }

        const float margin = 1.5f * m_largestScale;
        const Float4 low = bounds.low - margin, high = bounds.high + margin;
        SetBoundBox({low[0], low[1], low[2]}, {high[0], high[1], high[2]});
    }
    return !m_particles.IsEmpty();
}

float CGrCloud::StopEmitting() {
    m_emitters.Free();
    float longest = 0;
    for (const Particle& particle : m_particles)
        longest = std::max(longest, particle.lifetime - particle.age);
    return longest;
}

// Ages and moves the particles from `first` on.
void CGrCloud::Update(size_t first, float seconds, Bounds& bounds) {
    const Float4 drag = {m_drag, m_drag, m_drag, 0}, time = {seconds, seconds, seconds, 0};
    const Float4 aging = {0, 0, 0, seconds};
    const bool hasObstacles = !m_obstacles.IsEmpty();
    Particle* const particles = m_particles.data();
    for (size_t i = m_particles.Count(); i-- > first;) {
        float* const numbers = &particles[i].position.x;
        const Float4 position = Load4(numbers), velocity = Load4(numbers + 4);
        if (position[3] + seconds > velocity[3]) {
            m_particles.RemoveSwap(i);
            continue;
        }
        const Float4 change = (Load4(numbers + 8) - drag * velocity) * time;
        Float4 moved = position + (velocity + 0.5f * change) * time + aging;
        Store4(numbers, moved);
        Store4(numbers + 4, velocity + change);
        if (hasObstacles) {
            if (!Collide(particles[i], {position[0], position[1], position[2]},
                         {velocity[0], velocity[1], velocity[2]}, seconds)) {
                m_particles.RemoveSwap(i);
                continue;
            }
            moved = Load4(numbers);
        }
        bounds.Add(moved);
    }
}

// False when the particle dies of it.
bool CGrCloud::Collide(Particle& particle, const Coord3f& oldPosition, Coord3f oldVelocity,
                       float seconds) const {
    for (const GrCloudObstacle& obstacle : m_obstacles) {
        const Plane& plane = obstacle.plane;
        const float from = plane.Distance(oldPosition), to = plane.Distance(particle.position);
        if (!(to <= 0 && from > 0)) continue;
        if (obstacle.type == GR_CLOUD_KILL) return false;

        const float hit = from / (from - to);
        particle.position = oldPosition * (1 - hit) + particle.position * hit;
        particle.velocity = oldVelocity * (1 - hit) + particle.velocity * hit;
        const auto removeNormal = [&](Coord3f& v, float times) {
            v -= plane.normal * (times * MathDot(plane.normal, v));
        };
        if (plane.Distance(particle.position + particle.velocity) > 0)
            for (Coord3f* v : {&particle.velocity, &oldVelocity, &particle.acceleration}) removeNormal(*v, 1);
        if (obstacle.type == GR_CLOUD_STICK) {
            particle.velocity = oldVelocity = particle.acceleration = {};
            continue;
        }
        if (obstacle.type == GR_CLOUD_BOUNCE)
            for (Coord3f* v : {&particle.velocity, &oldVelocity}) removeNormal(*v, 2);
        particle.velocity *= 1 - obstacle.damping;
        oldVelocity *= 1 - obstacle.damping;
        particle.position += particle.velocity * (seconds * (1 - hit));
    }
    return true;
}

void CGrCloud::Emit(Emitter& emitter, const Coord3f& position, const Coord3f& velocity, float seconds,
                    Bounds& bounds) {
    const float period = emitter.desc.period;
    emitter.timer += seconds;
    if (emitter.timer < period) return;

    HGrGeometry surface;
    uint32_t submodel = 0;
    if (emitter.desc.shape == GR_CLOUD_SURFACE && emitter.model) {
        submodel = emitter.submodels[m_random.Get() % emitter.submodels.Count()];
        surface = IGrModelGetSubmodelGeometry(emitter.model, submodel);
    }
    const Curve curve(emitter.previousPosition, emitter.previousVelocity * seconds, position,
                      velocity * seconds);

    // After a long pause, only what can still be alive.
    const float longest = std::min(m_lifetime.max, PARTICLES_MAX * period);
    if (emitter.timer > longest) emitter.timer -= MathFloor((emitter.timer - longest) / period) * period;
    while (emitter.timer >= period) {
        emitter.timer -= period;
        if (m_particles.Count() >= PARTICLES_MAX) continue;
        const float t = (seconds - emitter.timer) / seconds;
        m_particles.Add(MakeParticle(emitter, curve.GetPosition(t), curve.GetTangent(t) * (1 / seconds),
                                     surface, submodel));
        Update(m_particles.Count() - 1, emitter.timer, bounds);
    }
}

CGrCloud::Particle CGrCloud::MakeParticle(const Emitter& emitter, const Coord3f& position,
                                          const Coord3f& velocity, const HGrGeometry& surface,
                                          uint32_t submodel) {
    const GrCloudEmitterDesc& desc = emitter.desc;
    const GrRange& size = desc.size;
    const Coord3f across = GetRow(emitter.transform, 0), up = GetRow(emitter.transform, 1);
    const bool isPoint = IsEmpty(size);
    Coord3f center = position, offset{};
    switch (desc.shape) {
        case GR_CLOUD_RING:
            if (!isPoint) {
                const float angle = m_random.GetFraction() * MATH_PI * 2;
                offset = (across * std::cos(angle) + up * std::sin(angle)) * m_random.GetInRange(size);
            }
            break;
        case GR_CLOUD_LINE: offset = across * m_random.GetInRange(size); break;
        case GR_CLOUD_SURFACE: {
            const CGrGeometry* geometry = HandleGetObject(surface);
            if (!geometry || geometry->GetIdType() != DDI_ID_GEOSET) break;
            const auto& geoset = static_cast<const CGrGeoset&>(*geometry);
            if (!geoset.GetData().vertexCount) break;
            const SurfacePoint point =
                GetSurfacePoint(geoset, m_random.Get() % geoset.GetData().vertexCount,
                                IGrModelGetSubmodelTransforms(emitter.model, submodel));
            center = point.position;
            offset = m_random.GetVectorTowards(size, point.normal);
            break;
        }
        case GR_CLOUD_RECTANGLE:
            if (!isPoint) {
                const float a = m_random.GetSigned(), b = m_random.GetSigned();
                offset = across * (size.max * a) + up * (size.min * b);
            }
            break;
        case GR_CLOUD_SPHERE: offset = m_random.GetVector(size); break;
    }

    Particle particle;
    particle.position = center + offset;
    particle.velocity = desc.velocity;
    particle.velocity += velocity * m_random.GetInRange(desc.inherit);
    particle.velocity += offset * m_random.GetInRange(desc.outward);
    particle.velocity += m_random.GetVector(desc.random);
    particle.acceleration = m_acceleration + m_force * (1 / m_random.GetInRange(desc.mass));
    particle.age = 0;
    particle.lifetime = m_random.GetInRange(m_lifetime);
    particle.variant = static_cast<float>(m_random.Get() & 15);
    return particle;
}
