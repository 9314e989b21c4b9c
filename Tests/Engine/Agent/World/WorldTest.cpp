#include <gtest/gtest.h>

#include <map>
#include <ranges>

#include "Base/Rtl/Hash.h"
#include "Base/Rtl/Random.h"
#include "Engine/Agent/World/AgentWorld.h"
#include "Tests/Engine/Agent/World/Walker.h"

namespace {

struct Field : IAgentObserver {
    Field() {
        world.SetMap(&map);
        world.SetMapRect({-3000, -3000, 3000, 3000});
    }
    void OnMoveDone(CAgent& agent, const CAgent* touched) override {
        events += StrPrintf("%u done%s; ", agent.GetId(), touched ? " touching" : "");
    }
    void OnMoveStopped(CAgent& agent) override { events += StrPrintf("%u stopped; ", agent.GetId()); }
    CAgent& Add(AgentId id, Coord2f at, uint32_t teamToken = 0, uint8_t flags = AGENT_FLAG_SOLID) {
        AgentMsgCreate walker = DescribeWalker(id, at);
        walker.teamToken = teamToken;
        walker.flags = flags;
        return world.Create(walker);
    }

    CAgentOpenField map;
    CAgentWorld world{*this};
    std::string events;
};
struct World : testing::Test, Field {};

float GetHeading(const CAgent& agent) { return std::atan2(agent.GetDirection().y, agent.GetDirection().x); }

// Walkers who cross a wood again and again, each setting out at times of his own.
struct Wood : Field {
    static constexpr AgentId WALKERS = 200;

    explicit Wood(uint32_t startMs) {
        world.SetTime(startMs);
        for (int i = 0; i < 150; ++i) map.obstacles.Add({GetRandomPoint(), 15 + random.GetFloat() * 30});
        for (AgentId id = 1; id <= WALKERS; ++id) {
            Coord2f at = GetRandomPoint();
            while (GetDepthInTree(at) > 0) at = GetRandomPoint();
            Add(id, at, id % 3);
            timers.Add(std::make_unique<CAgentTimer>([this, id] { SetOut(id); }, AGENT_MAX_ID + id));
            SetOut(id);
        }
    }
    Coord2f GetRandomPoint() { return Coord2f{random.GetFloat() - 0.5f, random.GetFloat() - 0.5f} * 5000; }
    void SetOut(AgentId id) {
        const Coord2f goal = GetRandomPoint();
        world.Find(id)->MoveTo({goal.x, goal.y});
        world.Schedule(*timers[id - 1], world.GetTime() + 2000 + random.GetUnsigned() % 10'000);
    }
    float GetDepthInTree(Coord2f at) const {
        float depth = -INFINITY;
        for (const AgentObstacle& tree : map.obstacles)
            depth = std::max(depth, WALKER_RADIUS + tree.radius - MathLength(at - tree.center));
        return depth;
    }
    uint32_t GetHash() const {
        uint32_t hash = 0;
        for (AgentId id = 1; id <= WALKERS; ++id) hash = HashValue(world.Find(id)->GetPositionHash(), hash);
        return hash;
    }

    CRandom random{7};
    TArray<std::unique_ptr<CAgentTimer>> timers;
};

}  // namespace

TEST_F(World, AWalkEndsOnItsMillisecond) {
    CAgent& agent = Add(1, {0, 0});
    agent.SetMoveParams(0.5f, AGENT_FACING_LEFT);
    agent.MoveTo({0, 1500, 2});
    EXPECT_EQ(agent.GetDirection(), (Coord2f{1, 0}));
    world.Advance(9999);
    EXPECT_EQ(events, "");
    EXPECT_EQ(agent.GetPoint().plane, 0u);
    world.Advance(1);
    EXPECT_EQ(agent.GetPoint(), (AgentPoint{0, 1500, 2}));

    agent.MoveTo({0.5f, 1500, 2});
    EXPECT_EQ(agent.GetVelocity(), Coord2f{});
    world.Advance(1);
    EXPECT_EQ(events, "1 done; 1 done; ");
}

TEST_F(World, AHeldOrHiddenWalkerKeepsItsTarget) {
    CAgent& agent = Add(1, {0, 0});
    agent.MoveTo({600, 0});
    world.Advance(1000);
    agent.SetMaxSpeed(0);
    world.Advance(5000);
    EXPECT_FALSE(agent.IsMoving());
    agent.SetMaxSpeed(300);
    world.Advance(500);
    agent.SetFlags(AGENT_FLAG_SOLID | AGENT_FLAG_INVISIBLE);
    world.SetTime(123'456);
    EXPECT_NEAR(agent.GetPoint().x, 450, 0.01f);
    world.Advance(500);
    EXPECT_EQ(events, "1 done; ");
}

TEST_F(World, TheHeadingNeverJumps) {
    CAgent& agent = Add(1, {0, 0});
    agent.RotateTo(INFINITY, 1);
    world.Advance(1000);
    agent.RotateTo(-INFINITY, 2);
    EXPECT_NEAR(GetHeading(agent), 1, 1e-5f);
    world.Advance(2000);
    agent.RotateTo(3, 1);  // the short way, over the back
    world.Advance(200);
    EXPECT_NEAR(GetHeading(agent), 2 * MATH_PI - 3.2f, 1e-4f);

    AgentMsgCreate turning = DescribeWalker(2, {500, 0});
    turning.direction = Coord2f{0, 1};
    turning.timeRotateEnd = world.GetTime() + 100;
    const CAgent& joined = world.Create(turning);
    world.Advance(200);
    EXPECT_NEAR(GetHeading(agent), 3, 1e-5f);
    EXPECT_NEAR(GetHeading(joined), MATH_PI / 2, 1e-5f);
}

TEST(WorldMeeting, EndsAsFlagsTeamsAndTargetsSay) {
    const struct {
        const char* name;
        uint8_t ownFlags, otherFlags;
        uint32_t teamToken;
        AgentId targetAgent;
        float goalX, nearest;
        const char* events;
    } cases[] = {
        {"strangers", AGENT_FLAG_SOLID, AGENT_FLAG_SOLID, 0, 0, 1000, 2 * WALKER_RADIUS + 56, "1 done; "},
        {"mates", AGENT_FLAG_SOLID, AGENT_FLAG_SOLID, 5, 0, 1000, 20, "1 done; "},
        {"a ghost", 0, AGENT_FLAG_SOLID, 0, 0, 1000, 3, "1 done; "},
        {"unseen", AGENT_FLAG_SOLID, AGENT_FLAG_SOLID | AGENT_FLAG_INVISIBLE, 0, 0, 1000, 3, "1 done; "},
        {"the target", AGENT_FLAG_SOLID, AGENT_FLAG_SOLID, 5, 2, 500, 2 * WALKER_RADIUS + 56,
         "1 done touching; "},
        {"on the goal", AGENT_FLAG_SOLID, AGENT_FLAG_SOLID, 0, 0, 510, 2 * WALKER_RADIUS + 56, "1 stopped; "},
    };
    for (const auto& c : cases) {
        Field field;
        const CAgent& other = field.Add(2, {500, 3}, c.teamToken, c.otherFlags);
        CAgent& agent = field.Add(1, {0, 0}, c.teamToken, c.ownFlags);
        agent.SetMoveParams(0.1f, AGENT_FACING_FORWARD);
        agent.MoveTo({c.goalX, 0}, c.targetAgent);
        float nearest = INFINITY;
        for (int i = 0; i < 6000; ++i) {
            field.world.Advance(10);
            nearest = std::min(nearest, MathLength(agent.GetPoint().Xy() - other.GetPoint().Xy()));
        }
        // The agent goes on until the end of a slot, and brushes past.
        EXPECT_NEAR(nearest, c.nearest - 1.5f, 1.6f) << c.name;
        EXPECT_EQ(field.events, c.events) << c.name;
    }
}

TEST_F(World, NobodyWalksThroughATreeThatHeCantGoRound) {
    for (int i = -5; i <= 5; ++i) map.obstacles.Add({{500, static_cast<float>(i) * 50}, 30});
    CAgent& blocked = Add(1, {0, 10});
    blocked.MoveTo({1000, 10});
    CAgent& intoTree = Add(2, {1000, 250});
    intoTree.MoveTo({500, 250});
    world.Advance(10'000);
    EXPECT_FALSE(blocked.IsMoving());
    EXPECT_LT(blocked.GetPoint().x, 490);
    EXPECT_EQ(events, "2 stopped; ");
}

TEST_F(World, ACrowdsChecksMayFallOnOneInstant) {
    for (AgentId id = 1; id <= 5000; ++id)
        Add(id, {static_cast<float>(id % 70) * 80 - 2800, static_cast<float>(id / 70) * 80 - 2800}, 0, 0);
    world.Advance(64);
    EXPECT_EQ(world.GetMsToNextTimer(), UINT32_MAX);
}

// WOOD_SECONDS=3600 plays an hour.
TEST(WorldWood, GivesTheSameBitsInAnyStepsAndKeepsAllOutOfTrees) {
    const char* wanted = std::getenv("WOOD_SECONDS");
    const uint32_t lengthMs = (wanted ? static_cast<uint32_t>(std::atoi(wanted)) : 30) * 1000;
    constexpr float SLOT_DISTANCE = 64 * 300 / 1000.0f;
    Wood fine(0u - lengthMs / 2), coarse(0u - lengthMs / 2);
    for (uint32_t ms = 0; ms < lengthMs; ms += 500) {
        for (int i = 0; i < 500; ++i) fine.world.Advance(1);
        coarse.world.Advance(500);
        ASSERT_EQ(fine.GetHash(), coarse.GetHash()) << ms;
        for (AgentId id = 1; id <= Wood::WALKERS; ++id)
            ASSERT_LT(fine.GetDepthInTree(fine.world.Find(id)->GetPoint().Xy()), SLOT_DISTANCE + 1)
                << id << " at " << ms;
        fine.events.clear();
        coarse.events.clear();
    }
}

// Whatever the cells and the timers do, the first contact comes in the slot in which plain geometry has it.
// A walker minds only those ahead of him, so two who close in side by side are no contact.
TEST(WorldContacts, AgreeWithATestOfEveryPair) {
    constexpr AgentId WALKERS = 8;
    constexpr uint32_t STEP_MS = 8;
    constexpr float REACH = 2 * WALKER_RADIUS + AGENT_DEF_DEFAULT_SPACING;
    CRandom random(3);
    const auto pick = [&] {
        return AgentPoint{random.GetFloat() * 5000 - 2500, random.GetFloat() * 5000 - 2500};
    };
    uint32_t contacts = 0;
    for (int round = 0; round < 200; ++round) {
        Field field;
        std::map<const CAgent*, AgentPoint> goals;
        for (AgentId id = 1; id <= WALKERS; ++id) {
            CAgent& agent = field.Add(id, pick().Xy());
            agent.MoveTo(goals[&agent] = pick());
        }
        const auto isDisturbed = [](const auto& walk) {
            const auto& [agent, goal] = walk;
            return (agent->IsMoving() ? agent->GetSegmentPoint() : agent->GetPoint()) != goal;
        };
        bool wasAside[WALKERS + 1][WALKERS + 1] = {};
        uint32_t touchingMs = 0;
        float nearest = 0;
        for (uint32_t ms = 0; ms < 15'000 && std::ranges::none_of(goals, isDisturbed); ms += STEP_MS) {
            field.world.Advance(STEP_MS);
            bool isTouching = false;
            nearest = INFINITY;
            for (const CAgent* a : std::views::keys(goals))
                for (const CAgent* b : std::views::keys(goals)) {
                    if (a == b) continue;
                    const Coord2f offset = b->GetPoint().Xy() - a->GetPoint().Xy();
                    bool& aside = wasAside[a->GetId()][b->GetId()];
                    aside |= MathDot(MathNormalize(a->GetVelocity()), MathNormalize(offset)) <= 0.5f;
                    const bool nears = MathDot(offset, b->GetVelocity() - a->GetVelocity()) < 0;
                    isTouching |= !aside && nears && MathLength(offset) < REACH;
                    nearest = std::min(nearest, MathLength(offset));
                }
            touchingMs = isTouching ? touchingMs + STEP_MS : 0;
            ASSERT_LE(touchingMs, 64 + STEP_MS) << "a contact is missed in round " << round;
        }
        if (std::ranges::none_of(goals, isDisturbed)) continue;
        ++contacts;
        EXPECT_LT(nearest, REACH + 5) << "somebody swerves for nobody in round " << round;
    }
    EXPECT_GT(contacts, 50u);
}

TEST(AgentCells, FindWhatATestOfEveryPairFinds) {
    CAgentCells cells;
    cells.SetWorldRect({-5000, -5000, 5000, 5000});
    EXPECT_EQ(CAgentCells::GetRect({2048, 0}, 28), (RectI{0, -1, 2, 1}));
    CRandom random(1);
    std::array<AgentObstacle, 300> discs;
    std::array<RectI, discs.size()> listed{};
    for (int round = 0; round < 3; ++round)
        for (AgentId id = 0; id < discs.size(); ++id) {
            discs[id] = {Coord2f{random.GetFloat() - 0.5f, random.GetFloat() - 0.5f} * 10'000,
                         random.GetFloat() * 900};
            cells.Move(id, listed[id], CAgentCells::GetRect(discs[id].center, discs[id].radius));
        }
    TArray<AgentId> found;
    for (AgentId a = 0; a < discs.size(); ++a) {
        cells.Query(listed[a], found);
        EXPECT_LT(found.Count(), discs.size() / 2);
        for (AgentId b = 0; b < discs.size(); ++b) {
            const bool touch =
                MathLength(discs[a].center - discs[b].center) <= discs[a].radius + discs[b].radius;
            ASSERT_TRUE(!touch || std::ranges::count(found, b) == 1) << a << " " << b;
        }
    }
}
