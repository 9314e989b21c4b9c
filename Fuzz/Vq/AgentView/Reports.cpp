// Any reports and any of the interface's calls, between frames, which are drawn and asked about as panels do.
// Afterwards all queues must drain, and shutting down must leave nothing.
#include "Fuzz/Fuzz.h"

#include "Base/Rtl/Random.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Sandbox/Content/Things/Things.h"
#include "Tests/Vq/AgentView/Fixture/ViewStage.h"
#include "Vq/AgentView/Core/AvRunning.h"
#include "Vq/AgentView/Fx/AvProjectile.h"
#include "Vq/AgentView/Fx/AvStreak.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"

namespace {

constexpr AgentId AGENTS = 8;  // with 0, and one that isn't in the world

// Makes values of the input's bytes: mostly such as make sense, and now and then the worst.
class CDraw {
public:
    explicit CDraw(std::span<const std::byte> input) : m_input(input) {}

    bool IsEmpty() const { return m_input.empty(); }
    uint32_t Byte() {
        if (IsEmpty()) return 0;
        return std::to_integer<uint32_t>(std::exchange(m_input, m_input.subspan(1))[0]);
    }
    template <class T, size_t COUNT>
    T OneOf(const T (&values)[COUNT]) {
        return values[Byte() % COUNT];
    }

    // So that it can stand for any field of a record.
    template <std::integral T>
    operator T() {
        constexpr uint32_t telling[] = {CHAR_STATUS_DEAD,
                                        CHAR_STATUS_POSED,
                                        CHAR_STATUS_SITTING,
                                        CHAR_STATUS_KINDLED,
                                        CHAR_STATUS_MARKED,
                                        0x2'0000,
                                        0x200'0000,
                                        0x1F,
                                        200,
                                        ~0u,
                                        CHAR_CLASS_MONSTER_BASE + 1,
                                        CHAR_CLASS_PLAYER_BASE + 1,
                                        AV_SEQUENCE_DANCE,
                                        AV_SEQUENCE_GRAND_DANCE,
                                        AV_SEQUENCE_AT_EASE};
        const uint32_t byte = Byte();
        return static_cast<T>(byte < 160 ? byte % AGENTS : byte < 190 ? Byte() : OneOf(telling));
    }
    operator float() {
        return OneOf<float>({0, 0.001f, 0.1f, 0.5f, 1, 2.5f, -0.1f, -0.4f, -2, 300, 1e6f, NAN, INFINITY});
    }
    operator EAvCharStat() { return static_cast<EAvCharStat>(Byte() % 3); }
    operator Coord2f() { return {*this, *this}; }
    operator Coord3f() { return {*this, *this, *this}; }
    operator AgentPoint() { return {*this, *this, *this}; }
    operator HSound() { return {}; }
    operator decltype(Av::MannequinSet::items)() { return {{{*this, *this, *this}}}; }

private:
    std::span<const std::byte> m_input;
};

// With as many fields as it takes.
template <class Event, class... Fields>
Av::Event Make(CDraw& draw, Fields&... fields) {
    if constexpr (requires { Event{fields..., draw}; })
        return Make<Event>(draw, fields..., draw);
    else
        return Event{fields...};
}

template <class... Events>
Av::Event MakeAny(CDraw& draw, uint32_t kind, const std::variant<Events...>*) {
    constexpr Av::Event (*makers[])(CDraw&) = {Make<Events>...};
    return makers[kind](draw);
}

void CallInterface(CDraw& draw, CViewWorld& world) {
    const AgentId agent = draw.Byte() % AGENTS;
    const auto filter =
        draw.OneOf<uint32_t>({AV_FILTER_CHARS, AV_FILTER_FOE | AV_FILTER_NO_DEAD, 0x7FF, ~0u, 0});
    switch (draw.Byte() % 16) {
        case 0: return AvHideAll();
        case 1: return AvShowAll();
        case 2: return AvSetSelected(agent);
        case 3: return (void)AvTargetNext(filter);
        case 4: return (void)AvTargetPrevious(filter);
        case 5: return (void)AvTargetNextOnScreen(filter);
        case 6: return (void)AvPick(filter, {float(draw.Byte()) / 128 - 1, float(draw.Byte()) / 128 - 1});
        case 7: return AvSetNameTagFilterB(filter);
        case 8: return AvSetAutoTargetFacing(agent % 2);
        case 9: return AvFlagSet(agent, draw);
        case 10: return (void)AvCharBuildPreview(agent);
        case 11: return AvSetOpacity(agent, draw);
        case 12: return world.Remove(agent);
        case 13: return world.WalkTo(agent, {float(draw.Byte()), float(draw.Byte())});
        default: return AvQueueDeferredCall([agent] { AvCharShowExperience(agent, 1); });
    }
}

void ShowFrame(CViewGround& ground, CViewWorld& world, float seconds) {
    world.Frame(seconds);
    GrModelListSetCamera(world.models);
    GrDeviceRenderModels(world.models);
    ground.Present();

    const auto isFinite = [](const Coord3f& at) { return std::isfinite(at.x + at.y + at.z); };
    ASSERT(isFinite(AvGetReferencePoint()));
    for (AgentId agent = 0; agent < AGENTS; ++agent) {
        ASSERT(isFinite(AvGetPosition(agent)) && isFinite(AvGetVelocity(agent)));
        for (const AvStat& stat : {AvCharGetHealth(agent), AvCharGetEnergy(agent)})
            ASSERT(stat.fraction >= 0 && stat.fraction <= 1 && std::isfinite(stat.rate));
        AvCharGetColor(agent, EAvColorVariant{});
    }
}

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    static CViewGround s_ground;
    {
        CViewWorld world(s_ground.plain, input.size() % 4 ? MISSION_MAP_GAME : MISSION_MAP_OUTPOST);
        for (const EItemType type : {ITEM_TYPE_SWORD, ITEM_TYPE_BOW, ITEM_TYPE_SHIELD, ITEM_TYPE_KNIVES})
            world.MakeItem(type, THINGS_SWORD);
        world.AddPlayer({0, 0});
        world.AddMonster({80, 0});
        world.AddMonster({0, 200}, BEASTS_BIRD, CHAR_CLASS_FLAG_TOWNSFOLK);
        world.AddPlayer({-90, 30}, 7, CHAR_SEX_FEMALE);
        world.AddGadget({200, 200}, THINGS_TORCH);
        world.AddLoot({20, 20}, 2);

        constexpr uint32_t kinds = std::variant_size_v<Av::Event>;
        for (CDraw draw(input.first(std::min<size_t>(input.size(), 1000))); !draw.IsEmpty();) {
            const uint32_t what = draw.Byte() % (kinds + 35);
            if (what < kinds) {
                const AgentId agent = draw.Byte() % AGENTS;
                AvReport(agent, MakeAny(draw, what, static_cast<Av::Event*>(nullptr)));
            } else if (what < kinds + 15) {
                CallInterface(draw, world);
            } else {
                ShowFrame(s_ground, world, draw.OneOf<float>({0, 0.004f, 0.02f, 0.2f, 3}));
            }
        }
        // Nothing that is reported may take longer than an hour.
        for (const float seconds : {0.1f, 7.0f, 40.0f, 4000.0f, 7.0f, 4000.0f, 4000.0f, 0.1f}) {
            AvUpdate(seconds);
            world.Frame();
        }
        ASSERT(AvGetScene()->sequencer.IsIdle());
    }
    ASSERT(!AvGhostGetCount() && !AvProjGetCount() && !AvStreakGetCount());
    s_ground.Present();
}

std::vector<ByteArray> FuzzSeeds() {
    std::vector<ByteArray> seeds(40);
    CRandom random(1);
    for (ByteArray& seed : seeds)
        for (int32_t count = random.GetRange(200, 1000); count > 0; --count)
            seed.Add(std::byte(random.GetUnsigned() >> 8));
    return seeds;
}
