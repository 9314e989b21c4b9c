// A server's messages in any order, between frames and the player's commands, with objects that give commands
// too.
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Agent/World/AgentMap.h"
#include "Fuzz/Fuzz.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Engine/Agent/World/Walker.h"

namespace {

constexpr AgentId AGENTS = 6;

class Player {
public:
    explicit Player(std::span<const std::byte> input) : m_input(input) {}

    bool IsDone() const { return m_input.empty(); }
    uint8_t Choose() {
        if (IsDone()) return 0;
        return static_cast<uint8_t>(std::exchange(m_input, m_input.subspan(1))[0]);
    }
    AgentId ChooseAgent() { return 1 + Choose() % AGENTS; }
    // Close together, so that they meet.
    AgentPoint ChoosePoint() { return {static_cast<float>(Choose()) * 2, static_cast<float>(Choose()) * 2}; }

    void Command() {
        const AgentId agent = ChooseAgent();
        if (!AgentGetDef(agent)) return;
        switch (Choose() % 8) {
            case 0: return AgentMoveTo(agent, ChoosePoint(), 1, EAgentFacing(Choose() % 16), Choose());
            case 1: return AgentSetFacing(agent, ChoosePoint().Xy(), EAgentFacing(Choose() % 16));
            case 2: return AgentRotateTo(agent, Choose() % 2 ? INFINITY : 1, 2, 0);
            case 3: return AgentMoveStop(agent, 0);
            case 4: return AgentRotateStop(agent, 0);
            case 5: return AgentTrackEnd(agent);
            case 6: return AgentResync();
            default: return AgentClear(false);
        }
    }

    void Step() {
        const CMsgChannel& channel = MsgChannelGet();
        switch (Choose() % 6) {
            case 0: return AgentUpdate(Choose() * 8u);
            case 1: return Command();
            case 2: channel.Deliver(DescribeWalker(ChooseAgent(), ChoosePoint().Xy())); break;
            case 3:
                channel.Deliver(
                    AgentMsgMoveToAgent{ChooseAgent(), AgentMsgFromPoint(ChoosePoint()), 0, Choose()});
                break;
            case 4: channel.Deliver(AgentMsgTimeAdvance{Choose() * 4u}); break;
            default:
                const TArray<const MsgDef*> defs = channel.GetDefs();
                ByteArray bytes;
                MsgGenerate(*defs[Choose() % defs.Count()], m_input, bytes);
                channel.Dispatch(bytes);
        }
    }

private:
    std::span<const std::byte> m_input;
};

struct Meddler : IAgentObject {
    explicit Meddler(Player& player) : player(player) {}
    void OnAgentNotify(const AgentNotify&) override {
        if (player.Choose() % 2) player.Command();
    }
    Player& player;
};

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    AgentContextRegister();
    CAgentOpenField field;
    field.obstacles = {{{200, 200}, 40}, {{260, 230}, 30}, {{100, 400}, 60}};
    Player player(input);
    PropContext context(true);
    const CPropScope scope(&context);
    AgentSetWorldRect({-3000, -3000, 3000, 3000});
    AgentSetMap(&field);
    AgentRegisterDef(1, [&](AgentId, uint32_t) { return std::make_unique<Meddler>(player); });
    while (!player.IsDone()) {
        player.Step();
        for (AgentId agent = 1; agent <= AGENTS; ++agent)
            if (AgentValidate(agent))
                ASSERT(std::isfinite(MathDot(AgentGetPosition(agent), AgentGetDirection(agent))));
    }
    AgentClear(true);
}

std::vector<ByteArray> FuzzSeeds() {
    const uint8_t meeting[] = {2,   0,   10, 100, 0, 2,  1,   200, 100, 0,   3, 0,
                               200, 100, 0,  3,   1, 10, 100, 0,   4,   200, 0, 100};
    return {ByteArray(std::as_bytes(std::span(meeting)))};
}
