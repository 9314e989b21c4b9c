// What a large fight costs the character client, beside the bare decoding of its messages.
#include "Benchmarks/Bench.h"
#include "Tests/Allocations.h"
#include "Tests/Vq/Char/Cli/CharGame.h"

namespace {

constexpr AgentId FIGHTERS = 500, FIRST = 2;
constexpr uint32_t SKILL = 40;

// Views that do nothing.
class CIdleViews final : public IAvLink {
    void Report(AgentId, const Av::Event& event) override { BenchKeep(event); }
    void Defer(std::function<void()> call) override { call(); }
    std::optional<AvBody> FindBody(AgentId) const override { return {}; }
    AgentId GetManualTarget() const override { return 0; }
    bool IsCinematic() const override { return false; }
};

// Each strikes twice, once with a skill, and is healed.
ByteArray MakeRound() {
    ByteArray stream;
    const auto add = [&](const auto&... messages) {
        (stream.Append(std::span<const std::byte>(TMsgEncoded(messages))), ...);
    };
    for (AgentId agent = FIRST; agent < FIRST + FIGHTERS; ++agent) {
        const AgentId foe = agent ^ 1;
        add(CharMsgEventWith{CHAR_EVENT_ATTACK, agent, foe, 0},
            CharMsgEvent{CHAR_EVENT_ATTACK_STRIKE, agent, 0},
            CharMsgChangeBy{CHAR_CHANGE_DAMAGE, foe, agent, -0.05f});
        add(CharMsgEventWith{CHAR_EVENT_ATTACK_SKILL, agent, foe, SKILL},
            CharMsgChange{CHAR_CHANGE_ENERGY_SPENT, agent, -0.2f},
            CharMsgEvent{CHAR_EVENT_ATTACK_SKILL_STRIKE, agent, 0},
            CharMsgEvent{CHAR_EVENT_CAUSE, foe, SKILL},
            CharMsgChangeBy{CHAR_CHANGE_DAMAGE, foe, agent, -0.1f}, CharMsgRecharge{{agent, SKILL, 0}, 4},
            CharMsgRecharged{{agent, SKILL, 0}}, CharMsgChangeBy{CHAR_CHANGE_HEALTH, agent, agent, 0.15f});
    }
    return stream;
}

template <class Message>
void Keep(const Message& message) {
    BenchKeep(message);
}

void Dispatch(const CMsgChannel& channel, std::span<const std::byte> stream) {
    while (!stream.empty()) stream = stream.subspan(channel.Dispatch(stream).bytes);
}

}  // namespace

int main() {
    TCharGame game;
    game.Enter(MISSION_MAP_GAME);
    for (AgentId agent = FIRST; agent < FIRST + FIGHTERS; ++agent) {
        const AgentPoint at = {static_cast<float>(agent % 20) * 150, static_cast<float>(agent / 20) * 150};
        game.AddMonster(agent, game.OWN_TEAM + agent % 2, 0, at);
        game.Deliver(CharMsgSkillBar{agent, {SKILL}, {}, true});
    }
    CIdleViews views;
    AvSetLink(&views);
    CMsgChannel bare;
    bare.Register(MsgHandlers<Keep<CharMsgEvent>, Keep<CharMsgEventWith>, Keep<CharMsgChange>,
                              Keep<CharMsgChangeBy>, Keep<CharMsgRecharge>, Keep<CharMsgRecharged>>());

    const ByteArray round = MakeRound();
    const auto play = [&] { Dispatch(MsgChannelGet(), round); };
    const auto [seconds, bareSeconds] = BenchSecondsOfTwo(play, [&] { Dispatch(bare, round); });
    BenchReport("A round of a fight of 500 agents", seconds * 1e6, "us", seconds / bareSeconds,
                "times its bare decoding");
    const size_t before = AllocationsGetCount();
    play();
    BenchReport("Allocations in it", static_cast<double>(AllocationsGetCount() - before), "");
    AvSetLink(nullptr);
}
