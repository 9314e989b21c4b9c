#include "Engine/Map/Environment/EnvFireworks.h"

#include "Base/Rtl/Random.h"
#include "Engine/Gr/Effects/EffectBox.h"
#include "Engine/Gr/Effects/EffectVertex.h"
#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Map/Environment/EnvLight.h"

namespace {

constexpr uint32_t PALETTES[2][6] = {
    {0xFF10F7FF, 0xFF0096E9, 0xFF00D3FF, 0xFFEE4500, 0xFFC82900, 0xFFF79E00},
    {0xFF21875A, 0xFF07FFE6, 0xFF4CC83F, 0xFF298906, 0xFF2CB983, 0xFFA36990}};

// The pause before the next event of a kind is a random part of a time between these.
constexpr struct { float longest, shortest; } PAUSES[] = {{5, 1}, {3, 0.25f}, {3, 0.5f}};

constexpr size_t EVENTS_MAX = 19;
constexpr size_t PARTICLES_MAX = EFFECT_VERTICES_MAX / 4;
constexpr float DISTANCE = 14036;

// Quick changes of a bright picture can cause seizures. In a second, the light on the ground changes by no
// more than three times its own strength.
constexpr float LIGHT_INTENSITY = 2, LIGHT_CHANGE_PER_SECOND = 3 * LIGHT_INTENSITY;

constexpr float FLASH_LIFE = 0.6f, FLASH_START_SIZE = 250, FLASH_END_SIZE = 5000;
constexpr float FLIGHT_SECONDS = 1, SMOKE_SECONDS = FLIGHT_SECONDS / 40;
constexpr float BURST_LIFE = 2, BURST_HOLD = 0.3f, BURST_START_SIZE = 100;
constexpr int RING_PARTICLES = 59, SPHERE_PARTICLES = 99;
constexpr float RING_END_SIZE = 500, RING_SPEED_MIN = 1200, RING_SPEED_MAX = 2500;
constexpr float SPHERE_END_SIZE = 1000, SPHERE_SPEED = 2000;

Coord3f PickSkyPosition() {
    const float azimuth = RandomGetRangeFloat(-MATH_PI, 0);
    const float elevation = RandomGetRangeFloat(MATH_PI / 16, 2 * MATH_PI / 5);
    return Coord3f{std::cos(azimuth), std::sin(azimuth), -std::sin(elevation)} * DISTANCE;
}

Coord3f PickDirection() {
    const float z = RandomGetRangeFloat(-1, 1), y = RandomGetRangeFloat(-1, 1),
                x = RandomGetRangeFloat(-1, 1);
    const Coord3f direction = {x, y, z};
    return MathLengthSq(direction) < 0.01f ? Coord3f{0, 0, -1} : MathNormalize(direction);
}

HGrMaterial MakeSparkMaterial(const FilePath& texture, bool isSmoke) {
    constexpr uint32_t smokeSortOrder = 9, sparkSortOrder = 10;
    return GrMaterialCreate({{GrTextureCreateFromFile(texture), isSmoke ? GR_TEXOP_BLEND : GR_TEXOP_ADD_ALPHA,
                              GR_TEXFLAG_LIT | GR_TEXFLAG_DIFFUSE_ALPHA | GR_TEXFLAG_CLAMP}},
                            GR_MATERIAL_NO_HAZE | GR_MATERIAL_DISABLE_CULLING | GR_MATERIAL_NO_DEPTH_WRITE,
                            isSmoke ? smokeSortOrder : sparkSortOrder);
}

}  // namespace

EnvRecord EnvFireworksMakeNight(EnvRecord record) {
    record.grading.bloom = 0.6f;
    record.fog.color = 0xFF000000;
    record.light = {0xFF697476, 0.2f, 0xFF767FFF, 0.896094f, record.light.sunElevation};
    record.sky.hazeDistance = 1;
    record.sky.sunSize = 0;
    record.sky.panorama = record.sky.wisps = {};
    return record;
}

float CEnvFireworks::Particle::GetFade() const {
    const float part = std::clamp(age / life, 0.0f, 1.0f), fadeOut = fadeIn + hold;
    if (part < fadeIn) return part / fadeIn;
    return part < fadeOut ? 1 : 1 - (part - fadeOut) / (1 - fadeOut);
}

CEnvFireworks::CEnvFireworks(const EnvFireworksDesc& desc) : m_palette(desc.palette != 0) {
    GrLightSetDirection(m_light, {0, 0, 1});
    TArray<GrSubmodelDesc> submodels;
    for (size_t i = 0; i < ENV_SPARKS; ++i) {
        m_sparks[i].dynaset = GrDynasetCreate(EFFECT_FVF);
        submodels.Add({m_sparks[i].dynaset, MakeSparkMaterial(desc.textures[i], i == ENV_SPARKS_SMOKE)});
    }
    m_model = GrModelCreate(submodels);
    if (!desc.skyTexture.IsEmpty()) m_skyTexture = GrTextureCreateFromFile(desc.skyTexture);
    if (!desc.sound.IsEmpty()) m_sound = SndPlay(desc.sound, SND_TYPE_EFFECT);
}

void CEnvFireworks::Update(float seconds, const Coord3f& viewDirection) {
    Spawn(seconds);
    for (Sparks& sparks : m_sparks) Move(sparks, seconds);
    for (size_t i = m_events.Count(); i-- > 0;)
        if (!Run(m_events[i], seconds)) m_events.RemoveSwap(i);

    const Coord3f right = EnvGetViewSide(viewDirection), up = MathCross(viewDirection, right);
    for (uint32_t i = 0; i < ENV_SPARKS; ++i) {
        const bool isShown = !m_sparks[i].particles.IsEmpty();
        GrModelSetSubmodelVisible(m_model, i, isShown);
        if (isShown) WriteVertices(m_sparks[i], right, up);
    }
    ShineOn(seconds);
}

void CEnvFireworks::Spawn(float seconds) {
    for (const EEvent kind : {FLASH, RING_ROCKET, SPHERE_ROCKET}) {
        if ((m_waitSeconds[kind] -= seconds) > 0) continue;
        const float pause = std::lerp(PAUSES[kind].longest, PAUSES[kind].shortest, RandomGetFloat());
        m_waitSeconds[kind] = RandomGetFloat() * pause;
        if (m_events.Count() < EVENTS_MAX) m_events.Add({kind, PickSkyPosition()});
    }
}

void CEnvFireworks::Move(Sparks& sparks, float seconds) {
    for (size_t i = sparks.particles.Count(); i-- > 0;) {
        Particle& particle = sparks.particles[i];
        particle.position += particle.velocity * seconds;
        if ((particle.age += seconds) <= particle.life) continue;
        if (particle.isLight) {
            m_burst.color = {};
            m_isLightBusy = false;
        }
        sparks.particles.RemoveSwap(i);
    }
}

bool CEnvFireworks::Run(Event& event, float seconds) {
    const Coord3f& end = event.end;
    if (event.kind == FLASH) {
        Add(ENV_SPARKS_RING,
            {.position = end, .life = FLASH_LIFE, .startSize = FLASH_START_SIZE, .endSize = FLASH_END_SIZE},
            true);
        return false;
    }
    event.seconds += seconds;
    if ((event.smokeSeconds += seconds) > SMOKE_SECONDS) {
        event.smokeSeconds = 0;
        Add(ENV_SPARKS_SMOKE,
            {.position = {end.x, end.y, end.z * std::min(event.seconds / FLIGHT_SECONDS, 1.0f)},
             .life = 2,
             .startSize = 100,
             .endSize = 2000,
             .color = 0x30FFFFFF,
             .hold = 0.4f});
    }
    if (event.seconds <= FLIGHT_SECONDS) return true;
    event.kind == RING_ROCKET ? BurstRing(end) : BurstSphere(end);
    return false;
}

void CEnvFireworks::BurstRing(const Coord3f& at) {
    const float power = RandomGetFloat(), speed = std::lerp(RING_SPEED_MIN, RING_SPEED_MAX, power);
    const Coord3f axis = PickDirection();
    Add(ENV_SPARKS_RING, {.position = at,
                          .life = FLASH_LIFE,
                          .startSize = FLASH_START_SIZE,
                          .endSize = FLASH_END_SIZE * std::lerp(0.8f, 1.5f, power),
                          .fadeIn = RandomGetRangeFloat(0.05f, 0.15f),
                          .hold = RandomGetRangeFloat(0, 0.6f)});
    const Particle glow = {.position = at, .life = BURST_LIFE, .color = PickColor(), .hold = BURST_HOLD};
    Particle spark = glow;
    spark.startSize = BURST_START_SIZE;
    spark.endSize = RING_END_SIZE;
    for (int i = 0; i < RING_PARTICLES; ++i) {
        Coord3f direction = PickDirection();
        if (MathDot(axis, direction) >= 0.95f) direction = PickDirection();
        spark.velocity = MathNormalize(direction - axis * MathDot(axis, direction)) * speed;
        Add(ENV_SPARKS_RING, spark);
    }
    Add(ENV_SPARKS_RING, glow, true);
}

void CEnvFireworks::BurstSphere(const Coord3f& at) {
    const Particle glow = {.position = at, .life = BURST_LIFE, .color = PickColor(), .hold = BURST_HOLD};
    Particle spark = glow;
    spark.startSize = BURST_START_SIZE;
    spark.endSize = SPHERE_END_SIZE;
    for (int i = 0; i < SPHERE_PARTICLES; ++i) {
        spark.velocity = PickDirection() * SPHERE_SPEED;
        Add(ENV_SPARKS_SPHERE, spark);
    }
    Add(ENV_SPARKS_SPHERE, glow, true);
}

void CEnvFireworks::Add(EEnvSparks sparks, Particle particle, bool wantsLight) {
    TArray<Particle>& particles = m_sparks[sparks].particles;
    if (particles.Count() == PARTICLES_MAX) return;
    particle.isLight = wantsLight && !std::exchange(m_isLightBusy, true);
    particles.Add(particle);
}

uint32_t CEnvFireworks::PickColor() const {
    return PALETTES[m_palette][RandomGetRange(0, std::size(PALETTES[0]))];
}

// The glow follows the burst that shines. It turns to the next one when the last one has faded.
void CEnvFireworks::ShineOn(float seconds) {
    const Coord3f change = m_burst.color - m_glow.color;
    const float most = std::max({std::abs(change.x), std::abs(change.y), std::abs(change.z)});
    if (most > 0) m_glow.color += change * std::min(LIGHT_CHANGE_PER_SECOND * seconds / most, 1.0f);
    const float strength = std::max({m_glow.color.x, m_glow.color.y, m_glow.color.z});
    if (strength < LIGHT_INTENSITY / 10) m_glow.direction = m_burst.direction;

    const auto byte = [&](float part) { return uint32_t(strength > 0 ? 255 * part / strength : 0); };
    const auto [red, green, blue] = m_glow.color;
    GrLightSetColor(m_light, 0xFF000000 | byte(red) << 16 | byte(green) << 8 | byte(blue), strength);
    if (m_glow.direction != Coord3f{}) GrLightSetDirection(m_light, m_glow.direction);
}

void CEnvFireworks::WriteVertices(const Sparks& sparks, const Coord3f& right, const Coord3f& up) {
    const size_t count = sparks.particles.Count();
    auto vertex = GrDynasetLockVertices<EffectVertex>(sparks.dynaset, 4 * count).begin();
    auto index = GrDynasetLockIndices(sparks.dynaset, 6 * count).begin();
    EffectBox box;
    for (size_t i = 0; i < count; ++i) {
        const Particle& particle = sparks.particles[i];
        const float size = std::lerp(particle.startSize, particle.endSize, particle.age / particle.life);
        const float fade = particle.GetFade();
        const uint32_t alpha = (particle.color >> 24) * MathFloorToInt(fade * 255) / 255;
        for (const Coord2f uv : {Coord2f{0, 0}, {1, 0}, {1, 1}, {0, 1}}) {
            const Coord3f corner = particle.position + (right * (uv.x - 0.5f) + up * (0.5f - uv.y)) * size;
            *vertex++ = {corner, alpha << 24 | (particle.color & 0xFFFFFF), uv};
            box.Add(corner);
        }
        for (const size_t corner : {0, 1, 3, 3, 1, 2}) *index++ = 4 * i + corner;
        if (particle.isLight) {
            const auto part = [&](uint32_t shift) { return float(particle.color >> shift & 0xFF) / 255; };
            m_burst = {Coord3f{part(16), part(8), part(0)} * (LIGHT_INTENSITY * fade),
                       MathNormalize(-particle.position)};
        }
    }
    GrDynasetUnlockVertices(sparks.dynaset, box.low, box.high);
    GrDynasetUnlockIndices(sparks.dynaset);
}
